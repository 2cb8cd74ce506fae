#include "database/series_manager.h"

#include <commctrl.h>

#include "canvas/canvas_state.h"
#include "canvas/view_aids_sheet.h"
#include "database/document_link.h"
#include "database/open_database.h"
#include "doc/label_file.h"
#include "doc/spine_lines.h"
#include "format_dialogs/format_selection_dialog.h"
#include "formats/format_lookup.h"
#include "kits/table/table.h"
#include "picture_dialogs/background_sheet.h"
#include "strings_main.h"
#include "ui/controls/database.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/property_sheet.h"

enum class SeriesStep { format, background, help_lines, database };
static constexpr int step_count = 4;

// ---- What has been chosen so far

static std::string background_text(const LabelBackground& background)
{
    if (background.kind == LabelBackground::none)
        return ui_string(txt::ohne_32939);
    return background.kind == LabelBackground::picture ? background.picture_file : ui_string(txt::farbe_32959);
}

static bool has_view_aids(const Document& document)
{
    return g_canvas.grid.shown || g_canvas.dots.shown || g_canvas.card_centre || !doc_spine_lines(document).empty() ||
           document.division.tabs > 0 || !document.help_lines.empty();
}

static std::string chosen_text(SeriesStep step)
{
    const Document& document = g_open.document;
    switch (step) {
    case SeriesStep::format:
        return fmt_shown_name(document.format.name);
    case SeriesStep::background:
        return background_text(document.background);
    case SeriesStep::help_lines:
        return ui_string(has_view_aids(document) ? txt::hilfslinien_32806 : txt::ohne_32939);
    case SeriesStep::database:
        return document.database.path;
    }
    return "";
}

static constexpr int row_titles[step_count] = {txt::format_32937, txt::hintergrund_32940, txt::hilfslinien_32807,
                                               txt::datenbank_19000};

static void set_up_summary(HWND table, SeriesStep last)
{
    const int rows = static_cast<int>(last) + 1;
    CKTBLShowTitles(table, 80, {row_titles, row_titles + rows});
    CKTBLModifyRectAttr(table, {1, 1, 1, rows}, {.background = RGB(250, 230, 150)});
}

static void show_summary(HWND page)
{
    const HWND table = GetDlgItem(page, id_summary);
    for (int row = 1; row <= CKTBLGetRowCount(table); ++row)
        CKTBLSetText(table, row, 2, chosen_text(static_cast<SeriesStep>(row - 1)));
}

// ---- The steps

// A background chosen before stays with another sheet, as the table does.
static void choose_format(HWND page)
{
    auto sheet = fmt_choose_sheet(page);
    if (!sheet)
        return;
    sheet->background = g_open.document.background;
    doc_open(std::move(*sheet), "");
}

static void choose(HWND page, SeriesStep step)
{
    switch (step) {
    case SeriesStep::format:
        choose_format(page);
        break;
    case SeriesStep::background:
        pic_show_background_sheet(page, BackgroundPage::color);
        break;
    case SeriesStep::help_lines:
        view_show_view_aids_sheet(page, ViewAidsPage::help_lines);
        break;
    case SeriesStep::database:
        dbs_open_database(page, true);
        break;
    }
    show_summary(page);
}

static bool has_database(HWND page)
{
    if (!dbs_has_table())
        choose(page, SeriesStep::database);
    return dbs_has_table();
}

template <SeriesStep step>
static INT_PTR CALLBACK SeriesManagerPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    static constexpr DialogControl controls[] = {
        {.control = id_label,
         .text = step == SeriesStep::help_lines ? txt::hilfslinien_32812 : row_titles[static_cast<int>(step)]},
        {.control = id_choose, .text = step == SeriesStep::format ? txt::aendern_2280 : txt::auswahl}};
    static constexpr DialogLook look = {.position_key = "MusterDialog",
                                        .banner = txt::serienmanager,
                                        .help_page = "Serienmanager.htm",
                                        .movie = "IM0801.SCM",
                                        .controls = controls};
    if (const auto done = dialog_look(page, look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG) {
        set_up_summary(GetDlgItem(page, id_summary), step);
        return TRUE;
    }
    if (message == WM_COMMAND && LOWORD(wparam) == id_choose) {
        choose(page, step);
        wizard_focus_next(page);
    }
    if (message != WM_NOTIFY)
        return FALSE;
    const auto& notice = *reinterpret_cast<const NMHDR*>(lparam);
    if (notice.code == PSN_SETACTIVE) {
        show_summary(page);
        wizard_offer(page, step != SeriesStep::format,
                     step == SeriesStep::database ? WizardStep::finish : WizardStep::next);
        wizard_focus_next(page);  // which asks for a table that is missing
    }
    if (notice.code == PSN_WIZFINISH)
        return sheet_answer(page, notice, has_database(page));
    return FALSE;
}

bool ser_show_series_manager(HWND owner)
{
    static constexpr SheetPage pages[step_count] = {{"#2011", 0, SeriesManagerPageProc<SeriesStep::format>},
                                                    {"#2012", 0, SeriesManagerPageProc<SeriesStep::background>},
                                                    {"#2024", 0, SeriesManagerPageProc<SeriesStep::help_lines>},
                                                    {"#194", 0, SeriesManagerPageProc<SeriesStep::database>}};
    return run_wizard(owner, txt::datenbankserie_erstellen, pages) > 0;
}
