#include "app/commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "barcode/special_fields.h"
#include "canvas/canvas_state.h"
#include "canvas/element_commands.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/selected_elements.h"
#include "canvas/size_dialogs.h"
#include "canvas/stretch_dialog.h"
#include "geometry/aligning.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/matching_size.h"
#include "geometry/orientation.h"
#include "geometry/resizing.h"
#include "geometry/selection.h"
#include "print/not_printed_dialog.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/message.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"
#include "ui/questions.h"

// Size and place of elements, and what may be done with them

static void maximize(int)
{
    canvas_maximize_element();
    app_finish_command();
}

static std::vector<SeenSide> edges_of(int command)
{
    switch (command) {
    case command_stretch_up_and_down:
        return {SeenSide::top, SeenSide::bottom};
    case command_stretch_to_both_sides:
        return {SeenSide::right, SeenSide::left};
    case command_stretch_down:
        return {SeenSide::bottom};
    case command_stretch_right:
        return {SeenSide::right};
    case command_stretch_left:
        return {SeenSide::left};
    }
    return {SeenSide::top};
}

static void stretch(int command)
{
    if (!canvas_stretch_selection(edges_of(command)))
        return app_tell_unsuitable();
    app_finish_command();
}

static void make_same_size(int command)
{
    const Elements& elements = g_open.document.elements();
    const auto has_own_size = [&](int index) { return elements[index].has_trait(trait_gives_size); };
    const auto candidates = std::ranges::count_if(g_open.selection, has_own_size);
    if (candidates > 1)
        return app_tell_unsuitable();
    const SameSize in = command == command_same_height  ? SameSize::height
                        : command == command_same_width ? SameSize::width
                                                        : SameSize::both;
    if (candidates == 1) {
        canvas_make_same_size(*std::ranges::find_if(g_open.selection, has_own_size), in);
        return app_finish_command();
    }
    canvas_set_tool({.mode = ToolMode::pick_same_size, .same_size = in});
    ui_message(g_canvas.canvas, txt::bitte_waehlen_sie_das_element_mit_der, txt::grafik_2960);
    SetFocus(g_canvas.canvas);
}

static bool takes_size(const ElementRecord& element)
{
    const std::string column = g_open.document.database.field_name(element.db_table);
    const bool has_box = dbs_is_picture_field(column) || (dbs_barcode_of_field(column) && element.box_height > 0);
    return !element.refuses(refuses_size) && (element.kind != ElementKind::db_field || has_box);
}

static void show_placement(int)
{
    // A group goes as a whole, also with members that are not placed alone.
    geo_extend_selection_to_groups(g_open.document.elements(), g_open.selection);
    const CommandDialog dialog;
    geo_show_placement_dialog(g_hwnd_main);
}

// To the corner of the label; pictures that are larger than it are made smaller until they fit.
static void bring_back(const Scene& units, ElementRecord& element)
{
    const RECT box = geo_get_element_view_box(units, element);
    const double scale = std::min(units.view.shown_width_px() / double(width_of(box)),
                                  units.view.shown_height_px() / double(height_of(box)));
    if (element.has_picture() && scale < 1)
        geo_resize_element(units, element, box,
                           {box.left, box.top, box.left + std::max(1, cut(width_of(box) * scale)),
                            box.top + std::max(1, cut(height_of(box) * scale))},
                           {1, 1});
    const RECT on_label = geo_get_element_box(units, element);
    geo_move_element(element, -on_label.left, -on_label.top);
}

static void let_leave_label(int command)
{
    if (command == command_may_leave_label) {
        app_set_state_of_selection(state_may_leave_label, true);
        return ui_show_notice(txt::element_laesst_sich_nun_ausserhalb_der);
    }
    LabelChange change;
    const View units = geo_unit_view(g_open.document, g_open.view.orientation);
    for (ElementRecord* element : canvas_selected_elements())
        if (element->has_state(state_may_leave_label)) {
            element->set_state(state_may_leave_label, false);
            bring_back({g_open.document, units}, *element);
        }
    change.keep();
    app_finish_command();
}

template <SeenAxis axis>
static bool can_stretch(const ElementRecord& element)
{
    return geo_can_stretch(g_open.view, element, axis);
}

static constexpr int no_element = txt::bitte_markieren_sie_mindestens_ein_32882,
                     not_one = txt::bitte_waehlen_sie_ein_element_aus_mit_2952;
static constexpr Needed sized_elements = or_typed_text({no_element, 1, INT_MAX, takes_size, true}),
                        placed_elements = or_typed_text({no_element, 1, INT_MAX, allows<refuses_place>, true}),
                        maximized_element = {not_one, 1, 1, geo_can_be_maximized},
                        stretched_element = {not_one, 1, 1, has_trait<trait_stretches>},
                        stretched_across = {not_one, 1, INT_MAX, can_stretch<SeenAxis::horizontal>, true},
                        stretched_down = {not_one, 1, INT_MAX, can_stretch<SeenAxis::vertical>, true},
                        elements_beyond_label = {txt::bitte_markieren_sie_ein_element, 1, INT_MAX,
                                                 has_state<state_may_leave_label>, true};

static constexpr Command commands[] = {
    {command_size, "Größe_ändern.htm", "IM0602.SCM", opens<pic_show_size_dialog>, &sized_elements},
    {command_same_size, "Gleiche_Größe.htm", "IM060903.SCM", make_same_size, &two_elements},
    {command_same_height, "Gleiche_Höhe.htm", "IM060904.SCM", make_same_size, &two_elements},
    {command_same_width, "Gleiche_Breite.htm", "IM060905.SCM", make_same_size, &two_elements},
    {command_stretch_by_dialog, "Grafik_zoomen_über_Dialogbox.htm", "IM060902.SCM", opens<text_show_zoom_dialog>,
     &stretched_element},
    {command_maximize, "Grafik_vollflächig_auf_den_Aufkleber_zoomen.htm", "IM060901.SCM", maximize, &maximized_element},
    {command_stretch_up_and_down, "VariableElement_maximale_Hhe.htm", "IM060203.SCM", stretch, &stretched_down},
    {command_stretch_to_both_sides, "VariableElement_maximale_Breite.htm", "IM060204.SCM", stretch, &stretched_across},
    {command_stretch_down, "Grafik_zum_unteren_Rand_des_Aufklebers_zoomen.htm", "IT0604.SCM", stretch, &stretched_down},
    {command_stretch_right, "Grafik_zum_rechten_Rand_des_Aufklebers_zooemn.htm", "IT0602.SCM", stretch,
     &stretched_across},
    {command_stretch_left, "Grafik_zum_linken_Rand_des_Aufklebers_zoomen.htm", "IT0601.SCM", stretch,
     &stretched_across},
    {command_stretch_up, "Grafik_zum_oberen_Rand_des_Aufklebers_zoomen.htm", "IT0603.SCM", stretch, &stretched_down},
    {command_place, "platzieren.htm", "IM0610.SCM", show_placement, &placed_elements},
    {command_may_leave_label, "VariableBild_ausserhalb.htm", "IM0612.SCM", let_leave_label, &one_element},
    {command_keep_on_label, "VariableBild_innerhalb.htm", "IM0613.SCM", let_leave_label, &elements_beyond_label},
    {command_choose_printed, "nicht_drucken.htm", "IM0605.SCM", opens<prt_show_no_print_dialog>, &one_element},
};
const std::span<const Command> change_commands = commands;
