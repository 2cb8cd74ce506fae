#include "barcode/date_elements.h"

#include <cmath>
#include <numbers>

#include "canvas/new_element.h"
#include "doc/document_operations.h"
#include "kits/datepicker/date_picker.h"
#include "render/element_size.h"
#include "render/new_element_fit.h"
#include "render/orientation.h"
#include "strings_main.h"
#include "support/clock.h"
#include "text/new_text.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

static constexpr int id_year = 1162;

// Along the same line, behind what has been typed
static void place_behind(const Scene& scene, const ElementRecord& typed, ElementRecord& element)
{
    const double width = typed.text.empty() ? 0 : geo_get_element_width(scene, typed) * scene.view.zoom;
    const double angle = typed.angle * std::numbers::pi / 180;
    element.left = static_cast<int16_t>(typed.left + std::lround(width * std::cos(angle)));
    element.top = static_cast<int16_t>(typed.top - std::lround(width * std::sin(angle)));
    element.angle = typed.angle;
}

static void place(const Scene& scene, LabelPoint corner, ElementRecord& element)
{
    element.move_to(corner);
    geo_place_rotated(scene, element);
}

bool ser_insert_text_element(const std::string& text)
{
    const Scene scene = g_open.scene();
    ElementRecord element = text_new_element(text);
    if (const auto typed = canvas_typed_text())
        place_behind(scene, g_open.document.elements()[*typed], element);
    else
        place(scene, canvas_new_element_place(), element);
    return doc_fit_new_element(element) && canvas_insert_element(std::move(element));
}

bool ser_insert_date_text(HWND owner)
{
    if (!doc_has_room_for())
        return false;
    const auto text = QuelmidBrowseDialog(owner);
    return text && !text->empty() && ser_insert_text_element(*text);
}

// ---- Year

static constexpr DialogControl controls[] = {{IDOK, txt::uebernehmen_32970}, {IDCANCEL, txt::schliessen}};
static constexpr DialogLook look = {.position_key = "JahrgangDialog",
                                    .title = txt::jahrgang,
                                    .banner = txt::jahrgang,
                                    .help_page = "Jahrgang.htm",
                                    .movie = "IM0405.SCM",
                                    .controls = controls};

static bool insert_year(const std::string& year)
{
    const Scene scene = g_open.scene();
    ElementRecord element = text_new_element(year);
    element.kind = ElementKind::year;
    place(scene, canvas_new_element_place(), element);
    return doc_fit_new_element(element) && canvas_insert_element(std::move(element));
}

static bool take_year(const std::string& year)
{
    if (year.empty())
        return true;
    if (g_open.selection.size() != 1)
        return insert_year(year);
    ElementRecord element = g_open.document.elements()[g_open.selection[0]];
    element.text = year;
    canvas_change_element(g_open.selection[0], std::move(element));
    return true;
}

static void set_up(HWND dialog)
{
    ui_attach_number(dialog, id_year, 0, 9999, local_time().wYear);
    if (!g_open.selection.empty())  // as it was written: "08"
        ui_set_text(dialog, id_year, g_open.document.elements()[g_open.selection[0]].text);
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDCANCEL || (control == IDOK && take_year(ui_get_text(dialog, id_year))))
        EndDialog(dialog, 0);
}

void ser_show_year_dialog(HWND owner)
{
    for (const int index : g_open.selection)
        if (g_open.document.elements()[index].kind != ElementKind::year) {
            MessageBeep(0);
            ui_message(owner, txt::diese_funktion_wird_fuer_dieses_32508);
            return;
        }
    if (!g_open.selection.empty() || doc_has_room_for())
        run_dialog(owner, "Jahrgang", dialog_procedure<look, set_up, on_command>);
}
