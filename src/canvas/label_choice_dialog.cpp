#include "canvas/label_choice_dialog.h"

#include <algorithm>
#include <set>

#include "canvas/canvas_state.h"
#include "canvas/copies_on_labels.h"
#include "canvas/element_clipboard.h"
#include "canvas/label_change.h"
#include "doc/document_operations.h"
#include "render/sheet_control.h"
#include "render/sheet_picture.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/message.h"
#include "support/text.h"
#include "ui/command_numbers.h"
#include "ui/controls/canvas.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/main_window.h"
#include "ui/questions.h"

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
    ovl_draw_map(dc, format, view, picture);

    const UniqueBrush blue(CreateSolidBrush(RGB(0, 0, 255)));
    if (!map.may_be_chosen(document.current_label)) {
        const Selected brush(dc, blue.get());
        draw_label_outline(dc, format, view, document.current_label);
    }
}

// Whole rows and columns take the opposite of what their first label is.
static void mark_line(LabelMap& map, const LabelLine& line)
{
    const auto& [first, step, count] = line;
    const bool marked = !map.chosen.labels[map.may_be_chosen(first) || count < 2 ? first : first + step];
    for (int i = 0; i < count; ++i)
        map.mark(first + i * step, marked);
}

static void click_map(LabelMap& map, const SheetView& view, POINT point)
{
    const SheetFormat& format = g_open.document.format;
    if (const auto line = ovl_line_at(format, view, point))
        mark_line(map, *line);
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

static std::string names_of_copies()
{
    std::string names;
    for (const ElementRecord& copy : g_element_clipboard.elements)
        names += (names.empty() ? "" : ", ") + doc_summary(copy);
    return names;
}

static void set_up(HWND dialog)
{
    LabelMap& map = dialog_record<LabelMap>(dialog);
    show_button(dialog, map);
    if (map.purpose == LabelChoice::copy && !map.chosen.become_like)  // a field that was coloured is still marked
        SetWindowTextA(dialog, fill_in(txt::nur_markiertes_kopieren, {names_of_copies()}).c_str());
    sheet_set_up_control(GetDlgItem(dialog, id_map),
                         {g_open.document.format, [](const RECT& area) { return ovl_fit_map(g_open.document, area); },
                          [&](HDC dc, const SheetView& view) { draw_map(dc, view, map); },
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

static std::set<int> chosen_labels(const ChosenLabels& chosen, bool only_empty = false)
{
    std::set<int> labels;
    for (size_t label = 0; label < chosen.labels.size(); ++label)
        if (chosen.labels[label] && !(only_empty && doc_is_filled(g_open.document.labels[label].elements)))
            labels.insert(static_cast<int>(label));
    return labels;
}

// The open label is marked from the start, which is easily overlooked beside those that the user marks.
static bool may_clear(HWND dialog, const ChosenLabels& chosen)
{
    std::string question = ui_string(txt::wollen_sie_die_markierten_aufkleber);
    const std::set<int> labels = chosen_labels(chosen);
    if (!labels.empty())
        question += "\n\n" + fill_in(txt::aufkleber_mit_nummern, {doc_numbers_of(labels)});
    return ui_ask_yes_no_cancel(dialog, question, txt::aufkleber_karten_loeschen_15200) == Answer::yes;
}

static bool copy_or_clear(HWND dialog, LabelMap& map)
{
    if (!std::ranges::count(map.chosen.labels, true) && !std::ranges::count(map.chosen.parts, true)) {
        ui_message(dialog, txt::bitte_markieren_sie_einen_aufkleber);
        return false;
    }
    if (map.purpose == LabelChoice::clear && !may_clear(dialog, map.chosen))
        return false;
    const Elements& copies = g_element_clipboard.elements;
    OwnContents own;
    std::vector<std::string> deleted;
    LabelChange change;
    if (map.purpose == LabelChoice::copy) {
        deleted = doc_remove_deleted(g_open.document, map.chosen);
        own = doc_find_own(g_open.document, copies, map.chosen);
    }
    int replaces_own = IDNO;
    const CopiedNames names = own.is_asked ? doc_name_copies(g_open.document, copies, map.chosen, own) : CopiedNames();
    if (!names.own.empty()) {
        constexpr size_t most = 5;
        std::string question = fill_in(txt::verschiedenes_auf_anderen_aufklebern, {ui_list_names(names.own, most)});
        if (!names.copied.empty())
            question += "\n\n" + ui_string(txt::auf_jeden_fall_kommt_dorthin) + ui_list_names(names.copied, most);
        if (!deleted.empty())
            question += "\n\n" + ui_string(txt::auf_jeden_fall_geht_dort) + ui_list_names(deleted, most);
        if (const std::set<int> empty = chosen_labels(map.chosen, true); !empty.empty())  // who only wants a new font
            question += "\n\n" + fill_in(txt::leere_werden_beschriftet, {doc_numbers_of(empty)});
        replaces_own = ui_message(dialog, question, txt::aufkleber_karten_kopieren,
                                  MB_YESNOCANCEL | MB_ICONQUESTION | MB_DEFBUTTON2);
    }
    if (replaces_own == IDCANCEL)
        return false;
    if (replaces_own == IDYES) {
        own.clear();
        doc_remove_own(g_open.document, map.chosen);
    }
    bool all_had_room = true;
    std::vector<std::string> lacking_room;
    if (map.purpose == LabelChoice::copy) {
        all_had_room = doc_copy_to_labels(g_open.document, copies, map.chosen, own, &lacking_room);
    } else {
        doc_clear_labels(g_open.document, map.chosen);
        g_open.selection.clear();
        g_open.current_element = 0;
    }
    change.keep();
    if (!lacking_room.empty())
        ui_message(dialog, ui_string(txt::kein_platz_fuer_neue_schrift) + ui_list_names(lacking_room));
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

void doc_show_label_choice_dialog(HWND owner, LabelChoice purpose, bool whole_label)
{
    const Document& document = g_open.document;
    const bool copies = purpose == LabelChoice::copy;
    LabelMap map = {purpose,
                    {std::vector<bool>(document.labels.size()), std::vector<bool>(document.parts.size()), whole_label},
                    copies};
    if (!copies && document.current_part >= 0)
        map.chosen.parts[document.current_part] = true;
    else if (!copies)
        map.chosen.labels[document.current_label] = true;

    if (run_dialog(owner, "Label_Aus", dialog_procedure<look_of, set_up, on_command>, &map) == IDOK && copies &&
        g_canvas.fit_page)
        ui_run_command(command_sheet_view);  // what has changed is seen only there
}
