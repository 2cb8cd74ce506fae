#include "database/table_backup.h"

#include "strings_main.h"
#include "support/copy_file.h"
#include "support/folders.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/choosers.h"
#include "ui/file_errors.h"
#include "ui/wait_cursor.h"

std::vector<std::string> dbs_memo_files(const std::string& table_path)
{
    std::vector<std::string> files;
    for (const char* extension : {".dbt", ".fpt"})
        if (const std::string file = app_set_extension(table_path, extension); file_exists(file))
            files.push_back(file);
    return files;
}

static bool copy_table(const std::string& source, const std::string& target)
{
    const WaitCursor wait;
    for (const std::string& memos : dbs_memo_files(source))
        if (!copy_file(memos, app_set_extension(target, file_extension(memos))))
            return false;
    return copy_file(source, target);
}

static bool save_backup_copy(HWND owner, const std::string& table_path)
{
    FileChoice choice;
    choice.title = ui_string(txt::sicherungskopie_speichern);
    choice.filter = "dBase (*.dbf)|*.dbf|";
    choice.folder = folders.data;
    const auto target = ui_choose_save_file(owner, choice);
    if (!target)
        return false;
    if (equal_ignoring_case(table_path, *target))
        return ui_error(owner, txt::kopie_braucht_anderen_namen), false;
    const bool copied = copy_table(table_path, *target);
    if (!copied)
        ui_tell_save_error(owner, *target);
    return copied;
}

bool dbs_offer_backup_copy(HWND owner, const std::string& table_path)
{
    const int answer = ui_message(owner, txt::soll_eine_sicherungskopie_der, txt::sicherungskopie_speichern,
                                  MB_YESNOCANCEL | MB_ICONQUESTION);
    return answer == IDNO || (answer == IDYES && save_backup_copy(owner, table_path));
}
