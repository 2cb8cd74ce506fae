#include "files/catalogue_fields.h"

#include <algorithm>

#include "strings_main.h"
#include "support/gdi.h"
#include "support/paths.h"
#include "support/settings.h"
#include "ui/choosers.h"
#include "ui/controls/catalogue.h"
#include "ui/dialog_parts.h"
#include "ui/file_errors.h"
#include "ui/questions.h"

void cat_set_up_fields(HWND dialog)
{
    for (const CatalogueField& field : cat_fields())
        SendDlgItemMessageA(dialog, field.control, EM_LIMITTEXT, field.most_characters, 0);
    RECT window;
    GetWindowRect(dialog, &window);
    SetWindowPos(dialog, nullptr, GetSystemMetrics(SM_CXSCREEN) - width_of(window), 0, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
}

void cat_show_fields(HWND dialog, const CatalogueEntry& entry, size_t place)
{
    ui_set_text(dialog, id_catalogue_number, std::to_string(place + 1));
    for (const CatalogueField& field : cat_fields())
        ui_set_text(dialog, field.control, entry.*field.text);
}

CatalogueEntry cat_typed_entry(HWND dialog)
{
    CatalogueEntry entry;
    for (const CatalogueField& field : cat_fields())
        entry.*field.text = ui_get_text(dialog, field.control).substr(0, field.most_characters);
    return entry;
}

std::optional<std::string> cat_choose_catalogue_file(HWND owner, CatalogueFile file)
{
    FileChoice choice;
    choice.title = ui_string(txt::aufkleber_katalogisieren_32977);
    choice.filter = "Katalog (*.kds)|*.kds|";
    choice.may_be_new = file == CatalogueFile::may_be_new;
    choice.folder = app_get_folder(cat_catalogue_in_use()), choice.last_folder = "Katalog";
    auto path = ui_choose_open_file(owner, choice);
    if (path)
        ini_write("Katalog", "Name", *path);
    return path;
}

bool cat_may_store(HWND owner, const std::string& path, const CatalogueEntry& before)
{
    const std::optional<Catalogue> now = cat_read_catalogue(path);
    return !now || std::ranges::count(*now, before) > 0 ||
           ui_ask_yes_no(owner, txt::dieser_eintrag_wurde_inzwischen, txt::aufkleber_katalogisieren_32977);
}

Catalogue cat_read_or_tell(HWND owner, const std::string& path)
{
    std::optional<Catalogue> catalogue = cat_read_catalogue(path);
    if (!catalogue)
        ui_tell_load_error(owner, path);
    return std::move(catalogue).value_or(Catalogue());
}
