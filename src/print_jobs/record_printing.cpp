#include "print_jobs/record_printing.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <map>
#include <set>
#include <string_view>

#include "barcode/barcode_element.h"
#include "barcode/barcode_request.h"
#include "barcode/series.h"
#include "barcode/special_fields.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "database/fill_label.h"
#include "doc/document_operations.h"
#include "doc/linked_elements.h"
#include "doc/named_files.h"
#include "doc/open_document.h"
#include "doc/series_company.h"
#include "formats/label_places.h"
#include "print/label_run_dialog.h"
#include "print/page_check.h"
#include "print/print_preview.h"
#include "print/run_files.h"
#include "print_jobs/job_files.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/file_errors.h"
#include "ui/wait_cursor.h"

// The label alone: what else lies on its sheet is not printed with the records. Series begin with the first record,
// whichever label is open.
static Document design_alone(Document design)
{
    design.current_part = -1;
    for (ElementRecord& element : design.elements())
        if (ser_is_spread(element))
            element = ser_find_start(design, element).element;
    prt_make_numbers_endless(design.elements());
    const int label = design.current_label;
    design = prt_run_design(design, "", design.elements(), label).document;
    const auto staying = prt_staying_parts(design, label);
    for (int part = 0; part < static_cast<int>(design.parts.size()); ++part)
        if (ovl_label_of_part(design.format, part) != label && !staying.contains(part))
            design.parts[part].clear();
    return design;
}

// Others that are all alike are older copies of the open label, or the rest of a trial. Where they differ from each
// other as well, the user has designed his sheet label by label and may expect it on paper.
static std::vector<Misfit> other_looks(const Document& sheet)
{
    const Elements& open = sheet.labels[sheet.current_label].elements;
    Document others = sheet;
    for (LabelPosition& label : others.labels)
        std::erase_if(label.elements, std::bind_front(ser_stands_among, std::cref(open)));
    const auto looks = ser_find_companies(
        others, [&](int label) { return label != sheet.current_label && doc_is_filled(sheet.labels[label].elements); });
    std::vector<Misfit> misfits;
    for (const auto& [elements, labels] : looks)
        for (const int label : labels)
            if (looks.size() > 1 && !elements.empty())
                misfits.push_back({label, -1, doc_summary(elements.front()), Lack::label});
    std::ranges::sort(misfits, {}, &Misfit::label);
    return misfits;
}

static Document fill(Document label, const TableRows& table, int record)
{
    dbs_fill_label_from_record(label, table, record);
    return label;
}

static bool has_record(const TableRows& table, const ChosenRecord& chosen)
{
    return chosen.record >= 1 && chosen.record <= static_cast<int>(table.records.size());
}

static std::string name_of_record(int record) { return fill_in(txt::datensatz_prozent_d, {std::to_string(record)}); }

static Elements printed_elements(Document design)
{
    Elements all;
    for (Elements* elements : doc_element_lists(design))
        std::ranges::copy_if(*elements, std::back_inserter(all),
                             [](const ElementRecord& e) { return !e.has_state(state_not_printed); });
    return all;
}

static bool tells_records_apart(const TableRows& table, size_t column)
{
    std::set<std::string_view> values;
    for (const auto& record : table.records)
        values.insert(record[column]);
    return 10 * values.size() > 9 * table.records.size();  // some are there twice by mistake
}

// It belongs to another record than some of those that are printed.
static bool is_value_of_one(const std::string& text, const TableRows& table, size_t column,
                            const std::vector<int>& numbers)
{
    constexpr size_t shortest = 3;  // "1" or "kg" mean something else
    const auto has_it = [&](const auto& record) { return record[column] == text; };
    return text.size() >= shortest && std::ranges::any_of(table.records, has_it) &&
           !std::ranges::all_of(numbers, [&](int number) { return has_it(table.records[number - 1]); }) &&
           tells_records_apart(table, column);
}

// Anywhere in a text, as fields show their names. "|Nrw" does not mean the column "Nr".
static bool names_field(const std::string& text, const std::string& column)
{
    const std::string letters = upper(text), name = upper("|" + column);
    for (size_t end = 0; !column.empty() && (end = letters.find(name, end)) != std::string::npos;)
        if (end += name.size(); !IsCharAlphaNumericA(letters[end]))
            return true;
    return false;
}

// Whoever types the name of a column, or what it has for one record, wants the value of each. But a text that says the
// name of a field beside it explains that.
static std::vector<Misfit> typed_values(const Elements& elements, const TableRows& table,
                                        const std::vector<int>& numbers)
{
    const auto explains_field = [&](const ElementRecord& text, int column) {
        return text.is_text() && std::ranges::any_of(elements, [=](const ElementRecord& e) {
                   return e.kind == ElementKind::db_field && e.db_table == column;
               });
    };
    std::vector<Misfit> misfits;
    for (const ElementRecord& element : elements) {
        if (element.is_series() || element.is_table_value() || !(element.is_text() || element.is_barcode()))
            continue;
        const std::string text = doc_summary(element);
        const std::string whole = element.is_barcode() ? bc_readable_text(element) : doc_content(element);
        for (int column = 0; column < std::ssize(table.fields) && !doc_accepted_texts.contains(text); ++column) {
            const std::string& name = table.fields[column];
            if (names_field(whole, name) || (equal_ignoring_case(text, name) && !explains_field(element, column)) ||
                is_value_of_one(text, table, column, numbers))
                misfits.push_back({0, -1, text, Lack::typed});
        }
    }
    return misfits;
}

// Code 39 has no small letters: readers would take 12a for 12A, also where these are printed another time.
static std::vector<Misfit> values_with_same_code(const Elements& elements, const TableRows& table,
                                                 const std::vector<int>& numbers)
{
    std::vector<Misfit> misfits;
    for (const ElementRecord& field : elements) {
        const bool is_there = field.kind == ElementKind::db_field && field.db_table >= 0;
        const auto symbology = is_there ? dbs_barcode_of_field(table.fields[field.db_table]) : std::nullopt;
        if (!symbology)
            continue;
        const auto value_of = [&](int number) { return trimmed(table.records[number - 1][field.db_table]); };
        std::map<std::string, std::map<std::string, int>> records;  // by code and value
        for (int number = 1; number <= std::ssize(table.records); ++number)
            records[bc_suit_text(*symbology, value_of(number))].try_emplace(value_of(number), number);
        records.erase("");
        for (const int number : numbers)
            if (const auto& same = records[bc_suit_text(*symbology, value_of(number))]; same.size() > 1)
                for (const auto& [value, record] : same)
                    misfits.push_back({0, -1, value, Lack::same, 0, name_of_record(record)});
    }
    return misfits;
}

// Fields on the back show the record of the front, so both must have one table. Nothing: the user was told.
static std::shared_ptr<RunFiles> read_backs(HWND owner, const std::vector<std::string>& backs, const Document& label)
{
    std::string with_other_table;
    const auto compare_table = [&](const std::string& path, Document back) {
        doc_find_files(back, path);
        dbs_find_fields(back);
        if (dbs_has_fields(back) && !dbs_is_same_table(back.database, label.database))
            with_other_table = path;
    };
    std::optional<SheetFormat> format = label.format;
    auto files = prt_read_run_files(owner, backs, format, compare_table);
    if (with_other_table.empty() || !files)
        return files;
    ui_error(owner, fill_in(txt::die_rueckseite_hat_felder_einer, {with_other_table}));
    return nullptr;
}

static Document with_table_of_front(Document back, const DatabaseLink& link, const TableRows& table)
{
    dbs_find_fields(back, table.fields);
    back.database = link;
    return back;
}

static void fill_backs(LabelRun& run, const DatabaseLink& link, const std::vector<int>& numbers,
                       std::shared_ptr<const TableRows> table)
{
    if (!run.back)
        return;
    run.back = [backs = std::move(run.back), link, numbers, table](int number) {
        auto design = backs(number);
        if (design && dbs_has_fields(design->document)) {
            design->document =
                fill(with_table_of_front(std::move(design->document), link, *table), *table, numbers[number]);
            design->name = name_of_record(numbers[number]);
        }
        return design;
    };
}

std::optional<LabelRun> prt_run_of_records(HWND owner, const RecordRun& wanted)
{
    const auto& [label, table, records] = wanted;
    LabelRun run;
    run.format = label.format;
    run.counts_on = true;
    run.left_out = other_looks(label);
    Document design = design_alone(label);
    dbs_find_fields(design, table->fields);
    // Then a record shares its sheet with no other.
    const bool fills_single_parts = std::ranges::any_of(prt_staying_parts(design, label.current_label),
                                                        [](const auto& part) { return doc_has_fields(part.second); });
    std::vector<int> numbers;
    std::vector<std::string> backs;
    for (const ChosenRecord& record : records) {
        if (!has_record(*table, record))
            continue;
        numbers.push_back(record.record);
        run.copies.push_back(std::max(record.copies, 1));
        if (fills_single_parts)
            run.single_parts.push_back(static_cast<int>(numbers.size()));
        backs.push_back(record.back);
    }
    const Elements elements = printed_elements(design);
    for (const auto& find : {typed_values, values_with_same_code})
        std::ranges::move(find(elements, *table, numbers), std::back_inserter(run.left_out));
    auto files = numbers.empty() ? nullptr : read_backs(owner, backs, label);
    if (!files)
        return std::nullopt;
    run.front = [numbers, table = wanted.table, design, file_name = app_get_file_name(g_open.path),
                 place = label.current_label](int number) {
        return RunDesign{fill(design, *table, numbers[number]), file_name, place, name_of_record(numbers[number]),
                         design};
    };
    prt_add_back_sides(run, std::move(files), std::move(backs));
    fill_backs(run, label.database, numbers, table);
    return run;
}

// The user may have corrected his table since he opened the list, perhaps after the first printed sheet.
static bool are_records_meant(HWND owner, const RecordRun& wanted)
{
    const auto& [label, table, records] = wanted;
    const WaitCursor wait;
    const auto now = dbs_read_table(label.database);
    std::vector<std::string> changed;
    for (const ChosenRecord& chosen : records)
        if (now && has_record(*table, chosen) && !std::ranges::count(now->records, table->records[chosen.record - 1]))
            changed.push_back(prt_record_name(label, *table, chosen.record));
    return changed.empty() ||
           prt_prints_anyway(owner, fill_in(txt::datensaetze_inzwischen_geaendert, {ui_list_names(changed)}));
}

bool prt_show_db_print_dialog(HWND owner, const RecordRun& wanted)
{
    auto run = prt_run_of_records(owner, wanted);
    if (run)
        run->is_meant = [&](HWND dialog) { return are_records_meant(dialog, wanted); };
    return run && prt_show_run_dialog(owner, std::move(*run), RunOf::records);
}

void prt_show_db_preview(HWND owner, const RecordRun& wanted)
{
    if (auto run = prt_run_of_records(owner, wanted))
        prt_show_preview_of(owner, prt_run_pages(std::move(*run)));
}
