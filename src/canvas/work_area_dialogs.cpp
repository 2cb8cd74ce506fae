#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/work_areas.h"
#include "geometry/orientation.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"
#include "ui/controls/canvas.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/unit_choice.h"

// ---- Place and size of the work area in use

static constexpr DialogLook size_look = {.position_key = "ArbeitsbereichDialog",
                                         .title = txt::arbeitsbereichsgroesse,
                                         .banner = txt::arbeitsbereich_32572,
                                         .help_page = "Arbeitsbereich_Größe_ändern.htm",
                                         .movie = "IM020701.SCM"};

static WorkArea& area_in_use()
{
    Document& document = g_open.document;
    return document.work_areas[document.labels[document.current_label].work_area_kind];
}

// False: it does not fit on the label, or an entry is no measure.
static bool take_size(HWND dialog, const MeasureFields& fields)
{
    constexpr int free_units = 2;
    int measures[4];
    for (int i = 0; i < 4; ++i) {
        const auto typed = fields.read(dialog, id_width + i, id_width + i < id_left ? 1 : 0);
        if (!typed)
            return false;
        measures[i] = rounded(*typed);
    }
    const auto [width, height, x, y] = measures;
    const View units = geo_unit_view(g_open.document, g_open.view.orientation);
    if (x + width > units.shown_width_px() - free_units || y + height > units.shown_height_px() - free_units) {
        ui_error(dialog, txt::passt_nicht_komplett_auf_die_11500);
        ui_focus(dialog, id_width);
        return false;
    }
    LabelChange change;
    WorkArea& area = area_in_use();
    area.x = static_cast<int16_t>(x), area.y = static_cast<int16_t>(y);
    area.width = static_cast<int16_t>(width), area.height = static_cast<int16_t>(height);
    geo_place_rotated(g_open.scene(), area);
    change.keep();
    return true;
}

static void set_up_size(HWND dialog)
{
    auto& fields = dialog_record<MeasureFields>(dialog);
    const WorkArea area = geo_as_seen(g_open.scene(), area_in_use());
    fields.set_up(dialog);
    fields.show(dialog, id_width, area.width);
    fields.show(dialog, id_height, area.height);
    fields.show(dialog, id_left, area.x);
    fields.show(dialog, id_top, area.y);
}

static void on_size_command(HWND dialog, int control, int notice)
{
    auto& fields = dialog_record<MeasureFields>(dialog);
    if (notice != BN_CLICKED || fields.choose_unit(dialog, control))
        return;
    if (control == IDCANCEL || (control == IDOK && take_size(dialog, fields)))
        EndDialog(dialog, 0);
}

void canvas_show_work_area_size_dialog(HWND owner)
{
    MeasureFields fields;
    run_dialog(owner, "ARBEITSIZEDLG", dialog_procedure<size_look, set_up_size, on_size_command>, &fields);
}

// ---- Which work area is in force

static constexpr DialogLook list_look = {.position_key = "ArbeitsbereichDialog",
                                         .title = txt::arbeitsbereich_32572,
                                         .banner = txt::arbeitsbereich_32572,
                                         .help_page = "Arbeitsbereich_de-_aktivieren.htm",
                                         .movie = "IM020703.SCM"};

static std::string measure(int units)
{
    const int unit = measure_unit == MeasureUnit::pixel  ? txt::pixel_32588
                     : measure_unit == MeasureUnit::inch ? txt::inch_32584
                                                         : txt::mm_32586;
    return ui_measure_text(units, measure_unit) + " " + ui_string(unit);
}

static std::string describe(int row, const WorkArea& area)
{
    return fill_in(
        "%d. %s   X: %s  Y: %s   %s %s  %s %s",
        {std::to_string(row + 1), ui_string(txt::arbeitsbereich_32572), measure(area.x), measure(area.y),
         ui_string(txt::breite_8310), measure(area.width), ui_string(txt::hoehe_31250), measure(area.height)});
}

static int chosen_row(HWND dialog)  // -1 = the whole label
{
    for (int row = 0; row < max_work_areas; ++row)
        if (ui_is_checked(dialog, id_first_area + row))
            return row;
    return -1;
}

static void fill_list(HWND dialog)
{
    const Document& document = g_open.document;
    for (int row = 0; row < max_work_areas; ++row) {
        ui_show(dialog, id_first_area + row, row < document.work_area_count);
        ui_set_text(dialog, id_first_area + row, describe(row, geo_as_seen(g_open.scene(), document.work_areas[row])));
    }
    const int in_use = document.labels[document.current_label].work_area_kind;
    const bool in_force = document.work_area() && in_use < document.work_area_count;
    CheckRadioButton(dialog, id_first_area, id_area_none, in_force ? id_first_area + in_use : id_area_none);
    ui_enable(dialog, id_area_delete, in_force);
}

static void switch_all_off(Document& document)
{
    for (LabelPosition& label : document.labels)
        label.work_area_in_force = false;
}

static void take_choice(int row)
{
    Document& document = g_open.document;
    LabelChange change;
    if (row < 0) {
        switch_all_off(document);
    } else {
        document.labels[document.current_label].work_area_kind = static_cast<int16_t>(row);
        document.labels[document.current_label].work_area_in_force = true;
    }
    change.keep();
}

static void delete_row(int row)
{
    Document& document = g_open.document;
    LabelChange change;
    switch_all_off(document);
    std::move(document.work_areas.begin() + row + 1, document.work_areas.end(), document.work_areas.begin() + row);
    document.work_areas.back() = {};
    --document.work_area_count;
    for (LabelPosition& label : document.labels)
        if (label.work_area_kind == row)
            label.work_area_kind = 0;
        else if (label.work_area_kind > row)
            --label.work_area_kind;
    change.keep();
}

static void on_list_command(HWND dialog, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    const int row = chosen_row(dialog);
    switch (control) {
    case IDOK:
        take_choice(row);
        [[fallthrough]];
    case IDCANCEL:
        EndDialog(dialog, 0);
        return;
    case id_area_delete:
        delete_row(row);
        fill_list(dialog);
        return ui_focus(dialog, id_area_none);
    default:
        ui_enable(dialog, id_area_delete, row >= 0);
    }
}

void canvas_show_work_area_activation_dialog(HWND owner)
{
    run_dialog(owner, "ARBEITSBEREICHDLG", dialog_procedure<list_look, fill_list, on_list_command>);
}
