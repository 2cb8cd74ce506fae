#include "text_dialogs/arc_dialog.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "doc/linked_elements.h"
#include "doc/open_document.h"
#include "doc/undo.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/seen_place.h"
#include "strings_main.h"
#include "support/measure.h"
#include "text/arc_text.h"
#include "text/text_shape.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/unit_choice.h"

enum {
    id_upper = 100,
    id_lower = 101,
    id_first_angle = 220,
    id_constant_radius = 333,
    id_shown_angle = 340,
    id_text = 500,
    id_radius = 501,
    id_upper_picture = 1100,
    id_lower_picture = 1101,
};

static constexpr int angles[] = {0, 270, 180, 90};  // of the buttons from id_first_angle on
static constexpr int smallest_radius = 10;          // label units

static constexpr auto controls = with_group(unit_choice, {{IDOK, 0, txt::hiermit_uebernehmen_sie_die_32448},
                                                          {300, txt::ausrichtung_19400},
                                                          {301, txt::textbogenstart},
                                                          {id_text, 0, txt::taetigen_sie_hier_ihre_einstellungen}});
static constexpr DialogLook look = {
    .position_key = "TextbogenDialog",
    .title = txt::textbogen,
    .banner = txt::textbogen,
    .help_page = "Textbogen_erstellen.htm",
    .movie = "IM060705.SCM",
    .controls = controls,
};

struct ArcChoice {
    ElementRecord text;
    double radius;
    bool is_lower, keeps_radius;
    int angle;  // the user may have turned the text by any
    MeasureFields fields = {};
};

static void show(HWND dialog, const ArcChoice& choice)
{
    static constexpr const char* upper[] = {"BOGEN1", "BOGEN1_270", "BOGEN1_180", "BOGEN1_90"};
    static constexpr const char* lower[] = {"BOGEN2", "BOGEN2_270", "BOGEN2_180", "BOGEN2_90"};
    const int quarter = choice.angle / 90 % 4;
    dialog_set_picture(dialog, id_upper_picture, upper[quarter]);
    dialog_set_picture(dialog, id_lower_picture, lower[quarter]);
    CheckRadioButton(dialog, id_upper, id_lower, choice.is_lower ? id_lower : id_upper);
    for (int i = 0; i < 4; ++i)
        ui_set_checked(dialog, id_first_angle + i, angles[i] == choice.angle);
    ui_set_text(dialog, id_shown_angle, std::to_string(choice.angle) + "°");
}

static void set_up(HWND dialog)
{
    auto& choice = dialog_record<ArcChoice>(dialog);
    ui_set_text(dialog, id_text, choice.text.text);
    SendDlgItemMessageA(dialog, id_text, EM_LIMITTEXT, max_text_length, 0);
    ui_attach_numeric_edit(dialog, id_radius, {.most_characters = 5});
    choice.fields.set_up(dialog);
    choice.fields.show(dialog, id_radius, choice.radius);
    ui_set_checked(dialog, id_constant_radius, choice.keeps_radius);
    show(dialog, choice);
}

static bool take(HWND dialog, ArcChoice& choice)
{
    const std::string text = ui_get_text(dialog, id_text);
    if (text.empty()) {
        ui_message(dialog, txt::bitte_machen_sie_eine_eingabe);
        ui_focus(dialog, id_text);
        return false;
    }
    const auto radius = choice.fields.read(dialog, id_radius, smallest_radius);
    if (!radius)
        return false;
    choice.text.text = text;
    choice.radius = *radius;
    choice.keeps_radius = ui_is_checked(dialog, id_constant_radius);
    return true;
}

static void on_command(HWND dialog, int control, int notice)
{
    auto& choice = dialog_record<ArcChoice>(dialog);
    if (notice != BN_CLICKED || choice.fields.choose_unit(dialog, control))
        return;
    switch (control) {
    case id_upper:
    case id_upper_picture:
    case id_lower:
    case id_lower_picture:
        choice.is_lower = control == id_lower || control == id_lower_picture;
        return show(dialog, choice);
    case id_first_angle:
    case id_first_angle + 1:
    case id_first_angle + 2:
    case id_first_angle + 3:
        choice.angle = angles[control - id_first_angle];
        return show(dialog, choice);
    case IDOK:
        if (take(dialog, choice))
            EndDialog(dialog, IDOK);
        return;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

// The circle half of which the straight text would fill
static double radius_for(const ElementRecord& text)
{
    ElementRecord straight = text;
    straight.arc_amount = 0;
    return geo_get_element_width(g_open.scene(), straight) * g_open.view.zoom / std::numbers::pi;
}

static void set_radius(ElementRecord& text, double radius)
{
    text.arc_radius = text.arc_extra = static_cast<int16_t>(std::clamp(radius, 1.0, 32000.0));
}

// Asks how a text shall run along a circle. Nothing when the user cancelled.
static std::optional<ElementRecord> text_show_arc_dialog(HWND owner, const ElementRecord& text)
{
    const bool is_arc = text.arc_amount != 0;
    ArcChoice choice = {
        .text = text,
        .radius = text.arc_radius > 0 ? text.arc_radius : radius_for(text),
        .is_lower = is_arc && text.has_style(style_arc_other_side),
        .keeps_radius = !is_arc || text.has_style(style_keeps_circle),
        .angle = (text.angle % 360 + 360) % 360,
    };
    if (run_dialog(owner, "TEXTBOGEN", dialog_procedure<look, set_up, on_command>, &choice) != IDOK)
        return std::nullopt;

    ElementRecord& bent = choice.text;
    bent.arc_amount = text_arc_amount(bent, choice.is_lower);
    set_radius(bent, choice.radius);
    bent.angle = static_cast<int16_t>(choice.angle);
    if (choice.angle == 0)
        bent.sub_kind = 1;
    bent.set_style(style_arc_other_side, choice.is_lower);
    bent.set_style(style_keeps_circle, choice.keeps_radius);
    return bent;
}

// A text at the edge of the label would bend beyond it, out of sight.
static void place_bent(const ElementRecord& before, ElementRecord& bent)
{
    const Scene scene = g_open.scene();
    if (before.arc_amount == 0)
        geo_place_rotated(scene, bent);
    if (geo_lies_on_label(scene, before))
        geo_bring_onto_label(scene, bent);
}

static bool one_text_selected()
{
    return g_open.selection.size() == 1 && g_open.document.elements()[g_open.selection[0]].kind == ElementKind::text;
}

bool text_bend_selected(HWND owner)
{
    constexpr size_t fewest_letters = 5;
    if (!one_text_selected())
        return false;
    const int index = g_open.selection[0];
    const ElementRecord text = g_open.document.elements()[index];
    if (text.text.size() < fewest_letters)
        return false;
    if (auto bent = text_show_arc_dialog(owner, text)) {
        place_bent(text, *bent);
        canvas_change_element(index, std::move(*bent));
    }
    return true;
}

bool text_bend_selected_at_once()
{
    if (!one_text_selected())
        return false;
    const int index = g_open.selection[0];
    const ElementRecord& text = g_open.document.elements()[index];
    ElementRecord bent = text;
    if (bent.arc_radius < 1)
        set_radius(bent, radius_for(bent));
    bent.arc_amount = text_arc_amount(bent, false);
    place_bent(text, bent);
    canvas_change_element(index, std::move(bent));
    return true;
}

// ---- Texts along lines

static int letter_height(ElementRecord text)  // label units
{
    text.arc_amount = 0;
    return rounded(geo_get_element_height(g_open.scene(), text) * g_open.view.zoom);
}

static bool is_ellipse(const ElementRecord& element)
{
    return element.kind == ElementKind::shape && element.shape_code() % 150 % 2 == 1;
}

// A straight line as one drawn by hand through two points
static ElementRecord as_freehand_line(ElementRecord line)
{
    const LabelPoint first = line.first_end(), second = line.second_end();
    line.kind = ElementKind::polygon;
    line.sub_kind = 1;
    line.points.set({{first.x - line.left, first.y - line.top}, {second.x - line.left, second.y - line.top}});
    return line;
}

// The letters stand outside, so that the text begins left of the ellipse when the label has room there.
static ElementRecord text_round_ellipse(ElementRecord text, const ElementRecord& ellipse)
{
    const int letters = letter_height(text);
    const LabelPoint first = ellipse.first_end(), second = ellipse.second_end();
    const int radius = std::min(std::abs(second.x - first.x), std::abs(second.y - first.y)) / 2;
    text.left = static_cast<int16_t>(std::max((first.x + second.x) / 2 - radius - letters, 0));
    text.top = static_cast<int16_t>((first.y + second.y) / 2);  // an arc text keeps its centre there
    text.angle = 0;
    text.sub_kind = 0;
    text.set_style(style_arc_other_side, false);
    set_radius(text, radius);
    text.arc_amount = text_arc_amount(text, false);
    return text;
}

bool text_join_selected_with_line()
{
    Elements& elements = g_open.document.elements();
    int text = -1, line = -1;
    for (const int index : g_open.selection) {
        const ElementRecord& element = elements[index];
        if (element.kind == ElementKind::text)
            text = index;
        else if (element.kind == ElementKind::polygon || is_ellipse(element) ||
                 (element.kind == ElementKind::shape && element.shape_code() == 0))
            line = index;
    }
    if (text < 0 || line < 0 || g_open.selection.size() != 2)
        return false;

    undo_push_before_change();
    const ElementRecord& drawn = elements[line];
    if (is_ellipse(drawn)) {
        elements[text] = text_round_ellipse(elements[text], drawn);
    } else {
        elements[text] = text_make_shape_from_freehand_line(
            elements[text], drawn.kind == ElementKind::shape ? as_freehand_line(drawn) : drawn,
            letter_height(elements[text]));
    }
    doc_remove_element(elements, line);
    canvas_select({line < text ? text - 1 : text});
    g_open.modified = true;
    g_document_events.repaint();
    return true;
}
