// Opens every window on the story's books and writes a picture of each: gallery DIR [NAME[=PARAMETER]...]
// Further pages and views are NAME.2.png and so on; a window that makes new bills too shows a saved one in
// NAME.saved.png.
#include "controls_sheet.h"
#include "core/bills/bill_kind.h"
#include "core/directories/names.h"
#include "finance/application.h"
#include "finance/w_cac_set.h"
#include "forms/pick.h"
#include "new_company.h"
#include "print/bill.h"
#include "print/w_print_setup.h"
#include "runtime/window/dialogs.h"
#include "support/report_pages.h"
#include <QDir>
#include <QTabWidget>
#include <QTemporaryDir>

// The longest names that occur, to show what a column cuts off.
static constexpr char customer[] = "哈尔滨市道外区东风粮油批发市场", supplier[] = "北方农垦粮食集团第三分公司",
                      product[] = "东北珍珠米 五常产地 真空礼盒装 5kg";

// Where take_picture saves. main sets it before the first window is shown.
static QDir folder;

// The renames follow the story because they need its entries, and the barcodes follow the renames
// because they copy the product's row with its new name. Later steps find the customer and the
// product by the long names, so those must be in the books from here on. A product with id 7 gets
// the sptm 6901234567007.
static void enter_books()
{
    story::enter();
    story::enter_other_kinds();
    rename_entry(directory::party, "面馆", customer, rename_reach::everywhere);
    rename_entry(directory::party, "粮站", supplier, rename_reach::everywhere);
    rename_entry(directory::product, "大米", product, rename_reach::everywhere);
    SQLCA.execute("UPDATE account_sets SET dwmc = '李家屯粮油购销有限责任公司'");
    SQLCA.execute("INSERT INTO barcode (cac_name, idbh, sptm, spmc, splb, spdw, spjj) "
                  "SELECT cac_name, id, 6901234567000 + id, spmc, splb, spdw, spjj FROM product");
}

// Runs after enter_books, since the recipe and one repair are stored under the long names given
// there. Joining account_sets with the literal rows enters them once for each account set. The
// char(10) puts a line break into the second memo, and the NULL shows a repair that has no quote
// yet.
static void enter_recipe_memos_and_repairs()
{
    SQLCA.execute("INSERT INTO recipe_line (cac_name, spmcfl, idbh, spmc, splb, spdw, spjj, sl) "
                  "SELECT cac_name, ?, id, spmc, splb, spdw, spjj, iif(spmc = '稻谷', 1.43, 0.1) FROM product "
                  "WHERE spmc IN ('稻谷', '编织袋')",
                  product);
    SQLCA.execute("INSERT INTO memo (cac_name, idbh, rq, demo) SELECT cac_name, column1, column2, column3 "
                  "FROM account_sets, (VALUES (1, '2026-11-03 08:30:00', '二号库屋顶漏雨，已联系维修。'), "
                  "(2, '2026-11-20 16:05:00', '月底盘点：' || char(10) || '先盘一号库，再盘二号库。'))");
    SQLCA.execute("INSERT INTO repair (cac_name, rq, khmc, tel, item, fault, quote) "
                  "SELECT cac_name, '2026-11-21 09:00:00', column1, column2, column3, column4, column5 "
                  "FROM account_sets, (VALUES (?, '0451-88886666', '小型磨面机', '轴承异响，出粉不匀', 1260), "
                  "('王农户', '13900001111', '电子台秤', '不归零', NULL))",
                  customer);
}

// The two windows of recipes are empty until a product is chosen.
static void choose_recipe(const QWidget &shown)
{
    // Looks among the window's own children, so that a list nested deeper, such as one inside a
    // grid, isn't taken for the choice of the product.
    auto *products = shown.findChild<drop_down *>(QString(), Qt::FindDirectChildrenOnly);
    products->setCurrentText(product);
    // The signal is sent by hand, to tell the window of the choice as if a user had made it.
    emit products->committed(product, false);
}

static void take_picture(QWidget &shown, const QString &name)
{
    if (name == "w_commod_struct" || name == "w_query_struct")
        choose_recipe(shown);
    // Lets the pending layout and the effects of the choice above settle before the window is
    // drawn.
    QApplication::processEvents();
    shown.grab().save(folder.filePath(name + ".png"));
}

/// The parameter with which a window changes something that is saved; "" for a window that has none.
static QString saved_record(const QString &window)
{
    // The first bill, in order of bh, whose kind is edited in this window. Rows whose bh begins
    // with 期初 are left out.
    for (const record &bill : SQLCA.all("SELECT types, bh FROM bill WHERE bh NOT LIKE '期初%' ORDER BY bh"))
        if (const bill_kind *kind = find_kind(bill[0].text(), bill[1].text()); kind && window == kind->edit_window)
            return bill[1].text();
    // The whole map is built whichever window is asked for, so both at(0) need their name in the
    // books even when the window is another one. A window that isn't listed gets an empty string
    // from value.
    const QMap<QString, QString> others{{"w_finance_income", story::bill(16)},
                                        {"w_finance_outlay", story::bill(11)},
                                        {"w_account_inout", story::bill(15)},
                                        {"w_sptm_temp", product},
                                        {"w_client_edit", entries_named(directory::party, customer).at(0).text()},
                                        {"w_product_edit", entries_named(directory::product, product).at(0).text()}};
    return others.value(window);
}

// True where the window makes no sense without a saved record: w_sptm_temp, and the edit window of
// a kind whose new bills are made in another window. A window that does both for its kinds gives
// false.
static bool only_edits(const QString &window)
{
    return window == "w_sptm_temp" || std::ranges::any_of(registered_kinds(), [&](const bill_kind *kind) {
               return window == kind->edit_window && window != kind->new_window;
           });
}

static void show_window(const QString &name, const QString &parameter, const QString &picture)
{
    window *shown = open_window(name, parameter);
    // Ends the whole run, so a misspelt name on the command line can't pass as a picture that is
    // merely absent.
    if (!shown)
        qFatal("no window is named %s", qPrintable(name));
    shown->resize(shown->sizeHint()); // the screen of a picture has no edges
    take_picture(*shown, picture);
    // The page at index 0 is already in the picture above, so the loop starts at 1 and numbers
    // from 2. Three tabs give NAME.png, NAME.2.png and NAME.3.png.
    if (auto *pages = shown->findChild<QTabWidget *>()) {
        for (int page = 1; page < pages->count(); ++page) {
            pages->setCurrentIndex(page);
            take_picture(*shown, QString("%1.%2").arg(picture).arg(page + 1));
        }
    }
    delete shown; // closing would ask about unsaved input
}

// Takes one picture or two. For w_sptm_temp there is a saved record but nothing new to make, so
// the record is shown under the plain name. A window with no saved record is shown empty. Where
// both exist, the empty window gets the plain name and the record gets the ending .saved.
static void show_new_and_saved(const QString &name)
{
    const QString saved = saved_record(name);
    show_window(name, only_edits(name) ? saved : "", name);
    if (!saved.isEmpty() && !only_edits(name))
        show_window(name, saved, name + ".saved");
}

static void show_report(const QString &name)
{
    // Made at the first call, when the books are already filled, and kept for the reports that
    // follow.
    static const std::vector<listed_page> pages = all_report_pages(story::all_days);
    for (const listed_page &page : pages) {
        if (page.window != name)
            continue;
        report_window &shown = page.open(story::all_days);
        page.query(shown);
        shown.resize(shown.sizeHint());
        take_picture(shown, page.name());
        // Ends this page's window before the next one opens, so the reference shown must not be
        // used after it.
        close_reports();
    }
}

// The answer to dialogs during the gallery: draws the dialog instead of waiting for a person, then
// rejects it, so that the code that opened it goes on as after a cancel. The file takes the object
// name, or the class name where there is none.
static int show_dialog(QDialog &dialog)
{
    dialog.show();
    take_picture(dialog, dialog.objectName().isEmpty() ? dialog.metaObject()->className() : dialog.objectName());
    return QDialog::Rejected;
}

static void show_preview()
{
    // Remembered before print_bill is called, so that printing finds these settings. The mid(1, 1)
    // is a list of just the second bill paper.
    str_printparm{bill_papers().mid(1, 1), 1, true}.remember();
    print_bill(saved_record("w_ware_sales_modify"));
}

static void show_print_setup()
{
    w_print_setup setup(print_setup("A4"), 1);
    run_dialog(setup);
}

// What the frame shows before a set is chosen.
static void show_account_sets()
{
    w_cac_set sets;
    sets.resize(1000, 594);
    sets.show();
    take_picture(sets, "w_cac_set");
}

// What can't be opened by its name alone.
static const QMap<QString, std::function<void()>> unregistered{
    {"w_product_pick", [] { pick_product(""); }},
    {"w_client_pick", [] { pick_client(""); }},
    {"w_barcode_pick", [] { pick_barcode("小麦"); }},
    {"w_stock_lookup", [] { pick_warehouse("小麦"); }},
    {"w_sale_price_history", [] { pick_sale_price("小麦"); }},
    {"w_cost_history", [] { pick_purchase_price("小麦"); }},
    {"w_client_history", [] { show_client_history(customer); }},
    {"w_print_preview", show_preview},
    {"w_print_setup", show_print_setup},
    {"w_cac_set", show_account_sets},
    {"controls", show_controls_sheet},
};

// The order of the tests decides. Names in unregistered come first, as the other ways can't open
// them. Dialogs come before the test for '=' and get their parameter themselves. A report given
// with a parameter is shown as a plain window, without going through its pages. Only the first '='
// splits, so NAME=a=b has the parameter a=b, and NAME= asks for the window with an empty one.
static void show(const QString &entry)
{
    const QString name = entry.section('=', 0, 0), parameter = entry.section('=', 1);
    if (unregistered.contains(name))
        unregistered[name]();
    else if (registered_dialogs().contains(name))
        open_dialog(name, parameter);
    else if (entry.contains('='))
        show_window(name, parameter, name);
    else if (registered_reports().contains(name))
        show_report(name);
    else
        show_new_and_saved(name);
}

int main(int argc, char **argv)
{
    finance application(argc, argv);
    const QTemporaryDir data;
    // The books lie in a temporary folder that is removed at the end, so no run depends on what
    // another one left.
    open_new_company(data.path());
    enter_books();
    enter_recipe_memos_and_repairs();
    folder.setPath(argc > 1 ? argv[1] : ".");
    folder.mkpath(".");
    // Has to be set before the first show, because dialogs get their picture through it.
    dialog_answerer = show_dialog;
    const QStringList asked = application.arguments().mid(2);
    for (const QString &entry :
         asked.isEmpty() ? registered_windows() + registered_dialogs() + unregistered.keys() : asked)
        show(entry);
}
