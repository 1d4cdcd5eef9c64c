#pragma once
// A window of the list_editor family, opened in a fresh account set.
#include "runtime/datawindow/datawindow.h"
#include "runtime/window/window.h"
#include "support/account_set.h"

class list_window_test : public account_set_test {
protected:
    static constexpr char unsaved_question[] = "您所修改的信息尚未保存数据，是否保存?";

    void open(const QString &class_name, const QString &parameter = {})
    {
        name = class_name;
        shown = open_window(class_name, parameter);
        QApplication::processEvents();
    }
    bool is_open() const { return find_window(name); }
    datawindow &list() { return *shown->findChild<datawindow *>(); }
    QString hint() { return shown->findChild<hint_line *>()->text(); }

    /// Presses the button with this letter, in the window that has the focus.
    void alt(char letter)
    {
        if (!QApplication::activeWindow()) // without a window manager, the please-wait window gives nothing back
            QApplication::setActiveWindow(shown);
        for (auto *button : QApplication::activeWindow()->findChildren<QAbstractButton *>()) {
            if (button->isVisible() && button->text().contains(QString("&") + letter)) {
                button->click();
                return QApplication::processEvents();
            }
        }
        FAIL() << "no button has the letter " << letter;
    }
    /// The account set's rows of a table, oldest first: a text a row, its columns parted by "|".
    static QStringList stored(const QString &table, const QString &columns)
    {
        QStringList rows;
        for (const record &row :
             SQLCA.all("SELECT " + columns + " FROM " + table + " WHERE cac_name = :cac_name ORDER BY id")) {
            QStringList cells;
            for (int column = 0; column < row.size(); ++column)
                cells.append(row[column].text());
            rows.append(cells.join('|'));
        }
        return rows;
    }

    QString name;
    QPointer<window> shown;
};
