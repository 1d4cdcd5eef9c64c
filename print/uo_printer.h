#pragma once
// What the system knows about its printers.
#include <QStringList>
#include <optional>

struct print_setup;

struct uo_printer {
    /// The system's printers, or those of the stand-in.
    static uo_printer installed();
    static std::optional<uo_printer> stand_in;

    /// These two tell the operator when they fail.
    QStringList of_getprinterlist() const;
    QString of_getdefaultprinter() const;

    QStringList names;
    QString default_name;
};

/// Shows the system's print dialog. Printer and copies confirmed there go into the setup; nothing is printed.
void of_printerproperties(print_setup &setup);
