#include "format_dialogs/envelope_dialogs.h"

#include "doc/open_document.h"
#include "formats/product.h"
#include "overlays/envelope_aids.h"
#include "strings_main.h"
#include "support/measure.h"
#include "ui/controls/formats.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"
#include "ui/unit_choice.h"

static constexpr const char* position_key = "UmschalgDialog";  // both dialogs come up at one place

static EnvelopeAids& aids() { return fmt_envelope_aids(g_open.document.format); }

// ---- Address window

static constexpr auto address_controls =
    std::to_array<DialogControl>({{id_envelope_standard, txt::hiermit_setzen_sie_die_werte_zurueck}});
static constexpr DialogLook address_look = {.position_key = position_key,
                                            .title = txt::adressposition,
                                            .banner = txt::hilfslinien_32806,
                                            .help_page = "Kuvert_Adressposition.htm",
                                            .movie = "IM040408.SCM",
                                            .controls = address_controls};

namespace {
struct AddressDialog {
    MeasureFields fields;
    AddressFrame frame = aids().frame;
};
}  // namespace

static void show_frame(HWND dialog, AddressDialog& record)
{
    const AddressFrame& frame = record.frame;
    record.fields.show(dialog, id_x, frame.x);
    record.fields.show(dialog, id_y, frame.y);
    record.fields.show(dialog, id_envelope_width, mm_to_units(frame.width_mm));
    record.fields.show(dialog, id_envelope_height, mm_to_units(frame.height_mm));
}

static bool read_place(HWND dialog, AddressDialog& record)
{
    const auto x = record.fields.read(dialog, id_x);
    const auto y = x ? record.fields.read(dialog, id_y) : std::nullopt;
    if (y)
        record.frame.x = rounded(*x), record.frame.y = rounded(*y);
    return y.has_value();
}

static bool lies_on_sheet(HWND dialog, const AddressFrame& frame)
{
    const SheetFormat& format = g_open.document.format;
    const bool fits_across = frame.width_mm + cut(units_to_mm(frame.x)) <= format.sheet_width;
    const bool fits_down = frame.height_mm + cut(units_to_mm(frame.y)) <= format.sheet_height;
    if (fits_across && fits_down)
        return true;
    MessageBeep(0);
    ui_focus(dialog, fits_across ? id_y : id_x);
    return false;
}

static void apply_frame(HWND dialog, AddressDialog& record)
{
    if (!read_place(dialog, record) || !lies_on_sheet(dialog, record.frame))
        return;
    record.frame.shown = true;
    aids() = {record.frame, 0};
    fmt_save_address_position(g_open.document.format, record.frame);
    ui_enable(dialog, id_envelope_remove, true);
    doc_show_again();
}

static void remove_frame(HWND dialog)
{
    aids().frame.shown = false;
    fmt_save_address_position(g_open.document.format, aids().frame);
    doc_show_again();
    EndDialog(dialog, IDOK);
}

static void set_up_address(HWND dialog)
{
    auto& record = dialog_record<AddressDialog>(dialog);
    record.fields.set_up(dialog);
    ui_enable(dialog, id_envelope_remove, record.frame.shown);
    show_frame(dialog, record);
}

static void on_address_command(HWND dialog, int control, int)
{
    auto& record = dialog_record<AddressDialog>(dialog);
    switch (control) {
    case IDOK:
        return apply_frame(dialog, record);
    case id_envelope_remove:
        return remove_frame(dialog);
    case id_envelope_standard:
        if (const auto standard = fmt_standard_frame(g_open.document.format.code)) {
            record.frame = *standard;
            show_frame(dialog, record);
        }
        return;
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
        return;
    default:
        record.fields.choose_unit(dialog, control);
    }
}

void fmt_show_address_position_dialog(HWND owner)
{
    AddressDialog record;
    run_dialog(owner, "PosDlg", dialog_procedure<address_look, set_up_address, on_address_command>, &record);
}

// ---- Flap

static constexpr DialogLook flap_look = {.position_key = position_key,
                                         .title = txt::kuvert_rueckseite,
                                         .banner = txt::hilfslinien_32806,
                                         .help_page = "Kuvert_Laschenansicht.htm",
                                         .movie = "IM040407.SCM"};

static void show_flap(int variant)
{
    aids().flap_view = variant;
    if (variant)
        aids().frame.shown = false;
    doc_show_again();
}

static int chosen_variant(HWND dialog) { return ui_chosen_row(GetDlgItem(dialog, id_variants)) + 1; }

static void list_variants(HWND dialog)
{
    for (const EnvelopeView& view : fmt_product(g_open.document.format.code).back) {
        const std::string text = view.text ? ui_string(view.text) : view.plain_text;
        ui_add_row(GetDlgItem(dialog, id_variants), text);
    }
    ui_choose_row(GetDlgItem(dialog, id_variants), aids().flap_view - 1);
    ui_enable(dialog, id_envelope_remove, aids().flap_view != 0);
}

static void on_flap_command(HWND dialog, int control, int notice)
{
    const bool takes_choice = control == IDOK || (control == id_variants && notice == LBN_SELCHANGE);
    if (takes_choice && chosen_variant(dialog) > 0)
        show_flap(chosen_variant(dialog));
    else if (control == id_envelope_remove)
        show_flap(0);
    if (control == IDOK || control == id_envelope_remove)
        EndDialog(dialog, IDOK);
    else if (control == IDCANCEL)
        EndDialog(dialog, IDCANCEL);
}

void fmt_show_flap_view_dialog(HWND owner)
{
    if (fmt_product(g_open.document.format.code).back.empty()) {
        ui_message(owner, txt::keine_laschenansicht_fuer_dieses);
        return;
    }
    const EnvelopeAids before = aids();
    if (run_dialog(owner, "UmschAuswDlg", dialog_procedure<flap_look, list_variants, on_flap_command>) != IDOK) {
        aids() = before;
        doc_show_again();
    }
}
