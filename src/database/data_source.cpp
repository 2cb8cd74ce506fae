#include "database/data_source.h"

#include <windows.h>

bool dbs_is_dbase(const DatabaseLink& link) { return link.source_kind <= last_dbase_kind; }

struct KeptRows {
    DatabaseLink link;
    WIN32_FILE_ATTRIBUTE_DATA file;
    std::shared_ptr<const TableRows> rows;
};

static bool is_same_file(const WIN32_FILE_ATTRIBUTE_DATA& a, const WIN32_FILE_ATTRIBUTE_DATA& b)
{
    return CompareFileTime(&a.ftLastWriteTime, &b.ftLastWriteTime) == 0 && a.nFileSizeLow == b.nFileSizeLow;
}

std::shared_ptr<const TableRows> dbs_read_table(const DatabaseLink& link)
{
    static KeptRows last;
    WIN32_FILE_ATTRIBUTE_DATA file;
    if (!GetFileAttributesExA(link.path.c_str(), GetFileExInfoStandard, &file))
        return nullptr;
    if (last.rows && last.link == link && is_same_file(last.file, file))
        return last.rows;
    auto rows = dbs_is_dbase(link) ? dbf_get_rows(link.path)
                                   : Tablora_GetDB(link.path, link.table, !(link.table_pick & table_without_names));
    if (!rows)
        return nullptr;
    last = {link, file, std::make_shared<const TableRows>(std::move(*rows))};
    return last.rows;
}

void dbs_read_fields(DatabaseLink& link)
{
    link.fields.clear();
    if (!link.path.empty() && dbs_is_dbase(link))
        for (const DbFieldEntry& field : dbf_get_fields(link.path))
            link.fields.push_back({field.name, field.type, field.length, field.decimals});
}

std::vector<std::string> dbs_field_names(const DatabaseLink& link)
{
    std::vector<std::string> names;
    if (!dbs_is_dbase(link)) {
        const auto table = dbs_read_table(link);
        return table ? table->fields : names;
    }
    for (const DbFieldEntry& field : dbf_get_fields(link.path))
        names.push_back(field.name);
    return names;
}
