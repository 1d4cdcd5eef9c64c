#pragma once
// What a window asks to have printed.
#include <QString>

struct str_printparm {
    QString form;               // name of the definition that draws the bill
    QString bill;               // its number
};

extern str_printparm gstr_printparm;
extern QString gs_print_preview;            // "Y": preview first; anything else prints at once
