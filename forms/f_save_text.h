#pragma once
// The check of required fields before a window saves.
#include "runtime/datawindow/datawindow.h"

/// Checks the rows and the party by the rule of that window. Returns "yes", or names the first gap in a message, puts
/// the cursor there and returns "no". The caller takes in what is still being typed first. A rule over all rows lifts
/// the filter; one over a single row checks the current row, which in a plain datastore is the first.
QString f_save_text(const QString &window_class, datastore &rows, const QString &party = {});
