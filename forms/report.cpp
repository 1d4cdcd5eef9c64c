#include "forms/report.h"

#include "forms/choices.h"
#include "forms/report_window.h"
#include "runtime/window/dialogs.h"

name_source names_of(const char *definition_name, const char *column, std::vector<value> arguments)
{
    return [=] {
        QStringList all = names_in(definition_name, column, arguments);
        all.removeAll("");
        return all;
    };
}

name_source fixed_names(const QStringList &names)
{
    return [names] { return names; };
}

QStringList names::customers() { return names_of("dw_clientml_flag", "khmc", {"客户"})(); }
QStringList names::suppliers() { return names_of("dw_clientml_flag", "khmc", {"供货商"})(); }
QStringList names::products() { return names_of("dw_ware_stock_spmc", "spmc")(); }
QStringList names::warehouses() { return names_of("dw_mdmc", "mdmc")(); }
QStringList names::categories() { return names_of("dw_splb", "splb")(); }
QStringList names::operators() { return names_of("dw_emp_zt", "empname")(); }

void query_at_once(report_window &shown) { shown.query(); }

report_action offer_to_hide_zero(const char *column, const char *question)
{
    return [=](report_window &shown) {
        if (ask("提示", question, message_icon::exclamation))
            shown.narrow(QString(column) + " <> 0");
    };
}

report_action open_detail(const char *class_name, const QStringList &columns, const arguments &more)
{
    return [=](report_window &shown) {
        arguments keys = shown.period_arguments();
        keys.insert(shown.current(columns));
        keys.insert(more);
        open_window(class_name, as_parameter(keys));
    };
}

report_action open_day(const char *class_name)
{
    return [=](report_window &shown) { open_window(class_name, as_parameter(shown.current({"rq"}))); };
}
