#include "canvas/size_dialogs.h"

#include <algorithm>

#include "barcode/series.h"
#include "canvas/canvas_state.h"
#include "doc/live_change.h"
#include "geometry/aligning.h"
#include "geometry/centring.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "support/message.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/unit_choice.h"
#include "ui/wait_cursor.h"

constexpr int id_apply = 3, id_width = 200, id_height = 201, id_left = 202, id_top = 203, id_width_label = 300,
              id_height_label = 301, id_centred = 900, id_centre_down = 1031, id_centre_across = 1032;

static ElementRecord& first_selected() { return g_open.document.elements()[g_open.selection.front()]; }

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

static void show_size(HWND dialog, MeasureFields& fields)
{
    const SeenSize size = geo_get_seen_size(g_open.scene(), first_selected());
    fields.show(dialog, id_width, size.width);
    if (geo_what_is_measured(first_selected()) == Measured::width_and_height)
        fields.show(dialog, id_height, size.height);
}

static void set_up_size(HWND dialog)
{
    auto& fields = dialog_record<MeasureFields>(dialog);
    const Measured measured = geo_what_is_measured(first_selected());
    if (measured == Measured::width_and_height) {
        attach_fields(dialog, {id_width, id_height});
    } else {
        attach_fields(dialog, {id_width});
        ui_show(dialog, id_height, false);
        ui_show(dialog, id_height_label, false);
    }
    if (measured == Measured::length)
        ui_set_text(dialog, id_width_label, txt::laenge_31150);
    ui_enable(dialog, id_width, measured != Measured::none);
    fields.set_up(dialog);
    show_size(dialog, fields);
}

static std::optional<SeenSize> read_size(HWND dialog, const MeasureFields& fields)
{
    const Measured measured = geo_what_is_measured(first_selected());
    if (measured == Measured::none)
        return SeenSize{};
    const auto width = fields.read(dialog, id_width, 1);
    if (!width || measured != Measured::width_and_height)
        return width ? std::optional(SeenSize{*width, *width}) : std::nullopt;
    const auto height = fields.read(dialog, id_height, 1);
    return height ? std::optional(SeenSize{*width, *height}) : std::nullopt;
}

static void warn_of_narrow_barcode(const ElementRecord& before, const ElementRecord& after)
{
    if (before.is_barcode() && after.box_width < before.box_width)
        ui_message(g_canvas.canvas, txt::warnung_es_kann_zu_fehlern_beim);
}

// Changes the selected elements one by one until one does not fit: that stays as it was, and the user is told.
template <class Change>
static bool change_selected(HWND dialog, Change change)
{
    bool all_fit = true;
    for (const int index : g_open.selection) {
        ElementRecord& element = g_open.document.elements()[index];
        ElementRecord changed = element;
        {
            const WaitCursor wait;  // a text tries many fonts
            change(changed);
        }
        all_fit = geo_stays_on_label(g_open.scene(), element, changed);
        if (!all_fit)
            break;
        warn_of_narrow_barcode(element, changed);
        element = std::move(changed);
        ser_change_copies(g_open.document, element);
    }
    g_document_events.repaint();
    if (!all_fit) {
        ui_error(dialog, txt::passt_nicht_komplett_auf_die_11500);
        ui_focus(dialog, id_width);
    }
    return all_fit;
}

// What has no room at its place moves to the left or top edge.
static void resize(ElementRecord& element, SeenSize size)
{
    const Scene scene = g_open.scene();
    const LabelPoint place = geo_get_seen_place(scene, element);
    geo_set_seen_size(scene, element, size);
    for (const LabelPoint other : {LabelPoint{place.x, 0}, LabelPoint{0, place.y}, LabelPoint{0, 0}})
        if (!geo_lies_on_label(scene, element))
            geo_set_seen_place(scene, element, other);
}

static bool apply_size(HWND dialog, const MeasureFields& fields)
{
    const auto size = read_size(dialog, fields);
    return size && change_selected(dialog, [&](ElementRecord& element) { resize(element, *size); });
}

constexpr auto size_controls = with_group(unit_choice, {{IDCANCEL, txt::schliessen},
                                                        {id_apply, txt::uebernehmen_32658},
                                                        {id_width_label, txt::breite_8300},
                                                        {id_height_label, txt::hoehe_2400}});
constexpr DialogLook size_look = {.position_key = "SizeDialog",
                                  .title = txt::grafikgroesse,
                                  .banner = txt::groesse_1441,
                                  .help_page = "Größe_ändern.htm",
                                  .movie = "IM0602.SCM",
                                  .controls = size_controls};

static void on_size_command(HWND dialog, int control, int)
{
    auto& fields = dialog_record<MeasureFields>(dialog);
    if ((control == IDOK || control == id_apply) && apply_size(dialog, fields)) {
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
    LiveChange change;
    MeasureFields fields;
    run_dialog(owner, "ELEMENTSizeDlg", dialog_procedure<size_look, set_up_size, on_size_command>, &fields);
    change.keep();
}

// ---- Size and place

static void geo_show_placement_position(HWND dialog, MeasureFields& fields)
{
    const LabelPoint place = geo_get_seen_place(g_open.scene(), first_selected());
    fields.show(dialog, id_left, place.x);
    fields.show(dialog, id_top, place.y);
}

static void show_centred(HWND dialog)
{
    const auto centred = std::ranges::count_if(
        g_open.selection, [](int index) { return g_open.document.elements()[index].has_state(state_centred); });
    const bool all = centred == static_cast<int>(g_open.selection.size());
    CheckDlgButton(dialog, id_centred, all ? BST_CHECKED : centred ? BST_INDETERMINATE : BST_UNCHECKED);
    ui_enable(dialog, id_centred, first_selected().kind != ElementKind::shape);
    ui_enable(dialog, id_left, !all);
}

static bool geo_apply_placement(HWND dialog, const MeasureFields& fields)
{
    const auto size = read_size(dialog, fields);
    const auto left = size ? fields.read(dialog, id_left) : std::nullopt;
    const auto top = left ? fields.read(dialog, id_top) : std::nullopt;
    return top && change_selected(dialog, [&](ElementRecord& element) {
               const Scene scene = g_open.scene();
               geo_set_seen_size(scene, element, *size);
               geo_set_seen_place(scene, element, {rounded(*left), rounded(*top)});
           });
}

static void switch_centred(HWND dialog, MeasureFields& fields)
{
    const bool on = IsDlgButtonChecked(dialog, id_centred) != BST_CHECKED;
    for (const int index : g_open.selection) {
        ElementRecord& element = g_open.document.elements()[index];
        element.set_state(state_centred | state_centred_vertically, false);
        if (on)
            element.set_state(g_open.view.is_upright() ? state_centred : state_centred | state_centred_vertically,
                              true);
        geo_recentre_element(g_open.document, element);
        ser_change_copies(g_open.document, element);
    }
    g_document_events.repaint();
    show_centred(dialog);
    geo_show_placement_position(dialog, fields);
}

static void on_placement_command(HWND dialog, int control, int notice)
{
    auto& fields = dialog_record<MeasureFields>(dialog);
    if (notice != BN_CLICKED)
        return;
    switch (control) {
    case IDOK:
    case id_apply:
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
    case id_centred:
        return switch_centred(dialog, fields);
    case id_centre_across:
    case id_centre_down:
        geo_centre_selection(g_open.document, g_open.view, g_open.selection,
                             control == id_centre_down ? SeenAxis::vertical : SeenAxis::horizontal);
        g_document_events.repaint();
        return geo_show_placement_position(dialog, fields);
    }
    fields.choose_unit(dialog, control);
}

constexpr auto placement_controls = with_group(unit_choice, {{IDCANCEL, txt::schliessen},
                                                             {id_apply, txt::uebernehmen_32658},
                                                             {id_width_label, txt::breite_8300},
                                                             {id_height_label, txt::hoehe_2400},
                                                             {id_centred, txt::immer_mittig},
                                                             {id_centre_down, 0, 730, "BT_FUD"},
                                                             {id_centre_across, 0, 720, "BT_FLR"}});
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
    geo_show_placement_position(dialog, dialog_record<MeasureFields>(dialog));
    show_centred(dialog);
}

void geo_show_placement_dialog(HWND owner)
{
    LiveChange change;
    MeasureFields fields;
    run_dialog(owner, "ELEMENTPlatzDlg", dialog_procedure<placement_look, set_up_placement, on_placement_command>,
               &fields);
    change.keep();
}
