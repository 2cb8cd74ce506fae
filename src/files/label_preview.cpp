#include "files/label_preview.h"

#include <algorithm>

#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "render/sheet_contents.h"
#include "render/sheet_picture.h"
#include "support/gdi.h"
#include "ui/painted_control.h"
#include "ui/wait_cursor.h"

PreviewedFile file_read_preview(const std::string& path)
{
    if (path.empty())
        return nullptr;
    const WaitCursor wait;
    LabelFile file = doc_read_label_file(path);
    if (!file)
        return nullptr;
    doc_complete_file(file, path);
    return std::make_shared<const Document>(std::move(file.document));
}

// One label as large as the area allows
static SheetView fit_label(const Document& document, int label, const RECT& area)
{
    SheetView view = {{0, 0}, 100, document.orientation};
    const RECT measured = ovl_get_label_rect(view, document.format, label);
    view.px_per_mm *= std::min(static_cast<double>(width_of(area)) / std::max(width_of(measured), 1),
                               static_cast<double>(height_of(area)) / std::max(height_of(measured), 1));
    const RECT place = ovl_get_label_rect(view, document.format, label);
    view.origin = {area.left + (width_of(area) - width_of(place)) / 2 - place.left,
                   area.top + (height_of(area) - height_of(place)) / 2 - place.top};
    return view;
}

static void draw_outline(HDC dc, int brush, const auto& draw)
{
    const Selected with_brush(dc, GetStockObject(brush)), with_pen(dc, GetStockObject(BLACK_PEN));
    draw();
}

static void draw_label_on_paper(HDC dc, const Document& document, int label, const SheetView& view)
{
    const auto outline = [&] { draw_label_outline(dc, document.format, view, label); };
    draw_outline(dc, WHITE_BRUSH, outline);
    draw_label_contents(dc, document, label, view, View::preview);
    draw_outline(dc, NULL_BRUSH, outline);  // a background has covered it
}

static void draw_sheet(HDC dc, const Document& document, const RECT& area)
{
    const SheetView view = ovl_fit_sheet(document.format, area, document.orientation);
    ovl_draw_format_preview(dc, document.format, view);
    for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
        if (doc_is_printed(document, label)) {
            draw_label_contents(dc, document, label, view, View::preview);
            draw_outline(dc, NULL_BRUSH, [&] { draw_label_outline(dc, document.format, view, label); });
        }
    for (int part = 0; part < static_cast<int>(document.parts.size()); ++part)
        if (!document.parts[part].empty()) {
            draw_part_contents(dc, document, part, view, View::preview);
            draw_outline(dc, NULL_BRUSH, [&] { draw_part_outline(dc, document.format, view, part); });
        }
}

void file_draw_preview(HDC dc, const Document& document, int label, const RECT& area)
{
    if (label == whole_sheet)
        draw_sheet(dc, document, area);
    else
        draw_label_on_paper(dc, document, label, fit_label(document, label, area));
}

void file_show_preview(HWND control, PreviewedFile file, int label)
{
    ui_set_painter(control, [=](HDC dc, const RECT& area) {
        FrameRect(dc, &area, GetSysColorBrush(COLOR_BTNSHADOW));
        if (!file)
            return;
        RECT inner = area;
        InflateRect(&inner, -6, -6);
        file_draw_preview(dc, *file, label, inner);
    });
}

void file_show_preview(HWND control, const std::string& path)
{
    file_show_preview(control, file_read_preview(path), doc_is_single_label_file(path) ? 0 : whole_sheet);
}
