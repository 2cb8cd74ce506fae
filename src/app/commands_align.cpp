#include "app/commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/new_element.h"
#include "canvas/orientation_dialog.h"
#include "canvas/selected_elements.h"
#include "canvas/selecting.h"
#include "canvas/text_place.h"
#include "canvas/turning.h"
#include "doc/document_operations.h"
#include "doc/help_lines.h"
#include "doc/linked_elements.h"
#include "geometry/aligning.h"
#include "geometry/centring.h"
#include "geometry/drawing_order.h"
#include "geometry/element_sets.h"
#include "geometry/groups.h"
#include "geometry/mirroring.h"
#include "geometry/orientation.h"
#include "geometry/quarter_turn.h"
#include "geometry/run_together.h"
#include "geometry/selection.h"
#include "strings_main.h"
#include "support/message.h"
#include "text_dialogs/spacing_sheet.h"
#include "text_dialogs/text_sheet.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"
#include "ui/questions.h"

// One step of undo, when anything changes
template <class Change>
static void change_elements(Change change)
{
    LabelChange step;
    change(g_open.document.elements());
    step.keep();
    app_finish_command();
}

// ---- Places

static void align(int command)
{
    const SeenSide side = command == command_align_left    ? SeenSide::left
                          : command == command_align_right ? SeenSide::right
                          : command == command_align_top   ? SeenSide::top
                                                           : SeenSide::bottom;
    change_elements([&](Elements&) { geo_align_selection(g_open.document, g_open.view, g_open.selection, side); });
}

// What stays where it is may be hidden now by what went to the middle, or hide it.
static void tell_what_met(const Document& before)
{
    const View units = geo_unit_view(before, g_open.view.orientation);
    const Elements& elements = g_open.document.elements();
    for (const int moved : g_open.selection)
        for (int other = 0; other < static_cast<int>(elements.size()); ++other)
            if (!std::ranges::count(g_open.selection, other) &&
                geo_have_met({before, units}, {g_open.document, units}, moved, other))
                return ui_show_notice(fill_in(txt::liegen_jetzt_uebereinander,
                                              {doc_summary(elements[moved]), doc_summary(elements[other])}));
}

static void centre(int command)
{
    const SeenAxis axis = command == command_centre_across ? SeenAxis::horizontal : SeenAxis::vertical;
    const Document before = g_open.document;
    change_elements([&](Elements&) { geo_centre_selection(g_open.document, g_open.view, g_open.selection, axis); });
    tell_what_met(before);
}

static void centre_block(int command)
{
    const SeenAxis axis = command == command_centre_block_across ? SeenAxis::horizontal : SeenAxis::vertical;
    change_elements([&](Elements&) {
        if (!geo_centre_selection_block(g_open.document, g_open.view, g_open.selection, axis))
            MessageBeep(0);
    });
}

static void keep_centred(int)
{
    change_elements([](Elements&) {
        for (ElementRecord* element : canvas_selected_elements())
            geo_keep_centred(g_open.scene(), *element, true);
    });
}

static void change_order(int command)
{
    const DrawnAt end = command == command_to_back ? DrawnAt::back : DrawnAt::front;
    change_elements([&](Elements&) { geo_change_order(g_open.document, g_open.selection, end); });
}

static void show_spacing(int command)
{
    const CommandDialog dialog;
    text_show_spacing_sheet(g_hwnd_main, command == command_spacing_to_edges   ? SpacingPage::edges
                                         : command == command_spacing_of_lines ? SpacingPage::lines
                                                                               : SpacingPage::gap);
}

static void show_position(int)
{
    const CommandDialog dialog;
    const auto is_text = [](const ElementRecord* element) { return element->kind == ElementKind::text; };
    if (std::ranges::all_of(canvas_selected_elements(), is_text))
        text_show_text_property_sheet(g_hwnd_main, TextPage::position);
    else
        text_show_picture_position_dialog(g_hwnd_main);
}

// ---- Fixed elements and groups

static void lock(int)
{
    app_set_state_of_selection(state_locked, true);
    app_finish_command();
    ui_show_notice(txt::markierte_elemente_wurden_festgesetzt);
    canvas_select({});
}

// The locked elements show as selected, and the next click frees one.
static void unlock_by_click(int)
{
    const Elements& elements = g_open.document.elements();
    Selection locked;
    for (int i = 0; i < static_cast<int>(elements.size()); ++i)
        if (elements[i].has_state(state_locked))
            locked.push_back(i);
    canvas_select(locked);
    if (locked.empty())
        return;
    canvas_set_tool(ToolMode::toggle_lock);
    ui_message(g_canvas.canvas, txt::bitte_waehlen_sie_ein_element_aus_mit_2950, txt::grafik_2960);
    SetFocus(g_canvas.canvas);
}

static void unlock_all(int)
{
    bool any = false;
    change_elements([&](Elements& elements) {
        for (ElementRecord& element : elements) {
            any |= element.has_state(state_locked);
            element.set_state(state_locked, false);
        }
    });
    if (any)
        ui_show_notice(txt::festgesetzte_elemente_wurden);
    canvas_set_tool(ToolMode::select);
    canvas_select({});
}

static void group(int command)
{
    const bool join = command == command_group;
    change_elements([&](Elements& elements) {
        join ? geo_group_elements(elements, g_open.selection) : geo_ungroup_elements(elements, g_open.selection);
    });
    ui_show_notice(join ? txt::elemente_sind_verbunden : txt::verbund_ist_aufgehoben);
}

// ---- Turning and mirroring

static bool can_turn(const ElementRecord& element)
{
    return element.arc_amount == 0 && !element.refuses(refuses_angle);
}

static bool turns_about_far_corner(const ElementRecord& element)
{
    const bool is_straight_text =
        element.is_plain_text() && element.kind != ElementKind::running_number && element.arc_amount == 0;
    return is_straight_text || element.kind == ElementKind::db_field;
}
static bool turns_about_centre(const ElementRecord& element)
{
    return turns_about_far_corner(element) || element.has_picture();
}
static bool turns_about_corner(const ElementRecord& element)
{
    return turns_about_centre(element) || element.kind == ElementKind::text_shape;
}

static void rotate_freely(int command)
{
    canvas_set_tool({command == command_turn_about_centre       ? ToolMode::rotate_about_centre
                     : command == command_turn_about_far_corner ? ToolMode::rotate_about_far_corner
                                                                : ToolMode::rotate_about_corner});
    app_finish_command();
}

static void mirror(int)
{
    change_elements([](Elements&) {
        for (ElementRecord* element : canvas_selected_elements())
            geo_mirror_element(g_open.scene(), *element);
    });
}

static bool has_picture_behind(const Document& document)
{
    const LabelBackground::Kind kind = document.background.kind;  // parts have none
    return document.current_part < 0 && (kind == LabelBackground::picture || kind == LabelBackground::gradient);
}

// The open label, those on which its series go on, those on which other series of these go on... All of them, when a
// picture or a gradient lies behind them.
static std::vector<int> labels_mirrored_together(const Document& document)
{
    std::vector<int> tied = {document.current_label};
    if (has_picture_behind(document))
        for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
            if (label != document.current_label)
                tied.push_back(label);
    for (size_t i = 0; document.current_part < 0 && i < tied.size(); ++i)
        for (const ElementRecord& element : document.labels[tied[i]].elements)
            for (int label = 0; label < static_cast<int>(document.labels.size()); ++label)
                if (ser_find_in(document.labels[label].elements, element) && std::ranges::count(tied, label) == 0)
                    tied.push_back(label);
    return tied;
}

// A series is mirrored on all its labels, and so is what else lies there.
static void mirror_work_surface(int)
{
    Document& document = g_open.document;
    const int open_label = document.current_label;
    const std::vector<int> labels = labels_mirrored_together(document);
    for (const int label : labels) {
        const Elements& all = label == open_label ? document.elements() : document.labels[label].elements;
        const auto refused = std::ranges::find_if_not(all, geo_can_be_mirrored);
        if (refused == all.end())
            continue;
        if (label == open_label)
            canvas_select({static_cast<int>(refused - all.begin())});
        return app_tell_unsuitable();
    }
    change_elements([&](Elements&) {
        for (auto label = labels.begin(); label != labels.end(); ++label) {
            document.current_label = *label;
            for (ElementRecord& element : document.elements()) {
                const auto has_copy = [&](int before) {
                    return ser_find_in(document.labels[before].elements, element) != nullptr;
                };
                if (std::any_of(labels.begin(), label, has_copy))
                    continue;  // it changes with that one
                geo_mirror_on_label(g_open.scene(), element);
            }
            geo_update_group_offsets(document.elements());
        }
        document.current_label = open_label;
        if (has_picture_behind(document))
            geo_mirror_on_label(g_open.scene(), document.background);
    });
    const auto is_used = [&](int label) { return !document.labels[label].elements.empty(); };
    if (has_picture_behind(document) && std::ranges::count_if(labels, is_used) > 1)
        ui_show_notice(txt::hintergrund_auf_allen_aufklebern);
}

static constexpr Needed turned_copies = {0, 0, INT_MAX, allows<refuses_turned_copies>};

static void insert_turned_copies(int)
{
    if (!app_has_selected_or_all(turned_copies, txt::alle_um_180_grad_drehen) ||
        !doc_has_room_for(static_cast<int>(g_open.selection.size())))
        return;
    Selection copies;
    change_elements([&](Elements& elements) {
        Document& document = g_open.document;
        const View units = geo_unit_view(document);
        // A change of their own: series among them are on all labels before they turn.
        change_label([&](Document&) { copies = canvas_add_copies(geo_copy_elements(elements, g_open.selection)); });
        for (const int copy : copies)
            geo_turn_half({document, units}, elements[copy]);
        geo_update_group_offsets(elements);
    });
    canvas_select(copies);
}

static void turn_all_half(int)
{
    const Elements& all = g_open.document.elements();
    if (!std::ranges::all_of(all, allows<refuses_turned_copies>))
        return app_tell_unsuitable();
    change_elements([](Elements& elements) {
        const View units = geo_unit_view(g_open.document);
        for (ElementRecord& element : elements)
            geo_turn_half({g_open.document, units}, element);
        geo_update_group_offsets(elements);
    });
}

static int new_orientation(int command, int present)
{
    return command == command_surface_clockwise           ? (present + 90) % 360
           : command == command_surface_counter_clockwise ? (present + 270) % 360
           : command == command_surface_at_90             ? 90
           : command == command_surface_at_180            ? 180
           : command == command_surface_at_270            ? 270
                                                          : 0;
}

static void turn_work_surface_to(int orientation)
{
    canvas_end_typing();
    change_elements([=](Elements&) { doc_turn_work_surface(g_open.document, orientation); });
    g_open.view.orientation = orientation;
    g_document_events.layout();
}

static void turn_work_surface(int command) { turn_work_surface_to(new_orientation(command, g_open.view.orientation)); }

static bool can_turn_with_work_surface(const ElementRecord& element)
{
    if (element.has_style(style_mirrored))
        ui_error(g_canvas.canvas, txt::diese_funktion_wird_fuer_gespiegelte);
    else if (element.is_edit_box())
        app_tell_unsuitable();
    else
        return true;
    return false;
}

static void choose_orientation(int)
{
    if (!std::ranges::all_of(g_open.document.elements(), can_turn_with_work_surface))
        return;
    const CommandDialog dialog;
    if (const auto chosen = geo_show_orientation_dialog(g_hwnd_main, g_open.view.orientation))
        turn_work_surface_to(*chosen);
}

static bool is_straight(const ElementRecord& element) { return element.arc_amount == 0; }

static constexpr Needed two_straight_elements = {txt::bitte_markieren_sie_mindestens_zwei_2970, 2, INT_MAX,
                                                 is_straight},
                        a_group = {txt::bitte_markieren_sie_ein_element, 1, INT_MAX, has_state<state_grouped>, true},
                        turned_about_centre = {txt::bitte_markieren_sie_ein_element, 1, 1, turns_about_centre},
                        turned_about_corner = {txt::bitte_markieren_sie_ein_element, 1, 1, turns_about_corner},
                        turned_text = {txt::bitte_markieren_sie_ein_element, 1, 1, turns_about_far_corner},
                        turned_by_angle = or_typed_text({txt::bitte_markieren_sie_ein_element, 1, 1, can_turn}),
                        mirrored_elements =
                            or_typed_text({txt::bitte_markieren_sie_ein_element, 1, INT_MAX, geo_can_be_mirrored});

static constexpr Command commands[] = {
    {command_centre_down, "Text_zur_vertikalen_Aufklebermitte.htm", "IM050101.SCM", centre, &an_element},
    {command_centre_across, "Text_zur_horizontalen_Aufklebermitte.htm", "IM050102.SCM", centre, &an_element},
    {command_spacing_to_edges, "Text_zum_Aufkleberrand.htm", "IM050103.SCM", show_spacing, &an_element},
    {command_centre_block_down, "Textblock_zur_vertikalen_Aufklebermitte.htm", "IM050104.SCM", centre_block,
     &two_elements},
    {command_centre_block_across, "Textblock_zur_horizontalen_Aufklebermitte.htm", "IM050105.SCM", centre_block,
     &two_elements},
    {command_lock, "Text_festsetzen.htm", "IM050106.SCM", lock, &an_element},
    {command_unlock, "Text_lösen.htm", "IM050107.SCM", unlock_by_click, nullptr, needs_elements},
    {command_unlock_all, "Alle_Texte_lösen.htm", "IM050108.SCM", unlock_all},
    {command_keep_centred, "Text_immer_mittig.htm", "IM050109.SCM", keep_centred, &an_element},
    {command_spacing_of_lines, "Zeilenabstand.htm", "IM050201.SCM", show_spacing, &two_straight_elements},
    {command_spacing_between, "Absoluter_Abstand_zwischen_Texten_und_Grafiken.htm", "IM050202.SCM", show_spacing,
     &two_straight_elements},
    {command_align_left, "Texte_linksbündig_ausrichten.htm", "IM050203.SCM", align, &two_elements},
    {command_align_right, "Texte_rechtsbündig_ausrichten.htm", "IM050204.SCM", align, &two_elements},
    {command_align_top, "Text_auf_gleiche_Höhe_nach_oben_ausrichten.htm", "IM050205.SCM", align, &two_elements},
    {command_align_bottom, "Texte_auf_gleiche_Höhe_nach_unten_ausrichten.htm", "IM050206.SCM", align, &two_elements},
    {command_group, "Texte_gruppieren.htm", "IM050207.SCM", group, &two_elements},
    {command_ungroup, "Texte_Gruppierung_aufheben.htm", "IM050208.SCM", group, &a_group},
    {command_to_back, "Text_nach_hinten.htm", "IM050301.SCM", change_order, &one_element},
    {command_to_front, "Text_nach_vorn.htm", "IM050302.SCM", change_order, &one_element},
    {command_to_help_line, "Text_zur_Hilfslinie.htm", "IM050402.SCM", show_position, &an_element},
    {command_turn_about_centre, "Drehen.htm", "IM0701.SCM", rotate_freely, &turned_about_centre},
    {command_turn_by_angle, "Die_Gradzahl_bestimmen.htm", "IM0702.SCM", opens<canvas_rotate_selection_by_angle>,
     &turned_by_angle},
    {command_mirror, "Text_spiegeln.htm", "IM0703.SCM", mirror, &mirrored_elements},
    {command_insert_turned_copies, "SPIEGELN_180.htm", "IM0704.SCM", insert_turned_copies, &turned_copies,
     needs_elements},
    {command_mirror_surface, "Arbeitsfläche_spiegeln.htm", "IM070501.SCM", mirror_work_surface, nullptr,
     needs_elements},
    {command_turn_surface, "Arbeitsfläche_drehen.htm", "IM070502.SCM", choose_orientation},
    {command_surface_at_90, "Arbeitsfläche_drehen.htm", "IM070503.SCM", turn_work_surface},
    {command_surface_at_180, "Arbeitsfläche_drehen.htm", "IM070504.SCM", turn_work_surface},
    {command_surface_at_270, "Arbeitsfläche_drehen.htm", "IM070505.SCM", turn_work_surface},
    {command_surface_at_0, "Arbeitsfläche_drehen.htm", "IM070506.SCM", turn_work_surface},
    {command_surface_clockwise, "Arbeitsfläche_drehen.htm", "IM070507.SCM", turn_work_surface},
    {command_surface_counter_clockwise, "Arbeitsfläche_drehen.htm", "IM070508.SCM", turn_work_surface},
    {command_insert_turned_copies_too, "willkommen.htm", nullptr, insert_turned_copies, &turned_copies, needs_elements},
    {command_turn_all_half, "willkommen.htm", nullptr, turn_all_half},
    {command_insert_turned_copies_as_well, "willkommen.htm"},
    {command_turn_about_near_corner, "Drehen.htm", "IT0701.SCM", rotate_freely, &turned_about_corner},
    {command_turn_about_far_corner, "Drehen.htm", "IT0702.SCM", rotate_freely, &turned_text},
    {command_to_folder_help_line, "Text_zur_Ordnerhilfslinie.htm", "IM050401.SCM", show_position, &an_element},
    {command_picture_centre_block_across, "Grafikblock_zur_horizontalen_Aufklebermitte.htm", "IM050105.SCM"},
    {command_barcode_centre_block_across, "Grafikblock_zur_horizontalen_Aufklebermitte.htm", "IM050105.SCM"},
    {command_shape_centre_block_across, "Grafikblock_zur_horizontalen_Aufklebermitte.htm", "IM050105.SCM"},
};
const std::span<const Command> align_commands = commands;
