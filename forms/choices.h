#pragma once
// What drop-down fields offer. The queries stand in core/bills/choice_lists.cpp.
#include "runtime/value/value.h"
#include <QStringList>
#include <functional>

class datawindow;

/// One column of a definition's rows, without the empty names.
QStringList names_in(const QString &definition_name, const char *column, const std::vector<value> &arguments = {});

/// Is asked anew whenever a window fills its lists.
using name_source = std::function<QStringList()>;
name_source fixed_names(const QStringList &names);

namespace names {
QStringList parties();
QStringList parties_of_kind(const QString &flag);
QStringList customers();
QStringList suppliers();
QStringList products();
QStringList warehouses();
QStringList categories();
QStringList units();
QStringList colours();
QStringList accounts();
QStringList operators();
}

/// Narrows the drop-down list of a grid's column spmc to one category; "" and "--" stand for all.
void offer_products_of(datawindow &grid, const QString &category);
