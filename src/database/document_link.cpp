#include "database/document_link.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <utility>

#include "database/data_source.h"
#include "database/form_record.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/open_document.h"
#include "doc/undo.h"
#include "picture/picture_loading.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"

static void for_each_field(Document& document, const std::function<void(ElementRecord&)>& visit)
{
    for (Elements* elements : doc_element_lists(document))
        for (ElementRecord& element : *elements)
            if (element.kind == ElementKind::db_field)
                visit(element);
}

static bool names_a_field(const ElementRecord& element)
{
    const std::string& text = element.text;
    return text.starts_with('|') || text.starts_with('<') || text.ends_with('|');
}

// Texts that came from a table one by one do not need it any more. While a form is filled in its fields show values as
// well, but then there are boxes.
static bool link_is_used()
{
    bool has_texts = false, needs_table = false;
    for (const Elements* elements : doc_element_lists(g_open.document))
        for (const ElementRecord& element : *elements) {
            const bool is_field = element.kind == ElementKind::db_field;
            has_texts |= is_field;
            needs_table |= element.kind == ElementKind::db_edit_box || (is_field && names_a_field(element));
        }
    return needs_table || !has_texts;
}

static int place_of(const std::vector<std::string>& names, const std::string& name)
{
    const auto place = std::ranges::find(names, name);
    return place == names.end() ? -1 : static_cast<int>(place - names.begin());
}

// The text of the design tells the field as well; where several have its name, the number does.
void dbs_find_fields(Document& document)
{
    dbs_read_fields(document.database);
    const std::vector<std::string> names = dbs_field_names(document.database);
    for_each_field(document, [&](ElementRecord& element) {
        std::string name = element.text;
        std::erase_if(name, [](char c) { return c == '|' || c == '<' || c == '>'; });
        const bool is_there = element.db_table < static_cast<int>(names.size()) && names[element.db_table] == name;
        if (const int place = place_of(names, name); place >= 0 && !is_there)
            element.db_table = static_cast<int16_t>(place);
    });
}

void dbs_move_link(Document& document, const std::string& path)
{
    const std::string before = std::exchange(document.database.path, path);
    for_each_field(document, [&](ElementRecord& element) {
        if (equal_ignoring_case(element.source, before))
            element.source = path;
    });
}

void dbs_reattach_database()
{
    DatabaseLink& link = g_open.document.database;
    if (link.path.empty())
        return;
    if (!link_is_used()) {
        ui_message(GetFocus(), txt::in_dieser_datei_ist_kein);
        for_each_field(g_open.document, [](ElementRecord& element) { element.kind = ElementKind::text; });
        link = {};
        return;
    }
    if (!file_exists(link.path))
        if (const std::string found = pic_locate_missing_file(link.path, "Datenbank"); !found.empty()) {
            dbs_move_link(g_open.document, found);
            g_open.modified = true;
        }
    dbs_find_fields(g_open.document);
    dbs_show_record_again();
}

void dbs_follow_changed_fields(const std::vector<std::string>& names_before)
{
    DatabaseLink& link = g_open.document.database;
    dbs_read_fields(link);
    const std::vector<std::string> names = dbs_field_names(link);
    const bool all_stay = std::ranges::equal(names_before, names | std::views::take(names_before.size()));
    if (names.empty() || all_stay)
        return;
    undo_clear_all();  // what was there before no longer fits the table
    for (Elements* elements : doc_element_lists(g_open.document))
        for (int i = static_cast<int>(elements->size()) - 1; i >= 0; --i) {
            ElementRecord& element = (*elements)[i];
            const bool is_known = element.is_table_value() && element.db_table >= 0 &&
                                  element.db_table < static_cast<int>(names_before.size());
            const int place = is_known ? place_of(names, names_before[element.db_table]) : 0;
            if (place < 0)
                doc_remove_element(*elements, i);
            else if (is_known)
                element.db_table = static_cast<int16_t>(place);
        }
    g_open.modified = true;
    g_open.selection.clear();
    g_open.current_element = 0;
}

bool dbs_has_table()
{
    const std::string& path = g_open.document.database.path;
    return !path.empty() && file_exists(path);
}
