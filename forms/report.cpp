#include "forms/report.h"

#include "forms/gate.h"
#include "forms/report_window.h"
#include "runtime/window/dialogs.h"

chooser chooser_of::customers() { return {"khmc", "客户名称(&K)", names::customers}; }
chooser chooser_of::suppliers() { return {"khmc", "供货商(&K)", names::suppliers}; }
chooser chooser_of::warehouses() { return {"mdmc", "仓库(&K)", names::warehouses}; }
chooser chooser_of::categories() { return {"splb", "分类(&L)", names::categories}; }
chooser chooser_of::operators() { return {"empname", "操作员(&K)", names::operators}; }
chooser chooser_of::product_keyword() { return {"spmc", "商品名称(&N)", names::products, matching::keyword}; }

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

report_action open_as_in_menu(const char *class_name)
{
    return [=](report_window &) { enter(entrance_to(class_name).value()); };
}
