#include "format_dialogs/own_measure_fields.h"

#include <algorithm>
#include <iterator>

#include "render/sheet_picture.h"
#include "strings_main.h"
#include "support/text.h"
#include "ui/controls/own_formats.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/painted_control.h"

static constexpr int controls[own_measure_count] = {id_own_sheet_width,  id_own_sheet_height,   id_own_label_width,
                                                    id_own_label_height, id_own_inner_diameter, id_own_left_offset,
                                                    id_own_top_offset,   id_own_columns,        id_own_rows,
                                                    id_own_gap_x,        id_own_gap_y};

static double unit_size(int measure, MeasureUnit unit)
{
    constexpr double mm_per_inch = 25.4;
    return unit == MeasureUnit::inch && !is_count(measure) ? mm_per_inch : 1;
}

static double read_measure(HWND dialog, int measure, MeasureUnit unit)  // -1 = none yet
{
    if (is_count(measure))
        return ui_typed_number(dialog, controls[measure]).value_or(-1);
    return ui_typed_decimal(dialog, controls[measure], unit_size(measure, unit)).value_or(-1);
}

static void show_measure(HWND dialog, int measure, double value, MeasureUnit unit)
{
    if (value < 0)
        return ui_set_text(dialog, controls[measure], "");
    const double size = unit_size(measure, unit);
    ui_set_decimal(dialog, controls[measure], value, is_count(measure) ? 0 : size > 1 ? 3 : 2, size);
}

// ---- Round labels

static void show_shape(HWND dialog, const OwnMeasures& measures)
{
    const bool is_ring = measures.shape_code == shape_ring;
    ui_set_checked(dialog, id_round, measures.is_round());
    ui_set_checked(dialog, id_ring, is_ring);
    ui_enable(dialog, id_ring, measures.is_round());
    ui_enable(dialog, controls[own_inner_diameter], is_ring);
}

static int clicked_shape(HWND dialog, int control)
{
    if (control == id_ring)
        return ui_is_checked(dialog, id_ring) ? shape_ring : shape_round;
    return ui_is_checked(dialog, id_round) ? shape_round : shape_rectangle;
}

// ---- The picture

static void repaint_picture(HWND dialog) { ui_repaint(dialog, id_format_picture); }

static void attach_picture(HWND dialog, const OwnFormatFields& fields)
{
    ui_set_painter(GetDlgItem(dialog, id_format_picture), [&fields](HDC dc, const RECT& area) {
        ovl_draw_format_preview(dc, fields.format, ovl_fit_sheet(fields.format, area),
                                {.margins = fields.shown_margins});
    });
}

// Labels that leave their sheet are shown as well, so that the user sees what is wrong.
static void take_measures(HWND dialog, OwnFormatFields& fields)
{
    OwnMeasures shown = fields.measures;
    for (int i = 0; i < own_measure_count; ++i)
        shown[i] = std::max(shown[i], is_count(i) ? 1.0 : 0.0);
    if (shown[own_sheet_width] < 1 || shown[own_sheet_height] < 1 || fmt_has_too_many_labels(shown))
        return;
    fmt_set_own_measures(fields.format, shown);
    repaint_picture(dialog);
}

// ---- For the dialogs

void fmt_show_own_fields(HWND dialog, OwnFormatFields& fields)
{
    fields.filling = true;
    for (int i = 0; i < own_measure_count; ++i)
        show_measure(dialog, i, fields.measures[i], fields.unit);
    CheckRadioButton(dialog, id_mm, id_inch, fields.unit == MeasureUnit::inch ? id_inch : id_mm);
    for (const int unit_label : {id_first_unit, id_second_unit, id_third_unit})
        ui_set_text(dialog, unit_label, fields.unit == MeasureUnit::inch ? txt::inch_32584 : txt::mm_32586);
    show_shape(dialog, fields.measures);
    fields.filling = false;
}

void fmt_set_up_own_fields(HWND dialog, OwnFormatFields& fields)
{
    for (int i = 0; i < own_measure_count; ++i)
        if (GetDlgItem(dialog, controls[i]))
            ui_attach_numeric_edit(dialog, controls[i], {.most_characters = is_count(i) ? 4 : 8});
    attach_picture(dialog, fields);
    fmt_show_own_fields(dialog, fields);
}

bool fmt_follow_own_fields(HWND dialog, OwnFormatFields& fields, int control, int code)
{
    const auto field = std::find(std::begin(controls), std::end(controls), control);
    if (field != std::end(controls)) {
        if (code != EN_CHANGE || fields.filling)
            return false;
        const int measure = static_cast<int>(field - controls);
        fields.measures[measure] = read_measure(dialog, measure, fields.unit);
    } else if (control == id_round || control == id_ring) {
        fields.measures.shape_code = clicked_shape(dialog, control);
        show_shape(dialog, fields.measures);
    } else if (control == id_mm || control == id_inch) {
        fields.unit = control == id_inch ? MeasureUnit::inch : MeasureUnit::mm;
        fmt_show_own_fields(dialog, fields);
        return true;
    } else {
        return false;
    }
    take_measures(dialog, fields);
    return true;
}

void fmt_focus_measure(HWND dialog, OwnMeasure measure) { ui_focus(dialog, controls[measure]); }
