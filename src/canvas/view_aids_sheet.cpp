#include "canvas/view_aids_sheet.h"

#include <vector>

#include "canvas/canvas_state.h"
#include "canvas/help_line_page.h"
#include "canvas/label_change.h"
#include "canvas/register_page.h"
#include "canvas/view_aids.h"
#include "strings_main.h"
#include "ui/controls/canvas.h"
#include "ui/controls/ui.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/property_sheet.h"
#include "ui/unit_choice.h"

// ---- Help grid and help points: two pages of one kind

static constexpr struct {
    int button, step;
} usual_steps[] = {{id_step_10, 10}, {id_step_20, 20}, {id_step_50, 50}};

struct GridPage {
    HelpGrid CanvasState::*grid, CanvasState::*other;  // only one of them is shown
    DialogLook look;
};
static constexpr GridPage lines_page = {&CanvasState::grid,
                                        &CanvasState::dots,
                                        {.position_key = "HelpLineDialog",
                                         .banner = txt::hilfslinien_32806,
                                         .help_page = "Hilfsgitter.htm",
                                         .movie = "IM040402.SCM"}};
static constexpr GridPage points_page = {&CanvasState::dots,
                                         &CanvasState::grid,
                                         {.position_key = "HelpLineDialog",
                                          .banner = txt::hilfslinien_32806,
                                          .help_page = "Hilfspunkte.htm",
                                          .movie = "IM040403.SCM"}};

static void show_grid(HWND page, const HelpGrid& grid)
{
    MeasureFields& fields = dialog_record<ViewAidsSheet>(page).fields;
    fields.show(page, id_step, grid.step);
    fields.set_up(page);
    ui_set_checked(page, id_grid_centred, grid.centred);
    ui_enable(page, id_grid_remove, grid.shown);
}

static void set_up_grid(HWND page, HelpGrid& grid, HelpGrid& other)
{
    constexpr int smallest = 5;
    const auto step = dialog_record<ViewAidsSheet>(page).fields.read(page, id_step, smallest);
    if (!step)
        return;
    grid.step = *step;
    grid.shown = true;
    other.shown = false;
    ui_enable(page, id_grid_remove, true);
}

static void remove_grid(HWND page, HelpGrid& grid)
{
    grid.shown = false;
    ui_focus(page, id_set_up);
    ui_enable(page, id_grid_remove, false);
}

static INT_PTR grid_page(HWND page, const GridPage& kind, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (const auto done = dialog_look(page, kind.look, message, wparam, lparam))
        return *done;
    HelpGrid &grid = g_canvas.*kind.grid, &other = g_canvas.*kind.other;
    if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lparam)->code == PSN_SETACTIVE)
        show_grid(page, grid);
    if (message != WM_COMMAND || HIWORD(wparam) != BN_CLICKED)
        return FALSE;
    const int control = LOWORD(wparam);
    dialog_record<ViewAidsSheet>(page).fields.choose_unit(page, control);
    for (const auto& usual : usual_steps)
        if (usual.button == control)
            ui_set_text(page, id_step, std::to_string(usual.step));
    if (control == id_grid_centred)
        grid.centred = ui_is_checked(page, id_grid_centred);
    else if (control == id_set_up)
        set_up_grid(page, grid, other);
    else if (control == id_grid_remove)
        remove_grid(page, grid);
    doc_show_again();
    return TRUE;
}

static INT_PTR CALLBACK GridPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    return grid_page(page, lines_page, message, wparam, lparam);
}

static INT_PTR CALLBACK HelpPointsPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    return grid_page(page, points_page, message, wparam, lparam);
}

// ---- Card centre

static constexpr DialogLook centre_look = {.position_key = "HelpLineDialog",
                                           .banner = txt::hilfslinien_32806,
                                           .help_page = "Kartenmitte.htm",
                                           .movie = "IM040406.SCM"};

static INT_PTR CALLBACK CardCentrePageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (const auto done = dialog_look(page, centre_look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG)
        ui_set_checked(page, id_card_centre, g_canvas.card_centre);
    if (message == WM_COMMAND && LOWORD(wparam) == id_card_centre) {
        g_canvas.card_centre = ui_is_checked(page, id_card_centre);
        doc_show_again();
    }
    return FALSE;
}

// ---- The sheet

void view_show_view_aids_sheet(HWND owner, ViewAidsPage first)
{
    constexpr struct {
        ViewAidsPage which;
        SheetPage page;
    } all[] = {
        {ViewAidsPage::help_lines, {"HILFSLINIEN", txt::hilfslinien_32806, HelpLinePageProc}},
        {ViewAidsPage::grid, {"GITTERDLG", txt::hilfsgitter, GridPageProc}},
        {ViewAidsPage::points, {"GITTERDLG", txt::hilfspunkte, HelpPointsPageProc}},
        {ViewAidsPage::register_division, {"HELPLINE", txt::registerdeckblatt_einteilung, RegisterDivisionPageProc}},
        {ViewAidsPage::card_centre, {"HELPKMITTE", txt::kartenmitte, CardCentrePageProc}}};
    std::vector<SheetPage> pages;
    int first_page = 0;
    for (const auto& [which, page] : all) {
        if (which == ViewAidsPage::register_division && !view_can_have_register(g_open.document.format))
            continue;
        if (which == first)
            first_page = static_cast<int>(pages.size());
        pages.push_back(page);
    }
    ViewAidsSheet sheet;
    LabelChange change;
    const HelpGrid grid = g_canvas.grid, dots = g_canvas.dots;
    run_sheet(owner, txt::ansicht_hilfen, pages, first_page, false, &sheet);
    if (g_canvas.grid != grid || g_canvas.dots != dots)
        view_align_all_elements(g_open.document);  // else what a command has moved would jump back
    change.keep();
}
