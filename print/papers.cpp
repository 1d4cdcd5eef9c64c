/*
 * Knows the papers on offer and keeps the operator's settings for them in QSettings. Settings lie
 * on two levels: under "papers/" a paper has its printer, margins and, if custom, its size; under
 * a caller's key, a list or bill format has its choice of paper, direction and printer. A
 * print_setup starts from the first level, and kept_for() then lays the second over it. The file
 * also checks custom sizes and turns a page choice into page numbers.
 */
#include "print/papers.h"

#include "print/uo_printer.h"
#include "runtime/window/dialogs.h"
#include <QSettings>

namespace {

struct known_paper {
    const char *name;
    QSizeF millimetres;
    QMarginsF margins; // left, top, right, bottom
};

// Continuous paper is 9.5 inches wide with half an inch of holes on either side, and is torn into
// 11 inches, a half or a third of that.
constexpr QMarginsF beside_holes{14, 5, 14, 5};
// The order matters: the first paper replaces unknown names, the first three are the bill formats,
// and the custom one stands last. Positions here must equal those in paper_names(), which the
// constructor uses as index.
const known_paper papers[] = {
    {"A4", {210, 297}, {12, 12, 12, 12}},
    {"241 × 140 mm 二等分", {241.3, 139.7}, beside_holes},
    {"241 × 93 mm 三等分", {241.3, 93.14}, beside_holes},
    {"241 × 280 mm 整张", {241.3, 279.4}, beside_holes},
    {"A5", {148, 210}, {10, 10, 10, 10}},
    {"B5", {182, 257}, {10, 10, 10, 10}},
    {custom_paper, {210, 140}, {10, 5, 10, 5}},
};

QString place_of(const QString &paper_name) { return "papers/" + paper_name + '/'; }

}

const QStringList &paper_names()
{
    static const QStringList names = [] {
        QStringList all;
        for (const known_paper &each : papers)
            all.append(each.name);
        return all;
    }();
    return names;
}

// Compares upright sizes: 210 × 297 is A4, while 297 × 210 counts as custom.
QString name_of_paper(QSizeF millimetres)
{
    for (const known_paper &each : papers)
        if (each.millimetres == millimetres)
            return each.name;
    return custom_paper;
}

// Both limits are allowed values. The message names the side and its upper limit, so callers just
// have to stop on false.
static bool accepts_length(const char *side, double centimetres, double most)
{
    if (centimetres >= 1.27 && centimetres <= most)
        return true;
    message_box("提示", QString("自定义纸张的%1尺寸不对，应在『1.27cm-%2cm』之间！ ").arg(side).arg(most));
    return false;
}

bool accepts_width(double centimetres) { return accepts_length("宽度", centimetres, 41.91); }

bool accepts_height(double centimetres) { return accepts_length("高度", centimetres, 231.19); }

const QStringList &bill_papers()
{
    static const QStringList names = paper_names().first(3);
    return names;
}

// Before the operator has kept anything, the format's name serves as the name of its paper.
print_setup setup_of_format(const QString &format)
{
    const std::optional<print_setup> kept = print_setup::kept_for("formats/" + format);
    return kept ? *kept : print_setup(format);
}

void keep_for_format(const QString &format, const print_setup &setup) { setup.keep_for("formats/" + format); }

// The name is settled first, because the settings are looked up under it. An unknown one becomes
// the first paper, so the index below is valid.
print_setup::print_setup(const QString &paper_name)
    : name(paper_names().contains(paper_name) ? paper_name : papers[0].name)
{
    const known_paper &known = papers[paper_names().indexOf(name)];
    const QSettings settings;
    sheet.millimetres =
        name == custom_paper ? settings.value(place_of(name) + "size", known.millimetres).toSizeF() : known.millimetres;
    const QVariantList sides = settings.value(place_of(name) + "margins").toList();
    // Margins count when four are stored; otherwise the paper's own hold.
    sheet.margins = sides.size() == 4
                        ? QMarginsF(sides[0].toDouble(), sides[1].toDouble(), sides[2].toDouble(), sides[3].toDouble())
                        : known.margins;
    // The printer stored for this paper comes first, then the system's default, then the first one
    // installed. With none of them it stays empty.
    printer = settings.value(place_of(name) + "printer").toString();
    if (printer.isEmpty()) {
        const uo_printer installed = uo_printer::installed();
        printer = installed.default_name.isEmpty() ? installed.names.value(0) : installed.default_name;
    }
}

void print_setup::remember() const
{
    QSettings settings;
    settings.setValue(place_of(name) + "printer", printer);
    settings.setValue(place_of(name) + "margins", QVariantList{sheet.margins.left(), sheet.margins.top(),
                                                               sheet.margins.right(), sheet.margins.bottom()});
    // Other papers take their size from the table, so storing it would have no effect.
    if (name == custom_paper)
        settings.setValue(place_of(name) + "size", sheet.millimetres);
}

// The paper's entry tells whether anything was kept, so keep_for() must write it. Margins, copies
// and page choice are not part of this level: margins come from the paper, the others start at
// their defaults.
std::optional<print_setup> print_setup::kept_for(const QString &key)
{
    const QSettings settings;
    if (!settings.contains(key + "/paper"))
        return {};
    print_setup kept(settings.value(key + "/paper").toString());
    if (kept.name == custom_paper)
        kept.sheet.millimetres = settings.value(key + "/size", kept.sheet.millimetres).toSizeF();
    kept.sheet.landscape = settings.value(key + "/landscape").toBool();
    // An empty entry doesn't hide the printer that the constructor found.
    if (const QString own = settings.value(key + "/printer").toString(); !own.isEmpty())
        kept.printer = own;
    return kept;
}

void print_setup::keep_for(const QString &key) const
{
    QSettings settings;
    settings.setValue(key + "/paper", name);
    settings.setValue(key + "/size", sheet.millimetres);
    settings.setValue(key + "/landscape", sheet.landscape);
    settings.setValue(key + "/printer", printer);
}

QList<int> page_choice::among(int count, int current) const
{
    // A set, so that overlapping items such as "1-3,2" give a page once.
    QSet<int> wanted;
    if (which == shown)
        wanted.insert(current);
    // Chinese input gives "，" and "－" as easily as their plain forms.
    for (const QString &item :
         which == typed ? QString(range).replace("，", ",").replace("－", "-").split(',') : QStringList()) {
        // Text that is no number becomes 0 and selects nothing, as do "-3", "3-" and "5-2". With 5
        // pages, "2-9" gives 2 to 5.
        const int first = item.section('-', 0, 0).trimmed().toInt();
        const int last = item.contains('-') ? item.section('-', 1, 1).trimmed().toInt() : first;
        for (int page = std::max(first, 1); first > 0 && page <= std::min(last, count); ++page)
            wanted.insert(page);
    }
    QList<int> chosen;
    // Running through the document's pages gives ascending order and drops a current page outside
    // it. The sides narrow the choice further: "1-3,5" with odd pages leaves 1, 3 and 5.
    for (int page = 1; page <= count; ++page)
        if ((which == all || wanted.contains(page)) && (sides == every || (page % 2 == 1) == (sides == odd)))
            chosen.append(page);
    return chosen;
}
