#include "core/session/settings.h"

#include <QDir>
#include <QSettings>
#include <QStandardPaths>

static QString setting(const char *key, const QString &otherwise)
{
    // A comma in a value that was written by hand makes it a list.
    return QSettings().value(key, otherwise).toStringList().join(',');
}

static QString path_setting(const char *key, const QString &otherwise)
{
    const QString path = setting(key, otherwise);
    return path == "~" || path.startsWith("~/") ? QDir::homePath() + path.mid(1) : path;
}

static QString folder(QStandardPaths::StandardLocation location) { return QStandardPaths::writableLocation(location); }

QString settings::database_path()
{
    return path_setting("database/path", folder(QStandardPaths::AppDataLocation) + "/granaria.db");
}

bool settings::database_is_default() { return !QSettings().contains("database/path"); }

QString settings::backup_path()
{
    return path_setting("backup/path", folder(QStandardPaths::DocumentsLocation) + "/数据备份/granaria.db");
}

QString settings::support_address() { return setting("support/address", {}); }

QString settings::picture_folder()
{
    return path_setting("panel/pictures", folder(QStandardPaths::AppDataLocation) + "/rc");
}

QString settings::sound_path()
{
    return path_setting("panel/sound", folder(QStandardPaths::AppDataLocation) + "/acle.wav");
}
