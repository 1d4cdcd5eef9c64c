// Changes the password of an operator who knows the old one.
#include "core/session/operators.h"
#include "core/session/password.h"
#include "core/session/session.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include <QComboBox>
#include <QFormLayout>
#include <QLineEdit>

class w_password : public window {
public:
    w_password() : window("密码设置")
    {
        for (QLineEdit *field : {&sle_1, &sle_2, &sle_3})
            field->setEchoMode(QLineEdit::Password);
        auto *fields = new QFormLayout;
        fields->addRow("操作员", &ddlb_1);
        fields->addRow("原密码", &sle_1);
        fields->addRow("新密码", &sle_2);
        fields->addRow("确认新密码", &sle_3);
        auto *rows = new QVBoxLayout(this);
        rows->setSpacing(18);
        rows->addLayout(fields);
        rows->addLayout(
            button_row({}, {main_button("确定(&O)", [this] { change(); }), button("取消(&C)", [this] { close(); })}));
        rows->setSizeConstraint(QLayout::SetFixedSize);
    }

    void load(const QString &) override
    {
        // The operator's own name comes first, and is offered even before a set is chosen.
        ddlb_1.addItems(colleagues_of(gstr_login.operator_name));
        sle_1.setFocus();
    }

private:
    void change()
    {
        const QString name = ddlb_1.currentText();
        const bool known = is_without_password(name) ? sle_1.text().isEmpty() : check_password(name, sle_1.text());
        if (!known) {
            message_box("错误信息", "原有密码不正确!", message_icon::stop);
            start_over();
        } else if (sle_2.text() != sle_3.text()) {
            message_box("", "新密码检验不匹配!");
            start_over();
        } else if (saves([&] { set_password(name, sle_2.text()); })) {
            message_box("", "密码修改成功!");
            close();
        }
    }

    void start_over()
    {
        for (QLineEdit *field : {&sle_1, &sle_2, &sle_3})
            field->clear();
        sle_1.setFocus();
    }

    QComboBox ddlb_1;
    QLineEdit sle_1, sle_2, sle_3; // old, new, new again
};

static const register_window<w_password> registered("w_password");
