#pragma once
#include <windows.h>

#include <optional>
#include <vector>

#include "doc/document.h"
#include "formats/printer_margins.h"
#include "overlays/sheet_rules.h"

// Small pictures of a sheet for lists and dialogs: the paper, its holes, the labels in their shape and the parts.

enum class LabelMark { none, filled, chosen };  // holds elements; is to be printed
constexpr COLORREF chosen_label_color = RGB(243, 156, 18), filled_label_color = RGB(253, 232, 200);

struct SheetPicture {
    std::vector<LabelMark> labels = {}, parts = {};  // by position; those beyond the end are plain
    PrinterMargins margins = {};                     // 0 = not shown
    bool cut_marks = false;
};

void ovl_draw_format_preview(HDC dc, const SheetFormat& format, const SheetView& view,
                             const SheetPicture& picture = {});
// The way a sheet lies in the printer: its outline in the preview area and an arrow in feed direction.
enum class SheetPlacement { left, right, centred };
void ovl_draw_preview_frame(HDC dc, const RECT& area, const SheetFormat& format, bool turned, SheetPlacement placement);

// The open sheet in dialogs where its labels are marked. It lies there as on the work surface, so that the user finds
// them again. Small squares beside its rows and above its columns stand for all labels of the line.
struct LabelLine {
    int first, step, count;
};
SheetView ovl_fit_map(const Document& document, const RECT& area);
void ovl_draw_map(HDC dc, const SheetFormat& format, const SheetView& view, const SheetPicture& picture);
std::optional<LabelLine> ovl_line_at(const SheetFormat& format, const SheetView& view, POINT point);

// The line that shows where the top of a label or sheet lies when it is seen turned. Gives where it begins.
POINT draw_top_edge(HDC dc, const RECT& area, int orientation, COLORREF color);
void draw_top_of_sheet(HDC dc, const SheetFormat& format, const SheetView& view, COLORREF color, int beside_px = 0);

// What these are made of. Outlines take pen and brush of the device context.
void draw_sheet_paper(HDC dc, const SheetFormat& format, const SheetView& view);  // with the holes of continuous paper
void draw_label_outline(HDC dc, const SheetFormat& format, const SheetView& view, int label);
void draw_part_outline(HDC dc, const SheetFormat& format, const SheetView& view, int part);
