#include "canvas/stretch_dialog.h"

#include <vector>

#include "canvas/element_commands.h"
#include "canvas/label_change.h"
#include "geometry/matching_size.h"
#include "strings_main.h"
#include "ui/controls/change.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

bool canvas_stretch_selection(std::span<const SeenSide> edges)
{
    LabelChange change;
    bool any = false;
    for (const int index : g_open.selection)
        for (const SeenSide edge : edges)
            any = geo_stretch_to_edge(g_open.scene(), g_open.document.elements()[index], edge) || any;
    change.keep();
    return any;
}

constexpr struct {
    int box;
    SeenSide edge;
} edge_boxes[] = {{id_stretch_top, SeenSide::top},
                  {id_stretch_bottom, SeenSide::bottom},
                  {id_stretch_right, SeenSide::right},
                  {id_stretch_left, SeenSide::left}};

constexpr DialogLook look = {.position_key = "AusrichtenDialog",
                             .title = txt::grafiken_zoomen_dialogbox,
                             .banner = txt::ausrichten_32577,
                             .help_page = "Grafik_zoomen_über_Dialogbox.htm",
                             .movie = "IM060902.SCM"};

static bool text_selected()
{
    const Elements& elements = g_open.document.elements();
    for (const int index : g_open.selection)
        if (elements[index].kind == ElementKind::text)
            return true;
    return false;
}

static void stretch(HWND dialog)
{
    std::vector<SeenSide> edges;
    for (const auto& [box, edge] : edge_boxes)
        if (ui_is_checked(dialog, box))
            edges.push_back(edge);
    if (edges.size() == std::size(edge_boxes))
        canvas_maximize_element();
    else if (!edges.empty() && !canvas_stretch_selection(edges)) {
        ui_error(dialog, txt::diese_funktion_wird_fuer_dieses_32508);
        return;
    }
    EndDialog(dialog, IDOK);
}

static void set_up(HWND dialog)
{
    for (const auto& [box, edge] : edge_boxes)  // the height of a text follows from its length
        ui_enable(dialog, box, !text_selected() || edge == SeenSide::left || edge == SeenSide::right);
}

static void on_command(HWND dialog, int control, int)
{
    switch (control) {
    case id_all:
        for (const auto& [box, edge] : edge_boxes)
            ui_set_checked(dialog, box, true);
        [[fallthrough]];
    case IDOK:
        return stretch(dialog);
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

void text_show_zoom_dialog(HWND owner) { run_dialog(owner, "AUSRICHT", dialog_procedure<look, set_up, on_command>); }
