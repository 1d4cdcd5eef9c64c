#pragma once
// Titles and headings of several levels.
#include "runtime/datawindow/definition.h"

/// Makes one header of several, so that screen, paper and sheet need to know only one.
void stack_headers(design &whole);
