#include "canvas/help_line_page.h"
#include "canvas/label_change.h"
#include "doc/open_document.h"
#include "doc/seen_help_line.h"
#include "strings_main.h"
#include "ui/controls/canvas.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

static constexpr DialogControl controls[] = {{IDOK, txt::hiermit_uebernehmen_sie_die_32447}};
static constexpr DialogLook look = {.position_key = "HelpLineGroupDialog",
                                    .title = txt::aendern_32971,
                                    .banner = txt::hilfslinien_32806,
                                    .help_page = "Hilfslinien_ändern.htm",
                                    .movie = "IM060301.SCM",
                                    .controls = controls};

struct LineGroup {
    const std::vector<int>& lines;
    const std::function<void()>& changed;
    int action = id_set_length;
};

static SeenHelpLine changed_line(SeenHelpLine line, int action, double mm)
{
    if (action == id_set_length)
        line.length = mm;
    else if (action == id_line_group_up || action == id_line_group_down)
        line.from_top += action == id_line_group_up ? -mm : mm;
    else
        line.from_left += action == id_line_group_left ? -mm : mm;
    return line;
}

// All lines or none: a group must not be torn apart at the edge.
static bool change_lines(int action, double mm, const std::vector<int>& chosen)
{
    const int orientation = g_open.document.orientation;
    const SheetFormat& format = g_open.document.format;
    std::vector<HelpLine> lines = g_open.document.help_lines;
    for (const int line : chosen) {
        const SeenHelpLine seen = changed_line(help_line_as_seen(lines[line], format, orientation), action, mm);
        if (help_line_fault(seen, format, orientation) != HelpLineFault::none)
            return false;
        help_line_place(lines[line], seen, format, orientation);
    }
    change_label([&](Document& document) { document.help_lines = std::move(lines); });
    return true;
}

static void choose(HWND dialog, int action)
{
    dialog_record<LineGroup>(dialog).action = action;
    ui_enable(dialog, id_line_group_length, action == id_set_length);
    ui_enable(dialog, id_distance, action != id_set_length);
}

static void accept(HWND dialog)
{
    const auto& group = dialog_record<LineGroup>(dialog);
    const int field = group.action == id_set_length ? id_line_group_length : id_distance;
    constexpr double least_mm = 0.1, most_mm = 9999;
    const auto mm = ui_read_decimal(dialog, field, least_mm, most_mm);
    if (!mm)
        return;
    if (!change_lines(group.action, *mm, group.lines))
        ui_error(dialog, txt::zahl_ist_zu_gross);
    else
        group.changed();
    ui_focus(dialog, field);
}

static void set_up(HWND dialog)
{
    for (const int field : {id_distance, id_line_group_length})
        ui_attach_numeric_edit(dialog, field, {5, false, true, 1, 999});
    ui_set_checked(dialog, id_set_length, true);
    choose(dialog, id_set_length);
    ui_focus(dialog, id_line_group_length);
}

static void on_command(HWND dialog, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    if (control == IDOK)
        accept(dialog);
    else if (control == IDCANCEL)
        EndDialog(dialog, 0);
    else
        choose(dialog, control);
}

void view_show_help_line_change_dialog(HWND owner, const std::vector<int>& lines, const std::function<void()>& changed)
{
    LineGroup group = {lines, changed};
    run_dialog(owner, "HELP_ANDERS", dialog_procedure<look, set_up, on_command>, &group);
}
