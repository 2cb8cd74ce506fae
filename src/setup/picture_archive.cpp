#include "setup/picture_archive.h"

#include <windows.h>
#include <unzip.h>

#include <array>
#include <functional>
#include <memory>
#include <optional>

#include "support/files.h"
#include "support/foreign_text.h"
#include "support/paths.h"

constexpr unsigned is_encrypted = 1 << 0, has_utf8_name = 1 << 11;

struct CloseArchive {
    void operator()(unzFile archive) const { unzClose(archive); }
};
using Archive = std::unique_ptr<void, CloseArchive>;

struct ZipEntry {
    unz_file_info64 info;
    std::string name;  // with slashes, as it is stored
};

static std::optional<ZipEntry> current_entry(unzFile archive)
{
    ZipEntry entry = {};
    char name[1024] = "";
    if (unzGetCurrentFileInfo64(archive, &entry.info, name, sizeof name - 1, nullptr, 0, nullptr, 0) != UNZ_OK)
        return std::nullopt;
    entry.name = take_text(name, entry.info.flag & has_utf8_name ? CP_UTF8 : CP_OEMCP);
    return entry;
}

// Names come from the archive: they may not lead out of the folder.
static bool is_safe_name(std::string_view name)
{
    while (name.ends_with('/'))
        name.remove_suffix(1);
    for (size_t end; (end = name.find('/')) != std::string_view::npos; name.remove_prefix(end + 1))
        if (!is_plain_file_name(name.substr(0, end)))
            return false;
    return is_plain_file_name(name);
}

// With all levels above its last slash
static void log_entry(const std::string& folder, const std::string& name, InstallLog& log)
{
    for (size_t end = name.find('/'); end != std::string::npos; end = name.find('/', end + 1))
        log.add_folder(join_path(folder, name.substr(0, end)));
    if (!name.ends_with('/'))
        log.add_file(join_path(folder, name));
}

static void inst_set_file_time(const std::string& path, DWORD dos_date)
{
    const UniqueHandle file(CreateFileA(path.c_str(), FILE_WRITE_ATTRIBUTES, FILE_SHARE_READ, nullptr, OPEN_EXISTING,
                                        FILE_ATTRIBUTE_NORMAL, nullptr));
    FILETIME local, written;
    if (file && DosDateTimeToFileTime(HIWORD(dos_date), LOWORD(dos_date), &local) &&
        LocalFileTimeToFileTime(&local, &written))
        SetFileTime(file.get(), &written, nullptr, &written);
}

// A wrong password shows only in what comes out, so the file is not there before the whole entry was read and tested.
static bool unpack_current(unzFile archive, const ZipEntry& entry, const std::string& path, const std::string& password)
{
    // With a password a plain entry would come out as rubbish.
    const char* key = entry.info.flag & is_encrypted ? password.c_str() : nullptr;
    if (unzOpenCurrentFilePassword(archive, key) != UNZ_OK)
        return false;
    FileReplacement file(path);
    std::array<uint8_t, 8192> block;
    int size;
    while ((size = unzReadCurrentFile(archive, block.data(), block.size())) > 0 &&
           file.write({block.data(), static_cast<size_t>(size)})) {
    }
    const bool is_right = unzCloseCurrentFile(archive) == UNZ_OK;
    return size == 0 && is_right && file.commit();
}

static bool inst_extract_entry(unzFile archive, const ZipEntry& entry, const std::string& folder,
                               const std::string& password)
{
    const std::string path = join_path(folder, entry.name);
    if (!create_folders(path.substr(0, path.find_last_of("/\\"))))
        return false;
    if (entry.name.ends_with('/'))
        return true;
    if (!unpack_current(archive, entry, path, password))
        return false;
    inst_set_file_time(path, entry.info.dosDate);
    return true;
}

// False when the archive is damaged
static bool for_each_entry(unzFile archive, const std::function<void(const ZipEntry& entry)>& use)
{
    int more = unzGoToFirstFile(archive);
    for (; more == UNZ_OK; more = unzGoToNextFile(archive)) {
        const std::optional<ZipEntry> entry = current_entry(archive);
        if (!entry)
            return false;
        if (is_safe_name(entry->name))
            use(*entry);
    }
    return more == UNZ_END_OF_LIST_OF_FILE;
}

std::string inst_extract_archive(const std::string& archive_path, const std::string& folder,
                                 const std::string& password, InstallLog& log)
{
    const Archive archive(unzOpen64(archive_path.c_str()));
    if (!archive)
        return archive_path;
    for_each_entry(archive.get(), [&](const ZipEntry& entry) { log_entry(folder, entry.name, log); });
    if (!log.save())
        return log.path();
    std::string failed;
    const bool is_whole = for_each_entry(archive.get(), [&](const ZipEntry& entry) {
        if (!inst_extract_entry(archive.get(), entry, folder, password) && failed.empty())
            failed = entry.name;
    });
    return is_whole ? failed : archive_path;
}
