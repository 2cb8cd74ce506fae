#include "barcode_dialogs/circular_dialogs.h"

#include "barcode/check_characters.h"
#include "barcode_dialogs/barcode_maker.h"
#include "barcode_dialogs/barcode_page.h"
#include "barcode_dialogs/series_fields.h"
#include "barcode_dialogs/series_maker.h"
#include "canvas/label_change.h"
#include "canvas/selected_elements.h"
#include "canvas/work_areas.h"
#include "formats/sheet_format.h"
#include "geometry/centring.h"
#include "strings_main.h"
#include "ui/controls/barcode.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/unit_choice.h"

static constexpr auto arc_controls = std::to_array<DialogControl>({{id_first_start, 0, "BOG_0"},
                                                                   {id_start_90, 0, "BOG_90"},
                                                                   {id_start_180, 0, "BOG_180"},
                                                                   {id_start_270, 0, "BOG_270"},
                                                                   {id_first_end, 0, "BOG_0_E"},
                                                                   {id_end_90, 0, "BOG_90_E"},
                                                                   {id_end_180, 0, "BOG_180_E"},
                                                                   {id_end_270, 0, "BOG_270_E"}});
static constexpr DialogLook arc_look = {.position_key = "Code25Dialog",
                                        .banner = txt::barcode_32642,
                                        .help_page = "Code25arc.htm",
                                        .movie = "IM040801.SCM",
                                        .controls = arc_controls};
static constexpr DialogLook halves_look = {.position_key = "Code25Dialog",
                                           .banner = txt::barcode_32642,
                                           .help_page = "Code25arcCD.htm",
                                           .movie = "IM040802.SCM"};

// ---- What both have

// Circular codes need more height than low labels have.
static void enlarge_low_label()
{
    constexpr double low_mm = 50, margin_units = 22;
    const SheetFormat& format = g_open.document.format;
    if (format.label_height >= low_mm || format.surface_margin_y > 0)
        return;
    canvas_set_work_surface_margins(g_open.document, margin_units, margin_units, false);
    g_document_events.layout();
}

static void centre_on_round_label()
{
    if (g_open.document.format.shape_code != shape_ring || g_open.selection.empty())
        return;
    geo_centre_horizontally(g_open.document, g_open.selection[0]);
    geo_centre_vertically(g_open.document, g_open.selection[0]);
}

static bool make(HWND dialog, const BarcodeRequest& request, int series_type, std::optional<int> in_place)
{
    bool done = false;
    {
        LabelChange change;
        if (!in_place)
            enlarge_low_label();
        if (!ui_is_checked(dialog, id_circular_series)) {
            done = bc_make_element(dialog, request, in_place);
        } else if (const auto series = ser_read_fields(dialog)) {
            const auto geometry = series_type == series_code25_arc ? std::optional(request.geometry) : std::nullopt;
            done = ser_make_number_series(dialog, {.type = series_type,
                                                   .first = series->first,
                                                   .step = series->step,
                                                   .count = series->count,
                                                   .show_text = request.show_text,
                                                   .check_digit = request.check_digit,
                                                   .geometry = geometry,
                                                   .for_cd = request.for_cd});
        }
        if (done) {
            centre_on_round_label();
            change.keep();
        }
    }
    if (!done)
        g_document_events.layout();  // the label has its old size again
    return done;
}

static void switch_series(HWND dialog)
{
    const bool on = ui_is_checked(dialog, id_circular_series);
    for (const int field : {id_step, id_count, id_last})
        ui_enable(dialog, field, on);
    if (on)
        ser_show_fields(dialog, {.first = ui_get_text(dialog, id_code)});
}

static void limit_fields(HWND dialog, int digits)
{
    for (const int field : {id_code, id_last})
        SendDlgItemMessageA(dialog, field, EM_LIMITTEXT, digits, 0);
    for (const int field : {id_step, id_count})
        SendDlgItemMessageA(dialog, field, EM_LIMITTEXT, 4, 0);
}

static bool is_left_series_field(HWND dialog, int control, int notice)
{
    return notice == EN_KILLFOCUS && control >= id_code && control <= id_last &&
           ui_is_checked(dialog, id_circular_series);
}

static bool refuse_code(HWND dialog, int text)
{
    ui_error(dialog, text);
    ui_focus(dialog, id_code);
    return false;
}

// ---- Code 2/5 with rings as the user wants them

static constexpr int most_arc_digits = 10;

struct ArcDialog {
    std::optional<int> in_place = {};
    MeasureFields fields = {};
};

static std::optional<int> selected_arc()
{
    return canvas_selected_alone([](const ElementRecord& element) {
        return element.kind == ElementKind::barcode &&
               bc_find_symbology(element.symbology_name()) == Symbology::code25_arc;
    });
}

static void show_arc(HWND dialog, MeasureFields& fields, const ElementRecord* barcode)
{
    const BarcodeRequest request =
        barcode ? bc_request_of(*barcode) : BarcodeRequest{.check_digit = false, .geometry = {.end_angle = 359}};
    ui_set_text(dialog, id_code, request.text);
    ui_set_checked(dialog, id_show_text, request.show_text);
    ui_set_checked(dialog, id_check, request.check_digit);
    ui_set_checked(dialog, id_from_outside, request.geometry.from_outside);
    fields.show(dialog, id_circular_radius, barcode ? request.geometry.inner_radius : mm_to_units(10));
    ui_attach_number(dialog, id_start_angle, 0, 359, request.geometry.start_angle);
    ui_attach_number(dialog, id_end_angle, 0, 359, request.geometry.end_angle);
}

static void set_up_arc(HWND dialog)
{
    auto& arc = dialog_record<ArcDialog>(dialog);
    bc_list_characters(GetDlgItem(dialog, id_circular_characters), "0123456789");
    limit_fields(dialog, most_arc_digits);
    arc.fields.set_up(dialog);
    show_arc(dialog, arc.fields, arc.in_place ? &g_open.document.elements()[*arc.in_place] : nullptr);
    ui_set_checked(dialog, id_interleaved, true);
    ui_enable(dialog, id_circular_series, !arc.in_place);
    switch_series(dialog);
}

static void append_chosen_digit(HWND dialog)
{
    bc_append_chosen_character(dialog, id_circular_characters, id_code, most_arc_digits);
}

static bool make_arc(HWND dialog, const ArcDialog& arc)
{
    constexpr double least_radius = 10.01;
    BarcodeRequest request = {.symbology = Symbology::code25_arc,
                              .text = ui_get_text(dialog, id_code),
                              .check_digit = ui_is_checked(dialog, id_check),
                              .show_text = ui_is_checked(dialog, id_show_text),
                              .for_cd = ui_is_checked(dialog, id_for_cd)};
    if (!bc_is_digits(request.text) || (request.text.size() + request.check_digit) % 2)
        return refuse_code(dialog, txt::barcode_code_2_5_braucht_eine_gerade);
    const auto radius = arc.fields.read(dialog, id_circular_radius, least_radius, largest_arc_radius);
    const auto start = radius ? ui_read_number(dialog, id_start_angle, 0, 359) : std::nullopt;
    const auto end = start ? ui_read_number(dialog, id_end_angle, 0, 359) : std::nullopt;
    if (!end)
        return false;
    request.geometry = {rounded(*radius), *start, *end, ui_is_checked(dialog, id_from_outside)};
    return make(dialog, request, series_code25_arc, arc.in_place);
}

static void on_arc_click(HWND dialog, int control)
{
    auto& arc = dialog_record<ArcDialog>(dialog);
    constexpr double cd_radius_units = 71;
    if (control >= id_first_start && control < id_first_start + 8) {
        const int field = control < id_first_end ? id_start_angle : id_end_angle;
        SetDlgItemInt(dialog, field, (control - id_first_start) % 4 * 90, FALSE);
    } else if (control == id_for_cd) {
        arc.fields.show(dialog, id_circular_radius, cd_radius_units);
    } else if (control == id_circular_series) {
        switch_series(dialog);
    } else if (control == IDCANCEL || (control == IDOK && make_arc(dialog, arc))) {
        EndDialog(dialog, control);
    } else {
        arc.fields.choose_unit(dialog, control);
    }
}

static void on_arc_command(HWND dialog, int control, int notice)
{
    if (is_left_series_field(dialog, control, notice))
        ser_on_field_left(dialog, control);
    else if (control == id_circular_characters && notice == LBN_DBLCLK)
        append_chosen_digit(dialog);
    else if (notice == BN_CLICKED)
        on_arc_click(dialog, control);
}

static INT_PTR CALLBACK Code25ArcDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_VKEYTOITEM || message == WM_CHARTOITEM)
        return bc_on_list_key(message, wparam, [=] { append_chosen_digit(dialog); });
    return dialog_procedure<arc_look, set_up_arc, on_arc_command>(dialog, message, wparam, lparam);
}

void bc_show_code25_arc_dialog(HWND owner)
{
    ArcDialog arc = {.in_place = selected_arc()};
    run_dialog(owner, "CODE25_ARC", Code25ArcDialogProc, &arc);
}

// ---- In two halves

static void choose_digits(HWND dialog, int digits)
{
    limit_fields(dialog, digits);
    for (const int field : {id_code, id_last})
        ui_set_text(dialog, field, ui_get_text(dialog, field).substr(0, digits));
}

static bool make_halves(HWND dialog)
{
    const bool six = ui_is_checked(dialog, id_six_digits);
    const BarcodeRequest request = {.symbology = Symbology::arc_mixed,
                                    .text = ui_get_text(dialog, id_code),
                                    .check_digit = false,
                                    .show_text = ui_is_checked(dialog, id_show_text),
                                    .geometry = {64, 90, 220}};  // of its left half: files have it
    if (!bc_is_digits(request.text) || request.text.size() != (six ? 6u : 4u))
        return refuse_code(dialog, txt::fehler_beim_erzeugen_des_barcode);
    return make(dialog, request, six ? series_arc_mixed6 : series_arc_mixed4, std::nullopt);
}

static void set_up_halves(HWND dialog)
{
    CheckRadioButton(dialog, id_four_digits, id_six_digits, id_four_digits);
    ui_set_checked(dialog, id_show_text, true);
    choose_digits(dialog, 4);
    switch_series(dialog);
    ui_focus(dialog, id_code);
}

static void on_halves_command(HWND dialog, int control, int notice)
{
    if (is_left_series_field(dialog, control, notice))
        ser_on_field_left(dialog, control);
    if (notice != BN_CLICKED)
        return;
    if (control == id_four_digits || control == id_six_digits)
        choose_digits(dialog, control == id_six_digits ? 6 : 4);
    else if (control == id_circular_series)
        switch_series(dialog);
    else if (control == IDCANCEL || (control == IDOK && make_halves(dialog)))
        EndDialog(dialog, control);
}

void bc_show_code25_arc_mixed_dialog(HWND owner)
{
    run_dialog(owner, "CODE25_ARC_MIXED", dialog_procedure<halves_look, set_up_halves, on_halves_command>);
}
