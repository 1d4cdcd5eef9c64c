#pragma once
// The check boxes of all rights and options of an operator, in their groups.
#include "core/session/session.h"
#include <QCheckBox>
#include <QGridLayout>

class right_boxes : public QGridLayout {
public:
    right_boxes();

    void show(const str_user &rights, bool changeable);
    void set_all(bool on);
    bool is_changed() const; // since show()
    /// These rights with the marks that the operator has changed since show().
    str_user applied_to(str_user rights) const;

private:
    std::array<QCheckBox *, right_count> cbx{}; // in the order of `right`
    str_user shown;
};
