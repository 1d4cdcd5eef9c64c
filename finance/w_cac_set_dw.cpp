// The chosen account set's company name and logo, as they stand on printed bills.
#include "core/session/session.h"
#include "runtime/database/transaction.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include <QDir>
#include <QFormLayout>
#include <QLineEdit>
#include <QPushButton>

class w_cac_set_dw : public window {
public:
    w_cac_set_dw() : window("帐套信息")
    {
        auto *title = new QLabel(gs_cac_name);
        title->setObjectName("title");
        auto *choose = new QPushButton("选择图片(&P)...");
        auto *cb_1 = new QPushButton("保存(&S)"), *cb_2 = new QPushButton("关闭(&C)");
        cb_1->setProperty("main", true);
        picture.setFixedSize(200, 90);
        picture.setObjectName("quiet");
        picture.setAlignment(Qt::AlignLeft | Qt::AlignTop);

        auto *file = new QHBoxLayout;
        file->setSpacing(8);
        file->addWidget(&logopath);
        file->addWidget(choose);
        auto *fields = new QFormLayout;
        fields->setHorizontalSpacing(12);
        fields->setVerticalSpacing(10);
        fields->addRow("单位名称", &dwmc);
        fields->addRow("LOGO图片", file);
        fields->addRow("", &picture);
        auto *buttons = new QHBoxLayout;
        buttons->addStretch();
        buttons->addWidget(cb_1);
        buttons->addWidget(cb_2);
        auto *rows = new QVBoxLayout(this);
        rows->setContentsMargins(18, 18, 18, 18);
        rows->setSpacing(14);
        rows->addWidget(title);
        rows->addLayout(fields);
        rows->addStretch();
        rows->addLayout(buttons);

        connect(&logopath, &QLineEdit::textChanged, this, &w_cac_set_dw::show_picture);
        connect(choose, &QPushButton::clicked, this, [this] {
            const QString path = choose_file_to_open("选择LOGO图片", "位图文件 (*.bmp);;JPEG (*.jpg *.jpeg);;GIF (*.gif);;PNG (*.png)");
            if (!path.isEmpty())
                logopath.setText(QDir::toNativeSeparators(path));
        });
        connect(cb_1, &QPushButton::clicked, this, [this] {
            if (changed() && save())
                close();
        });
        connect(cb_2, &QPushButton::clicked, this, &w_cac_set_dw::close);
    }

    QSize sizeHint() const override { return {560, 320}; }

    void load(const QString &) override
    {
        const auto row = SQLCA.first("SELECT dwmc, logopath FROM account_sets WHERE cac_name = :cac_name");
        dwmc.setText((*row)[0].text());
        logopath.setText((*row)[1].text());
        show_picture();
        mark_saved();
        dwmc.setFocus();
    }

    bool may_close() override
    {
        return !changed() || !ask("提示", "您所修改的信息尚未保存数据，是否保存?") || save();
    }

private:
    bool changed() const { return dwmc.isModified() || logopath.text() != stored_path; }

    void mark_saved()
    {
        dwmc.setModified(false);
        stored_path = logopath.text();
    }

    bool save()
    {
        try {
            SQLCA.execute("UPDATE account_sets SET dwmc = ?, logopath = ? WHERE cac_name = :cac_name", dwmc.text(), logopath.text());
        } catch (const database_error &) {
            message_box("错误", "保存失败!", message_icon::stop);
            return false;
        }
        mark_saved();
        return true;
    }

    void show_picture()
    {
        const QPixmap image(logopath.text());
        if (image.isNull())
            picture.setText(logopath.text().isEmpty() ? "未设置图片" : "无法显示此图片");
        else
            picture.setPixmap(image.scaled(picture.size(), Qt::KeepAspectRatio, Qt::SmoothTransformation));
    }

    QLineEdit dwmc, logopath;
    QLabel picture;
    QString stored_path;
};

static const register_window<w_cac_set_dw> registered("w_cac_set_dw");
