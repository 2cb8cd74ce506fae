#include "database/data_source.h"

#include <filesystem>

bool dbs_is_dbase(const DatabaseLink& link) { return link.source_kind <= 6; }

std::shared_ptr<const TableRows> dbs_read_table(const DatabaseLink& link)
{
    static std::shared_ptr<const TableRows> last;
    static DatabaseLink last_link;
    static std::filesystem::file_time_type last_change;

    std::error_code error;
    const auto changed = std::filesystem::last_write_time(link.path, error);
    if (error)
        return nullptr;
    if (last && last_link == link && last_change == changed)
        return last;
    auto rows = dbs_is_dbase(link) ? dbf_get_rows(link.path) : Tablora_GetDB(link.path, link.table, true);
    if (!rows)
        return nullptr;
    last = std::make_shared<const TableRows>(std::move(*rows));
    last_link = link;
    last_change = changed;
    return last;
}
