#pragma once

/// Opens the window with the help pages.
void show_help();
