#pragma once
class QApplication;

/// Name, font, look and order of texts: the same for the program, its tests and its tools.
void prepare_application(QApplication &application);
