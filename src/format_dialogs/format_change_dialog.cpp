#include "format_dialogs/format_change_dialog.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <ranges>
#include <tuple>

#include "canvas/label_change.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "format_dialogs/format_change.h"
#include "format_dialogs/format_selection_dialog.h"
#include "formats/format_lookup.h"
#include "kits/table/table.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "text/text_metrics.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/questions.h"

static constexpr DialogLook look = {.position_key = "ChgFormDialog",
                                    .banner = txt::format_aendern,
                                    .help_page = "Aktuelles_Format_wechseln.htm",
                                    .movie = "IM060601.SCM"};

void fmt_show_format_names(HWND table, const std::string& from, const std::string& to)
{
    CKTBLShowTitles(table, 70, {txt::von_format, txt::in_format});
    CKTBLSetText(table, 1, 2, fmt_shown_name(from));
    CKTBLSetText(table, 2, 2, fmt_shown_name(to));
    CKTBLModifyRectAttr(table, {1, 1, 1, 1}, {.background = RGB(210, 250, 220)});
    CKTBLModifyRectAttr(table, {1, 2, 1, 2}, {.background = RGB(210, 222, 220)});
}

using ChosenSheet = std::optional<Document>;

static void show_names(HWND dialog)
{
    const auto& sheet = dialog_record<ChosenSheet>(dialog);
    fmt_show_format_names(GetDlgItem(dialog, id_names), g_open.document.format.name, sheet ? sheet->format.name : "");
}

static bool accepts_losses(HWND dialog, const Document& sheet)
{
    if (!fmt_has_room_for_elements(g_open.document, sheet.format)) {
        ui_error(dialog, txt::ein_aufkleber_des_neuen_formats);
        return false;
    }
    const std::vector<std::string> lost = fmt_name_lost_labels(g_open.document, sheet.format);
    return lost.empty() || ui_may_be_lost(dialog, fill_in(txt::kein_platz_fuer_beschriftete, {ui_list_names(lost, 8)}),
                                          txt::format_aendern);
}

static void on_command(HWND dialog, int control, int)
{
    auto& sheet = dialog_record<ChosenSheet>(dialog);
    switch (control) {
    case id_choose:
        if (auto chosen = fmt_choose_sheet(dialog)) {
            sheet = std::move(chosen);
            ui_focus(dialog, IDOK);
        }
        return show_names(dialog);
    case IDOK:
        if (!sheet || accepts_losses(dialog, *sheet))
            EndDialog(dialog, IDOK);
        return;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

// The user may have corrected any measure of an own format.
static bool is_other_format(const SheetFormat& chosen)
{
    const auto measures = [](const SheetFormat& f) {
        return std::tuple(f.code, f.name, f.label_width, f.label_height, f.pitch_x, f.pitch_y, f.left_offset,
                          f.top_offset, f.inner_diameter, f.hole_diameter, f.sheet_width, f.sheet_height, f.columns,
                          f.rows, f.shape_code, f.corner_style);
    };
    return measures(chosen) != measures(g_open.document.format);
}

struct FormatChange {
    Document before, after;
    // The user has changed nothing since, but perhaps what he looks at.
    bool leads_to(Document document) const
    {
        document.zoom_percent = after.zoom_percent;
        document.current_label = after.current_label, document.current_part = after.current_part;
        return document == after;
    }
};

// In dots; 0 without texts. Those of labels that one of the sheets lacks do not count.
static int smallest_letters(const Document& document, size_t labels)
{
    int smallest = 0;
    for (const LabelPosition& label : document.labels | std::views::take(labels))
        for (const ElementRecord& text : label.elements | std::views::filter(&ElementRecord::is_text))
            if (const int height = std::abs(text.letter_height()); smallest == 0 || height < smallest)
                smallest = height;
    return smallest;
}

// The label fills the window before and after, so the user would only see it on paper.
static void tell_letter_size(HWND owner, const Document& before, const Document& after)
{
    const size_t labels = std::min(before.labels.size(), after.labels.size());
    const int was = smallest_letters(before, labels), is = smallest_letters(after, labels);
    if (std::abs(is - was) > was / 8)  // 9 in place of 10 points looks the same
        ui_message(owner, fill_in(txt::schrift_ist_jetzt, {text_font_size(was), text_font_size(is)}));
}

bool fmt_show_change_format_dialog(HWND owner)
{
    ChosenSheet sheet;
    if (run_dialog(owner, "CHG_FORMAT", dialog_procedure<look, show_names, on_command>, &sheet) != IDOK || !sheet ||
        !is_other_format(sheet->format))
        return false;
    LabelChange change;
    const bool sheet_view = g_open.sheet_view && (sheet->format.label_count() > 1 || !sheet->parts.empty());
    static FormatChange last;  // the way back is the way from there to the sheet, without rounding or what was cut off
    Document start = g_open.document;
    if (last.leads_to(start))
        start = last.before,
        start.current_label = std::min<int>(g_open.document.current_label, start.labels.size() - 1);
    last = {start, fmt_convert_document(start, *sheet)};
    // The file keeps the labels that are gone here: who saves is asked for a name first.
    const bool loses_labels = !fmt_name_lost_labels(g_open.document, sheet->format).empty();
    const auto take_looks_as_before = g_document_events.keep_view();
    doc_show(last.after, loses_labels ? app_get_file_name(g_open.path) : g_open.path, sheet_view);
    if (change.before().format.is_banner() == last.after.format.is_banner())  // whose letters would fill a label
        take_looks_as_before(false);
    change.keep();
    tell_letter_size(owner, change.before(), g_open.document);
    return true;
}
