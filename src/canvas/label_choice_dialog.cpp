#include "canvas/label_choice_dialog.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <set>
#include <string>

#include "barcode/series.h"
#include "canvas/canvas_state.h"
#include "canvas/element_clipboard.h"
#include "canvas/label_change.h"
#include "doc/document_operations.h"
#include "doc/element_kinds.h"
#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "geometry/element_box.h"
#include "geometry/element_sets.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "geometry/run_together.h"
#include "render/sheet_control.h"
#include "render/sheet_picture.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/message.h"
#include "ui/command_numbers.h"
#include "ui/controls/canvas.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/main_window.h"
#include "ui/questions.h"

// Two lines over each other could not be read. Pictures and shapes may lie on others of another size or colour.
static bool is_in_place_of(const Scene& units, const ElementRecord& copy, const ElementRecord& older)
{
    const auto is_line = [](const ElementRecord& text) { return !text.is_arc_text() && text.angle % 90 == 0; };
    const auto area = [](const RECT& box) { return width_of(box) * height_of(box); };
    if (!geo_are_of_one_kind(copy, older))
        return false;
    const RECT box = geo_get_exact_box(units, copy), older_box = geo_get_exact_box(units, older);
    if (copy.kind == ElementKind::text)
        return is_line(copy) && is_line(older) && geo_run_together(box, older_box);
    if (copy.is_drawn() && (copy.color != older.color || copy.pen_color() != older.pen_color()))
        return false;
    RECT common;
    return IntersectRect(&common, &box, &older_box) && 3 * area(common) > std::max(area(box), area(older_box));
}

static std::string content_in_place_of(const Scene& units, const ElementRecord& copy, const Elements& elements)
{
    std::string content;
    for (const ElementRecord& older : elements)
        if (is_in_place_of(units, copy, older) || geo_is_like(copy, older))
            content += doc_content(older);
    return content;
}

// What the open label says there and has said before: where others say the same, it is a copy and not their own.
static std::set<std::string> contents_of_open_label(const Document& document, const ElementRecord& copy)
{
    std::set<std::string> contents = {doc_content(copy)};
    undo_look_back([&](const Document& earlier) {
        if (earlier.current_label == document.current_label && earlier.current_part == document.current_part)
            contents.insert(content_in_place_of({earlier, geo_unit_view(earlier)}, copy, earlier.elements()));
    });
    return contents;
}

OwnContents doc_find_own(const Document& document, const Elements& copies, const ChosenLabels& chosen)
{
    const View units = geo_unit_view(document);
    const size_t labels = document.labels.size();
    OwnContents own(labels + 1);
    bool asks = false;
    for (int copy = 0; copy < static_cast<int>(copies.size()); ++copy) {
        if (ser_is_spread(copies[copy]))
            continue;
        std::vector<std::string> there(labels);
        for (size_t i = 0; i < labels; ++i)
            if (chosen.labels[i])
                there[i] = content_in_place_of({document, units}, copies[copy], document.labels[i].elements);
        std::set<std::string> others(there.begin(), there.end());
        others.erase("");
        const bool several_alike = others.size() == 1 && std::ranges::count(there, "") + 1 < std::ssize(there);
        for (const std::string& content : contents_of_open_label(document, copies[copy]))
            others.erase(content);
        if (others.empty())
            continue;
        asks |= !several_alike;  // which are copies of what it said long ago
        for (size_t i = 0; i < labels; ++i)
            if (there[i].empty() || others.contains(there[i]))  // nobody wants one label's name on those without any
                own[i].push_back(copy);
        own[labels].push_back(copy);
    }
    return asks ? own : OwnContents();
}

// Whether a copy is what has become of an older one, which has moved since or showed something else
static bool comes_for(const Scene& units, const ElementRecord& copy, const ElementRecord& older)
{
    const std::string& content = doc_content(copy);
    const bool shows_the_same = geo_are_of_one_kind(copy, older) && !content.empty() && content == doc_content(older);
    return !ser_is_spread(copy) && (shows_the_same || is_in_place_of(units, copy, older));
}

static bool copy_to(const Document& document, Elements& elements, const Elements& copies, size_t capacity)
{
    const View units = geo_unit_view(document);
    const auto has_like = [](const Elements& others, const ElementRecord& element) {
        return std::ranges::any_of(others, std::bind_front(geo_is_like, std::cref(element)));
    };
    Elements filled = elements;
    for (int i = static_cast<int>(filled.size()) - 1; i >= 0; --i) {
        const auto comes = [&](const ElementRecord& copy) { return comes_for({document, units}, copy, filled[i]); };
        const auto copy = std::ranges::find_if(copies, comes);
        if (copy == copies.end() || has_like(document.elements(), filled[i]) || has_like(copies, filled[i]))
            continue;
        if (has_like(filled, *copy))
            doc_remove_element(filled, i);
        else
            filled[i] = *copy;  // what lay over the older one lies over it as well
    }
    geo_merge_copies(filled, copies);
    if (filled.size() > capacity)
        return false;
    elements = std::move(filled);
    return true;
}

// Parts can be smaller than the label the copies come from. What would begin beyond their edge, where nobody sees it,
// begins at the edge.
static Elements on_part(const SheetFormat& format, int part, Elements copies)
{
    Document room;
    room.format = format, room.current_part = part;
    const View units = geo_unit_view(room);
    for (ElementRecord& copy : copies) {
        const RECT box = geo_get_exact_box({room, units}, copy);
        geo_move_element(copy, box.left < units.label_width_px ? 0 : -box.left,
                         box.top < units.label_height_px ? 0 : -box.top);
    }
    return copies;
}

static Elements without_own(Elements copies, const OwnContents& own, size_t place)
{
    if (!own.empty())
        for (const int copy : own[place] | std::views::reverse)
            doc_remove_element(copies, copy);
    return copies;
}

bool doc_copy_to_labels(Document& document, const Elements& copies, const ChosenLabels& chosen, const OwnContents& own)
{
    bool all_had_room = true;
    const Document before = document;
    for (size_t i = 0; i < document.labels.size(); ++i)
        if (chosen.labels[i])
            all_had_room &= copy_to(before, document.labels[i].elements, without_own(copies, own, i),
                                    max_elements / document.labels.size());
    const Elements for_parts = without_own(copies, own, document.labels.size());
    for (size_t i = 0; i < document.parts.size(); ++i)
        if (chosen.parts[i])
            all_had_room &= copy_to(before, document.parts[i], on_part(document.format, static_cast<int>(i), for_parts),
                                    max_part_elements);
    return all_had_room;
}

void doc_clear_labels(Document& document, const ChosenLabels& chosen)
{
    ser_clear_labels(document, chosen.labels);
    for (size_t i = 0; i < document.parts.size(); ++i)
        if (chosen.parts[i])
            document.parts[i].clear();
}

// ---- The dialog

static constexpr DialogLook copy_look = {.position_key = "AuswahlLabelDialog",
                                         .title = txt::aufkleber_karten_kopieren,
                                         .banner = txt::kopieren_32987,
                                         .help_page = "Text_auf_andere_Aufkleber_kopieren.htm",
                                         .movie = "IM020301.SCM"};
static constexpr DialogLook clear_look = {.position_key = "AuswahlLabelDialog",
                                          .title = txt::aufkleber_karten_loeschen_15200,
                                          .banner = txt::loeschen_40303,
                                          .help_page = "Zu_löschende_Arbeitsfläche_auswählen.htm",
                                          .movie = "IM020403.SCM"};

struct LabelMap {
    LabelChoice purpose;
    ChosenLabels chosen;
    bool marks_all = false;  // the next press of the button, else it marks none

    // Copies are not put over their originals.
    bool may_be_chosen(int label) const
    {
        const Document& document = g_open.document;
        return purpose == LabelChoice::clear || document.current_part >= 0 || label != document.current_label;
    }
    void mark(int label, bool marked) { chosen.labels[label] = marked && may_be_chosen(label); }
};

static SheetView map_view(const RECT& area)
{
    constexpr int selectors_px = 12;
    const RECT room = {area.left + selectors_px, area.top + selectors_px, area.right - 1, area.bottom - 1};
    SheetView view = ovl_fit_sheet(g_open.document.format, room);
    view.origin = {room.left, room.top};
    return view;
}

// Small squares before each row and above each column mark all of it.
static RECT selector(const SheetView& view, int label, bool of_row)
{
    const RECT box = ovl_get_label_rect(view, g_open.document.format, label);
    const LONG x = of_row ? view.origin.x - 7 : (box.left + box.right) / 2;
    const LONG y = of_row ? (box.top + box.bottom) / 2 : view.origin.y - 7;
    return {x - 3, y - 3, x + 4, y + 4};
}

static void draw_map(HDC dc, const SheetView& view, const LabelMap& map)
{
    const Document& document = g_open.document;
    const SheetFormat& format = document.format;
    SheetPicture picture;
    const auto mark = [](bool is_chosen, const Elements& elements) {
        return is_chosen ? LabelMark::chosen : !doc_is_filled(elements) ? LabelMark::none : LabelMark::filled;
    };
    for (size_t i = 0; i < document.labels.size(); ++i)
        picture.labels.push_back(mark(map.chosen.labels[i], document.labels[i].elements));
    for (size_t i = 0; i < document.parts.size(); ++i)
        picture.parts.push_back(mark(map.chosen.parts[i], document.parts[i]));
    ovl_draw_format_preview(dc, format, view, picture);

    const UniqueBrush blue(CreateSolidBrush(RGB(0, 0, 255))), grey(CreateSolidBrush(RGB(198, 198, 198)));
    if (!map.may_be_chosen(document.current_label)) {
        const Selected brush(dc, blue.get());
        draw_label_outline(dc, format, view, document.current_label);
    }
    const Selected brush(dc, grey.get());
    const auto draw = [&](const RECT& box) { Rectangle(dc, box.left, box.top, box.right, box.bottom); };
    for (int row = 0; row < format.rows; ++row)
        draw(selector(view, row * format.columns, true));
    for (int column = 0; column < format.columns; ++column)
        draw(selector(view, column, false));
}

// Whole rows and columns take the opposite of what their first label is.
static void mark_line(LabelMap& map, int first, int step, int count)
{
    const bool marked = !map.chosen.labels[map.may_be_chosen(first) || count < 2 ? first : first + step];
    for (int i = 0; i < count; ++i)
        map.mark(first + i * step, marked);
}

static void click_map(LabelMap& map, const SheetView& view, POINT point)
{
    const SheetFormat& format = g_open.document.format;
    const auto is_on = [&](const RECT& box) { return PtInRect(&box, point) != 0; };
    for (int row = 0; row < format.rows; ++row)
        if (is_on(selector(view, row * format.columns, true)))
            mark_line(map, row * format.columns, 1, format.columns);
    for (int column = 0; column < format.columns; ++column)
        if (is_on(selector(view, column, false)))
            mark_line(map, column, format.columns, format.rows);
    const int part = ovl_part_at(view, format, point), label = ovl_label_at(view, format, point);
    if (part >= 0)
        map.chosen.parts[part] = !map.chosen.parts[part];
    else if (label >= 0)
        map.mark(label, !map.chosen.labels[label]);
}

static void show_button(HWND dialog, const LabelMap& map)
{
    ui_set_text(dialog, id_label_choice_all, map.marks_all ? txt::alle : txt::keine_13900);
}

static void set_up(HWND dialog)
{
    LabelMap& map = dialog_record<LabelMap>(dialog);
    show_button(dialog, map);
    sheet_set_up_control(
        GetDlgItem(dialog, id_map),
        {g_open.document.format, map_view, [&](HDC dc, const SheetView& view) { draw_map(dc, view, map); },
         [&](const SheetView& view, POINT place) { click_map(map, view, place); }});
}

static void mark_all(HWND dialog, LabelMap& map)
{
    const std::vector<Elements>& parts = g_open.document.parts;
    for (int label = 0; label < static_cast<int>(map.chosen.labels.size()); ++label)
        map.mark(label, map.marks_all);
    for (size_t part = 0; part < parts.size(); ++part)
        map.chosen.parts[part] = map.marks_all && (map.purpose == LabelChoice::copy || !parts[part].empty());
    map.marks_all = !map.marks_all;
    show_button(dialog, map);
    ui_focus(dialog, IDOK);  // Enter goes on and does not undo the marks
    ui_repaint(dialog, id_map);
}

static bool copy_or_clear(HWND dialog, LabelMap& map)
{
    if (!std::ranges::count(map.chosen.labels, true) && !std::ranges::count(map.chosen.parts, true)) {
        ui_message(dialog, txt::bitte_markieren_sie_einen_aufkleber);
        return false;
    }
    if (map.purpose == LabelChoice::clear && ui_ask_yes_no_cancel(dialog, txt::wollen_sie_die_markierten_aufkleber,
                                                                  txt::aufkleber_karten_loeschen_15200) != Answer::yes)
        return false;
    const Elements& copies = g_element_clipboard.elements;
    OwnContents own;
    if (map.purpose == LabelChoice::copy)
        own = doc_find_own(g_open.document, copies, map.chosen);
    if (!own.empty() &&
        ui_may_be_lost(dialog, txt::verschiedenes_auf_anderen_aufklebern, txt::aufkleber_karten_kopieren))
        own.clear();
    LabelChange change;
    bool all_had_room = true;
    if (map.purpose == LabelChoice::copy) {
        all_had_room = doc_copy_to_labels(g_open.document, copies, map.chosen, own);
    } else {
        doc_clear_labels(g_open.document, map.chosen);
        g_open.selection.clear();
        g_open.current_element = 0;
    }
    change.keep();
    if (!all_had_room) {
        map.chosen.labels.assign(map.chosen.labels.size(), false);  // a second OK must not copy once more
        map.chosen.parts.assign(map.chosen.parts.size(), false);
        ui_repaint(dialog, id_map);
        ui_error(dialog, txt::maximale_anzahl_von_elementen);
    }
    return all_had_room;
}

static DialogLook look_of(HWND dialog)
{
    return dialog_record<LabelMap>(dialog).purpose == LabelChoice::copy ? copy_look : clear_look;
}

static void on_command(HWND dialog, int control, int)
{
    LabelMap& map = dialog_record<LabelMap>(dialog);
    if (control == id_label_choice_all)
        mark_all(dialog, map);
    else if (control == IDCANCEL || (control == IDOK && copy_or_clear(dialog, map)))
        EndDialog(dialog, control);
}

void doc_show_label_choice_dialog(HWND owner, LabelChoice purpose)
{
    const Document& document = g_open.document;
    const bool copies = purpose == LabelChoice::copy;
    LabelMap map = {
        purpose, {std::vector<bool>(document.labels.size()), std::vector<bool>(document.parts.size())}, copies};
    if (!copies && document.current_part >= 0)
        map.chosen.parts[document.current_part] = true;
    else if (!copies)
        map.chosen.labels[document.current_label] = true;

    if (run_dialog(owner, "Label_Aus", dialog_procedure<look_of, set_up, on_command>, &map) == IDOK && copies &&
        g_canvas.fit_page)
        ui_run_command(command_sheet_view);  // what has changed is seen only there
}
