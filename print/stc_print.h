#pragma once
// The preview of any rows, on a paper that the caller may state.
#include "runtime/datawindow/datastore.h"
#include <QMarginsF>

struct stc_print {
    const datastore &source_dw;
    QString title;
    bool page_setup = false;            // without it the fields below are not read: the usual paper and margins hold
    int paper_size = 0;                 // as printer drivers number papers: 9 is A4, 11 A5; 0 is the usual paper
    std::optional<QSizeF> custom_paper; // centimetres; holds over paper_size
    QMarginsF margins;                  // centimetres
};

/// A custom paper that no printer takes is refused with a message, and the usual one is shown.
void wf_buildpreview(const stc_print &request);
