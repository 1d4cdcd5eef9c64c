#include "forms/choices.h"

#include "runtime/datawindow/datastore.h"

QStringList names_in(const char *definition_name, const char *column, const std::vector<value> &arguments)
{
    datastore rows(definition_name);
    QStringList all;
    for (int row = 0, count = rows.retrieve_with(arguments); row < count; ++row)
        all.append(rows.text(row, column));
    return all;
}
