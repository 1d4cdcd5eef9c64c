#pragma once
#include "runtime/database/transaction.h"
#include <sqlite3.h>

/// While it lives, this program's statements fire none of the database's triggers: its owner does their work.
class triggers_paused {
public:
    triggers_paused() { enable(false); }
    ~triggers_paused() { enable(true); }
    triggers_paused(const triggers_paused &) = delete;

private:
    static void enable(bool on) { sqlite3_db_config(SQLCA.handle(), SQLITE_DBCONFIG_ENABLE_TRIGGER, int(on), nullptr); }
};
