#include "text/spacing_sheet.h"

#include "doc/live_change.h"
#include "render/stacking.h"
#include "ui/dialog_parts.h"
#include "ui/property_sheet.h"
#include "ui/unit_choice.h"

constexpr const char* sheet_position = "AbstandDialog";
constexpr int id_value = 101;

static void attach_field(HWND page, int control)
{
    ui_attach_numeric_edit(page, control, {.with_arrows = true, .lowest = 1, .highest = 999});
}

static std::optional<int> read_units(HWND page, const MeasureFields& fields, int control)
{
    const auto units = fields.read(page, control);
    return units ? std::optional(rounded(*units)) : std::nullopt;
}

// Tells the user when there was no room.
static void finish(HWND page, int control, bool done, int refusal)
{
    if (!done)
        ui_error(page, refusal);
    g_document_events.repaint();
    ui_focus(page, control);
}

// ---- Line spacing

constexpr int id_from_bottom = 108;
constexpr struct {
    int button;
    double lines;
} proposals[] = {{102, 1}, {103, 1.5}, {104, 2}, {105, 2.5}, {106, 3}};

static void propose(HWND page, MeasureFields& fields, double lines)
{
    const int height = geo_get_highest(g_open.document, g_open.view, g_open.selection);
    fields.show(page, id_value, cut(height * lines));
}

static void stack_lines(HWND page, const MeasureFields& fields)
{
    const auto line = read_units(page, fields, id_value);
    const StackFrom from = ui_is_checked(page, id_from_bottom) ? StackFrom::bottom : StackFrom::top;
    if (line)
        finish(page, id_value, geo_stack_by_lines(g_open.document, g_open.view, g_open.selection, *line, from),
               txt::zeilenabstand_ist_zu_gross);
}

static INT_PTR CALLBACK LineSpacingPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr auto controls =
        with_unit_choice({{IDOK, txt::uebernehmen_32970, txt::hiermit_uebernehmen_sie_die_32447},
                          {107, txt::zeilenabstand_2080},
                          {102, txt::t1_zeilig},
                          {103, txt::t1_5_zeilig},
                          {104, txt::t2_zeilig},
                          {105, txt::t2_5_zeilig},
                          {106, txt::t3_zeilig},
                          {id_from_bottom, txt::von_unten_ausrichten}});
    static constexpr DialogLook look = {.position_key = sheet_position,
                                        .banner = txt::zeilenabstand_11700,
                                        .help_page = "Zeilenabstand.htm",
                                        .movie = "IM050201.SCM",
                                        .controls = controls};
    static constexpr struct {
        int control;
        const char* text;
    } tooltips[] = {{id_value, "Geben Sie hier den Abstand in der entsprechenden Einheit an!"},
                    {102, "Einzeiliger Abstand."},
                    {103, "1,5 zeiliger Abstand."},
                    {104, "Zweizeiliger Abstand."},
                    {105, "2,5 zeiliger Abstand."},
                    {106, "Dreizeiliger Abstand."},
                    {id_from_bottom, "Zeilen von unten aus ausrichten."}};
    if (const auto result = dialog_look(page, look, message, wparam, lparam))
        return *result;
    auto& fields = dialog_record<std::array<MeasureFields, 3>>(page)[0];
    if (message == WM_INITDIALOG) {
        for (const auto& [control, text] : tooltips)
            ui_add_tooltip(page, control, text);
        attach_field(page, id_value);
        fields.set_up(page);
        ui_set_checked(page, proposals[0].button, true);
        propose(page, fields, 1);
        return TRUE;
    }
    if (message != WM_COMMAND || HIWORD(wparam) != BN_CLICKED || fields.choose_unit(page, LOWORD(wparam)))
        return FALSE;
    for (const auto& [button, lines] : proposals)
        if (LOWORD(wparam) == button)
            propose(page, fields, lines);
    if (LOWORD(wparam) == IDOK)
        stack_lines(page, fields);
    return TRUE;
}

// ---- Distance to the edges

constexpr int id_down = 100, id_across = 101, id_down_value = 200, id_across_value = 201;

static void choose_axis(HWND page)
{
    ui_enable(page, id_down_value, ui_is_checked(page, id_down));
    ui_enable(page, id_across_value, ui_is_checked(page, id_across));
}

static void move_to_edges(HWND page, const MeasureFields& fields)
{
    const bool across = ui_is_checked(page, id_across);
    const int control = across ? id_across_value : id_down_value;
    const SeenAxis axis = across ? SeenAxis::horizontal : SeenAxis::vertical;
    if (const auto distance = read_units(page, fields, control))
        finish(page, control, geo_move_to_edges(g_open.document, g_open.view, g_open.selection, axis, *distance),
               txt::zahl_ist_zu_gross);
}

static INT_PTR CALLBACK EdgeDistancePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr auto controls =
        with_unit_choice({{IDOK, txt::uebernehmen_32970, txt::hiermit_uebernehmen_sie_die_32447},
                          {102, txt::seitenabstand_22500},
                          {id_down, txt::oben_unten_22600},
                          {id_across, txt::links_rechts_22700}});
    static constexpr DialogLook look = {.position_key = sheet_position,
                                        .banner = txt::seitenabstand_22500,
                                        .help_page = "Text_zum_Aufkleberrand.htm",
                                        .movie = "IM050103.SCM",
                                        .controls = controls};
    if (const auto result = dialog_look(page, look, message, wparam, lparam))
        return *result;
    auto& fields = dialog_record<std::array<MeasureFields, 3>>(page)[1];
    if (message == WM_INITDIALOG) {
        for (const int control : {id_down_value, id_across_value}) {
            attach_field(page, control);
            fields.show(page, control, mm_to_units(10));
        }
        fields.set_up(page);
        ui_set_checked(page, id_across, true);
        choose_axis(page);
        return TRUE;
    }
    if (message != WM_COMMAND || HIWORD(wparam) != BN_CLICKED || fields.choose_unit(page, LOWORD(wparam)))
        return FALSE;
    choose_axis(page);
    if (LOWORD(wparam) == IDOK)
        move_to_edges(page, fields);
    return TRUE;
}

// ---- Gap between the elements

static INT_PTR CALLBACK ElementGapPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr auto controls = with_unit_choice(
        {{IDOK, txt::uebernehmen_32970, txt::hiermit_uebernehmen_sie_die_32447}, {107, txt::abstand_2090}});
    static constexpr DialogLook look = {.position_key = sheet_position,
                                        .banner = txt::abstand_31152,
                                        .help_page = "Absoluter_Abstand_zwischen_Texten_und_Grafiken.htm",
                                        .movie = "IM050202.SCM",
                                        .controls = controls};
    if (const auto result = dialog_look(page, look, message, wparam, lparam))
        return *result;
    auto& fields = dialog_record<std::array<MeasureFields, 3>>(page)[2];
    if (message == WM_INITDIALOG) {
        attach_field(page, id_value);
        fields.set_up(page);
        fields.show(page, id_value, 1);
        return TRUE;
    }
    if (message != WM_COMMAND || HIWORD(wparam) != BN_CLICKED || fields.choose_unit(page, LOWORD(wparam)))
        return FALSE;
    const auto gap = LOWORD(wparam) == IDOK ? read_units(page, fields, id_value) : std::nullopt;
    if (gap)
        finish(page, id_value, geo_stack_with_gap(g_open.document, g_open.view, g_open.selection, *gap),
               txt::zeilenabstand_ist_zu_gross);
    return TRUE;
}

void text_show_spacing_sheet(HWND owner, SpacingPage first_page)
{
    static constexpr SheetPage pages[] = {
        {"ABSTAND", txt::zeilenabstand_11700, LineSpacingPageProc},
        {"ABSTANDSEITE", txt::seitenabstand_22500, EdgeDistancePageProc},
        {"ABSTANDZWISCHEN", txt::abstand_zwischen_den_elementen, ElementGapPageProc},
    };
    std::array<MeasureFields, 3> fields;  // of each page
    LiveChange change;
    run_sheet(owner, txt::positionierung_text_grafik, pages, static_cast<int>(first_page), false, &fields);
    change.keep();
}
