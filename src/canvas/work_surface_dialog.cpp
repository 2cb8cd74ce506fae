#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/work_areas.h"
#include "render/sheet_picture.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"
#include "ui/controls/canvas.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/painted_control.h"
#include "ui/unit_choice.h"

static constexpr auto controls =
    std::to_array<DialogControl>({{id_standard, txt::hiermit_setzen_sie_die_werte_zurueck}});
static constexpr DialogLook look = {.position_key = "ArbeitvDialog",
                                    .title = txt::arbeitsflaeche_vergroessern,
                                    .banner = txt::vergroessern,
                                    .help_page = "Arbeitsfläche_vergrößern.htm",
                                    .movie = "IM060604.SCM",
                                    .controls = controls};

// As far as the next label leaves room, so that neither prints on the other
static double proposed_margin(int labels, double pitch_mm, double size_mm)
{
    constexpr double usual = 100;  // label units
    const double gap = mm_to_units(pitch_mm - size_mm);
    return labels > 1 && gap >= 0 ? gap / 2 : usual;
}

namespace {
struct Margins {
    double across, down;  // label units
};
}  // namespace

static Margins shown_margins(const SheetFormat& format)
{
    if (format.surface_margin_x > 0 || format.surface_margin_y > 0)
        return {mm_to_units(format.surface_margin_x), mm_to_units(format.surface_margin_y)};
    return {proposed_margin(format.columns, format.pitch_x, format.label_width),
            proposed_margin(format.rows, format.pitch_y, format.label_height)};
}

// Width and height as they are seen, from those of the unturned label and the other way round
static Margins turned(Margins margins)
{
    return g_open.view.is_upright() ? margins : Margins{margins.down, margins.across};
}

static void draw_sheet(HDC dc, const RECT& area)
{
    const SheetFormat& format = g_open.document.format;
    ovl_draw_format_preview(dc, format, ovl_fit_sheet(format, area, g_open.view.orientation));
}

constexpr double largest_surface = INT16_MAX;  // label units, as places of elements are kept

static bool enlarge(HWND dialog, const MeasureFields& fields)
{
    const SheetFormat& format = g_open.document.format;
    const Margins label = turned({mm_to_units(format.label_width), mm_to_units(format.label_height)});
    const auto across = fields.read(dialog, id_surface_width, 0, largest_surface - label.across);
    const auto down = across ? fields.read(dialog, id_surface_height, 0, largest_surface - label.down) : std::nullopt;
    if (!down)
        return false;
    LabelChange change;
    const Margins margins = turned({*across, *down});
    canvas_set_work_surface_margins(g_open.document, margins.across, margins.down, ui_is_checked(dialog, id_in_force));
    change.keep();
    g_document_events.layout();
    return true;
}

static void show_margins(HWND dialog, Margins margins)
{
    auto& fields = dialog_record<MeasureFields>(dialog);
    fields.show(dialog, id_surface_width, margins.across);
    fields.show(dialog, id_surface_height, margins.down);
}

static void set_up(HWND dialog)
{
    const Document& document = g_open.document;
    for (const int field : {id_surface_width, id_surface_height})
        ui_attach_numeric_edit(dialog, field, {.with_arrows = true, .highest = 999});
    show_margins(dialog, turned(shown_margins(document.format)));
    dialog_record<MeasureFields>(dialog).set_up(dialog);
    ui_set_painter(GetDlgItem(dialog, id_surface_preview), draw_sheet);
    ui_set_checked(dialog, id_in_force, document.work_area() && document.format.surface_margin_x > 0);
}

static void on_command(HWND dialog, int control, int notice)
{
    auto& fields = dialog_record<MeasureFields>(dialog);
    if (notice != BN_CLICKED || fields.choose_unit(dialog, control))
        return;
    if (control == id_standard)
        show_margins(dialog, {0, 0});
    else if (control == IDCANCEL || (control == IDOK && enlarge(dialog, fields)))
        EndDialog(dialog, 0);
}

void canvas_show_enlarge_work_surface_dialog(HWND owner)
{
    MeasureFields fields;
    run_dialog(owner, "ARBEITFLVERG", dialog_procedure<look, set_up, on_command>, &fields);
}
