#pragma once
// A fresh database as the first start makes it, with the administrator at work in its account set.
#include "core/schema/schema.h"
#include "core/session/session.h"
#include "runtime/window/window.h"
#include "support/database.h"
#include "support/operator.h"
#include "support/samples.h"
#include "support/twin_set.h"
#include <QSettings>

inline void grant(right function) { gstr_user.flags[size_t(function)] = "Y"; }
inline void revoke(right function) { gstr_user.flags[size_t(function)] = "N"; }
inline void hide_costs() { grant(right::hide_cost_prices); }

class account_set_test : public database_test {
protected:
    void SetUp() override
    {
        QSettings().clear();
        QSettings().setValue("database/path", file());
        create_database(file());
        open_database();
        gs_cac_name = SQLCA.get("SELECT cac_name FROM account_sets").text();
        gstr_login = {"0000", administrator};
        gstr_user = administrator_rights();
        twin.make();
    }
    void TearDown() override
    {
        // The next test in this process starts without windows.
        while (!open_windows().isEmpty())
            delete open_windows().first();
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        twin.expect_untouched();
        database_test::TearDown();
        gs_cac_name.clear();
    }

    /// For tests of the account sets themselves.
    void only_one_set() { twin.remove(); }

    dialogs_test_hands hands;

private:
    twin_set twin;
};

/// The same with the sample company's bills and directories.
class samples_test : public account_set_test {
protected:
    void SetUp() override
    {
        account_set_test::SetUp();
        add_samples();
    }
};
