#include "finance/help.h"

#include "runtime/window/controls.h"
#include "runtime/window/window.h"
#include <QScrollBar>
#include <QTextBrowser>

class w_help : public window {
public:
    w_help() : window("操作帮助")
    {
        auto *page = new QTextBrowser;
        page->document()->setDocumentMargin(18);
        page->setSource(QUrl("qrc:/help/index.html"));
        const auto show_contents = [page] {
            page->verticalScrollBar()->setValue(0);
            page->setFocus();
        };
        auto *rows = new QVBoxLayout(this);
        rows->addWidget(page);
        rows->addLayout(button_row({button("目录(&I)", show_contents)}, {button("关闭(&C)", [this] { close(); })}));
    }
    QSize sizeHint() const override { return {760, 620}; }
};

static const register_window<w_help> registered("w_help");

void show_help() { open_window("w_help"); }
