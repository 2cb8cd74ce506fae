#include "canvas/help_line_wizard.h"

#include <commctrl.h>

#include <algorithm>

#include "canvas/label_change.h"
#include "doc/seen_help_line.h"
#include "picture/color_fields.h"
#include "picture/color_sheet.h"
#include "strings_main.h"
#include "ui/controls/canvas.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/property_sheet.h"

// The lines that are to be made, in the words of the work surface as it is turned
struct LineWizard {
    int count = 1;
    bool vertical = false;
    COLORREF color = RGB(0, 0, 255);
    bool printed = false;
    double length, start;  // start: nothing typed yet below 0, then the lines are centred
    double position = 10, spacing = 10;
};

constexpr int most_lines = max_help_lines - 1;

enum class Step { count, type, color, printed, length, start, position, spacing };

static constexpr DialogControl controls[] = {{id_choose_color, 0, "BT_PALETTE"}, {id_centre, txt::mittig}};
static constexpr DialogLook look = {.position_key = "NeuHelpDialog",
                                    .banner = txt::hilfslinien_32806,
                                    .help_page = "Hilfslinien_einrichten.htm",
                                    .movie = "IM040401.SCM",
                                    .controls = controls};

// The surface along the lines and across them
struct Extent {
    double along, across;
};
static Extent extent_of(const LineWizard& wizard, SurfaceSize (*area)(const SheetFormat&, int) = help_line_surface)
{
    const SurfaceSize size = area(g_open.document.format, g_open.document.orientation);
    return wizard.vertical ? Extent{size.height, size.width} : Extent{size.width, size.height};
}

static void make_lines(const LineWizard& wizard)
{
    const SheetFormat& format = g_open.document.format;
    const int orientation = g_open.document.orientation;
    std::vector<HelpLine> lines;
    for (int i = 0; i < wizard.count; ++i) {
        const double across = wizard.position + i * wizard.spacing;
        const SeenHelpLine seen = {wizard.vertical, wizard.vertical ? wizard.start : across,
                                   wizard.vertical ? across : wizard.start, wizard.length};
        HelpLine line = {.color = wizard.color, .printed = wizard.printed};
        help_line_place(line, seen, format, orientation);
        if (help_line_fault(seen, format, orientation) == HelpLineFault::none)
            lines.push_back(line);
    }
    doc_replace_help_lines(g_open.document, std::move(lines));
}

// ---- The pages

static double centred_start(const LineWizard& wizard) { return (extent_of(wizard).along - wizard.length) / 2; }

// The bounds of the measure that a page asks for
struct Bounds {
    double lowest, highest;
};
static Bounds bounds_of(Step step, const LineWizard& wizard)
{
    constexpr double rounding = 0.1;
    const Extent extent = extent_of(wizard);
    switch (step) {
    case Step::length:
        return {1, extent.along + rounding};
    case Step::start:
        return {0, extent.along - wizard.length + rounding};
    case Step::position:
        return {0, extent.across};
    default:
        return {rounding, extent.across};
    }
}

static double* number_of(Step step, LineWizard& wizard)  // nullptr for pages without one
{
    switch (step) {
    case Step::length:
        return &wizard.length;
    case Step::start:
        return &wizard.start;
    case Step::position:
        return &wizard.position;
    case Step::spacing:
        return &wizard.spacing;
    default:
        return nullptr;
    }
}

template <Step step>
static void set_up(HWND page)
{
    const auto& wizard = dialog_record<LineWizard>(page);
    if (step == Step::count)
        ui_attach_number(page, id_help_line_number, 1, most_lines, wizard.count);
    CheckRadioButton(page, id_horizontal, id_vertical, id_horizontal);
    if (step == Step::color)
        color_show_swatch(page, id_color, wizard.color);
}

static void show(HWND page, Step step, LineWizard& wizard)
{
    if (step == Step::start && (wizard.start < 0 || wizard.start > bounds_of(step, wizard).highest))
        wizard.start = std::max(centred_start(wizard), 0.0);
    if (const double* number = number_of(step, wizard)) {
        const int highest = static_cast<int>(bounds_of(step, wizard).highest);  // follows from the pages before
        ui_attach_numeric_edit(page, id_help_line_number, {5, false, true, 0, highest});
        ui_set_decimal(page, id_help_line_number, *number, 1);
    }
    if (GetDlgItem(page, id_help_line_number))
        ui_focus(page, id_help_line_number);
    if (step == Step::color)
        wizard_focus_next(page);
    const bool is_last = step == Step::spacing || (step == Step::position && wizard.count == 1);
    wizard_offer(page, step != Step::count, is_last ? WizardStep::finish : WizardStep::next);
}

static bool take_number(HWND page, Step step, LineWizard& wizard)
{
    const Bounds bounds = bounds_of(step, wizard);
    const auto typed = ui_read_decimal(page, id_help_line_number, bounds.lowest, bounds.highest);
    if (typed)
        *number_of(step, wizard) = *typed;
    return typed.has_value();
}

static void take_type(HWND page, LineWizard& wizard)
{
    const bool vertical = ui_is_checked(page, id_vertical);
    if (std::exchange(wizard.vertical, vertical) == vertical)
        return;
    wizard.length = extent_of(wizard, help_line_label).along;
    wizard.start = -1;
}

static bool take(HWND page, Step step, LineWizard& wizard)
{
    switch (step) {
    case Step::count:
        if (const auto count = ui_read_number(page, id_help_line_number, 1, most_lines)) {
            wizard.count = *count;
            return true;
        }
        return false;
    case Step::type:
        take_type(page, wizard);
        return true;
    case Step::color:
        return true;
    case Step::printed:
        wizard.printed = ui_is_checked(page, id_printed);
        return true;
    default:
        return take_number(page, step, wizard);
    }
}

static void on_command(HWND page, int control, int)
{
    auto& wizard = dialog_record<LineWizard>(page);
    if (control == id_centre) {
        ui_set_decimal(page, id_help_line_number, std::max(centred_start(wizard), 0.0), 1);
    } else if (control == id_choose_color) {
        wizard.color = color_show_color_sheet(page, wizard.color).value_or(wizard.color);
        color_show_swatch(page, id_color, wizard.color);
    }
}

template <Step step>
static bool on_notice(HWND page, NMHDR& notice)
{
    auto& wizard = dialog_record<LineWizard>(page);
    if (notice.code == PSN_SETACTIVE)
        show(page, step, wizard);
    const bool is_left = notice.code == PSN_WIZNEXT || notice.code == PSN_WIZFINISH;
    return is_left && sheet_answer(page, notice, take(page, step, wizard));
}

template <Step step>
static constexpr DLGPROC page_of = dialog_procedure<look, set_up<step>, on_command, on_notice<step>>;

void view_run_help_line_wizard(HWND owner)
{
    static constexpr SheetPage pages[] = {{"NEUHELP_ANZ", txt::anzahl_32943, page_of<Step::count>},
                                          {"NEUHELP_H_V", txt::typ_32958, page_of<Step::type>},
                                          {"NEUHELP_COL", txt::farbe_auswaehlen_32506, page_of<Step::color>},
                                          {"NEUHELP_DRK", txt::drucken_4100, page_of<Step::printed>},
                                          {"NEUHELP_LEN", txt::laenge_31151, page_of<Step::length>},
                                          {"NEUHELP_APOS", txt::anfang, page_of<Step::start>},
                                          {"NEUHELP_POSITION", txt::position, page_of<Step::position>},
                                          {"NEUHELP_ABSTANDZW", txt::abstand_31152, page_of<Step::spacing>}};
    LineWizard wizard;
    if (!g_open.document.help_lines.empty())
        wizard.color = g_open.document.help_lines[0].color;
    wizard.length = extent_of(wizard, help_line_label).along;
    wizard.start = -1;
    if (run_wizard(owner, txt::ansicht_hilfen, pages, 0, &wizard) <= 0)
        return;
    change_label([&](Document&) { make_lines(wizard); });
}
