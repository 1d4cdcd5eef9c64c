#pragma once
#include <QWidget>

/// For a window without a layout whose controls were placed for the reference size: each keeps its share of the
/// present size. Lists, tabs, texts of several lines and composite controls stay where they are.
void f_autosize(QWidget &shown, QSize reference);
