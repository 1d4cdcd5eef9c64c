#include "runtime/datawindow/definition.h"

#include "runtime/datawindow/header_levels.h"
#include <QHash>

static QHash<QString, const definition *> &registry()
{
    static QHash<QString, const definition *> entries;
    return entries;
}

const band *design::find_band(band_kind kind, int level) const
{
    for (const band &candidate : bands)
        if (candidate.kind == kind && candidate.level == level)
            return &candidate;
    return nullptr;
}

const object *design::find(const QString &object_name) const
{
    for (const band &candidate : bands)
        for (const object &entry : candidate.objects)
            if (entry.name == object_name)
                return &entry;
    return nullptr;
}

definition::definition(const definition_builder &built) : design(built)
{
    if (registry().contains(name))
        qFatal("two definitions are named %s", qPrintable(name));
    stack_headers(*this);
    registry().insert(name, this);
}

definition::~definition() { registry().remove(name); }

const definition &definition::named(const QString &name)
{
    const definition *found = registry().value(name);
    if (!found)
        qFatal("no definition is named %s", qPrintable(name));
    return *found;
}

const QHash<QString, const definition *> &definition::all() { return registry(); }
