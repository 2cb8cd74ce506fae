#include <string>

#include "mail/controls.h"
#include "mail/library.h"
#include "mail/postvane.h"
#include "mail/shade_button.h"
#include "strings_postvane.h"
#include "ui/dialog_parts.h"

constexpr const char* position_key = "DatumDialog";

struct CAddressDialog {
    std::string caption, help_file, address;
    CShadeButton banner, help, ok, close;
};

static void set_up_buttons(HWND dialog, CAddressDialog& record)
{
    HCURSOR hand = LoadCursorA(mail_module(), "HAND");
    const struct {
        CShadeButton& button;
        int control, tooltip;
        Shade shade;
    } buttons[] = {
        {record.banner, id_banner, mail_txt::zor_quorvantel_etiketten, Shade::banner},
        {record.help, id_help, mail_txt::hiermit_rufen_sie_die_hilfe_zu, Shade::soft_button},
        {record.ok, IDOK, 0, Shade::soft_button},
        {record.close, IDCANCEL, mail_txt::hiermit_schliessen_sie_diese, Shade::soft_button},
    };
    for (const auto& [button, control, tooltip, shade] : buttons) {
        constexpr int noise = 8, highlight_percent = 10;
        button.take_over(GetDlgItem(dialog, control));
        button.shade(shade, noise, highlight_percent);
        button.set_tooltip(mail_string(tooltip));
        if (shade != Shade::banner)
            button.set_cursor(hand);
    }
}

static INT_PTR CALLBACK address_dialog_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = CHoverButton::reflect(message, wparam, lparam))
        return *done;

    if (message == WM_INITDIALOG) {
        SetWindowLongPtrA(dialog, DWLP_USER, lparam);
        auto& record = *reinterpret_cast<CAddressDialog*>(lparam);
        SetWindowTextA(dialog, record.caption.c_str());
        set_up_buttons(dialog, record);
        ui_restore_dialog_pos(dialog, position_key);
        return TRUE;
    }
    if (message == WM_DESTROY)
        ui_save_dialog_pos(dialog, position_key);
    if (message != WM_COMMAND)
        return FALSE;

    auto& record = *reinterpret_cast<CAddressDialog*>(GetWindowLongPtrA(dialog, DWLP_USER));
    switch (LOWORD(wparam)) {
    case IDOK:
        record.address = ui_get_text(dialog, id_address);
        return EndDialog(dialog, IDOK);
    case IDCANCEL:
        return EndDialog(dialog, IDCANCEL);
    case id_help:
        open_help_page(GetParent(dialog), record.help_file, "email.htm");
        return TRUE;
    }
    return FALSE;
}

int WINAPI PostvaneBrowseDialog(HWND parent, const char* caption, char* address, int size, const char* help_file)
{
    if (size < 1)
        return 0;
    *address = 0;
    CAddressDialog record;
    record.caption = caption;
    record.help_file = help_file;
    if (DialogBoxParamA(mail_module(), "ADDRESS_DIALOG", parent, address_dialog_proc,
                        reinterpret_cast<LPARAM>(&record)) != IDOK)
        return 0;
    address[record.address.copy(address, size - 1)] = 0;
    return 1;
}
