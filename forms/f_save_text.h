#pragma once
#include "runtime/datawindow/datawindow.h"

/// What a window must have filled in before it saves, asked of the rows that it is about to write and of
/// the text of its party field. "yes", or a message that names the first gap and "no"; the cursor goes to its cell.
/// The window takes over the cell in edit first. A filter is lifted; the row of a plain datastore is its first.
QString f_save_text(const QString &window_class, datastore &rows, const QString &party = {});
