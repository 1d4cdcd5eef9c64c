#pragma once
// Arguments that a query takes by their names, and that travel to another window in its parameter.
#include "runtime/datawindow/datastore.h"
#include <QMap>

using arguments = QMap<QString, value>;

/// Binds the :names that the query has and ignores the others. A name that is not given is a database_error.
int retrieve_by_name(datastore &rows, const arguments &given);

/// The named columns of a row.
arguments arguments_of(const datastore &rows, int row, const QStringList &columns);

QString as_parameter(const arguments &given);
arguments from_parameter(const QString &parameter);
