#pragma once
#include "core/schema/schema.h"
#include "core/session/session.h"
#include <QDir>
#include <QSettings>

inline void log_in_as_administrator()
{
    gs_cac_name = SQLCA.get("SELECT cac_name FROM account_sets ORDER BY rowid").text();
    gstr_login = {"0000", administrator};
    gstr_user = administrator_rights();
}

/// Empty books. The settings go to the same folder.
inline void open_new_company(const QDir &folder)
{
    const QString path = folder.filePath("samples.db");
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, folder.path());
    QSettings().setValue("database/path", path);
    create_database(path);
    open_database();
    log_in_as_administrator();
}
