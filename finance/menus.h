#pragma once
// What the main menu and the navigation panel offer.
#include <QString>
#include <functional>
#include <vector>

/// An item opens a window behind its right, does something by itself, or heads further items.
struct menu_item {
    menu_item(const char *caption, const char *window, const char *symbol = "", const char *picture = "",
              const char *description = "")
        : caption(caption), window(window), symbol(symbol), picture(picture), description(description)
    {
    }
    menu_item(const char *caption, std::vector<menu_item> items) : caption(caption), items(std::move(items)) {}
    menu_item(const char *caption, void (*action)()) : caption(caption), action(action) {}

    /// The name of the function in a refusal, where this item calls it otherwise than the others.
    menu_item refused_as(const char *name) const;
    menu_item with_picture(const char *name) const;
    menu_item without_set() const; // opens its window also before an account set is chosen
    menu_item hidden() const;
    bool is_separator() const { return caption == "-"; }
    void pick() const;

    QString caption;
    const char *window = "";
    const char *symbol = "";  // one character, drawn on the tile where the picture is missing
    const char *picture = ""; // a file in the picture folder
    const char *description = "";
    const char *function = nullptr;
    bool visible = true, asks_for_set = true;
    void (*action)() = nullptr;
    std::vector<menu_item> items;
};

const std::vector<menu_item> &m_main();          // the menu bar
const std::vector<menu_item> &m_module_system(); // the navigation panel: categories with their items

/// Opens a window by its class name, with the navigation panel's fixed parameter.
void of_openwindow(const QString &class_name);
