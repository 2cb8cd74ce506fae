#include "print/label_run_dialog.h"

#include <algorithm>
#include <set>
#include <utility>

#include "barcode/series.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "formats/format_lookup.h"
#include "print/banner_printing.h"
#include "print/begun_sheet.h"
#include "print/paper_panel.h"
#include "print/partial_print_dialog.h"
#include "print/printer_panel.h"
#include "render/sheet_control.h"
#include "strings_main.h"
#include "ui/controls/print.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/questions.h"

struct RunDialog {
    LabelRun& run;
    RunOf what;
    Document sheet;  // an empty one of the run, on which printers are adjusted
    PrintOptions options;
    std::string series_start = {};  // tells who prints his next records on another day, and expects numbers to go on
    bool wants_part = false;        // to print some sheets alone
    std::set<int> printed = {};     // of them, from 0
    bool has_chosen_first = false;  // the label with which the first sheet begins
    bool begins_as_before = false;
};

static constexpr DialogLook look_of_records = {.position_key = "DruckenDialog",
                                               .title = txt::datensaetze_auswaehlen_drucken,
                                               .help_page = "Drucken_Anzahl.htm",
                                               .movie = "ID011325.SCM"};
static constexpr DialogLook look_of_stored_labels = {.position_key = "DruckenDialog",
                                                     .title = txt::karte_aufkleber_drucken,
                                                     .help_page = "Karte_Aufkleber_drucken.htm",
                                                     .movie = "ID011323.SCM"};

// ---- Where the first sheet begins

static SheetView fit_sheet(const SheetFormat& format, const RECT& area)
{
    SheetView view = ovl_fit_sheet(format, area);
    view.origin = {area.left, area.top};
    return view;
}

static void draw_sheet(const RunDialog& state, HDC dc, const SheetView& view)
{
    SheetPicture picture;
    picture.cut_marks = state.options.sheet.cut_marks;
    const std::vector<bool>& taken = state.run.taken;
    picture.labels.resize(taken.size() + 1);
    picture.labels[std::ranges::find(taken, false) - taken.begin()] = LabelMark::chosen;
    ovl_draw_format_preview(dc, state.run.format, view, picture);
}

static void show_need(HWND dialog, const RunDialog& state)
{
    const int records = static_cast<int>(state.run.copies.size());
    const std::string chosen =
        state.what == RunOf::records ? ui_string(txt::datensaetze) + " " + std::to_string(records) + "\n" : "";
    const int labels = prt_count_labels(state.run), copies = printer_panel_typed_copies(dialog);
    ui_set_text(dialog, id_part_label, chosen + paper_panel_need(labels, prt_count_sheets(state.run), copies));
    ui_show(dialog, id_whole_sheets, copies > 1 && labels < state.run.format.label_count());
}

static void choose_first_label(HWND dialog, RunDialog& state, const SheetView& view, POINT place)
{
    const int label = ovl_label_at(view, state.run.format, place);
    const std::vector<bool> taken(std::max(label, 0), true);
    if (label < 0)
        return;
    state.has_chosen_first = true;
    if (taken == state.run.taken)
        return;
    state.begins_as_before = false;
    state.run.taken = taken;
    state.printed.clear();  // other labels lie on the sheets now
    show_need(dialog, state);
}

// ---- The dialog

static void set_up(HWND dialog, RunDialog& state)
{
    ui_set_text(dialog, id_run_part, txt::teilausgabe);
    show_need(dialog, state);
    ui_add_tooltip(dialog, id_run_part, txt::teilausgabe_nur_einige_boegen_drucken);
    ui_set_text(dialog, id_series_start, state.series_start);
    if (const int places = prt_begun_places(state.run.format); places > 0 && state.run.taken.empty())
        ui_set_text(dialog, id_first_label, fill_in(txt::erster_aufkleber_vorhin, {std::to_string(places + 1)}));
    if (HWND sheet = GetDlgItem(dialog, id_sheet))
        sheet_set_up_control(
            sheet,
            {state.run.format, [&](const RECT& area) { return fit_sheet(state.run.format, area); },
             [&](HDC dc, const SheetView& view) { draw_sheet(state, dc, view); },
             [=, &state](const SheetView& view, POINT place) { choose_first_label(dialog, state, view, place); }});
}

static bool accept(HWND dialog, RunDialog& state)
{
    const int places = state.run.format.label_count();
    const auto copies = printer_panel_copies(dialog, std::min(prt_count_labels(state.run), places), places);
    if (copies)
        state.options.copies = *copies;
    return copies.has_value();
}

// The printer's settings are known only after the dialog: it closes, and comes back when the sheets are printed.
static void choose_part(HWND dialog, RunDialog& state)
{
    if (!accept(dialog, state))
        return;
    if (!state.has_chosen_first && state.run.taken.empty()) {
        state.run.taken = prt_taken_when_printed(state.run);
        state.begins_as_before = !state.run.taken.empty();
    }
    if (prt_count_sheets(state.run) < 2) {
        if (std::exchange(state.begins_as_before, false))
            state.run.taken.clear();  // the whole run begins where the sheet shows it
        ui_message(dialog, txt::teilausgabe_nicht_moeglich);
        return;
    }
    state.wants_part = true;
    PostMessageA(dialog, WM_COMMAND, IDOK, reinterpret_cast<LPARAM>(GetDlgItem(dialog, IDOK)));
}

static UINT_PTR CALLBACK run_dialog_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    RunDialog& state = dialog_record<RunDialog>(dialog);
    const DialogLook& look = state.what == RunOf::records ? look_of_records : look_of_stored_labels;
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;
    if (printer_panel_message(dialog, state.sheet, message, wparam, state.run.back != nullptr) ||
        paper_panel_message(dialog, state.run.format, state.options, message, wparam))
        return TRUE;

    if (message == WM_INITDIALOG)
        set_up(dialog, state);
    if (message == WM_COMMAND && wparam == MAKEWPARAM(id_printer_copies, EN_CHANGE))
        show_need(dialog, state);
    if (message != WM_COMMAND || HIWORD(wparam) != BN_CLICKED)
        return FALSE;
    const int control = LOWORD(wparam);
    if (control == id_run_part)
        choose_part(dialog, state);
    return control == id_run_part ||
           (control == IDOK && !accept(dialog, state));  // TRUE keeps the system from ending it
}

static void warn_of_missing_backs(HWND owner, const LabelRun& run, RunOf what)
{
    if (!run.back || run.labels_with_back == static_cast<int>(run.copies.size()))
        return;
    if (what == RunOf::stored_labels)
        ui_message(owner, txt::warnung_nicht_alle_dateien_haben_eine);
    else
        ui_message(owner, txt::warnung_nicht_alle_datensaetze_haben);
}

bool prt_show_run_dialog(HWND owner, LabelRun run, RunOf what)
{
    if (run.format.is_banner()) {
        run.back = nullptr;  // its pages are glued together
        return run.is_meant(owner) && prt_show_banner_dialog(owner, prt_run_pages(std::move(run)));
    }
    warn_of_missing_backs(owner, run, what);
    auto printer = prt_current_printer(owner);
    if (!printer)
        return false;
    RunDialog state = {run, what, doc_new_on_format(run.format, 0), paper_panel_options(run.format)};
    if (const auto first = run.copies.empty() ? std::nullopt : run.front(0)) {
        state.options.job_name = first->file_name;
        for (const ElementRecord& element : first->document.labels.front().elements)
            if (run.counts_on && ser_is_spread(element))
                state.series_start = fill_in(txt::serie_beginnt_mit, {ser_shown_text(element)});
    }
    const char* dialog = fmt_is_envelope(run.format) ? "#2004" : "#2003";
    bool is_printed = false, is_done = false;  // else the dialog is there again, with all that was chosen
    while (!is_done && run_print_dialog(owner, dialog, run_dialog_proc, &state, *printer)) {
        if (std::exchange(state.wants_part, false)) {
            prt_show_partial_print_dialog(owner, {run, *printer, state.options, state.printed, state.begins_as_before});
            continue;
        }
        const auto sheets = prt_sheets_to_print(owner, {1, prt_count_sheets(run)}, state.printed);
        prt_note_printed(run);
        is_printed = sheets && !sheets->empty() && run.is_meant(owner) &&
                     prt_print_pages(owner, prt_run_pages(run, *sheets), *printer, state.options);
        is_done = is_printed || (sheets && sheets->empty());
    }
    if (!is_printed && state.printed.empty() && state.has_chosen_first)  // he cancelled to change a label
        prt_note_begun_sheet(run.format, static_cast<int>(run.taken.size()));
    paper_panel_keep(run.format, state.options);
    paper_panel_keep_feed(run.format, state.options.envelope);
    return is_printed;
}
