#pragma once
#include <QStringList>

/// Where the stored books contradict themselves, in any account set; empty when they agree.
QStringList disagreements();

/// From now on the open connection notes each row that is added or changed, except for taking a number.
void watch_writes();
/// Whether such a row was committed since the last call.
bool take_writes();
