#include "text_dialogs/shape_dialog.h"

#include <algorithm>

#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/handles.h"
#include "support/measure.h"
#include "text/shape_presets.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/name_dialog.h"
#include "ui/pictures.h"

static constexpr DialogControl controls[] = {{IDOK, txt::hiermit_uebernehmen_sie_die_32448}};
static constexpr DialogLook look = {.position_key = "TextformDialog",
                                    .title = txt::textform,
                                    .banner = txt::textform,
                                    .help_page = "Textform_erstellen.htm",
                                    .movie = "IM060706.SCM",
                                    .controls = controls};

static constexpr const char* pictures[] = {"IDB_TROMP1", "IDB_TROMP2", "IDB_SINUS1", "IDB_X",
                                           "IDB_UPBO",   "IDB_SINUS2", "IDB_UP",     "IDB_DOWN",
                                           "IDB_DOWNBO", "IDB_SINUS3", "IDB_FISCH",  "IDB_DACH"};

struct ShapeDialog {
    ElementRecord element;
    std::array<UniqueIcon, std::size(pictures)> icons = {};
};

static void set_up(HWND dialog)
{
    auto& shape = dialog_record<ShapeDialog>(dialog);
    constexpr int picture_px = 32;
    for (size_t i = 0; i < std::size(pictures); ++i) {
        shape.icons[i].reset(
            ImageList_GetIcon(ui_load_picture_list(pictures[i], picture_px).get(), 0, ILD_TRANSPARENT));
        SendDlgItemMessageA(dialog, first_shape_preset + static_cast<int>(i), BM_SETIMAGE, IMAGE_ICON,
                            reinterpret_cast<LPARAM>(shape.icons[i].get()));
    }
    if (text_has_shape_preset(shape.element))
        CheckRadioButton(dialog, first_shape_preset, last_shape_preset, shape.element.shape_preset());
    else if (shape.element.kind == ElementKind::text)  // others run along a line, until a form is chosen
        ui_set_checked(dialog, first_shape_preset, true);
    SendDlgItemMessageA(dialog, id_text, EM_LIMITTEXT, max_text_length, 0);
    ui_set_text(dialog, id_text, shape.element.text);
}

static RECT box_of(const ElementRecord& shape)
{
    const SIZE size = {shape.box_width, shape.box_height};
    return geo_get_bounds(geo_get_turned_corners({shape.left, shape.top}, size, shape.angle));
}

// Long texts make long shapes: a new one is as large as the label allows.
static ElementRecord new_shape(const ElementRecord& text, const std::string& letters, int preset)
{
    ElementRecord shape = text_give_shape(text, letters, preset);
    if (text.is_arc_text())
        shape.angle = 0;  // it was where the letters began
    const RECT box = box_of(shape),
               room = geo_get_room(g_open.document, geo_unit_view(g_open.document, g_open.view.orientation));
    const double scale = std::min((width_of(room) - 2.0) / width_of(box), (height_of(room) - 2.0) / height_of(box));
    if (scale < 1) {
        shape.box_width = cut(shape.box_width * scale);
        shape.box_height = cut(shape.box_height * scale);
        shape = text_give_shape(shape, letters, preset);
    }
    const RECT fitting = box_of(shape);  // it begins where the text began, whichever way that is turned
    shape.move_to({fitting.left, fitting.top});
    return shape;
}

static bool take(HWND dialog, ElementRecord& element)
{
    const auto text = ui_read_text(dialog, id_text);
    if (!text)
        return false;
    int preset = first_shape_preset;
    while (preset <= last_shape_preset && !ui_is_checked(dialog, preset))
        ++preset;
    const bool is_chosen = preset <= last_shape_preset && preset != element.shape_preset();
    if (element.kind == ElementKind::text_shape && !is_chosen) {  // its points may have been dragged
        element.text = *text;
        return true;
    }
    const Scene scene = g_open.scene();
    const ElementRecord before = geo_as_seen(scene, element);
    ElementRecord shape =
        before.kind == ElementKind::text ? new_shape(before, *text, preset) : text_give_shape(before, *text, preset);
    geo_place_rotated(scene, shape);
    if (!geo_bring_onto_label(scene, shape)) {
        ui_error(dialog, txt::passt_nicht_komplett_auf_die_11500);
        return false;
    }
    element = std::move(shape);
    return true;
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDCANCEL || (control == IDOK && take(dialog, dialog_record<ShapeDialog>(dialog).element)))
        EndDialog(dialog, control);
}

void text_show_text_shape_dialog(HWND owner)
{
    const int index = g_open.selection.at(0);
    ShapeDialog shape = {.element = g_open.document.elements()[index]};
    if (run_dialog(owner, "TEXTFORMX", dialog_procedure<look, set_up, on_command>, &shape) == IDOK)
        canvas_change_element(index, std::move(shape.element));
}
