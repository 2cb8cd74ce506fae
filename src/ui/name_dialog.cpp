#include "ui/name_dialog.h"

#include "strings_main.h"
#include "support/paths.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

static constexpr int most_letters = 100;

struct NameQuestion {
    const DialogLook& look;
    const std::function<bool(HWND, const std::string&)>& keep;
};

std::optional<std::string> ui_read_text(HWND dialog, int control)
{
    const std::string text = ui_get_text(dialog, control);
    if (!text.empty())
        return text;
    ui_message(dialog, txt::bitte_machen_sie_eine_eingabe);
    ui_focus(dialog, control);
    return std::nullopt;
}

std::optional<std::string> ui_read_file_name(HWND dialog, int control)
{
    const std::string name = trimmed(ui_get_text(dialog, control));
    if (is_plain_file_name(name))
        return name;
    ui_error(dialog, name.empty() ? txt::bitte_machen_sie_eine_eingabe : txt::falsche_eingabe_fuer_dateinamen);
    ui_focus(dialog, control);
    return std::nullopt;
}

static bool take(HWND dialog, const NameQuestion& question)
{
    const auto name = ui_read_file_name(dialog, id_new_name);
    if (!name)
        return false;
    if (question.keep(dialog, *name))
        return true;
    ui_focus(dialog, id_new_name);
    return false;
}

static void set_up(HWND dialog) { SendDlgItemMessageA(dialog, id_new_name, EM_LIMITTEXT, most_letters, 0); }

static void on_command(HWND dialog, int control, int)
{
    if (control == IDCANCEL || (control == IDOK && take(dialog, dialog_record<NameQuestion>(dialog))))
        EndDialog(dialog, control);
}

void ui_ask_name(HWND owner, const char* dialog, const DialogLook& look,
                 const std::function<bool(HWND dialog, const std::string& name)>& keep)
{
    NameQuestion question = {look, keep};
    run_dialog(owner, dialog, dialog_procedure<look_in<NameQuestion>, set_up, on_command>, &question);
}
