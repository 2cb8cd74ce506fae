#include "text_dialogs/spacing_sheet.h"

#include "canvas/label_change.h"
#include "geometry/stacking.h"
#include "strings_main.h"
#include "ui/controls/change.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/property_sheet.h"
#include "ui/unit_choice.h"

constexpr const char* sheet_position = "AbstandDialog";
constexpr auto page_controls = std::to_array<DialogControl>({{IDOK, txt::hiermit_uebernehmen_sie_die_32447}});

static void attach_field(HWND page, int control)
{
    ui_attach_numeric_edit(page, control, {.with_arrows = true, .lowest = 1, .highest = 999});
}

// By what the field says. The user is told when there is no room.
template <class Move>
static void move_selection(HWND page, int control, int refusal, Move move)
{
    const auto units = dialog_record<MeasureFields>(page).read(page, control);
    if (!units)
        return;
    if (!change_label([&](Document& document) { return move(document, rounded(*units)); }))
        ui_error(page, refusal);
    ui_focus(page, control);
}

// ---- Line spacing

constexpr auto line_controls = std::to_array<DialogControl>({{IDOK, txt::hiermit_uebernehmen_sie_die_32447},
                                                             {id_value, txt::geben_sie_hier_den_abstand},
                                                             {id_one_line, txt::einzeiliger_abstand},
                                                             {id_one_and_a_half_lines, txt::text_1_5_zeiliger_abstand},
                                                             {id_two_lines, txt::zweizeiliger_abstand},
                                                             {id_two_and_a_half_lines, txt::text_2_5_zeiliger_abstand},
                                                             {id_three_lines, txt::dreizeiliger_abstand},
                                                             {id_from_bottom, txt::zeilen_von_unten_aus_ausrichten}});
constexpr DialogLook line_look = {.position_key = sheet_position,
                                  .banner = txt::zeilenabstand_11700,
                                  .help_page = "Zeilenabstand.htm",
                                  .movie = "IM050201.SCM",
                                  .controls = line_controls};
constexpr struct {
    int button;
    double lines;
} proposals[] = {{id_one_line, 1},
                 {id_one_and_a_half_lines, 1.5},
                 {id_two_lines, 2},
                 {id_two_and_a_half_lines, 2.5},
                 {id_three_lines, 3}};

static void propose(HWND page, MeasureFields& fields, double lines)
{
    const int height = geo_get_highest(g_open.document, g_open.view, g_open.selection);
    fields.show(page, id_value, cut(height * lines));
}

static void stack_lines(HWND page)
{
    const StackFrom from = ui_is_checked(page, id_from_bottom) ? StackFrom::bottom : StackFrom::top;
    move_selection(page, id_value, txt::zeilenabstand_ist_zu_gross, [=](Document& document, int line) {
        return geo_stack_by_lines(document, g_open.view, g_open.selection, line, from);
    });
}

static void set_up_lines(HWND page)
{
    auto& fields = dialog_record<MeasureFields>(page);
    attach_field(page, id_value);
    fields.set_up(page);
    ui_set_checked(page, proposals[0].button, true);
    propose(page, fields, 1);
}

static void on_line_command(HWND page, int control, int notice)
{
    auto& fields = dialog_record<MeasureFields>(page);
    if (notice != BN_CLICKED || fields.choose_unit(page, control))
        return;
    for (const auto& [button, lines] : proposals)
        if (control == button)
            propose(page, fields, lines);
    if (control == IDOK)
        stack_lines(page);
}

// ---- Distance to the edges

constexpr DialogLook edge_look = {.position_key = sheet_position,
                                  .banner = txt::seitenabstand_22500,
                                  .help_page = "Text_zum_Aufkleberrand.htm",
                                  .movie = "IM050103.SCM",
                                  .controls = page_controls};

static void choose_axis(HWND page)
{
    ui_enable(page, id_down_value, ui_is_checked(page, id_spacing_down));
    ui_enable(page, id_across_value, ui_is_checked(page, id_across));
}

static void move_to_edges(HWND page)
{
    const bool across = ui_is_checked(page, id_across);
    const int control = across ? id_across_value : id_down_value;
    const SeenAxis axis = across ? SeenAxis::horizontal : SeenAxis::vertical;
    move_selection(page, control, txt::zahl_ist_zu_gross, [=](Document& document, int distance) {
        return geo_move_to_edges(document, g_open.view, g_open.selection, axis, distance);
    });
}

static void set_up_edges(HWND page)
{
    auto& fields = dialog_record<MeasureFields>(page);
    for (const int control : {id_down_value, id_across_value}) {
        attach_field(page, control);
        fields.show(page, control, mm_to_units(10));
    }
    fields.set_up(page);
    ui_set_checked(page, id_across, true);
    choose_axis(page);
}

static void on_edge_command(HWND page, int control, int notice)
{
    if (notice != BN_CLICKED || dialog_record<MeasureFields>(page).choose_unit(page, control))
        return;
    choose_axis(page);
    if (control == IDOK)
        move_to_edges(page);
}

// ---- Gap between the elements

constexpr DialogLook gap_look = {.position_key = sheet_position,
                                 .banner = txt::abstand_31152,
                                 .help_page = "Absoluter_Abstand_zwischen_Texten_und_Grafiken.htm",
                                 .movie = "IM050202.SCM",
                                 .controls = page_controls};

static void set_up_gap(HWND page)
{
    auto& fields = dialog_record<MeasureFields>(page);
    attach_field(page, id_value);
    fields.set_up(page);
    fields.show(page, id_value, 1);
}

static void on_gap_command(HWND page, int control, int notice)
{
    if (notice != BN_CLICKED || dialog_record<MeasureFields>(page).choose_unit(page, control) || control != IDOK)
        return;
    move_selection(page, id_value, txt::zeilenabstand_ist_zu_gross, [](Document& document, int gap) {
        return geo_stack_with_gap(document, g_open.view, g_open.selection, gap);
    });
}

void text_show_spacing_sheet(HWND owner, SpacingPage first_page)
{
    MeasureFields lines, edges, gap;
    const SheetPage pages[] = {
        {"ABSTAND", txt::zeilenabstand_11700, dialog_procedure<line_look, set_up_lines, on_line_command>, &lines},
        {"ABSTANDSEITE", txt::seitenabstand_22500, dialog_procedure<edge_look, set_up_edges, on_edge_command>, &edges},
        {"ABSTANDZWISCHEN", txt::abstand_zwischen_den_elementen, dialog_procedure<gap_look, set_up_gap, on_gap_command>,
         &gap},
    };
    LabelChange change;
    run_sheet(owner, txt::positionierung_text_grafik, pages, static_cast<int>(first_page));
    change.keep();
}
