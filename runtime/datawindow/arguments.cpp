/*
 * Matches values to a query's parameters by name, and turns such named values into JSON text and
 * back. For a retrieval the statement is prepared just to learn its parameter names, and the
 * values are then handed to the datastore in that order. Values taken from a row can go through
 * as_parameter() and come back from from_parameter() as arguments.
 */
#include "runtime/datawindow/arguments.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <sqlite3.h>

static QStringList parameters_of(const QString &sql)
{
    const cursor statement = SQLCA.prepared(sql);
    QStringList names;
    // SQLite numbers parameters from 1 and gives a repeated :name one number, so it is listed
    // once. mid(1) cuts off the colon.
    for (int at = 1; at <= sqlite3_bind_parameter_count(statement.raw()); ++at)
        names.append(QString::fromUtf8(sqlite3_bind_parameter_name(statement.raw(), at)).mid(1));
    return names;
}

int retrieve_by_name(datastore &rows, const arguments &given)
{
    std::vector<value> in_order;
    for (const QString &name : parameters_of(rows.shown().sql)) {
        // Skipped names must not take a place in `in_order`, or the later values would shift.
        if (SQLCA.fills().contains(name))
            continue;
        if (!given.contains(name))
            throw database_error(rows.shown().name + " lacks the argument :" + name);
        in_order.push_back(given[name]);
    }
    return rows.retrieve_with(in_order);
}

arguments arguments_of(const datastore &rows, int row, const QStringList &columns)
{
    arguments found;
    for (const QString &column : columns)
        found[column] = rows.get(row, column);
    return found;
}

QString as_parameter(const arguments &given)
{
    QJsonObject all;
    for (const auto &[name, each] : given.asKeyValueRange())
        all[name] = each.is_null() ? QJsonValue() : each.is_number() ? QJsonValue(each.real()) : each.text();
    return QString::fromUtf8(QJsonDocument(all).toJson(QJsonDocument::Compact));
}

arguments from_parameter(const QString &parameter)
{
    // Text that isn't a JSON object gives an empty map, not an error.
    const QJsonObject all = QJsonDocument::fromJson(parameter.toUtf8()).object();
    arguments found;
    for (const QString &name : all.keys()) {
        const QJsonValue each = all[name];
        found[name] = each.isNull() ? value() : each.isDouble() ? value(each.toDouble()) : value(each.toString());
    }
    return found;
}
