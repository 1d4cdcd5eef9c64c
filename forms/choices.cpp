#include "forms/choices.h"

#include "runtime/datawindow/datawindow.h"

QStringList names_in(const QString &definition_name, const char *column, const std::vector<value> &arguments)
{
    datastore rows(definition_name);
    QStringList all;
    for (int row = 0, count = rows.retrieve_with(arguments); row < count; ++row)
        all.append(rows.text(row, column));
    all.removeAll("");
    return all;
}

name_source fixed_names(const QStringList &names)
{
    return [names] { return names; };
}

QStringList names::parties() { return names_in("dw_clientml", "khmc"); }
QStringList names::parties_of_kind(const QString &flag) { return names_in("dw_clientml_flag", "khmc", {flag}); }
QStringList names::customers() { return parties_of_kind("客户"); }
QStringList names::suppliers() { return parties_of_kind("供货商"); }
QStringList names::products() { return names_in("dw_ware_stock_spmc", "spmc"); }
QStringList names::warehouses() { return names_in("dw_mdmc", "mdmc"); }
QStringList names::categories() { return names_in("dw_splb", "splb"); }
QStringList names::units() { return names_in("dw_ggdw", "ggdw"); }
QStringList names::colours() { return names_in("dw_spys", "spys"); }
QStringList names::accounts() { return names_in("dw_itemmode_temp", "itemmc"); }
QStringList names::operators() { return names_in("dw_emp_zt", "empname"); }

void offer_products_of(datawindow &grid, const QString &category)
{
    grid.list("spmc").filter(category.isEmpty() || category == "--" ? "" : "splb = " + quoted(category));
}
