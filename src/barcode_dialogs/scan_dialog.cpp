#include "barcode_dialogs/scan_dialog.h"

#include <algorithm>
#include <utility>

#include "barcode_dialogs/barcode_maker.h"
#include "barcode_dialogs/scan_setup_dialog.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "geometry/label_shape.h"
#include "geometry/new_element_fit.h"
#include "geometry/overhang.h"
#include "strings_main.h"
#include "text/new_text.h"
#include "ui/controls/barcode.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/wait_cursor.h"

static constexpr struct {
    int button;
    Symbology symbology;
} kinds[] = {{500, Symbology::ean8},   {501, Symbology::ean13},  {502, Symbology::codabar},
             {503, Symbology::code39}, {504, Symbology::code93}, {505, Symbology::code128},
             {506, Symbology::code25}, {509, Symbology::upc_a},  {510, Symbology::upc_e}};

static constexpr DialogLook look = {
    .title = txt::barcode_scannen_1940, .help_page = "Barcode_scannen.htm", .movie = "IT1101.SCM"};

struct ScanDialog {
    ScannerPort port = scan_load_port_setting();
    ScanConnection connection;
    char last_received = 0;
};

// ---- The scanner

static void tell(HWND dialog, int text) { ui_message(dialog, text, txt::barcode_scannen_1940, MB_OK | MB_ICONWARNING); }

static void show_connection(HWND dialog, const ScanDialog& scan)
{
    ui_enable(dialog, id_connect, !scan.connection.is_open());
    ui_enable(dialog, id_disconnect, scan.connection.is_open());
    SetFocus(GetDlgItem(dialog, id_text));
}

static void scan_connect(HWND dialog, ScanDialog& scan)
{
    const bool connected = [&] {
        const WaitCursor wait;
        return scan.connection.open(scan.port, dialog);
    }();
    if (!connected)
        tell(dialog, txt::kann_verbindung_nicht_herstellen);
    show_connection(dialog, scan);
}

static void set_up_port(HWND dialog, ScanDialog& scan)
{
    if (scan_show_setup_dialog(dialog, scan.port, scan.connection.is_open())) {
        scan_keep_port_setting(scan.port);
        if (scan.connection.is_open() && !scan.connection.apply(scan.port))
            tell(dialog, txt::kann_einstellungen_nicht_vornehmen);
    }
    SetFocus(GetDlgItem(dialog, id_text));
}

// Behind what is there, which the user may have corrected. Scanners end a line with one or two characters.
static void append_received(HWND dialog, ScanDialog& scan)
{
    std::string text;
    for (const char c : scan.connection.take_received()) {
        const char before = std::exchange(scan.last_received, c);
        if (c == '\r' || (c == '\n' && before != '\r'))
            text += "\r\n";
        else if (c != '\n' && c != '\0')
            text += c;
    }
    const HWND field = GetDlgItem(dialog, id_text);
    const int end = GetWindowTextLengthA(field);
    SendMessageA(field, EM_SETSEL, end, end);
    SendMessageA(field, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(text.c_str()));
}

// ---- Texts, a line each

static std::string printable(std::string line)
{
    std::ranges::replace_if(
        line, [](char c) { return static_cast<unsigned char>(c) < ' '; }, ' ');
    return line;
}

std::string scan_add_lines(const std::string& lines)
{
    Elements& elements = g_open.document.elements();
    const size_t first = elements.size();
    Selection added;
    LabelChange change;
    ElementColumn column = {canvas_first_place()};
    size_t begin = 0;
    while (begin < lines.size() && static_cast<int>(elements.size()) < g_open.document.capacity() - 1) {
        const size_t end = std::min(lines.find_first_of("\r\n", begin), lines.size());
        const size_t next = lines.compare(end, 2, "\r\n") == 0 ? end + 2 : end + 1;
        ElementRecord text = text_new_element(printable(lines.substr(begin, end - begin)).substr(0, max_text_length));
        if (!geo_add_to_column(g_open.scene(), column, text))
            break;
        begin = next;
        if (text.text.empty())
            continue;
        added.push_back(static_cast<int>(elements.size()));
        elements.push_back(std::move(text));
    }
    geo_leave_cut_corner(g_open.scene(), std::span(elements).subspan(first));
    change.keep();
    canvas_select(std::move(added));
    return begin < lines.size() ? lines.substr(begin) : std::string();
}

static bool make_texts(HWND dialog, const std::string& text)
{
    if (!doc_has_room_for())
        return false;
    const std::string rest = scan_add_lines(text);
    if (rest.empty())
        return true;
    ui_error(dialog, doc_no_room_for(text_new_element(rest.substr(0, rest.find_first_of("\r\n")))));
    ui_set_text(dialog, id_text, rest);
    return false;
}

// ---- Barcodes

static bool make_barcode(HWND dialog, Symbology symbology, const std::string& text)
{
    if (text.find('\n') != std::string::npos) {  // it is soon read twice
        ui_error(dialog, txt::mehrere_codes_im_feld);
        return false;
    }
    const std::string whole = bc_with_lost_zeros(symbology, text).value_or(text);  // scanners give them so
    return bc_make_element(dialog, bc_request_for_code(symbology, whole));
}

static bool make(HWND dialog)
{
    const std::string text = ui_get_text(dialog, id_text);
    bool done = false;
    if (ui_is_checked(dialog, id_ascii))
        done = make_texts(dialog, text);
    else if (ui_is_checked(dialog, id_pdf417))
        done = bc_make_pdf417_element(dialog, {.text = text});
    else
        for (const auto& [button, symbology] : kinds)
            if (ui_is_checked(dialog, button))
                done = make_barcode(dialog, symbology, trimmed(text));
    if (!done)
        SetFocus(GetDlgItem(dialog, id_text));
    return done;
}

static void set_up(HWND dialog)
{
    SendDlgItemMessageA(dialog, id_text, EM_LIMITTEXT, 0, 0);  // no limit: what is scanned must not be cut
    CheckRadioButton(dialog, id_first_kind, id_last_kind, id_first_kind);
    show_connection(dialog, dialog_record<ScanDialog>(dialog));
}

static void on_command(HWND dialog, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    auto& scan = dialog_record<ScanDialog>(dialog);
    switch (control) {
    case id_connect:
        return scan_connect(dialog, scan);
    case id_disconnect:
        scan.connection.close();
        return show_connection(dialog, scan);
    case id_setup:
        return set_up_port(dialog, scan);
    case id_clear:
        ui_set_text(dialog, id_text, "");
        SetFocus(GetDlgItem(dialog, id_text));
        return;
    case IDOK:
        if (!make(dialog))
            return;
        [[fallthrough]];
    case IDCANCEL:
        scan.connection.close();
        EndDialog(dialog, control);
    }
}

static INT_PTR CALLBACK ScanDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == scan_received)
        append_received(dialog, dialog_record<ScanDialog>(dialog));
    return dialog_procedure<look, set_up, on_command>(dialog, message, wparam, lparam);
}

void scan_show_scan_dialog(HWND owner)
{
    ScanDialog scan;
    run_dialog(owner, "#2025", ScanDialogProc, &scan);
}
