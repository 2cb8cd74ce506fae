#include "print/sheet_drawer.h"

#include "doc/document_operations.h"
#include "overlays/cut_marks.h"
#include "render/sheet_contents.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "ui/painting.h"

static double bottom_margin_mm(const SheetFormat& format)
{
    return format.sheet_height - format.top_offset - (format.rows - 1) * format.pitch_y - format.label_height;
}

std::string prt_description_line(const Document& document, const std::string& file_name)
{
    constexpr size_t date_item = 2, file_item = 5;
    constexpr double least_margin_mm = 15;
    const Description& description = document.description;
    const bool with_date = description.print_items[date_item], with_file = description.print_items[file_item];
    if ((!with_date && !with_file) || bottom_margin_mm(document.format) <= least_margin_mm)
        return {};

    std::string line = " ";
    if (with_date)
        line += "Datum: " + doc_today() + "    ";
    if (with_file)
        line += "Dateiname: " + file_name + "    ";
    return line;
}

void prt_print_description_line(HDC dc, const Document& sheet, const SheetView& paper, const std::string& line)
{
    if (line.empty())
        return;
    constexpr double font_units = 12, from_left_mm = 12;
    const SheetFormat& format = sheet.format;
    const double top_mm =
        sheet.description.print_footer ? format.sheet_height - bottom_margin_mm(format) / 2 : format.top_offset / 3;
    const SavedDc saved(dc);
    const UniqueFont font =
        ui_create_font("Arial", -std::max(cut(units_to_mm(font_units) * paper.px_per_mm), 1), FW_NORMAL);
    const Selected selected(dc, font.get());
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, 0);
    TextOutA(dc, paper.origin.x + cut(from_left_mm * paper.px_per_mm), paper.origin.y + cut(top_mm * paper.px_per_mm),
             line.c_str(), static_cast<int>(line.size()));
}

bool SheetChoice::prints(const Document& sheet, int label) const
{
    return holds(labels, label) && doc_is_printed(sheet, label);
}

bool prt_draw_sheet(HDC dc, const Document& sheet, const SheetView& paper, const SheetChoice& choice,
                    View::Target target, const std::function<bool()>& go_on)
{
    const auto may_go_on = [&] { return !go_on || go_on(); };
    const int labels = std::min(sheet.format.label_count(), static_cast<int>(sheet.labels.size()));
    for (int label = 0; label < labels; ++label) {
        if (!choice.prints(sheet, label))
            continue;
        draw_label_contents(dc, sheet, label, paper, target, choice.filled_in_only);
        if (!may_go_on())
            return false;
    }
    if (choice.cut_marks)
        draw_cut_marks(dc, sheet.format, paper);
    for (int part = 0; part < static_cast<int>(sheet.parts.size()); ++part) {
        if (sheet.parts[part].empty() || !SheetChoice::holds(choice.parts, part))
            continue;
        draw_part_contents(dc, sheet, part, paper, target, choice.filled_in_only);
        if (!may_go_on())
            return false;
    }
    return true;
}

bool prt_draw_page(HDC dc, const PaperSide& page, const SheetView& paper, SheetChoice choice, View::Target target,
                   const std::function<bool()>& go_on)
{
    prt_print_description_line(dc, page.sheets.front(), paper, page.description);
    for (const Document& sheet : page.sheets) {
        if (!prt_draw_sheet(dc, sheet, paper, choice, target, go_on))
            return false;
        choice.cut_marks = false;  // once is enough
    }
    return true;
}
