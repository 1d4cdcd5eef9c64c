// The login: an operator's name and his password.
#include "core/session/operators.h"
#include "core/session/password.h"
#include "core/session/session.h"
#include "finance/application.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/keys.h"
#include "runtime/window/window.h"
#include <QComboBox>
#include <QFormLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QSettings>

class w_login : public window {
public:
    w_login() : window("登录")
    {
        sle_2.setEchoMode(QLineEdit::Password);

        auto *fields = new QFormLayout;
        fields->addRow("操作员", &ddlb_2);
        fields->addRow("口令", &sle_2);
        auto *rows = new QVBoxLayout(this);
        rows->setSpacing(18);
        rows->addLayout(program_heading());
        rows->addLayout(fields);
        rows->addLayout(
            button_row({}, {main_button("登录(&L)", [this] { log_in(); }), button("取消(&C)", [this] { close(); })}));
        rows->setSizeConstraint(QLayout::SetFixedSize);
    }

    void load(const QString &) override
    {
        // The operator who logged in last comes first.
        ddlb_2.addItems(all_operators(QSettings().value(last_operator).toString()));
        sle_2.setFocus();
    }

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        if (is_enter(*event) && sle_2.hasFocus())
            log_in();
        else
            window::keyPressEvent(event);
    }

private:
    static constexpr char last_operator[] = "login/operator";

    void log_in()
    {
        const QString name = ddlb_2.currentText(), typed = sle_2.text();
        if (name.isEmpty())
            return;
        if (!check_password(name, typed)) {
            sle_2.clear();
            message_box("提示", "输入口令有误,不能进入系统!");
            sle_2.setFocus();
            return;
        }
        if (typed.isEmpty())
            message_box("提示", "您尚未设置用户登录口令，请尽快设置！");
        gstr_login = {number_of_operator(name), name};
        QSettings().setValue(last_operator, name);
        open_window("w_main");
        close();
    }

    QComboBox ddlb_2;
    QLineEdit sle_2;
};

static const register_window<w_login> registered("w_login");
