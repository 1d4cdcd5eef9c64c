/*
 * Scales a window's controls, placed by hand for one size, to the size it has now. It multiplies
 * the geometry they have at the moment, so they must still stand as placed for the reference: a
 * second call would scale them again.
 */
#include "print/f_autosize.h"

#include <algorithm>

static bool is_scaled(const QWidget &control)
{
    constexpr const char *kinds[] = {"QLabel",    "QAbstractButton", "QLineEdit",      "QSpinBox",
                                     "QComboBox", "QGroupBox",       "QDoubleSpinBox", "datawindow"};
    return !control.isWindow() && std::ranges::any_of(kinds, [&](const char *kind) { return control.inherits(kind); });
}

void f_autosize(QWidget &shown, QSize reference)
{
    if (reference.isEmpty())
        return;
    // Shown 1200 wide against a reference of 800, a length of 100 becomes 150; fractions are cut
    // off.
    const auto across = [&](int length) { return int(shown.width() * (double(length) / reference.width())); };
    const auto down = [&](int length) { return int(shown.height() * (double(length) / reference.height())); };
    for (QWidget *control : shown.findChildren<QWidget *>(Qt::FindDirectChildrenOnly))
        if (is_scaled(*control))
            control->setGeometry(across(control->x()), down(control->y()), across(control->width()),
                                 down(control->height()));
}
