#pragma once
#include <QString>

/// Copies the database to the path. Books that hold nothing yet, as after a new installation, don't replace a
/// backup that holds something: that is a database_error like any other failure.
void back_up_books(const QString &path);
