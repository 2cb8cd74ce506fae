#include "print/print_dialog.h"

#include <algorithm>

#include "doc/spine_lines.h"
#include "formats/format_lookup.h"
#include "overlays/register_division.h"
#include "print/label_run.h"
#include "print/paper_panel.h"
#include "print/picked_pages.h"
#include "print/printer_panel.h"
#include "print/sheet_picker.h"
#include "render/sheet_control.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/message.h"
#include "support/text.h"
#include "ui/controls/print.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/file_errors.h"
#include "ui/questions.h"

// Lines that belong to the design and are printed only on request
enum class Guides { none, register_division, spine_lines, help_lines };

struct PrintDialog {
    Document& document;
    PrintOptions options;
    SheetPicker picker;
    Guides guides = Guides::none;
};

// ---- Guides

static Guides guides_of(const Document& document)
{
    const SheetFormat& format = document.format;
    if (format.group == format_group_register && (document.division.tabs != -1 || ovl_has_register_layout(format.code)))
        return Guides::register_division;
    if (format.group != format_group_spine)
        return Guides::none;
    return !doc_spine_lines(document).empty() ? Guides::spine_lines
           : !document.help_lines.empty()     ? Guides::help_lines
                                              : Guides::none;
}

static bool are_printed(const Document& document, Guides guides)
{
    switch (guides) {
    case Guides::register_division:
        return document.division.printed;
    case Guides::spine_lines:
        return document.guide_option;
    case Guides::help_lines:
        return std::ranges::any_of(document.help_lines, &HelpLine::printed);
    default:
        return false;
    }
}

static void set_printed(Document& document, Guides guides, bool printed)
{
    if (guides == Guides::register_division)
        document.division.printed = printed;
    else if (guides == Guides::spine_lines)
        document.guide_option = printed;
    else
        for (HelpLine& line : document.help_lines)
            line.printed = printed;
}

// ---- Options

static constexpr auto controls = std::to_array<DialogControl>({{id_info, 0, "INFO_Button"}});

static DialogLook look_for(const Document& document)
{
    DialogLook look = {.position_key = "DruckenDialog",
                       .title = txt::drucken_4100,
                       .help_page = "Dialogbox_drucken.htm",
                       .movie = document.format.paper_code == continuous_paper ? "ID011321.SCM" : "IM011302.SCM",
                       .controls = controls};
    if (fmt_is_envelope(document.format))
        look.help_page = "Kuvert_Adressposition.htm", look.movie = "ID011322.SCM";
    return look;
}

static bool accept(HWND dialog, PrintDialog& state)
{
    if (!state.picker.is_any_picked()) {  // a sheet would come out empty
        ui_message(dialog, txt::bitte_markieren_sie_einen_aufkleber);
        return false;
    }
    const auto& labels = state.picker.labels();
    const auto copies =
        printer_panel_copies(dialog, std::max<int>(std::ranges::count(labels, true), 1), std::ssize(labels));
    if (copies)
        state.options.copies = *copies;
    return copies.has_value();
}

static void show_hint(HWND dialog, int hint)  // one at a time, for they have one place; 0 = none
{
    for (const int control : {id_empty_place, id_same_numbers, id_whole_sheets, id_whole_sheets_of_several,
                              id_some_of_several, id_full_sheets, id_lacks_fields})
        ui_show(dialog, control, control == hint);
}

// Nobody begins a series on a single place with others behind it: one was spoiled.
static bool is_spoiled_one_again(const SheetPicker& picker)
{
    return std::ranges::count(picker.labels(), true) <= 1 && !picker.is_last_picked();
}

// Else a question offers other places to the numbers that are left out.
static bool keeps_some_places(const PrintDialog& state)
{
    return state.picker.single_label() < 0 && std::ranges::count(state.picker.labels(), true) > 0 &&
           state.picker.labels() != SheetPicker(state.document).labels() &&
           (is_spoiled_one_again(state.picker) ||
            prt_numbers_left_out(prt_with_picked_series(state.document, state.picker), state.picker).empty());
}

static int hint_for(HWND dialog, const PrintDialog& state)
{
    if (printer_panel_typed_copies(dialog) == 1)
        return keeps_some_places(state)               ? id_some_of_several
               : state.document.database.path.empty() ? 0
                                                      : id_lacks_fields;  // else records would be chosen instead
    const bool is_numbered = std::ranges::any_of(state.document.labels, [](const LabelPosition& label) {
        return std::ranges::count(label.elements, ElementKind::running_number, &ElementRecord::kind) > 0;
    });
    const bool has_room = std::ranges::count(state.picker.labels(), false) > 0;
    return is_numbered                        ? id_same_numbers
           : state.picker.labels().size() < 2 ? 0
           : !has_room                        ? id_full_sheets
           : state.picker.single_label() >= 0 ? id_whole_sheets
                                              : id_whole_sheets_of_several;
}

static std::string count_labels(const PrintDialog& state, int copies)
{
    const SheetPicker& picker = state.picker;
    const auto labels = std::ranges::count(picker.labels(), true), parts = std::ranges::count(picker.parts(), true);
    const int pages = prt_count_pages(state.document);
    if (pages > 1 && picker.is_all_picked())
        return paper_panel_need(labels + prt_count_further_labels(state.document), pages, copies);
    if (pages == 1)
        return paper_panel_need(labels + parts, 1, copies);
    return paper_panel_need(labels + parts, 1, 1) + "\n" +
           fill_in(txt::seite_prozent_d_von_prozent_d, {"1", std::to_string(pages)});
}

static void show_choice(HWND dialog, const PrintDialog& state)
{
    ui_set_text(dialog, id_print_all, state.picker.is_all_picked() ? txt::keine_13900 : txt::alle);
    ui_set_text(dialog, id_part_label, count_labels(state, printer_panel_typed_copies(dialog)));
    // Numbers that have moved on lie elsewhere on the paper than in the picture.
    const std::string number = prt_picked_number(state.document, state.picker);
    ui_set_text(
        dialog, id_some_of_several,
        number.empty() ? ui_string(txt::gedruckt_wird_was_dort_steht) : fill_in(txt::gedruckt_wird_nummer, {number}));
    show_hint(dialog, hint_for(dialog, state));
    ui_repaint(dialog, id_sheet);
}

// A begun sheet has no copies: who wants some follows the hint and clicks for more labels beside the first.
static void follow_copies(HWND dialog, PrintDialog& state)
{
    if (printer_panel_typed_copies(dialog) > 1)
        state.picker.keep_single_label();
    show_choice(dialog, state);
}

static bool change_option(HWND dialog, PrintDialog& state, int control)
{
    switch (control) {
    case id_filled_in:
        state.options.sheet.filled_in_only = ui_is_checked(dialog, id_filled_in);
        return true;
    case id_guides:
        set_printed(state.document, state.guides, ui_is_checked(dialog, id_guides));
        if (state.guides == Guides::register_division && state.document.labels.size() == 1)
            state.picker.pick_all(true);  // a cover sheet may have nothing else to print
        show_choice(dialog, state);
        return true;
    case id_print_all:
        state.picker.pick_all(!state.picker.is_all_picked());
        show_choice(dialog, state);
        // Enter prints and does not change the labels again; from none, the user goes on to choose some.
        ui_focus(dialog, state.picker.is_all_picked() ? IDOK : id_sheet);
        return true;
    }
    return false;
}

// ---- The dialog: for sheets with a picture to pick labels on, for envelopes with one of the feed

static void set_up_sheet(HWND sheet, PrintDialog& state)
{
    sheet_set_up_control(sheet,
                         {state.document.format, [&](const RECT& area) { return state.picker.fit_into(area); },
                          [&](HDC dc, const SheetView&) { state.picker.draw(dc, state.options.sheet.cut_marks); },
                          [&state, dialog = GetParent(sheet)](const SheetView&, POINT place) {
                              const bool stays_white = !state.picker.click(place);
                              show_choice(dialog, state);
                              if (stays_white)
                                  show_hint(dialog, id_empty_place);
                          }});
}

static void set_up(HWND dialog, PrintDialog& state)
{
    const Document& document = state.document;
    ui_enable(dialog, id_filled_in, std::ranges::any_of(document.labels, [](const LabelPosition& label) {
                  return std::ranges::any_of(label.elements, &ElementRecord::is_edit_box);
              }));
    ui_set_checked(dialog, id_filled_in, state.options.sheet.filled_in_only);
    ui_show(dialog, id_guides, state.guides != Guides::none);
    if (state.guides == Guides::register_division)  // bought cover sheets have them already
        ui_set_text(dialog, id_guides, txt::zahlen_und_linien_drucken);
    ui_set_checked(dialog, id_guides, are_printed(document, state.guides));
    ui_show(dialog, id_print_all, document.format.label_count() + document.parts.size() > 1);
    follow_copies(dialog, state);
    if (HWND sheet = GetDlgItem(dialog, id_sheet))
        set_up_sheet(sheet, state);
}

static UINT_PTR CALLBACK print_dialog_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    PrintDialog& state = dialog_record<PrintDialog>(dialog);
    if (auto done = dialog_look(dialog, look_for(state.document), message, wparam, lparam))
        return *done;
    if (printer_panel_message(dialog, state.document, message, wparam) ||
        paper_panel_message(dialog, state.document.format, state.options, message, wparam))
        return TRUE;

    if (message == WM_INITDIALOG)
        set_up(dialog, state);
    if (message == WM_COMMAND && wparam == MAKEWPARAM(id_printer_copies, EN_CHANGE))
        follow_copies(dialog, state);
    if (message != WM_COMMAND || HIWORD(wparam) != BN_CLICKED)
        return FALSE;
    switch (const int control = LOWORD(wparam)) {
    case IDOK:
        return !accept(dialog, state);  // the system ends the dialog unless it is told that all is done
    case id_info:
        return SendMessageA(dialog, WM_COMMAND, id_help, 0), TRUE;
    default:
        return change_option(dialog, state, control);
    }
}

// ---- Printing

static std::vector<LabelPosition> printed_labels;  // when all were printed last

// Such as those that were spoiled. Else places were left out because they are used, and a series begins behind them.
static bool wants_picked_labels(const PrintDialog& state)
{
    return !state.picker.is_all_picked() &&
           (!state.picker.begins_behind_used() || state.document.labels == printed_labels);
}

// Enter prints no others than the picked labels where these are wanted.
static Answer ask_for_more(HWND owner, const PrintDialog& state, const UiText& question)
{
    return ui_ask_yes_no_cancel(owner, question, txt::drucken_4100, wants_picked_labels(state));
}

static Answer ask_for_all_numbers(HWND owner, const PrintDialog& state, const Document& document,
                                  const std::vector<std::string>& left_out)
{
    constexpr size_t most_lines = 8;
    const LabelRun all = prt_run_on_free_places(document, "", state.picker);
    const std::string need = paper_panel_need(prt_count_labels(all), prt_count_sheets(all), state.options.copies);
    return ask_for_more(owner, state,
                        fill_in(txt::nummern_auf_freigelassenen, {ui_list_names(left_out, most_lines), need}));
}

// The labels are picked on the first sheet.
static Answer ask_for_other_sheets(HWND owner, const PrintDialog& state, const Document& document)
{
    return state.picker.is_all_picked() || prt_count_pages(document) == 1
               ? Answer::yes
               : ask_for_more(owner, state, txt::die_serie_braucht_weitere_boegen);
}

static Answer ask_to_move_up(HWND owner, const PrintDialog& state, const Document& document)
{
    const int needed = prt_sheets_when_moved_up(document, state.picker);
    return needed == 0 ? Answer::no
                       : ask_for_more(owner, state,
                                      fill_in(txt::auf_weiteren_boegen_bleiben_plaetze_frei,
                                              {std::to_string(prt_count_pages(document)), std::to_string(needed)}));
}

enum class PrintWish { nothing, picked, picked_and_next_sheets, all_on_free_places };

static PrintWish ask_for_wish(HWND owner, const PrintDialog& state, const Document& document)
{
    if (is_spoiled_one_again(state.picker))
        return PrintWish::picked;
    const std::vector<std::string> left_out = prt_numbers_left_out(document, state.picker);
    const Answer all_numbers = left_out.empty() ? ask_to_move_up(owner, state, document)
                                                : ask_for_all_numbers(owner, state, document, left_out);
    if (all_numbers != Answer::no)
        return all_numbers == Answer::yes ? PrintWish::all_on_free_places : PrintWish::nothing;
    const Answer others = ask_for_other_sheets(owner, state, document);
    return others == Answer::cancel ? PrintWish::nothing
           : others == Answer::yes  ? PrintWish::picked_and_next_sheets
                                    : PrintWish::picked;
}

static bool print(HWND owner, const PrintDialog& state, const Printer& printer, const std::string& file_name)
{
    const SheetPicker& picker = state.picker;
    const Document document = prt_with_picked_series(state.document, picker);
    PrintOptions options = state.options;
    options.job_name = file_name;
    options.sheet.parts = picker.parts();
    if (picker.single_label() >= 0 && std::ranges::count(picker.labels(), true) > 0)
        return prt_print_pages(owner, prt_pages_with_label(document, file_name, picker), printer, options);
    const PrintWish wish = ask_for_wish(owner, state, document);
    if (wish == PrintWish::nothing)
        return false;
    if (wish == PrintWish::all_on_free_places) {
        const LabelRun run = prt_run_on_free_places(document, file_name, picker);
        prt_note_printed(run);
        return prt_print_pages(owner, prt_run_pages(run), printer, options);
    }
    options.sheet.labels = picker.labels();
    SheetPages pages = prt_document_pages(document, prt_description_line(document, file_name));
    if (wish == PrintWish::picked)
        pages.count = 1;
    else
        prt_note_printed({});
    return prt_print_pages(owner, pages, printer, options);
}

void prt_show_print_dialog(HWND owner, Document document, const std::string& file_name)
{
    auto printer = prt_current_printer(owner);
    if (!printer)
        return;
    PrintDialog state = {document, paper_panel_options(document.format), SheetPicker(document)};
    state.guides = guides_of(document);
    const char* dialog = fmt_is_envelope(document.format) ? "#2002" : "#2000";
    bool is_printed = false;  // else the dialog is there again, with all that was chosen
    while (!is_printed && run_print_dialog(owner, dialog, print_dialog_proc, &state, *printer)) {
        paper_panel_keep_feed(document.format, state.options.envelope);
        is_printed = print(owner, state, *printer, file_name);
    }
    if (is_printed && !wants_picked_labels(state))
        printed_labels = document.labels;
    paper_panel_keep(document.format, state.options);
}
