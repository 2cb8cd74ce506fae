#include "text_dialogs/arc_dialog.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selected_elements.h"
#include "canvas/selecting.h"
#include "doc/linked_elements.h"
#include "doc/open_document.h"
#include "geometry/bending.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "picture/shapes.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "text/arc_text.h"
#include "text/text_metrics.h"
#include "text/text_shape.h"
#include "ui/controls/text.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/name_dialog.h"
#include "ui/unit_choice.h"

static constexpr int angles[] = {0, 270, 180, 90};  // of the buttons from id_first_angle on
static constexpr int smallest_radius = 10;          // label units

static constexpr auto controls = std::to_array<DialogControl>({{IDOK, txt::hiermit_uebernehmen_sie_die_32448}});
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
    double turn;  // degrees clockwise of a bow whose middle is at the top, of a lower one at the bottom
    MeasureFields fields = {};
};

static void show(HWND dialog, const ArcChoice& choice)
{
    static constexpr const char* upper[] = {"BOGEN1", "BOGEN1_270", "BOGEN1_180", "BOGEN1_90"};
    static constexpr const char* lower[] = {"BOGEN2", "BOGEN2_270", "BOGEN2_180", "BOGEN2_90"};
    const int turn = nearest(choice.turn) % 360, quarter = turn / 90;
    dialog_set_picture(dialog, id_upper_picture, upper[quarter]);
    dialog_set_picture(dialog, id_lower_picture, lower[quarter]);
    CheckRadioButton(dialog, id_upper, id_lower, choice.is_lower ? id_lower : id_upper);
    for (int i = 0; i < 4; ++i)
        ui_set_checked(dialog, id_first_angle + i, angles[i] == turn);
    ui_set_text(dialog, id_shown_angle, std::to_string(turn) + "°");
}

static void set_up(HWND dialog)
{
    auto& choice = dialog_record<ArcChoice>(dialog);
    ui_set_text(dialog, id_arc_text, choice.text.text);
    SendDlgItemMessageA(dialog, id_arc_text, EM_LIMITTEXT, max_text_length, 0);
    choice.fields.set_up(dialog);
    choice.fields.show(dialog, id_arc_radius, choice.radius);
    ui_set_checked(dialog, id_constant_radius, choice.keeps_radius);
    show(dialog, choice);
}

static bool take(HWND dialog, ArcChoice& choice)
{
    const auto text = ui_read_text(dialog, id_arc_text);
    if (!text)
        return false;
    const auto radius = choice.fields.read(dialog, id_arc_radius, smallest_radius);
    if (!radius)
        return false;
    choice.text.text = *text;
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
        choice.turn = angles[control - id_first_angle];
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
    return geo_get_element_size(g_open.scene(), straight).cx * g_open.view.zoom / std::numbers::pi;
}

static void set_radius(ElementRecord& text, double radius)
{
    text.arc_radius = text.arc_extra = nearest(std::clamp(radius, 1.0, 32000.0));
}

static int middle_of(bool is_lower) { return is_lower ? 270 : 90; }

// Asks how a text shall run along a circle. Nothing when the user cancelled.
static std::optional<ElementRecord> text_show_arc_dialog(HWND owner, const ElementRecord& text)
{
    const bool is_arc = text.arc_amount != 0;
    ArcChoice choice = {
        .text = text,
        .radius = text.arc_radius > 0 ? text.arc_radius : radius_for(text),
        .is_lower = is_arc && text.has_style(style_arc_other_side),
        .keeps_radius = !is_arc || text.has_style(style_keeps_circle),
        .turn = is_arc ? std::round(text_arc_turn(text)) : (text.angle % 360 + 360) % 360,
    };
    if (run_dialog(owner, "TEXTBOGEN", dialog_procedure<look, set_up, on_command>, &choice) != IDOK)
        return std::nullopt;

    ElementRecord& bent = choice.text;
    bent.arc_amount = text_arc_amount(bent, choice.is_lower);
    set_radius(bent, choice.radius);
    if (nearest(choice.turn) % 360 == 0)
        bent.set_half_circle(1);
    bent.set_style(style_arc_other_side, choice.is_lower);
    bent.set_style(style_keeps_circle, choice.keeps_radius);
    text_set_arc_middle(bent, middle_of(choice.is_lower) + choice.turn);
    if (is_arc)
        geo_keep_arc_centre(g_open.document, text, bent);
    return bent;
}

// A new bow stands above the middle of where the text was. At the edge of the label it would bend beyond it, out of
// sight.
static void change_into(int index, ElementRecord bent)
{
    const Scene scene = g_open.scene();
    geo_place_rotated(scene, bent);
    if (const ElementRecord& straight = g_open.document.elements()[index]; straight.arc_amount == 0) {
        const RECT before = geo_get_seen_box(scene, straight), bow = geo_get_seen_box(scene, bent);
        geo_set_seen_place(scene, bent, {(before.left + before.right - width_of(bow)) / 2, before.top});
    }
    geo_bring_onto_label(scene, bent);
    canvas_change_element(index, std::move(bent));
}

static void put_round_label(ElementRecord bow)
{
    geo_place_rotated(g_open.scene(), bow);
    const Scene units = {g_open.document, geo_unit_view(g_open.document)};
    const POINT centre = geo_get_arc_centre(units, bow);
    geo_move_element(bow, units.view.label_width_px / 2 - centre.x, units.view.label_height_px / 2 - centre.y);
    canvas_change_element(g_open.selection[0], std::move(bow));
}

static void ask_for_bow(HWND owner, const ElementRecord& text)
{
    if (auto bent = text_show_arc_dialog(owner, text))
        change_into(g_open.selection[0], std::move(*bent));
}

static std::optional<ElementRecord> selected_text()  // as it is seen
{
    const auto text = canvas_selected_alone([](const ElementRecord& e) { return e.kind == ElementKind::text; });
    return text ? std::optional(geo_as_seen(g_open.scene(), g_open.document.elements()[*text])) : std::nullopt;
}

bool text_can_be_bent(const ElementRecord& element)
{
    constexpr size_t fewest_letters = 5;
    return element.kind == ElementKind::text && element.text.size() >= fewest_letters;
}

bool text_bend_selected(HWND owner)
{
    const auto text = selected_text();
    if (!text || !text_can_be_bent(*text))
        return false;
    ask_for_bow(owner, *text);
    return true;
}

bool text_bend_selected_at_once(HWND owner)
{
    auto text = selected_text();
    if (!text || text->text.empty())
        return false;
    if (text->arc_amount != 0) {
        ask_for_bow(owner, *text);
        return true;
    }
    const double half_circle = radius_for(*text);
    const int edge = geo_get_circle_at_edge(g_open.document, *text);
    const bool runs_round_label = g_open.document.format.is_round() && half_circle < 2 * edge;  // else it is too long
    const RECT box = geo_get_element_view_box(g_open.scene(), g_open.document.elements()[g_open.selection[0]]);
    const bool is_lower = runs_round_label && box.top + box.bottom > g_open.view.shown_height_px();
    if (text->arc_radius < 1)
        set_radius(*text, runs_round_label ? edge : half_circle);
    text->set_style(style_arc_other_side, is_lower);
    text_set_arc_middle(*text, middle_of(is_lower));
    text->arc_amount = text_arc_amount(*text, is_lower);
    runs_round_label ? put_round_label(std::move(*text)) : change_into(g_open.selection[0], std::move(*text));
    return true;
}

// ---- Texts along lines

static int letter_height(ElementRecord text)  // label units
{
    text.arc_amount = 0;
    return rounded(geo_get_element_size(g_open.scene(), text).cy * g_open.view.zoom);
}

static bool is_ellipse(const ElementRecord& element)
{
    const int form = ShapeCode::of(element).form;
    return element.kind == ElementKind::shape && (form == form_ellipse || form == form_circle);
}

static std::vector<LabelPoint> take_points(ElementRecord& line)  // as they are seen, from the corner of their box
{
    if (line.kind == ElementKind::polygon) {
        std::vector<LabelPoint> points = shape_turn_points(*line.points, line.angle);
        return line.has_style(style_mirrored) ? shape_mirror_points(std::move(points)) : points;
    }
    const LabelPoint first = line.first_end(), second = line.second_end();
    const LabelPoint corner = {std::min(first.x, second.x), std::min(first.y, second.y)};
    line.move_to(corner);
    return {{first.x - corner.x, first.y - corner.y}, {second.x - corner.x, second.y - corner.y}};
}

// A line along which a text can be read: from left to right, or upwards when it is steep
static ElementRecord as_freehand_line(ElementRecord line)
{
    constexpr int steep = 3;
    std::vector<LabelPoint> points = take_points(line);
    SIZE size = shape_points_extent(points);
    line.kind = ElementKind::polygon;
    line.angle = size.cy > steep * size.cx ? 90 : 0;
    if (line.angle != 0) {
        points = shape_turn_points(std::move(points), 270);
        std::swap(size.cx, size.cy);
    }
    if (points.front().x > points.back().x)
        std::ranges::reverse(points);
    line.box_width = line.orig_width = size.cx;
    line.box_height = line.orig_height = size.cy;
    line.points.set(std::move(points));
    return line;
}

// The letters stand outside, so that the text begins left of the ellipse when the label has room there.
static ElementRecord text_round_ellipse(ElementRecord text, const ElementRecord& ellipse)
{
    const int letters = letter_height(text);
    const LabelPoint first = ellipse.first_end(), second = ellipse.second_end();
    const int radius = std::min(std::abs(second.x - first.x), std::abs(second.y - first.y)) / 2;
    text.left = std::max((first.x + second.x) / 2 - radius - letters, 0);
    text.top = (first.y + second.y) / 2;  // an arc text keeps its centre there
    text.set_half_circle(0);
    text.set_style(style_arc_other_side, false);
    set_radius(text, radius);
    text_set_arc_middle(text, middle_of(false));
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
        else if ((element.kind == ElementKind::polygon && element.points) || is_ellipse(element) ||
                 (element.kind == ElementKind::shape && ShapeCode::of(element).form == form_line))
            line = index;
    }
    if (text < 0 || line < 0 || g_open.selection.size() != 2)
        return false;

    LabelChange change;
    const Scene scene = g_open.scene();
    const ElementRecord letters = geo_as_seen(scene, elements[text]), drawn = geo_as_seen(scene, elements[line]);
    ElementRecord joined = is_ellipse(drawn) ? text_round_ellipse(letters, drawn)
                                             : text_make_shape_from_freehand_line(letters, as_freehand_line(drawn),
                                                                                  letter_height(letters));
    geo_place_rotated(scene, joined);
    if (!is_ellipse(drawn))  // the letters hang below a line, but round an ellipse they keep its centre
        geo_bring_onto_label(scene, joined);
    elements[text] = std::move(joined);
    doc_remove_element(elements, line);
    canvas_select({line < text ? text - 1 : text});
    change.keep();
    return true;
}
