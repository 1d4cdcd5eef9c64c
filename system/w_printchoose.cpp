// Paper, copies and preview for the bill that a window prints.
#include "print/bill.h"
#include "print/papers.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include <QApplication>
#include <QCheckBox>
#include <QGroupBox>
#include <QSpinBox>

/// Its parameter names the window that prints; anything from a dot on is ignored.
class w_printchoose : public QDialog {
    Q_OBJECT
public:
    explicit w_printchoose(const QString &caller);
    void done(int result) override;

private:
    void confirm();

    const QString caller;
    QGroupBox gb_1{"打印格式"};
    QCheckBox cbx_1, cbx_2, cbx_3, cbx_4{"打印前预览(&V)"};
    QSpinBox em_copies;
    QPushButton cb_1{"打印(&P)"}, cb_2{"取消(&C)"};
};

static const register_dialog<w_printchoose> registered("w_printchoose");

w_printchoose::w_printchoose(const QString &caller)
    : QDialog(QApplication::activeWindow()), caller(caller.section('.', 0, 0))
{
    setWindowTitle("选择打印格式");
    const str_printparm last = str_printparm::last();
    auto *formats = new QVBoxLayout(&gb_1);
    int number = 0;
    for (QCheckBox *each : {&cbx_1, &cbx_2, &cbx_3}) {
        const QString paper = bill_papers()[number++];
        const print_setup setup = setup_of_format(paper);
        each->setText(QString("%1%2(&%3)").arg(setup.name, setup.sheet.landscape ? " 横向" : "").arg(number));
        each->setChecked(last.papers.contains(paper));
        formats->addWidget(each);
    }
    em_copies.setRange(1, 99);
    em_copies.setValue(last.copies);
    auto *copies = new QHBoxLayout;
    copies->addWidget(label_of(&em_copies, "份数(&N)"));
    copies->addWidget(&em_copies);
    copies->addSpacing(24);
    copies->addWidget(&cbx_4);
    auto *all = new QVBoxLayout(this);
    all->setSpacing(14);
    all->addWidget(&gb_1);
    all->addLayout(copies);
    all->addLayout(button_row({}, {&cb_1, &cb_2}));
    cb_1.setProperty("main", true);
    cb_1.setDefault(true);
    cb_1.setFocus();
    connect(&cb_1, &QPushButton::clicked, this, &w_printchoose::confirm);
    connect(&cb_2, &QPushButton::clicked, this, &QDialog::reject);
}

void w_printchoose::confirm()
{
    str_printparm choice{{}, em_copies.value(), cbx_4.isChecked()};
    int number = 0;
    for (const QCheckBox *each : {&cbx_1, &cbx_2, &cbx_3})
        if (const QString paper = bill_papers()[number++]; each->isChecked())
            choice.papers.append(paper);
    if (choice.papers.isEmpty())
        return message_box("", "请选择打印格式");
    choice.remember();
    accept();
}

// Prints once the chooser is out of sight, and before the window that opened it goes on.
void w_printchoose::done(int result)
{
    QDialog::done(result);
    if (auto *printing = dynamic_cast<prints_bill *>(find_window(caller)); printing && result == Accepted)
        printing->printa4();
}

#include "w_printchoose.moc"
