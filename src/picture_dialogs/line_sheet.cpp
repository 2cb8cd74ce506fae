#include "picture_dialogs/line_sheet.h"

#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "picture_dialogs/line_sheet_pages.h"
#include "picture_dialogs/shape_style.h"
#include "strings_main.h"
#include "ui/property_sheet.h"

void shape_show_line_sheet(HWND owner, int command)
{
    LineSheet sheet = {.has_selection = !g_open.selection.empty()};
    const std::optional<int> preset = preset_of_command(command);
    sheet.form = form_of_command(command).value_or(sheet.form);
    sheet.preset = preset.value_or(sheet.preset);
    const bool starts_with_polygons =
        sheet.has_selection ? shape_targets()[0]->kind == ElementKind::polygon : preset.has_value();

    constexpr SheetPage pages[] = {{"LINENEU", txt::linie_kreis_rechteck, LinePageProc},
                                   {"POLYGONNEU", txt::polygon, PolygonPageProc}};
    const ElementRecord next_before = g_next_shape;
    LabelChange change;
    if (run_sheet(owner, txt::linie_32815, pages, starts_with_polygons, true, &sheet) <= 0)
        g_next_shape = next_before;
    else if (sheet.has_selection)
        change.keep();
    else
        canvas_set_tool({sheet.tool, g_next_shape});
}
