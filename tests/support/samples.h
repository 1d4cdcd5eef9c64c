#pragma once
// The sample company, for pictures and for tests that need more than they state themselves.
#include "core/session/session.h"
#include "runtime/database/transaction.h"
#include <QFile>

/// Into the chosen account set of a database that has none of it yet.
inline void add_samples()
{
    QFile file(":/samples.sql");
    if (!file.open(QIODevice::ReadOnly))
        qFatal("no samples");
    unit_of_work unit;
    QString text = QString::fromUtf8(file.readAll());
    // The statements name the set as queries do; a script has no parameters.
    SQLCA.run_script(text.replace(":cac_name", "'" + QString(gs_cac_name).replace("'", "''") + "'"));
    unit.commit();
}
