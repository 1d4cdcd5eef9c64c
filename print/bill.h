#pragma once
// Bills on their forms. A window that saves or lists bills lets the operator choose the paper with
//   open_dialog("w_printchoose", class_name())
// which then has the window print.
#include <QStringList>

/// A window that prints the bill it shows, or the one selected in its list.
class prints_bill {
public:
    virtual ~prints_bill() = default;
    virtual void printa4() = 0; // usually print_bill(number)
};

/// What the operator chose in the print-format chooser. Papers and copies are offered again for the next bill.
struct str_printparm {
    QStringList papers;
    int copies;
    bool preview; // else the bill goes to the printer at once

    static str_printparm last();
    void remember() const;
};

/// Prints a stored bill of any kind as the operator chose last. Where that can't be, he is told why and
/// gets the preview.
void print_bill(const QString &number);
