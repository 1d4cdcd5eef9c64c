#pragma once
class QApplication;

inline constexpr char program_title[] = "粮食购销存管理系统";

/// Name, font, look and order of texts: the same for the program, its tests and its tools.
void prepare_application(QApplication &application);
