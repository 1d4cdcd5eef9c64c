#pragma once
#include <QStringList>

/// Where the stored books contradict themselves, in any account set; empty when they agree.
QStringList disagreements();
