#pragma once
#include <QCollator>

/// The one order of texts, on screen and in SQL: Chinese by pinyin.
const QCollator &pinyin();
