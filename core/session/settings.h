#pragma once
#include <QString>

/// What an installation may change, with its defaults.
namespace settings {
QString database_path(); // database/path
bool database_is_default();
QString backup_path();     // backup/path
QString support_address(); // support/address
QString picture_folder();  // panel/pictures
QString sound_path();      // panel/sound; "" for silence
}
