#include "canvas/size_dialogs.h"

#include <algorithm>
#include <set>

#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/view_aids.h"
#include "geometry/aligning.h"
#include "geometry/blocks.h"
#include "geometry/centring.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/common_value.h"
#include "ui/controls/change.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/unit_choice.h"
#include "ui/wait_cursor.h"

struct SizeFields : MeasureFields {
    std::set<int> typed_sides;  // since the size was shown
};

// What the user has typed; several elements show what they have in common, and what he leaves alone stays as it is.
struct TypedMeasures {
    std::optional<double> width, height, left, top;  // label units
};

static std::vector<const ElementRecord*> measured_elements(bool with_height = false)
{
    std::vector<const ElementRecord*> elements;
    for (const int index : g_open.selection) {
        const ElementRecord& element = g_open.document.elements()[index];
        const Measured measured = geo_what_is_measured(element);
        if (with_height ? measured == Measured::width_and_height : measured != Measured::none)
            elements.push_back(&element);
    }
    return elements;
}

static std::vector<Block> selected_blocks()
{
    const View units = geo_unit_view(g_open.document, g_open.view.orientation);
    return geo_blocks_of({g_open.document, units}, g_open.selection);
}

// ---- Size

static void attach_fields(HWND dialog, std::initializer_list<int> fields)
{
    const View units = geo_unit_view(g_open.document, g_open.view.orientation);
    for (const int field : fields) {
        const bool is_across = field == id_width || field == id_left;
        ui_attach_numeric_edit(dialog, field,
                               {.most_characters = 8,
                                .with_arrows = true,
                                .lowest = field == id_width || field == id_height,
                                .highest = is_across ? units.shown_width_px() : units.shown_height_px()});
    }
}

static void show_size(HWND dialog, SizeFields& fields)
{
    const auto width = [](const ElementRecord& e) { return geo_get_seen_size(g_open.scene(), e).width; };
    const auto height = [](const ElementRecord& e) { return geo_get_seen_size(g_open.scene(), e).height; };
    if (const auto elements = measured_elements(); !elements.empty())
        fields.show(dialog, id_width, common_value(elements, width));
    if (const auto elements = measured_elements(true); !elements.empty())
        fields.show(dialog, id_height, common_value(elements, height));
    fields.typed_sides.clear();
}

// The other side of a picture follows what the user types, until he types there as well.
static void side_changed(HWND dialog, int side)
{
    auto& fields = dialog_record<SizeFields>(dialog);
    if ((side != id_width && side != id_height) || GetFocus() != GetDlgItem(dialog, side))
        return;
    fields.typed_sides.insert(side);
    const auto typed = fields.typed(dialog, side);
    if (fields.typed_sides.size() > 1 || g_open.selection.size() != 1 || !typed)
        return;
    const ElementRecord& picture = g_open.document.elements()[g_open.selection[0]];
    const auto [width, height] = geo_get_seen_size(g_open.scene(), picture);
    if (!picture.has_picture() || width <= 0 || height <= 0)
        return;
    if (side == id_width)
        fields.enter(dialog, id_height, *typed * height / width);
    else
        fields.enter(dialog, id_width, *typed * width / height);
}

static void set_up_size(HWND dialog)
{
    auto& fields = dialog_record<SizeFields>(dialog);
    const auto elements = measured_elements();
    const bool has_height = elements.empty() || !measured_elements(true).empty();
    attach_fields(dialog, {id_width});
    if (has_height)
        attach_fields(dialog, {id_height});
    for (const int control : {id_height, id_height_label})
        ui_show(dialog, control, has_height);
    if (!elements.empty() && common_value(elements, geo_what_is_measured) == Measured::length)
        ui_set_text(dialog, id_width_label, txt::laenge_31150);
    for (const int control : {id_width, id_height})
        ui_enable(dialog, control, !elements.empty());
    fields.set_up(dialog);
    show_size(dialog, fields);
}

static bool read_size(HWND dialog, const MeasureFields& fields, TypedMeasures& entries)
{
    return fields.read_entered(dialog, id_width, entries.width, 1) &&
           fields.read_entered(dialog, id_height, entries.height, 1);
}

// The one that he typed in last, unless he has clicked on a button since
static int field_to_correct(const TypedMeasures& entries)
{
    if (const int focused = GetDlgCtrlID(GetFocus()); focused >= id_width && focused <= id_top)
        return focused;
    return entries.left ? id_left : entries.top ? id_top : entries.width || !entries.height ? id_width : id_height;
}

// False: it does not fit and stays as it was.
template <class Change>
static bool change_block(const Block& block, Change change)
{
    Elements& elements = g_open.document.elements();
    Elements changed;
    for (const int index : block.members)
        changed.push_back(elements[index]);
    {
        const WaitCursor wait;  // a text tries many fonts
        change(changed);
    }
    for (ElementRecord& element : changed)
        geo_recentre_element(g_open.document, element);
    for (size_t i = 0; i < changed.size(); ++i)
        if (!geo_stays_on_label(g_open.scene(), elements[block.members[i]], changed[i]))
            return false;
    for (size_t i = 0; i < changed.size(); ++i)
        elements[block.members[i]] = std::move(changed[i]);
    return true;
}

// Changes what is selected, group by group, until one does not fit. Then the user is told and can correct what he
// typed.
template <class Change>
static bool change_selected(HWND dialog, const TypedMeasures& entries, Change change)
{
    bool all_fit = false;
    change_label([&](Document&) {
        all_fit =
            std::ranges::all_of(selected_blocks(), [&](const Block& block) { return change_block(block, change); });
    });
    if (all_fit)
        return true;
    const int field = field_to_correct(entries);
    ui_error(dialog, txt::passt_nicht_komplett_auf_die_11500);
    ui_focus(dialog, field);
    return false;
}

static void resize(ElementRecord& element, const TypedMeasures& entries)
{
    const Scene scene = g_open.scene();
    const SeenSize before = geo_get_seen_size(scene, element);
    geo_set_seen_size(scene, element, {entries.width.value_or(before.width), entries.height.value_or(before.height)});
}

// What has no room at its place moves to the left or top edge.
static void resize_on_label(ElementRecord& element, const TypedMeasures& entries)
{
    const Scene scene = g_open.scene();
    const LabelPoint place = geo_get_seen_place(scene, element);
    const ElementRecord before = element;
    resize(element, entries);
    if (element == before)
        return;
    for (const LabelPoint other : {LabelPoint{place.x, 0}, LabelPoint{0, place.y}, LabelPoint{0, 0}})
        if (!geo_stays_on_label(scene, before, element))
            geo_set_seen_place(scene, element, other);
    view_align_element_to_help_line(scene.document, element);
}

static bool apply_size(HWND dialog, const MeasureFields& fields)
{
    TypedMeasures entries;
    return read_size(dialog, fields, entries) && change_selected(dialog, entries, [&](Elements& elements) {
               for (ElementRecord& element : elements)
                   resize_on_label(element, entries);
           });
}

constexpr DialogLook size_look = {.position_key = "SizeDialog",
                                  .title = txt::grafikgroesse,
                                  .banner = txt::groesse_1441,
                                  .help_page = "Größe_ändern.htm",
                                  .movie = "IM0602.SCM"};

static void on_size_command(HWND dialog, int control, int notice)
{
    if (notice == EN_CHANGE)
        return side_changed(dialog, control);
    auto& fields = dialog_record<SizeFields>(dialog);
    if ((control == IDOK || control == id_size_apply) && apply_size(dialog, fields)) {
        show_size(dialog, fields);
        if (control == IDOK)
            EndDialog(dialog, IDOK);
    } else if (control == IDCANCEL) {
        EndDialog(dialog, IDCANCEL);
    }
    fields.choose_unit(dialog, control);
}

void pic_show_size_dialog(HWND owner)
{
    LabelChange change;
    SizeFields fields;
    run_dialog(owner, "ELEMENTSizeDlg", dialog_procedure<size_look, set_up_size, on_size_command>, &fields);
    change.keep();
}

// ---- Size and place

static void geo_show_placement_position(HWND dialog, MeasureFields& fields)
{
    const std::vector<Block> blocks = selected_blocks();
    fields.show(dialog, id_left, common_value(blocks, [](const Block& block) { return double(block.box.left); }));
    fields.show(dialog, id_top, common_value(blocks, [](const Block& block) { return double(block.box.top); }));
}

static void show_centred(HWND dialog)
{
    const auto centred = std::ranges::count_if(
        g_open.selection, [](int index) { return g_open.document.elements()[index].has_state(state_centred); });
    const bool all = centred == static_cast<int>(g_open.selection.size());
    CheckDlgButton(dialog, id_size_centred, all ? BST_CHECKED : centred ? BST_INDETERMINATE : BST_UNCHECKED);
    ui_enable(dialog, id_size_centred, std::ranges::any_of(g_open.selection, [](int index) {
                  return g_open.document.elements()[index].kind != ElementKind::shape;
              }));
    ui_enable(dialog, id_left, !all);
}

// A group keeps its shape: its corner goes there.
static void place(Elements& elements, const TypedMeasures& entries)
{
    const Scene scene = g_open.scene();
    LabelPoint corner = geo_get_seen_place(scene, elements.front());
    for (const ElementRecord& element : elements) {
        const LabelPoint own = geo_get_seen_place(scene, element);
        corner = {std::min(corner.x, own.x), std::min(corner.y, own.y)};
    }
    const POINT way = geo_label_direction(scene.view, {rounded(entries.left.value_or(corner.x)) - corner.x,
                                                       rounded(entries.top.value_or(corner.y)) - corner.y});
    for (ElementRecord& element : elements)
        geo_move_element(element, way.x, way.y);
}

static bool geo_apply_placement(HWND dialog, const MeasureFields& fields)
{
    TypedMeasures entries;
    return read_size(dialog, fields, entries) && fields.read_entered(dialog, id_left, entries.left) &&
           fields.read_entered(dialog, id_top, entries.top) &&
           change_selected(dialog, entries, [&](Elements& elements) {
               for (ElementRecord& element : elements)
                   resize(element, entries);
               place(elements, entries);
           });
}

static void switch_centred(HWND dialog, MeasureFields& fields)
{
    const bool on = IsDlgButtonChecked(dialog, id_size_centred) != BST_CHECKED;
    change_label([=](Document& document) {
        for (const int index : g_open.selection)
            geo_keep_centred(g_open.scene(), document.elements()[index], on);
    });
    show_centred(dialog);
    geo_show_placement_position(dialog, fields);
}

static void on_placement_command(HWND dialog, int control, int notice)
{
    if (notice == EN_CHANGE)
        side_changed(dialog, control);
    if (notice != BN_CLICKED)
        return;
    auto& fields = dialog_record<SizeFields>(dialog);
    switch (control) {
    case IDOK:
    case id_size_apply:
        if (!geo_apply_placement(dialog, fields))
            return;
        show_size(dialog, fields);
        geo_show_placement_position(dialog, fields);
        if (control == IDOK)
            EndDialog(dialog, IDOK);
        return;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
        return;
    case id_size_centred:
        return switch_centred(dialog, fields);
    case id_centre_across:
    case id_centre_down:
        change_label([=](Document& document) {
            geo_centre_selection(document, g_open.view, g_open.selection,
                                 control == id_centre_down ? SeenAxis::vertical : SeenAxis::horizontal);
        });
        return geo_show_placement_position(dialog, fields);
    }
    fields.choose_unit(dialog, control);
}

constexpr auto placement_controls =
    std::to_array<DialogControl>({{id_centre_down, 730, "BT_FUD"}, {id_centre_across, 720, "BT_FLR"}});
constexpr DialogLook placement_look = {.position_key = "PlatzDialog",
                                       .title = txt::platzieren,
                                       .banner = txt::platzieren,
                                       .help_page = "platzieren.htm",
                                       .movie = "IM0610.SCM",
                                       .controls = placement_controls};

static void set_up_placement(HWND dialog)
{
    set_up_size(dialog);
    attach_fields(dialog, {id_left, id_top});
    geo_show_placement_position(dialog, dialog_record<SizeFields>(dialog));
    show_centred(dialog);
}

void geo_show_placement_dialog(HWND owner)
{
    LabelChange change;
    SizeFields fields;
    run_dialog(owner, "ELEMENTPlatzDlg", dialog_procedure<placement_look, set_up_placement, on_placement_command>,
               &fields);
    change.keep();
}
