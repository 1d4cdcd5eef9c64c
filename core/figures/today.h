#pragma once
// The day from which reports count ages and begin their periods.
#include <QDate>

/// Stands in for the calendar where it is valid, so that sample books give the same figures on any day.
inline QDate today_stand_in;

inline QDate today() { return today_stand_in.isValid() ? today_stand_in : QDate::currentDate(); }
