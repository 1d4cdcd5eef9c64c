// Every DataWindow definition of the program, against the schema.
#include "runtime/datawindow/datastore.h"
#include "support/account_set.h"

namespace {

using definitions = account_set_test;

void compile(const QString &text, const datastore &rows)
{
    // Properties without an expression hold an empty text and are passed over, so callers need not
    // test for one.
    if (!text.isEmpty())
        expression(text, rows);
}

void check(const object &entry, const datastore &rows)
{
    SCOPED_TRACE(entry.name.toStdString());
    QStringList columns = entry.arguments;
    if (entry.kind == object_kind::column)
        columns.append(entry.name);
    for (const QString &column : columns)
        EXPECT_GE(rows.column(column), 0) << "no column " << column.toStdString();

    // The text of an object that is not computed is no expression, for a report it names a
    // definition, so an empty text is passed instead.
    compile(entry.kind == object_kind::computed ? entry.text : QString(), rows);
    compile(entry.visible.by_row, rows);
    compile(entry.locked, rows);
    for (const auto &[trait, text] : entry.traits_by_row)
        compile(text, rows);

    if (entry.kind == object_kind::report) {
        EXPECT_TRUE(definition::all().contains(entry.text));
    }
    if (!entry.list.isEmpty()) {
        // ASSERT leaves this function, so an unknown list is not opened below; the caller goes on
        // with the next object.
        ASSERT_TRUE(definition::all().contains(entry.list));
        datastore offered(entry.list);
        offered.retrieve_with(entry.list_arguments);
        EXPECT_GE(offered.column(entry.list_column), 0);
    }
}

void check(const definition &shown)
{
    SCOPED_TRACE(shown.name.toStdString());
    const datastore rows(shown); // prepares the query
    for (const band &each : shown.bands) {
        compile(each.background.by_row, rows);
        for (const object &entry : each.objects)
            check(entry, rows);
    }
    for (const group &each : shown.groups)
        for (const QString &column : each.columns)
            EXPECT_GE(rows.column(column), 0) << "no column " << column.toStdString();
    if (!shown.update_table.isEmpty()) {
        // The id is looked for in the rows as well as in the table, as a save needs it on both
        // sides.
        EXPECT_GE(rows.column("id"), 0) << "rows are saved by id";
        // Preparing is enough: an unknown table, or one without id, is refused there, and no row
        // is read.
        SQLCA.prepared("SELECT id FROM " + shown.update_table);
    }
}

TEST_F(definitions, name_only_what_exists)
{
    // Without this the loop below would pass just as well over a nearly empty set.
    ASSERT_TRUE(definition::all().contains("w_cac_set.dw_1")) << "the libraries of windows are loaded";
    for (const definition *shown : definition::all()) {
        if (!shown->name.startsWith("test_")) { // those bring their own tables
            // An exception fails this definition by name, and the loop goes on to the next.
            EXPECT_NO_THROW(check(*shown)) << shown->name.toStdString();
        }
    }
}

}
