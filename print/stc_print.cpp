/*
 * Turns a caller's request into a paper and shows the rows on it in the preview. Whatever the
 * request leaves open or states wrongly falls back to the default paper.
 */
#include "print/stc_print.h"

#include "print/w_print_preview.h"
#include "runtime/window/dialogs.h"
#include <QPageSize>

static paper paper_of(const stc_print &request)
{
    paper sheet;
    if (!request.page_setup)
        return sheet;
    // From centimetres to millimetres: 1.5 becomes 15.
    sheet.margins = request.margins * 10;
    if (request.custom_paper) {
        if (accepts_width(request.custom_paper->width()) && accepts_height(request.custom_paper->height()))
            sheet.millimetres = *request.custom_paper * 10;
    } else if (const QPageSize::PageSizeId known = QPageSize::id(request.paper_size); known != QPageSize::Custom) {
        // Numbers that Qt doesn't know come back as Custom and leave the default size.
        sheet.millimetres = QPageSize::size(known, QPageSize::Millimeter);
    }
    return sheet;
}

void wf_buildpreview(const stc_print &request)
{
    const paper sheet = paper_of(request);
    print_setup setup(name_of_paper(sheet.millimetres));
    // Replaces the stored size and margins; the setup still supplies the printer.
    setup.sheet = sheet;
    w_print_preview preview({request.title, request.source_dw}, setup);
    run_dialog(preview);
}
