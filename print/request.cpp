/*
 * Defines the globals that hold a print request; they start empty.
 */
#include "print/request.h"

str_printparm gstr_printparm;
QString gs_print_preview;
