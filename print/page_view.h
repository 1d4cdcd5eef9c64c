#pragma once
#include "runtime/datawindow/pages.h"
#include <QAbstractScrollArea>

/// Pages below each other, as they will come out of the printer.
class page_view : public QAbstractScrollArea {
    Q_OBJECT
public:
    static constexpr int least_zoom = 10, most_zoom = 400; // percent of the real size

    explicit page_view(QWidget *parent = nullptr);

    void set_pages(const pages *shown);  // stays on the same page
    int page() const { return current; } // from 1 on
    void go_to(int page);
    void turn(int pages) { go_to(current + pages); }
    bool shows_whole_page() const { return page_size().height() <= viewport()->height(); }

    int zoom() const { return percent; }
    void set_zoom(int percent);
    // After these two, the zoom follows the size of the window.
    void fit(); // whole pages
    void fit_width();

    bool has_rulers() const { return rulers; }
    void set_rulers(bool on);

signals:
    void page_changed();
    void zoom_changed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    QSize page_size() const { return sheets ? (sheets->size() * (percent / 100.0)).toSize() : QSize(); }
    int pitch() const;               // from one page to the next
    int edge() const;                // before the first one
    QPoint place_of(int page) const; // in the viewport
    void follow_room();
    void lay_out();
    void paint_rulers(QPainter &painter) const;

    const pages *sheets = nullptr;
    int current = 1, percent = 100;
    enum { fixed_zoom, whole_page, page_width } fits = whole_page;
    bool rulers = false, moving = false;
};
