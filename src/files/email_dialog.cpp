#include "files/email_dialog.h"

#include "doc/label_file.h"
#include "doc/open_document.h"
#include "files/archive.h"
#include "files/document_files.h"
#include "mail/postvane.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/paths.h"
#include "ui/controls/exchange.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/wait_cursor.h"

constexpr int longest_address = 511;

constexpr DialogLook look = {.position_key = "EmailDialog",
                             .banner = txt::e_mail_versenden,
                             .help_page = "Datei_per_E-Mail_versenden.htm",
                             .movie = "IM0110.SCM"};

// The open document need not be saved; one without a name goes as a sheet, as does a label that has become one. Gives
// the archive, which stays as long as this program runs, since mail programs may read it late. Empty when there is
// none: the user was told.
static std::string pack_document(HWND owner, bool with_fonts)
{
    std::string name = g_open.path.empty() ? "mail.ds" : app_get_file_name(g_open.path);
    if (g_open.sheet_view && doc_is_single_label_file(name))
        name = app_set_extension(name, ".ds");
    if (!name.starts_with("e_"))  // it may have come by mail itself
        name.insert(0, "e_");
    const std::string path = join_path(folders.temp, name), archive = app_set_extension(path, ".zds");
    Document document = g_open.document;
    file_suit_kind(document, path);
    return xchg_write_archive(owner, std::move(document), {archive, path, with_fonts}) ? archive : "";
}

// Without the library the rest of the program works all the same. Who closes the message unsent has seen it.
static bool hand_to_mail_program(const char* recipient, const char* archive)
{
    constexpr int compose_window = 1;
    static const HMODULE library = LoadLibraryA("Postvane.dll");
    const auto send =
        reinterpret_cast<decltype(&zor_Sende_mail)>(reinterpret_cast<void*>(GetProcAddress(library, "zor_Sende_mail")));
    return library && send &&
           (send(recipient, archive, ui_string(txt::datei_4982).c_str(),
                 ui_string(txt::in_der_anlage_haben_wir_eine_datei).c_str(), compose_window) ||
            GetLastError() == ERROR_CANCELLED);
}

static void xchg_send_document(HWND owner, const std::string& recipient, bool with_fonts)
{
    const std::string archive = pack_document(owner, with_fonts);
    if (archive.empty())
        return;
    const WaitCursor wait;
    if (!hand_to_mail_program(recipient.c_str(), archive.c_str()))
        ui_message(owner, txt::kann_email_programm_nicht_starten);
}

static void set_up(HWND dialog)
{
    SendDlgItemMessageA(dialog, id_address, EM_LIMITTEXT, longest_address, 0);
    ui_set_text(dialog, id_address, dialog_record<const std::string>(dialog));
    ui_focus(dialog, id_address);
}

static void on_command(HWND dialog, int control, int)
{
    if (control == IDOK)
        xchg_send_document(dialog, ui_get_text(dialog, id_address), ui_is_checked(dialog, id_with_fonts));
    if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

void xchg_show_email_dialog(HWND owner, const std::string& address)
{
    run_dialog(owner, "email", dialog_procedure<look, set_up, on_command>, const_cast<std::string*>(&address));
}
