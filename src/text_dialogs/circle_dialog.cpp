#include "text_dialogs/circle_dialog.h"

#include <algorithm>

#include "canvas/label_change.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "geometry/centring.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "strings_main.h"
#include "text/arc_text.h"
#include "text/new_text.h"
#include "text_dialogs/text_sheet.h"
#include "ui/controls/text.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/unit_choice.h"

// One of the two texts and its controls
struct CirclePart {
    int mark;          // circle_part() of its element
    float arc_amount;  // as files have it
    int present, text, radius, upper, lower, upper_picture, lower_picture, keeps_radius, centred, font, font_label,
        text_label, radius_label;
};
static constexpr CirclePart outer = {
    outer_circle_text, 3.78f,          id_outer_circle,        id_outer_text,          id_outer_radius,
    id_outer_upper,    id_outer_lower, id_outer_upper_picture, id_outer_lower_picture, id_outer_constant_radius,
    id_outer_centred,  id_outer_font,  id_outer_font_label,    id_outer_text_label,    id_outer_radius_label};
static constexpr CirclePart inner = {
    inner_circle_text, 1.67f,          id_inner_circle,        id_inner_text,          id_inner_radius,
    id_inner_upper,    id_inner_lower, id_inner_upper_picture, id_inner_lower_picture, id_inner_constant_radius,
    id_inner_centred,  id_inner_font,  id_inner_font_label,    id_inner_text_label,    id_inner_radius_label};

static constexpr DialogControl controls[] = {{IDOK, txt::hiermit_uebernehmen_sie_die_32448},
                                             {outer.font, 0, "BT_FONT"},
                                             {inner.font, 0, "BT_FONT"},
                                             {outer.upper_picture, 0, "BOGEN1"},
                                             {outer.lower_picture, 0, "BOGEN2"},
                                             {inner.upper_picture, 0, "BOGEN1"},
                                             {inner.lower_picture, 0, "BOGEN2"}};
static constexpr DialogLook look = {.position_key = "TextkreisDialog",
                                    .title = txt::textkreis,
                                    .banner = txt::textkreis,
                                    .help_page = "Textkreis_erstellen.htm",
                                    .movie = "IM060707.SCM",
                                    .controls = controls};

static int index_of(const CirclePart& part)  // -1 = the label has none
{
    const Elements& elements = g_open.document.elements();
    const auto found = std::ranges::find_if(elements, [&](const ElementRecord& element) {
        return element.kind == ElementKind::text && element.circle_part() == part.mark;
    });
    return found == elements.end() ? -1 : static_cast<int>(found - elements.begin());
}

static int usual_radius(const CirclePart& part, const ElementRecord& text)
{
    const Document& document = g_open.document;
    return part.mark == inner.mark ? cut(mm_to_units(document.format.inner_diameter + 2) / 2)
                                   : geo_get_circle_at_edge(document, text);
}

static void show(HWND dialog, MeasureFields& fields, const CirclePart& part)
{
    const int index = index_of(part);
    const ElementRecord* text = index < 0 ? nullptr : &g_open.document.elements()[index];
    const bool is_locked = text && text->has_state(state_locked),
               is_lower = text && text->has_style(style_arc_other_side);
    const bool has_room = part.mark == inner.mark || g_open.document.format.shape_code == shape_ring;
    ui_set_checked(dialog, part.present, text);
    // Before the text: where that is typed, its change takes the radius.
    fields.show(dialog, part.radius, text ? text->arc_radius : usual_radius(part, text_new_element("")));
    ui_set_text(dialog, part.text, text ? text->text : std::string());
    CheckRadioButton(dialog, part.upper, part.lower, is_lower ? part.lower : part.upper);
    ui_set_checked(dialog, part.keeps_radius, !text || text->has_style(style_keeps_circle));
    ui_set_checked(dialog, part.centred, !text || text->has_state(state_centred));
    ui_enable(dialog, part.present, has_room && !is_locked);
    for (const int control : {part.text, part.text_label})
        ui_enable(dialog, control, text && has_room && !is_locked);
    for (const int control : {part.radius, part.radius_label, part.upper, part.lower, part.upper_picture,
                              part.lower_picture, part.keeps_radius, part.centred, part.font, part.font_label})
        ui_enable(dialog, control, text);
    ui_show(dialog, part.font, !is_locked);
    ui_show(dialog, part.font_label, !is_locked);
}

// The label shows what the controls say.
static void take(HWND dialog, const MeasureFields& fields, const CirclePart& part)
{
    const int index = index_of(part);
    if (index < 0)
        return;
    LabelChange change;
    ElementRecord& text = g_open.document.elements()[index];
    const ElementRecord before = text;
    text.text = ui_get_text(dialog, part.text);
    if (const double radius = fields.typed(dialog, part.radius).value_or(0); radius > 1)
        text.arc_radius = text.arc_extra = std::min(radius, 32000.0);
    text.arc_amount = part.arc_amount;
    text.style_flags &= style_mirrored;  // it stays as the others on a mirrored label
    text.set_style(style_arc_other_side, ui_is_checked(dialog, part.lower));
    text.set_style(style_keeps_circle, ui_is_checked(dialog, part.keeps_radius));
    if (before.has_style(style_arc_other_side) == text.has_style(style_arc_other_side))
        text_keep_arc_middle(before, text);
    else  // from the top to the bottom, as it is seen
        text_set_arc_middle(text, -text_arc_middle(before) - 2 * g_open.view.orientation);
    geo_keep_centred(g_open.scene(), text, ui_is_checked(dialog, part.centred));
    geo_centre_horizontally(g_open.document, index);
    geo_centre_vertically(g_open.document, index);
    change.keep();
}

static void switch_on_or_off(HWND dialog, MeasureFields& fields, const CirclePart& part)
{
    if (const int index = index_of(part); index >= 0) {
        change_label([=](Document& document) { doc_remove_element(document.elements(), index); });
    } else if (doc_has_room_for()) {
        ElementRecord text = text_new_element("");
        text.set_circle_part(part.mark);
        text.arc_amount = part.arc_amount;
        text.arc_radius = text.arc_extra = usual_radius(part, text);
        text_set_arc_middle(text, 90);
        geo_keep_centred(g_open.scene(), text, true);
        text.set_style(style_keeps_circle, true);
        geo_place_rotated(g_open.scene(), text);
        change_label([&](Document& document) { document.elements().push_back(std::move(text)); });
    }
    show(dialog, fields, part);
    take(dialog, fields, part);
    if (index_of(part) >= 0)
        ui_focus(dialog, part.text);
}

static void choose_font(HWND dialog, MeasureFields& fields, const CirclePart& part)
{
    canvas_select({index_of(part)});
    text_show_text_property_sheet(dialog, TextPage::font);
    canvas_select({});
    show(dialog, fields, part);
    take(dialog, fields, part);
}

static bool is_complete(HWND dialog, const MeasureFields& fields, const CirclePart& part)
{
    if (index_of(part) < 0)
        return true;
    if (ui_get_text(dialog, part.text).empty()) {
        ui_message(dialog, txt::bitte_machen_sie_eine_eingabe);
        ui_focus(dialog, part.text);
        return false;
    }
    constexpr double least_radius = 1.01;
    return fields.read(dialog, part.radius, least_radius).has_value();
}

static void on_click(HWND dialog, MeasureFields& fields, const CirclePart& part, int control)
{
    if (control == part.present)
        return switch_on_or_off(dialog, fields, part);
    if (control == part.font)
        return choose_font(dialog, fields, part);
    if (control == part.upper_picture || control == part.lower_picture)
        CheckRadioButton(dialog, part.upper, part.lower, control == part.upper_picture ? part.upper : part.lower);
    take(dialog, fields, part);
}

static void set_up(HWND dialog)
{
    auto& fields = dialog_record<MeasureFields>(dialog);
    fields.set_up(dialog);
    for (const CirclePart& part : {outer, inner}) {
        SendDlgItemMessageA(dialog, part.text, EM_LIMITTEXT, max_text_length, 0);
        show(dialog, fields, part);
    }
}

static void on_command(HWND dialog, int control, int notice)
{
    auto& fields = dialog_record<MeasureFields>(dialog);
    for (const CirclePart& part : {outer, inner})
        if (notice == EN_CHANGE && GetFocus() == GetDlgItem(dialog, control) &&
            (control == part.text || control == part.radius))
            take(dialog, fields, part);
    if (notice != BN_CLICKED || fields.choose_unit(dialog, control))
        return;
    if (control == IDCANCEL ||
        (control == IDOK && is_complete(dialog, fields, outer) && is_complete(dialog, fields, inner))) {
        EndDialog(dialog, control);
        return;
    }
    for (const CirclePart& part : {outer, inner})
        for (const int own : {part.present, part.upper, part.lower, part.upper_picture, part.lower_picture,
                              part.keeps_radius, part.centred, part.font})
            if (control == own)
                on_click(dialog, fields, part, control);
}

void text_show_circle_dialog(HWND owner)
{
    canvas_select({});
    LabelChange change;
    MeasureFields fields;
    if (run_dialog(owner, "TEXTKREIS", dialog_procedure<look, set_up, on_command>, &fields) == IDOK)
        change.keep();
}
