#pragma once
#include "runtime/value/value.h"
#include <QStringList>

/// What a drop-down field offers: one column of a definition's rows.
QStringList names_in(const char *definition_name, const char *column, const std::vector<value> &arguments = {});
