#include "canvas/label_change.h"
#include "canvas/view_aids_sheet.h"
#include "doc/help_lines.h"
#include "strings_main.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"
#include "ui/name_dialog.h"

static constexpr DialogLook look = {.position_key = "VorgHelpLineDialog",
                                    .banner = txt::hilfslinien_32806,
                                    .help_page = "vorgegebene_Hilfsgitter.htm",
                                    .movie = "IM0603.SCM"};

static bool take_chosen(HWND dialog)
{
    const std::string name = ui_chosen_text(GetDlgItem(dialog, id_presets));
    if (name.empty())
        return false;
    const bool is_read = change_label([&](Document& document) { return view_read_help_line_preset(name, document); });
    if (!is_read)
        ui_error(dialog, txt::kann_datei_nicht_laden);
    return is_read;
}

static void set_up(HWND dialog)
{
    ui_list_rows(GetDlgItem(dialog, id_presets), view_list_help_line_presets(g_open.document.format));
}

static void on_command(HWND dialog, int control, int notice)
{
    const bool is_chosen = control == IDOK || (control == id_presets && notice == LBN_DBLCLK);
    if (control == IDCANCEL || (is_chosen && take_chosen(dialog)))
        EndDialog(dialog, 0);
}

void view_show_preset_help_lines_dialog(HWND owner)
{
    run_dialog(owner, "VORG_HILFSLINIEN", dialog_procedure<look, set_up, on_command>);
}

void view_show_preset_save_dialog(HWND owner)
{
    static constexpr DialogLook save_look = {.position_key = "VorgHilfslinienSaveDialog",
                                             .banner = txt::hilfslinien_32806,
                                             .help_page = "Hilfslinien_speichern.htm",
                                             .movie = "IM0603.SCM"};
    ui_ask_name(owner, "VorgHilfslinien_SAVE", save_look, [](HWND dialog, const std::string& name) {
        const PresetSaved saved = view_write_help_line_preset(dialog, name, g_open.document);
        if (saved == PresetSaved::no)
            ui_error(dialog, txt::kann_datei_nicht_speichern);
        return saved == PresetSaved::yes;
    });
}
