#pragma once

/// Opens the help pages in the desktop's browser.
void show_help();
