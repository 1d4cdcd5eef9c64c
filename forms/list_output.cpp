#include "forms/list_output.h"

#include "core/session/account_sets.h"
#include "core/session/session.h"
#include "print/w_print_preview.h"
#include "runtime/window/dialogs.h"
#include "xls/export/n_cst_dw2excel.h"

// clang-format off
static definition_builder form_around_list(const char *name)
{
    return form(name)
        .in(band_kind::header, 66)
        .put("dwmc", "", {0, 0, 703, 18}).align(Qt::AlignHCenter)
        .put("title", "", {0, 18, 703, 26}).size(15).bold().align(Qt::AlignHCenter)
        .put("period", "", {0, 46, 500, 16}).size(9)
        .put("printed", "", {503, 46, 200, 16}).size(9).align(Qt::AlignRight)
        .in(band_kind::footer, 20)
        .result("page", "'第' + page() + '页/共' + pagecount() + '页'", {0, 4, 703, 16}).size(9).align(Qt::AlignHCenter);
}

static const definition list_form = form_around_list("dw_print_list");
static const definition empty_list_form = form_around_list("dw_print_list.empty")
    .in(band_kind::summary, 36)
    .put("nothing_found", nothing_found_text, {0, 16, 703, 18}).align(Qt::AlignHCenter);
// clang-format on

static QString paper_setting(const datastore &shown) { return "lists/" + shown.shown().name; }

// Each list keeps its paper. At first that is A4, in landscape if the list would shrink too much otherwise.
print_setup setup_of_list(const datastore &shown)
{
    if (const std::optional<print_setup> kept = print_setup::kept_for(paper_setting(shown)))
        return *kept;
    print_setup setup("A4");
    const double room =
        (turned(setup.sheet).width() - setup.sheet.margins.left() - setup.sheet.margins.right()) * 96 / 25.4;
    setup.sheet.landscape = ruler(shown).width() > room * 1.2;
    return setup;
}

static QString made_by()
{
    return QString("制表：%1  %2").arg(gstr_login.operator_name, QDate::currentDate().toString(Qt::ISODate));
}

void preview_list(const datastore &shown, const QString &title, const QString &period, bool may_export)
{
    datastore form(shown.row_count() > 0 ? list_form : empty_list_form);
    form.set_caption("dwmc", load_company_details().dwmc);
    form.set_caption("title", title);
    form.set_caption("period", period);
    form.set_caption("printed", made_by());
    w_print_preview preview({title, shown, &form}, setup_of_list(shown));
    QObject::connect(&preview, &w_print_preview::setup_changed,
                     [&](const print_setup &setup) { setup.keep_for(paper_setting(shown)); });
    preview.cb_excel.setVisible(may_export);
    QObject::connect(&preview.cb_excel, &QPushButton::clicked, [&] { export_with_heading(shown, title, period); });
    run_dialog(preview);
}

void export_to_excel(const datastore &shown, const QString &title, const QStringList &above)
{
    const QString path = choose_file_to_save("请选择输出到文件名:", "Excel Files (*.xls)", "xls",
                                             QString(title).replace('/', '-') + ".xls", false);
    if (path.isEmpty())
        return;
    n_cst_dw2excel converter;
    converter.of_set_paper(setup_of_list(shown).sheet);
    converter.of_set_title(above.isEmpty() || shown.row_count() > 0 ? above : above + QStringList(nothing_found_text));
    converter.of_export(shown, path);
}

void export_with_heading(const datastore &shown, const QString &title, const QString &period)
{
    QStringList above{title, period, (load_company_details().dwmc + "　" + made_by()).trimmed()};
    above.removeAll("");
    export_to_excel(shown, title, above);
}
