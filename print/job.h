#pragma once
// Pages on their way to a printer or into a PDF file.
#include "print/papers.h"

class QPrinter;

/// Prints the chosen pages, or tells the operator why not. False unless all were printed.
bool print_pages(const pages &sheets, const print_setup &how, const QString &title, int current_page = 1);

/// Stands in for the printers where it is set: gets each job before it starts and leads it elsewhere, such as into a
/// file.
extern std::function<void(QPrinter &)> printer_stand_in;

/// Asks for the file, which stays as it was when writing fails. False without a new file.
bool save_pdf(const pages &sheets, const print_setup &how, const QString &title, int current_page = 1);
