#pragma once
// How the program looks.
class QApplication;

inline constexpr char program_title[] = "粮食购销存管理系统";

/// Name, language, font and style: the same for the program, its tests and its tools.
void prepare_application(QApplication &application);
