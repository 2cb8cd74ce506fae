#include "format_dialogs/own_format_edit_dialog.h"

#include <algorithm>

#include "canvas/label_change.h"
#include "canvas/work_areas.h"
#include "doc/candidate_format.h"
#include "format_dialogs/format_change.h"
#include "format_dialogs/own_measure_fields.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/controls/own_formats.h"
#include "ui/dialog_parts.h"
#include "ui/file_errors.h"
#include "ui/questions.h"

static constexpr DialogLook change_look = {.position_key = "EigeneFormateChgDialog",
                                           .title = txt::eigenes_format_aendern,
                                           .help_page = "Eigene_Formate_ändern.htm",
                                           .movie = "IDB0101038.SCM"};
static constexpr DialogLook take_over_look = {
    .position_key = "EigeneFormateChgDialog", .help_page = "Eigene_Formate_übernehmen.htm", .movie = "IDB0101037.SCM"};
static constexpr DialogLook afterwards_look = {.title = txt::eigenes_format_aendern,
                                               .help_page = "Eigenes_Format_nachträglich_ändern.htm",
                                               .movie = "IM060602.SCM"};

namespace {
struct EditDialog {
    const DialogLook& look;
    const SaveOwnFormat& save;
    OwnFormatFields fields;
    OwnMeasures measures_before;
    std::string name_before;
};

// Sheets from elsewhere may not add up. They are right as long as nobody changes them.
std::optional<OwnMeasure> wrong_measure(const EditDialog& record)
{
    const OwnFormatFields& fields = record.fields;
    return fields.measures == record.measures_before ? std::nullopt
                                                     : fmt_find_wrong_measure(fields.measures, fields.bounds);
}

void show_fault(HWND dialog, const EditDialog& record)
{
    if (!wrong_measure(record))
        ui_set_text(dialog, id_fault, "");
    else
        ui_set_text(dialog, id_fault,
                    fmt_has_too_many_labels(record.fields.measures, record.fields.bounds)
                        ? txt::maximale_anzahl_von_elementen
                        : txt::tragen_sie_einen_gueltigen_wert_ein);
}

void set_up(HWND dialog, EditDialog& record)
{
    const SheetFormat& format = record.fields.format;
    const struct {
        int control, length;
        const std::string& text;
    } texts[] = {{id_own_format_brand, own_brand_length, format.brand},
                 {id_own_format_article_number, own_article_number_length, format.article_number},
                 {id_own_format_description, own_description_length, format.description}};
    for (const auto& [control, length, text] : texts) {
        SendDlgItemMessageA(dialog, control, EM_LIMITTEXT, length, 0);
        ui_set_text(dialog, control, text.substr(0, length));
    }
    if (GetDlgItem(dialog, id_own_format_new_name))
        SendDlgItemMessageA(dialog, id_own_format_new_name, EM_LIMITTEXT, 50, 0);
    else
        ui_set_text(dialog, IDCANCEL, txt::schliessen);
    fmt_set_up_own_fields(dialog, record.fields);
}

bool take_names(HWND dialog, EditDialog& record)
{
    SheetFormat& format = record.fields.format;
    if (!GetDlgItem(dialog, id_own_format_new_name)) {
        format.brand = ui_get_text(dialog, id_own_format_brand);
        format.article_number = ui_get_text(dialog, id_own_format_article_number);
        format.description = ui_get_text(dialog, id_own_format_description);
        return true;
    }
    format.name = trimmed(ui_get_text(dialog, id_own_format_new_name));
    if (!format.name.empty() && format.name != record.name_before)
        return true;
    MessageBeep(0);
    ui_set_text(dialog, id_fault,
                format.name.empty() ? txt::bitte_fuellen_sie_dieses_feld : txt::die_bezeichnung_gibt_es_schon);
    ui_focus(dialog, id_own_format_new_name);
    return false;
}

void save(HWND dialog, EditDialog& record)
{
    if (const auto wrong = wrong_measure(record)) {
        MessageBeep(0);
        show_fault(dialog, record);
        fmt_focus_measure(dialog, *wrong);
        return;
    }
    if (!take_names(dialog, record) || !ui_ask_yes_no(dialog, txt::moechten_sie_abspeichern, "Quorvantel"))
        return;
    if (record.save(record.fields.format))
        EndDialog(dialog, IDOK);
    else
        ui_tell_save_error(dialog, own_library_path());
}

INT_PTR CALLBACK OwnFormatEditProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto& record = dialog_record<EditDialog>(dialog);
    if (auto done = dialog_look(dialog, record.look, message, wparam, lparam))
        return *done;
    if (message == WM_INITDIALOG)
        return set_up(dialog, record), TRUE;
    if (message != WM_COMMAND)
        return FALSE;

    const int control = LOWORD(wparam), code = HIWORD(wparam);
    switch (control) {
    case IDOK:
        save(dialog, record);
        return TRUE;
    case IDCANCEL:
        return EndDialog(dialog, IDCANCEL);
    case id_own_format_next_field:  // the Enter key
        return SendMessageA(dialog, WM_NEXTDLGCTL, 0, FALSE), TRUE;
    }
    const bool changed = fmt_follow_own_fields(dialog, record.fields, control, code);
    if (code == EN_KILLFOCUS || (changed && !wrong_measure(record)))
        show_fault(dialog, record);
    return changed;
}

// Sheets that are larger than own formats may be stay as large.
bool run(HWND owner, const char* dialog, const DialogLook& look, const SheetFormat& format, PrinterMargins shown,
         const SaveOwnFormat& save, const OwnMeasureBounds& bounds = {})
{
    EditDialog record = {look, save, {}, fmt_own_measures(format), format.name};
    record.fields.format = format;
    record.fields.measures = record.measures_before;
    record.fields.bounds = bounds;
    record.fields.shown_margins = shown;
    double &width = record.fields.bounds.most_sheet_width, &height = record.fields.bounds.most_sheet_height;
    width = std::max(width, format.sheet_width), height = std::max(height, format.sheet_height);
    return run_dialog(owner, dialog, OwnFormatEditProc, &record) == IDOK;
}

bool change_open_document(SheetFormat format)
{
    format.paper_code = static_cast<int16_t>(fmt_paper_of_size(format.sheet_width, format.sheet_height));
    LabelChange change;
    fmt_write_own_format_ini(format);
    Document& document = g_open.document;
    g_own_format_made(document.format.code, document.format.name, format.name);
    // The user may have wanted a larger work surface than there was room for.
    fmt_lay_on_format(document, format, fmt_has_room_for_surface(document.format));
    const double across = document.format.surface_margin_x, down = document.format.surface_margin_y;
    if (across > 0 || down > 0)  // the label is marked there
        canvas_set_work_surface_margins(document, mm_to_units(across), mm_to_units(down),
                                        document.work_area().has_value());
    change.keep();
    g_document_events.layout();
    return true;
}
}  // namespace

bool fmt_show_own_format_change(HWND owner, const SheetFormat& format, PrinterMargins shown, const SaveOwnFormat& save)
{
    return run(owner, "Benutzer_AENDERN", change_look, format, shown, save);
}

bool fmt_show_own_format_take_over(HWND owner, const SheetFormat& format, PrinterMargins shown,
                                   const SaveOwnFormat& save)
{
    return run(owner, "Benutzer_AENDERN", take_over_look, format, shown, save);
}

bool fmt_show_own_format_edit_dialog(HWND owner)
{
    const SheetFormat& format = g_open.document.format;
    if (!format.is_own()) {
        ui_message(owner, txt::um_diese_funktion_nutzen_zu_koennen, txt::eigenes_format_aendern);
        return false;
    }
    const OwnMeasures now = fmt_own_measures(format);
    OwnMeasureBounds bounds;
    for (const int measure :
         {own_sheet_width, own_sheet_height, own_columns, own_rows, own_label_width, own_label_height})
        bounds.least[measure] = now[measure];
    size_t fullest = 1;  // the more labels a sheet has, the fewer elements fit on each
    for (const LabelPosition& label : g_open.document.labels)
        fullest = std::max(fullest, label.elements.size());
    bounds.most_labels = std::min(max_label_positions, max_elements / static_cast<int>(fullest));
    return run(owner, "EFORM_CHANGE", afterwards_look, format, {}, change_open_document, bounds);
}
