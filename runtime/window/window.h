#pragma once
// Windows are classes that register themselves; others open them by name.
#include <QLabel>
#include <QPointer>
#include <QTimer>
#include <QWidget>
#include <functional>

/// A top-level window. There is one of each class: opening it again brings it to the front, and with
/// another parameter loads that, after the window's own question about unsaved changes.
class window : public QWidget {
    Q_OBJECT
public:
    explicit window(const QString &title);

    /// Runs at each opening: the parameter is a bill's number, a mode, or "". It may close() the window.
    virtual void load(const QString &parameter) { Q_UNUSED(parameter) }
    /// Runs in place of load() when the window is open with this parameter already.
    virtual void reopen(const QString &parameter) { Q_UNUSED(parameter) }
    /// The question about unsaved changes; false keeps the window open.
    virtual bool may_close() { return true; }

    /// Takes whatever is typed and not yet left; false when a field refuses it. Saves and queries begin with it;
    /// before may_close() it has run already.
    bool take_typed();

    const QString &class_name() const { return registered_name; }
    bool is_closing() const { return closing; } // its closing question stands, or the save that it led to runs

    /// The main window, which the others belong to.
    inline static QPointer<window> frame;
    /// The one that was opened since the last click, or null.
    inline static QPointer<window> opened;

protected:
    /// Call it on moving on to a new record, so that opening the window with the old parameter loads that again.
    void forget_parameter() { parameter.clear(); }

    void closeEvent(QCloseEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override; // Enter walks the fields, Escape closes

private:
    friend window *open_window(const QString &, const QString &);
    void pass_by_enter(); // to the next field
    QString registered_name, parameter;
    bool closing = false;
    /// What was entered just now, and the field that Enter led to: Escape takes the operator back from there.
    QPointer<QWidget> entered, reached;
};

/// Opens a window by its class name. Null for a name that nobody registered, or when the window closed at once.
window *open_window(const QString &class_name, const QString &parameter = {});
/// The open window of a class, or null.
window *find_window(const QString &class_name);
QList<window *> open_windows();
QStringList registered_windows();
/// Closes all but this one and the frame, each with its own question; false at the first that stays open.
bool close_other_windows(const window &kept);

/// Centres a window on the screen. open_window() does so by itself.
void f_windowcenter(QWidget &shown);

/// An empty function unregisters the name.
void register_window_class(const QString &class_name, std::function<window *()> make);

/// static const register_window<w_login> registered("w_login");
template<class W>
struct register_window {
    explicit register_window(const char *class_name)
    {
        register_window_class(class_name, [] { return new W; });
    }
};

/// One line that says what the focused field wants, blinking between two colours.
class hint_line : public QLabel {
    Q_OBJECT
    Q_PROPERTY(bool lit MEMBER lit) // the style sheet's colours follow it
public:
    explicit hint_line(const QString &text = {});

    void show_refusal(const QString &why);
    void withdraw_refusal();

private:
    QString refusal, before_refusal;
    bool lit = true;
    QTimer blinking;
};
