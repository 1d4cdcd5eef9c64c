#pragma once
// A fresh database as the first start makes it, with the administrator at work in its account set.
#include "core/schema/schema.h"
#include "core/session/session.h"
#include "support/database.h"
#include "support/operator.h"
#include <QSettings>

class account_set_test : public database_test {
protected:
    void SetUp() override
    {
        QSettings().clear();
        QSettings().setValue("database/path", file());
        SQLCA.connect(file(), true);
        SQLCA.disconnect();
        open_database();
        gs_cac_name = SQLCA.get("SELECT cac_name FROM account_sets").text();
        gstr_login = {"0000", administrator};
        gstr_user = administrator_rights();
    }
    void TearDown() override
    {
        database_test::TearDown();
        gs_cac_name.clear();
    }

    dialogs_test_hands hands;
};
