#include "setup/copy_run.h"

#include <algorithm>

#include "doc/label_file_kinds.h"
#include "setup/picture_archive.h"
#include "setup/shell_links.h"
#include "support/copy_file.h"
#include "support/message.h"
#include "support/path_root.h"
#include "support/paths.h"
#include "support/settings.h"

constexpr const char* picture_folder = "BILDER";
constexpr struct {
    const char *source, *target;  // below the medium and below the program folder
} trees[] = {{"EXE", ""}, {"Bilder", picture_folder}, {"Datenb", "Datenb"}};

// All below a folder, seen from there: folders end with a backslash and come before what is in them. Files with one or
// two letters and folders with a dot in front do not belong to a medium.
static std::vector<std::string> tree_entries(const std::string& folder, const std::string& below = "")
{
    std::vector<std::string> found;
    for (const FolderEntry& entry : list_folder(join_path(folder, below))) {
        const std::string name = below + entry.name;
        if (!entry.is_folder && entry.name.size() >= 3) {
            found.push_back(name);
        } else if (entry.is_folder && !entry.name.starts_with('.')) {
            found.push_back(name + "\\");
            const std::vector<std::string> inner = tree_entries(folder, name + "\\");
            found.insert(found.end(), inner.begin(), inner.end());
        }
    }
    return found;
}

int inst_count_files(const std::string& folder)
{
    const std::vector<std::string> entries = tree_entries(folder);
    return static_cast<int>(
        std::count_if(entries.begin(), entries.end(), [](const std::string& name) { return !name.ends_with('\\'); }));
}

int files_to_copy(const InstallRun& run)
{
    const int told = atoi(run.setting("EXE", "Anz", "-1").c_str());
    if (told > 0)
        return told;
    int count = 0;
    for (const auto& tree : trees)
        count += inst_count_files(run.setup_folder + tree.source);
    return count;
}

static bool inst_confirm_overwrite(HWND owner, const std::string& target, const InstallLog& log)
{
    if (!file_exists(target))
        return true;
    if (is_label_file(target))
        return log.has_file(target);  // else a template that the user has changed, as far as this computer knows
    const std::string name = app_get_file_name(target);
    const bool holds_users = name == "Users.db" || name == "Users.mdb";
    return !holds_users || ui_message(owner, fill_in(setup_txt::moechten_sie_die_datei_prozent_s, {name}),
                                      setup_txt::hinweis, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) == IDYES;
}

struct CopiedEntry {
    std::string source, target;
    bool is_folder() const { return target.ends_with('\\'); }
};

// Without what the user wants to keep, and without the uninstaller: it finds its log by its name in the Windows folder,
// so from here it could remove another installation.
static std::vector<CopiedEntry> entries_to_copy(const InstallRun& run, const InstallLog& log)
{
    const std::string uninstaller = run.product.uninstaller_name + ".exe";
    std::vector<CopiedEntry> entries;
    for (const auto& [source, target] : trees) {
        const std::string from = run.setup_folder + source, to = with_backslash(run.program_folder + target);
        if (!folder_exists(from))
            continue;
        entries.push_back({from, to});
        for (const std::string& name : tree_entries(from))
            if (!equal_ignoring_case(name, uninstaller) && inst_confirm_overwrite(run.main_window, to + name, log))
                entries.push_back({join_path(from, name), to + name});
    }
    return entries;
}

static bool log_entries(const std::vector<CopiedEntry>& entries, const std::string& program_folder, InstallLog& log)
{
    // Each level, so that the uninstaller removes those that are empty then.
    for (size_t end = program_folder.find('\\', path_root(program_folder).size()); end != std::string::npos;
         end = program_folder.find('\\', end + 1))
        log.add_folder(program_folder.substr(0, end));
    for (const CopiedEntry& entry : entries)
        if (entry.is_folder())
            log.add_folder(app_get_folder(entry.target));
        else
            log.add_file(entry.target);
    return log.save();
}

static bool copy_entry(const CopiedEntry& entry, FileProgress& progress)
{
    if (entry.is_folder())
        return create_folders(entry.target);
    progress.show(app_get_file_name(entry.target));
    const bool copied = copy_file(entry.source, entry.target);
    progress.file_done();
    return copied;
}

// First of all, so that what was cut off half-way can be removed as well.
static std::string install_uninstaller(const InstallRun& run, const InstallLog& log)
{
    ini_write("Path", "Execute", run.program_folder, log.path());
    ini_write("Gruppe", "Name", run.group_name, log.path());
    const std::string name = run.product.uninstaller_name + ".exe", target = run.uninstaller();
    if (!run.carries(name))
        return "";
    if (!copy_file(run.setup_folder + "EXE\\" + name, target))
        return target;
    const std::string group = program_group_folder(run.group_name);
    create_folders(group);
    inst_create_shell_link(group, run.link_title(ui_string(setup_txt::deinstallation)), target);
    return "";
}

// The program works without them.
static void unpack_pictures(const InstallRun& run, InstallLog& log)
{
    const std::string archive = run.setup_folder + "BilderZip\\Bilder.zip",
                      target = run.program_folder + picture_folder;
    if (!file_exists(archive))
        return;
    log.add_folder(target);
    const std::string failed = create_folders(target)
                                   ? inst_extract_archive(archive, target, run.setting("BilderZip", "Kennwort"), log)
                                   : target;
    if (!failed.empty())
        ui_message(run.main_window, ui_string(setup_txt::nicht_alle_bilder) + "\n" + failed, setup_txt::hinweis);
}

std::string inst_copy_program_files(const InstallRun& run, InstallLog& log, FileProgress& progress)
{
    if (run.kind == InstallKind::this_computer)
        return install_uninstaller(run, log);
    if (!create_folders(run.program_folder))  // the user takes another one, which is then the first
        return run.program_folder;
    log.forget_changed_templates();  // there is one when an installation has lost its program file
    std::string failed = install_uninstaller(run, log);
    const std::vector<CopiedEntry> entries = entries_to_copy(run, log);
    if (failed.empty() && !log_entries(entries, run.program_folder, log))
        failed = log.path();
    for (auto entry = entries.begin(); failed.empty() && entry != entries.end(); ++entry)
        if (!copy_entry(*entry, progress))
            failed = entry->target;
    if (failed.empty())
        unpack_pictures(run, log), progress.all_done();
    else if (run.kind == InstallKind::first)
        DeleteFileA(run.program_file().c_str());  // else it would look installed
    return failed;
}

static void copy_if_missing(const std::string& source, const std::string& target, CopiedFiles& copied)
{
    if (file_exists(target))
        return;
    if (copy_file(source, target))
        ++copied.count;
    else
        copied.failed = target;
}

CopiedFiles inst_copy_data_tree(const std::string& source, const std::string& target, FileProgress& progress)
{
    CopiedFiles copied;
    for (const std::string& name : tree_entries(source)) {
        const std::string path = join_path(target, name);
        if (name.ends_with('\\')) {
            create_folders(path);
            continue;
        }
        progress.show(app_get_file_name(name));
        copy_if_missing(join_path(source, name), path, copied);
        progress.file_done();
    }
    return copied;
}
