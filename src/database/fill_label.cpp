#include "database/fill_label.h"

bool dbs_fill_label_from_record(Document& label, const TableRows& table, int record)
{
    if (record < 1 || record > static_cast<int>(table.records.size()))
        return false;
    const std::vector<std::string>& values = table.records[record - 1];
    for (ElementRecord& element : label.elements())
        if (element.kind == ElementKind::db_field && element.db_table >= 0 &&
            element.db_table < static_cast<int>(values.size()))
            element.text = values[element.db_table];
    return true;
}
