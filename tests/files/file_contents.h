#pragma once
#include <string>

#include "doc/document.h"
#include "doc/named_files.h"
#include "kits/tables/tables.h"
#include "support/files.h"

inline std::string contents(const std::string& path)
{
    const Bytes bytes = read_file(path).value_or(Bytes());
    return {bytes.begin(), bytes.end()};
}

// Of the picture that the first field of a record names
inline std::string picture_of_record(const Document& d, int record)
{
    return contents(doc_find_file(dbf_get_field(d.database.path, record, 0), d.database.path));
}
