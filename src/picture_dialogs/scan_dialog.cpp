#include "picture_dialogs/scan_dialog.h"

#include "kits/scanner/scanner.h"
#include "picture/picture_saving.h"
#include "picture_dialogs/picture_insert.h"
#include "strings_main.h"
#include "support/message.h"
#include "ui/controls/picture.h"
#include "ui/dialog_procedure.h"

static void tell_missing_scanner(HWND owner)
{
    ui_message(owner, txt::bitte_installieren_sie_einen_scanner, "Twain", MB_OK | MB_ICONWARNING);
}

constexpr DialogControl controls[] = {{id_scanner_choose, txt::hiermit_waehlen_sie_ihren_scanner_aus},
                                      {id_scanner_scan, txt::hiermit_starten_sie_das_scannen}};
constexpr DialogLook look = {.position_key = "ScanDialog",
                             .title = txt::scannen_27810,
                             .banner = txt::scannen_27810,
                             .help_page = "Grafik_vom_Scanner.htm",
                             .movie = "IM040204.SCM",
                             .controls = controls};

static void on_command(HWND dialog, int control, int)
{
    if (control == id_scanner_choose && !scanner_choose(dialog))
        tell_missing_scanner(dialog);
    if (control == id_scanner_scan || control == IDCANCEL)
        EndDialog(dialog, control);
}

std::optional<std::string> twain_show_scan_dialog(HWND owner, ScanFor use)
{
    if (run_dialog(owner, "SCANNEN", dialog_procedure<look, nothing_to_set_up, on_command>) != id_scanner_scan)
        return std::nullopt;
    const ScannedPage page = scanner_scan_page(owner);
    if (!page.has_scanner)
        tell_missing_scanner(owner);
    if (!page.picture)
        return std::nullopt;
    auto path = pic_save_as_dialog(owner, page.picture);
    if (path && use == ScanFor::label)
        pic_insert_new(page.picture, *path);
    return path;
}
