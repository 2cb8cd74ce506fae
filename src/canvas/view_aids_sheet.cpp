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
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/property_sheet.h"
#include "ui/unit_choice.h"

// ---- Help grid and help points: two pages of one kind

static constexpr struct {
    int button, step;
} usual_steps[] = {{id_step_10, 10}, {id_step_20, 20}, {id_step_50, 50}};

using Grid = HelpGrid CanvasState::*;

static constexpr DialogLook lines_look = {.position_key = "HelpLineDialog",
                                          .banner = txt::hilfslinien_32806,
                                          .help_page = "Hilfsgitter.htm",
                                          .movie = "IM040402.SCM"};
static constexpr DialogLook points_look = {.position_key = "HelpLineDialog",
                                           .banner = txt::hilfslinien_32806,
                                           .help_page = "Hilfspunkte.htm",
                                           .movie = "IM040403.SCM"};

template <Grid shown>
static void show_grid(HWND page)
{
    const HelpGrid& grid = g_canvas.*shown;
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

template <Grid shown, Grid other>  // only one of them is shown
static void on_grid_command(HWND page, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    HelpGrid& grid = g_canvas.*shown;
    dialog_record<ViewAidsSheet>(page).fields.choose_unit(page, control);
    for (const auto& usual : usual_steps)
        if (usual.button == control)
            ui_set_text(page, id_step, std::to_string(usual.step));
    if (control == id_grid_centred)
        grid.centred = ui_is_checked(page, id_grid_centred);
    else if (control == id_set_up)
        set_up_grid(page, grid, g_canvas.*other);
    else if (control == id_grid_remove)
        remove_grid(page, grid);
    doc_show_again();
}

template <auto& look, Grid shown, Grid other>
static constexpr DLGPROC grid_page =
    dialog_procedure<look, nothing_to_set_up, on_grid_command<shown, other>, load_when_shown<show_grid<shown>>>;

// ---- Card centre

static constexpr DialogLook centre_look = {.position_key = "HelpLineDialog",
                                           .banner = txt::hilfslinien_32806,
                                           .help_page = "Kartenmitte.htm",
                                           .movie = "IM040406.SCM"};

static void show_centre(HWND page) { ui_set_checked(page, id_card_centre, g_canvas.card_centre); }

static void on_centre_command(HWND page, int control, int)
{
    if (control != id_card_centre)
        return;
    g_canvas.card_centre = ui_is_checked(page, id_card_centre);
    doc_show_again();
}

// ---- The sheet

void view_show_view_aids_sheet(HWND owner, ViewAidsPage first)
{
    constexpr struct {
        ViewAidsPage which;
        SheetPage page;
    } all[] = {
        {ViewAidsPage::help_lines, {"HILFSLINIEN", txt::hilfslinien_32806, HelpLinePageProc}},
        {ViewAidsPage::grid,
         {"GITTERDLG", txt::hilfsgitter, grid_page<lines_look, &CanvasState::grid, &CanvasState::dots>}},
        {ViewAidsPage::points,
         {"GITTERDLG", txt::hilfspunkte, grid_page<points_look, &CanvasState::dots, &CanvasState::grid>}},
        {ViewAidsPage::register_division, {"HELPLINE", txt::registerdeckblatt_einteilung, RegisterDivisionPageProc}},
        {ViewAidsPage::card_centre,
         {"HELPKMITTE", txt::kartenmitte, dialog_procedure<centre_look, show_centre, on_centre_command>}}};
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
