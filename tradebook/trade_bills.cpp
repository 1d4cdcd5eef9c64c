// Purchases, sales and returns: new bills and saved ones.
#include "forms/bill_window.h"

static const struct register_trade_bills {
    register_trade_bills()
    {
        for (const bill_kind *kind : kinds::all)
            for (const char *name : {kind->new_window, kind->edit_window})
                register_window_class(name, [kind] { return new bill_window(*kind); });
    }
} registered;
