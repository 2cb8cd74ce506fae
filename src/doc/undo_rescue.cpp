#include <algorithm>
#include <cstdio>
#include <optional>
#include <sstream>
#include <string>
#include <utility>

#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/label_file_kinds.h"
#include "doc/open_document.h"
#include "doc/saved_state.h"
#include "doc/taken_pictures.h"
#include "doc/undo.h"
#include "support/clock.h"
#include "support/file_stamp.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/instance_folder.h"
#include "support/paths.h"

static std::string new_backup_folder(const std::string& backup_folder)
{
    const SYSTEMTIME now = local_time();
    char name[32];
    snprintf(name, sizeof name, "%02d%02d%04d%02d%02d", now.wDay, now.wMonth, now.wYear, now.wHour, now.wMinute);
    std::string folder = join_path(backup_folder, name);
    for (int other = 2; folder_exists(folder); ++other)
        folder = join_path(backup_folder, name + ("-" + std::to_string(other)));
    return create_folders(folder) ? folder : "";
}

static bool move_file(const std::string& from, const std::string& to)
{
    return MoveFileExA(from.c_str(), to.c_str(), MOVEFILE_COPY_ALLOWED);
}

// Before the first change, or after all were taken back, a label was empty; the newest file may have been cut off with
// the power. Where none can be read the newest is offered, so that the user is told.
static std::string newest_with_work(const std::vector<std::string>& snapshots)
{
    std::string damaged;
    for (const std::string& snapshot : snapshots) {
        const LabelFile file = doc_read_label_file(snapshot, {});
        if (file && doc_any_elements(file.document))
            return snapshot;
        if (!file && damaged.empty())
            damaged = snapshot;
    }
    return damaged;
}

static constexpr const char* name_note = "0#tmpname.txt";  // beside the states: stamp and path of their file

void doc_note_name_for_rescue()
{
    static std::string noted;  // each letter that is typed comes here
    const FileStamp stamp = doc_known_stamp(g_open.path).value_or(FileStamp());
    const std::string note = std::to_string(stamp.written) + "|" + std::to_string(stamp.size) + "|" + g_open.path;
    if (std::exchange(noted, folders.temp + note) != folders.temp + note)
        write_file(folders.temp + name_note, note);
}

std::string doc_name_of_rescued(const std::string& snapshot)
{
    const auto note = read_file(join_path(app_get_folder(snapshot), name_note));
    if (!note)
        return "";
    std::istringstream fields(std::string(note->begin(), note->end()));
    FileStamp stamp;
    char bar;
    std::string path;
    fields >> stamp.written >> bar >> stamp.size >> bar;
    std::getline(fields, path);
    const bool is_sheet = !doc_is_single_label_file(snapshot);
    if (path.empty() || doc_is_sheet_by_name(path).value_or(is_sheet) != is_sheet)
        return "";
    doc_note_file(path, {stamp == FileStamp() ? std::nullopt : std::optional(stamp)});
    return path;
}

// Pasted pictures go along: the states name them, and they are found beside them.
static std::string rescue(InstanceFolder& left, const std::string& backup_folder)
{
    if (const auto note = read_file(left.path() + undo_offer_note)) {
        const std::string offered(note->begin(), note->end());
        return file_exists(offered) ? offered : "";
    }
    const std::vector<FolderEntry> snapshots = list_folder(left.path(), "0#tmpund.*");
    if (snapshots.empty())
        return "";
    const std::string folder = new_backup_folder(backup_folder);
    std::vector<std::string> rescued;  // the newest first
    for (auto snapshot = snapshots.rbegin(); snapshot != snapshots.rend(); ++snapshot) {
        char name[16];
        snprintf(name, sizeof name, "%03d%s", static_cast<int>(rescued.size()), file_extension(snapshot->name).c_str());
        if (folder.empty() || !move_file(left.path() + snapshot->name, join_path(folder, name))) {
            left.leave();  // perhaps a later start can
            return "";
        }
        rescued.push_back(join_path(folder, name));
    }
    for (const FolderEntry& picture : list_folder(left.path(), temporary_picture + std::string("*")))
        move_file(left.path() + picture.name, join_path(folder, picture.name));
    std::string newest = newest_with_work(rescued);
    if (newest == rescued.front())  // an older one may be of another label
        move_file(left.path() + name_note, join_path(folder, name_note));
    return newest;
}

std::vector<std::string> undo_recover_snapshots(const std::string& shared_temp_folder, const std::string& backup_folder)
{
    std::vector<std::string> newest;
    for (InstanceFolder& left : InstanceFolder::left_behind(shared_temp_folder)) {
        delete_unfinished_files_of(left.path());
        if (std::string snapshot = rescue(left, backup_folder); !snapshot.empty())
            newest.push_back(std::move(snapshot));
    }
    std::ranges::stable_sort(newest, {}, [](const std::string& snapshot) {
        return read_file_stamp(snapshot).value_or(FileStamp()).written;
    });
    return newest;
}
