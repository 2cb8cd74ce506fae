#include "print/partial_print_dialog.h"

#include <algorithm>
#include <numeric>

#include "strings_main.h"
#include "ui/controls/print.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/number_fields.h"
#include "ui/questions.h"

constexpr DialogControl controls[] = {
    {IDOK, txt::teilausgabe_nur_einige_boegen_drucken},
};
constexpr DialogLook look = {.position_key = "DBDruckenTeilausgabeDialog",
                             .banner = txt::drucken_4100,
                             .help_page = "DBPrtSplit.htm",
                             .movie = "IM0405.SCM",
                             .controls = controls};

std::optional<SheetRange> prt_next_range(SheetRange range, int sheets)
{
    const SheetRange next = {range.first + range.count, std::min(range.count, sheets - range.first - range.count + 1)};
    return next.count > 0 ? std::optional(next) : std::nullopt;
}

std::optional<std::vector<int>> prt_sheets_to_print(HWND owner, SheetRange range, const std::set<int>& printed)
{
    std::vector<int> sheets(range.count);
    std::iota(sheets.begin(), sheets.end(), range.first - 1);
    const auto is_done = [&](int sheet) { return printed.contains(sheet); };
    if (std::ranges::none_of(sheets, is_done))
        return sheets;
    const size_t done = std::ranges::count_if(sheets, is_done);
    const std::string some =
        fill_in(txt::seiten_sind_schon_gedruckt, {std::to_string(done), std::to_string(sheets.size())});
    const Answer left_out = ui_ask_yes_no_cancel(
        owner, done < sheets.size() ? some : ui_string(txt::das_ist_schon_gedruckt), txt::drucken_4100);
    if (left_out == Answer::cancel)
        return std::nullopt;
    if (left_out == Answer::yes)
        std::erase_if(sheets, is_done);
    return sheets;
}

static std::optional<SheetRange> read_range(HWND dialog, int sheets)
{
    const auto first = ui_read_number(dialog, id_part_first, 1, sheets);
    const auto count = first ? ui_read_number(dialog, id_part_count, 1, sheets) : std::nullopt;
    return count ? std::optional(SheetRange{*first, *count}) : std::nullopt;
}

static void show_labels_left(HWND dialog, const PartialPrint& print)
{
    ui_set_text(dialog, id_part_labels, "noch " + std::to_string(prt_count_labels(print.run, print.printed)));
}

static void go_on(HWND dialog, SheetRange range, int sheets)
{
    if (const auto next = prt_next_range(range, sheets)) {
        SetDlgItemInt(dialog, id_part_first, next->first, FALSE);
        SetDlgItemInt(dialog, id_part_count, next->count, FALSE);
    }
}

static void print_part(HWND dialog, const PartialPrint& print, SheetRange range)
{
    const int all = prt_count_sheets(print.run);
    if (range.first + range.count - 1 > all) {
        ui_message(dialog, txt::teilausgabe_nicht_moeglich);
        return;
    }
    const auto sheets = prt_sheets_to_print(dialog, range, print.printed);
    if (!sheets)
        return;
    if (sheets->empty())
        return go_on(dialog, range, all);
    prt_note_printed(print.run);
    if (print.run.is_meant(dialog) &&
        prt_print_pages(dialog, prt_run_pages(print.run, *sheets), print.printer, print.options))
        print.printed.insert(sheets->begin(), sheets->end());
    show_labels_left(dialog, print);
}

struct PartDialog {
    const PartialPrint& print;
    int first = 1;  // as it was typed last
};

// A part that goes to the end of the run still does so when it begins on another sheet.
static void begin_at(HWND dialog, PartDialog& state, int first)
{
    const int sheets = prt_count_sheets(state.print.run);
    const auto count = ui_typed_number(dialog, id_part_count);
    if (!count || first < 1 || first > sheets)
        return;
    if (state.first + *count > sheets)
        SetDlgItemInt(dialog, id_part_count, sheets - first + 1, FALSE);
    state.first = first;
}

static void set_up(HWND dialog)
{
    const PartialPrint& print = dialog_record<PartDialog>(dialog).print;
    const int sheets = prt_count_sheets(print.run);
    ui_attach_number(dialog, id_part_first, 1, sheets, 1);
    ui_attach_number(dialog, id_part_count, 1, sheets, sheets);
    show_labels_left(dialog, print);
    ui_set_text(dialog, id_part_sheets, std::to_string(sheets));
    ui_show(dialog, id_part_as_before, print.begins_as_before);
}

static void on_command(HWND dialog, int control, int notice)
{
    auto& state = dialog_record<PartDialog>(dialog);
    const PartialPrint& print = state.print;
    const int sheets = prt_count_sheets(print.run);
    switch (control) {
    case IDOK:
        if (const auto range = read_range(dialog, sheets))
            print_part(dialog, print, *range);
        return;
    case id_part_first:
        if (const auto first = notice == EN_CHANGE ? ui_typed_number(dialog, id_part_first) : std::nullopt)
            begin_at(dialog, state, *first);
        return;
    case id_part_next:
        if (const auto range = read_range(dialog, sheets))
            go_on(dialog, *range, sheets);
        return;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

void prt_show_partial_print_dialog(HWND owner, const PartialPrint& print)
{
    PartDialog state = {print};
    run_dialog(owner, "DBPrtSplit", dialog_procedure<look, set_up, on_command>, &state);
}
