#include "barcode_dialogs/date_elements.h"

#include <optional>
#include <string_view>

#include "canvas/canvas_state.h"
#include "canvas/new_element.h"
#include "canvas/text_place.h"
#include "doc/document_operations.h"
#include "geometry/new_element_fit.h"
#include "strings_main.h"
#include "support/clock.h"
#include "text/new_text.h"
#include "ui/controls/barcode.h"
#include "ui/date_picker.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

static bool insert(ElementRecord element)
{
    canvas_place_new_element(element);
    return doc_fit_new_element(element) && canvas_insert_element(std::move(element));
}

bool ser_insert_text_element(const std::string& text) { return insert(text_new_element(text)); }

struct OldDate {
    int element;
    size_t begin, length;  // in its text
};

// The date that is selected or at the caret: a new one replaces it, such as the best-before date of each day.
static std::optional<OldDate> date_to_replace()
{
    const auto typed = canvas_typed_text();
    if (!typed && g_open.selection.size() != 1)
        return std::nullopt;
    const int index = typed ? *typed : g_open.selection[0];
    const ElementRecord& element = g_open.document.elements()[index];
    const std::string_view text = element.text;
    const std::string_view date = typed ? date_at(text, g_canvas.caret_index) : date_way(element.text) ? text : "";
    if (element.kind != ElementKind::text || date.empty())
        return std::nullopt;
    return OldDate{index, static_cast<size_t>(date.data() - text.data()), date.size()};
}

static bool replace_date(const OldDate& old, const std::string& date)
{
    const bool was_typing = canvas_typed_text().has_value();
    ElementRecord element = g_open.document.elements()[old.element];
    element.text.replace(old.begin, old.length, date);
    if (!doc_fit_new_element(element))
        return false;
    canvas_change_element(old.element, std::move(element));
    if (was_typing)
        canvas_place_caret(old.element, static_cast<int>(old.begin + date.size()));
    return true;
}

bool ser_insert_date_text(HWND owner)
{
    const auto old = date_to_replace();
    if (!old && !doc_has_room_for())
        return false;
    const auto date = QuelmidBrowseDialog(
        owner, old ? g_open.document.elements()[old->element].text.substr(old->begin, old->length) : "");
    if (!date || date->empty())
        return false;
    return old ? replace_date(*old, *date) : ser_insert_text_element(*date);
}

// ---- Year

static constexpr DialogLook look = {.position_key = "JahrgangDialog",
                                    .title = txt::jahrgang,
                                    .banner = txt::jahrgang,
                                    .help_page = "Jahrgang.htm",
                                    .movie = "IM0405.SCM"};

static bool insert_year(const std::string& year)
{
    ElementRecord element = text_new_element(year);
    element.kind = ElementKind::year;
    return insert(std::move(element));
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
    ui_attach_numeric_edit(dialog, id_year, {4, false, true, 0, 9999});
    ui_set_text(dialog, id_year,
                g_open.selection.empty()  // else as it was written: "08"
                    ? std::to_string(local_time().wYear)
                    : g_open.document.elements()[g_open.selection[0]].text);
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDCANCEL || (control == IDOK && take_year(ui_get_text(dialog, id_year))))
        EndDialog(dialog, 0);
}

void ser_show_year_dialog(HWND owner)
{
    if (!g_open.selection.empty() || doc_has_room_for())
        run_dialog(owner, "Jahrgang", dialog_procedure<look, set_up, on_command>);
}
