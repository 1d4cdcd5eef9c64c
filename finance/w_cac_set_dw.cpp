// The chosen account set's company name and logo, as they stand on printed bills.
#include "core/session/session.h"
#include "runtime/database/transaction.h"
#include "runtime/window/buttons.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include <QDir>
#include <QFormLayout>
#include <QLineEdit>

class w_cac_set_dw : public window {
public:
    w_cac_set_dw() : window("帐套信息")
    {
        auto *title = new QLabel(gs_cac_name);
        title->setObjectName("title");
        picture.setFixedSize(200, 90);
        picture.setObjectName("quiet");
        picture.setAlignment(Qt::AlignLeft | Qt::AlignTop);

        auto *file = new QHBoxLayout;
        file->addWidget(&logopath);
        file->addWidget(button("选择图片(&P)...", [this] { choose_picture(); }));
        auto *fields = new QFormLayout;
        fields->addRow("单位名称", &dwmc);
        fields->addRow("LOGO图片", file);
        fields->addRow("", &picture);
        auto *rows = new QVBoxLayout(this);
        rows->addWidget(title);
        rows->addLayout(fields);
        rows->addStretch();
        rows->addLayout(button_row({}, {main_button("保存(&S)", [this] { if (changed() && save()) close(); }),
                                        button("关闭(&C)", [this] { close(); })}));
        connect(&logopath, &QLineEdit::textChanged, this, &w_cac_set_dw::show_picture);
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

    void choose_picture()
    {
        const QString path = choose_file_to_open("选择LOGO图片", "位图文件 (*.bmp);;JPEG (*.jpg *.jpeg);;GIF (*.gif);;PNG (*.png)");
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

    QLineEdit dwmc, logopath;
    QLabel picture;
    QString stored_path;
};

static const register_window<w_cac_set_dw> registered("w_cac_set_dw");
