// Opens every window with the sample company and writes a picture of each: gallery DIR [NAME[=PARAMETER]...]
#include "controls_sheet.h"
#include "core/bills/bill_kind.h"
#include "finance/application.h"
#include "finance/w_cac_set.h"
#include "forms/pick.h"
#include "print/bill.h"
#include "print/w_print_setup.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include "sample_company.h"
#include <QDir>
#include <QTabWidget>
#include <QTemporaryDir>

/// For a window that changes a saved bill: the first of its kind.
static QString saved_bill(const QString &window)
{
    for (const bill_kind *kind : registered_kinds())
        if (window == kind->edit_window && window != kind->new_window)
            return SQLCA.get("SELECT min(bh) FROM bill WHERE types = ?", kind->types).text();
    return {};
}

int main(int argc, char **argv)
{
    finance application(argc, argv);
    const QTemporaryDir data;
    open_sample_company(data.path());

    const QDir folder(argc > 1 ? argv[1] : ".");
    folder.mkpath(".");
    dialog_answerer = [&](QDialog &dialog) {
        dialog.show();
        QApplication::processEvents();
        const QString name = dialog.objectName().isEmpty() ? dialog.metaObject()->className() : dialog.objectName();
        dialog.grab().save(folder.filePath(name + ".png"));
        return int(QDialog::Rejected);
    };
    // Dialogs that windows open with more than a name.
    const QMap<QString, std::function<void()>> lists{
        {"w_product_pick", [] { pick_product(""); }},
        {"w_client_pick", [] { pick_client(""); }},
        {"w_barcode_pick", [] { pick_barcode("小麦 二等"); }},
        {"w_stock_lookup", [] { pick_warehouse("小麦 二等"); }},
        {"w_sale_price_history", [] { pick_sale_price("小麦 二等"); }},
        {"w_cost_history", [] { pick_purchase_price("小麦 二等"); }},
        {"w_client_history", [] { show_client_history("李家屯粮油店"); }},
        {"w_print_preview",
         [] {
             str_printparm{bill_papers().mid(1, 1), 1, true}.remember();
             print_bill(saved_bill("w_ware_sales_modify"));
         }},
        {"controls", show_controls_sheet},
        {"w_print_setup",
         [] {
             w_print_setup setup(print_setup("A4"), 1);
             run_dialog(setup);
         }},
    };
    const QStringList asked = application.arguments().mid(2);
    if (asked.isEmpty() || asked.contains("w_main")) {
        // What the frame shows before a set is chosen.
        w_cac_set sets;
        sets.resize(1000, 594);
        sets.show();
        QApplication::processEvents();
        sets.grab().save(folder.filePath("w_cac_set.png"));
    }
    for (const QString &entry : asked.isEmpty() ? registered_windows() + registered_dialogs() + lists.keys() : asked) {
        const QString name = entry.section('=', 0, 0);
        if (lists.contains(name)) {
            lists[name]();
            continue;
        }
        if (registered_dialogs().contains(name)) {
            open_dialog(name, entry.section('=', 1));
            continue;
        }
        window *shown = open_window(name, entry.contains('=') ? entry.section('=', 1) : saved_bill(name));
        if (!shown)
            qFatal("no window is named %s", qPrintable(name));
        shown->resize(shown->sizeHint()); // the screen of a picture has no edges
        QApplication::processEvents();
        shown->grab().save(folder.filePath(name + ".png"));
        if (auto *pages = shown->findChild<QTabWidget *>()) {
            for (int page = 1; page < pages->count(); ++page) {
                pages->setCurrentIndex(page);
                shown->grab().save(folder.filePath(QString("%1.%2.png").arg(name).arg(page + 1)));
            }
        }
        shown->hide();
    }
    // Windows and their questions about unsaved input end with the process.
    fflush(nullptr);
    std::quick_exit(0);
}
