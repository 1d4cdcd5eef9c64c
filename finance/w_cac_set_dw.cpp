// The chosen account set's company name and logo, as they stand on printed bills, and two lines for sales bills.
#include "core/session/account_sets.h"
#include "core/session/session.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include <QDir>
#include <QFormLayout>
#include <QLineEdit>

class w_cac_set_dw : public window {
public:
    w_cac_set_dw() : window("帐套信息")
    {
        QLabel *title = title_label(gs_cac_name);
        picture.setFixedSize(200, 90);
        picture.setObjectName("quiet");
        picture.setAlignment(Qt::AlignLeft | Qt::AlignTop);

        auto *file = new QHBoxLayout;
        file->addWidget(&logopath);
        file->addWidget(button("选择图片(&P)...", [this] { choose_picture(); }));
        auto *fields = new QFormLayout;
        fields->addRow("单位名称", &dwmc);
        print_line1.setPlaceholderText("印在标题下左侧，例如地址");
        print_line2.setPlaceholderText("印在标题下右侧，例如电话");
        fields->addRow("销售单抬头左", &print_line1);
        fields->addRow("销售单抬头右", &print_line2);
        fields->addRow("LOGO图片", file);
        fields->addRow("", &picture);
        auto *rows = new QVBoxLayout(this);
        rows->addWidget(title);
        rows->addLayout(fields);
        rows->addStretch();
        const auto save_and_close = [this] {
            if (changed() && save())
                close();
        };
        rows->addLayout(
            button_row({}, {main_button("保存(&S)", save_and_close), button("关闭(&C)", [this] { close(); })}));
        connect(&logopath, &QLineEdit::textChanged, this, &w_cac_set_dw::show_picture);
    }

    QSize sizeHint() const override { return {560, 400}; }

    void load(const QString &) override
    {
        const company_details company = load_company_details();
        dwmc.setText(company.dwmc);
        print_line1.setText(company.print_line1);
        print_line2.setText(company.print_line2);
        logopath.setText(company.logopath);
        show_picture();
        stored = typed();
        dwmc.setFocus();
    }

    bool may_close() override
    {
        const answer given =
            changed() ? ask_before_closing("提示", "您所修改的信息尚未保存数据，是否保存?") : answer::no;
        return given == answer::no || (given == answer::yes && save());
    }

private:
    company_details typed() const { return {dwmc.text(), print_line1.text(), print_line2.text(), logopath.text()}; }
    bool changed() const { return typed() != stored; }

    bool save()
    {
        const bool saved = saves([this] { store_company_details(typed(), stored); });
        if (saved)
            stored = typed();
        return saved;
    }

    void choose_picture()
    {
        const QString path =
            choose_file_to_open("选择LOGO图片", "位图文件 (*.bmp);;JPEG (*.jpg *.jpeg);;GIF (*.gif);;PNG (*.png)");
        if (!path.isEmpty())
            logopath.setText(QDir::toNativeSeparators(path));
    }

    void show_picture()
    {
        const QPixmap image(logopath.text());
        if (image.isNull())
            picture.setText(logopath.text().isEmpty() ? "未设置图片" : "无法显示此图片");
        else
            picture.setPixmap(image.scaled(picture.size(), Qt::KeepAspectRatio, Qt::SmoothTransformation));
    }

    QLineEdit dwmc, print_line1, print_line2, logopath;
    QLabel picture;
    company_details stored;
};

static const register_window<w_cac_set_dw> registered("w_cac_set_dw");
