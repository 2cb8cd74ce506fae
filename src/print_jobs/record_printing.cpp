#include "print_jobs/record_printing.h"

#include <algorithm>
#include <map>

#include "barcode/series.h"
#include "database/document_link.h"
#include "database/fill_label.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "doc/open_document.h"
#include "print/label_run_dialog.h"
#include "print/print_preview.h"
#include "print/run_files.h"
#include "strings_main.h"
#include "support/message.h"
#include "support/paths.h"
#include "ui/wait_cursor.h"

// The label alone: what else lies on its sheet is not printed with the records. Series begin with the first record,
// whichever label is open, and numbers go on to the last one, however many labels the sheet has.
static Document design_alone(Document design)
{
    design.current_part = -1;
    for (ElementRecord& element : design.elements()) {
        if (ser_is_spread(element))
            element = ser_find_start(design, element).element;
        if (element.kind == ElementKind::running_number && element.series_count > 0)
            element.series_count = endless_series;
    }
    design.labels = {design.labels[design.current_label]};
    design.current_label = 0;
    return design;
}

static Document fill(Document label, const TableRows& table, int record)
{
    dbs_fill_label_from_record(label, table, record);
    return label;
}

// Then a record shares its sheet with no other.
static bool fills_single_parts(const Document& label)
{
    return std::ranges::any_of(prt_staying_parts(label, label.current_label),
                               [](const auto& part) { return doc_has_fields(part.second); });
}

static void look_for_pictures(FileFinder& search, const Document& design, const TableRows& rows,
                              const std::vector<int>& records)
{
    for (const std::string& picture : dbs_pictures_of(design, rows, records))
        search.look_for(picture, design.database.path);
}

static void find_fields(Document& design, const TableRows& rows, std::vector<std::string>& missing)
{
    for (const std::string& name : dbs_find_fields(design, rows.fields))
        if (!std::ranges::count(missing, name))
            missing.push_back(name);
}

// The records that each file has on its front
using RecordsOfBacks = std::map<std::string, std::vector<int>>;

// Fields on the back show the record of the front, so both must have one table. False: the user was told.
static bool can_fill_backs(HWND owner, const RecordsOfBacks& backs, const DatabaseLink& table, const TableRows& rows,
                           FileFinder& search, std::vector<std::string>& missing_fields)
{
    for (const auto& [path, records] : backs) {
        Document back = path.empty() ? Document() : doc_read_label_file(path).document;
        doc_find_files(back, path);
        if (!dbs_has_fields(back))
            continue;
        if (!equal_ignoring_case(back.database.path, table.path) || back.database.table != table.table) {
            ui_error(owner, fill_in(txt::die_rueckseite_hat_felder_einer, {path}));
            return false;
        }
        find_fields(back, rows, missing_fields);
        back.database = table;
        look_for_pictures(search, back, rows, records);
    }
    return true;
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
        if (design && dbs_has_fields(design->document))
            design->document =
                fill(with_table_of_front(std::move(design->document), link, *table), *table, numbers[number]);
        return design;
    };
}

static std::string missing_barcodes_text(const Document& label, const LabelRun& run, const TableRows& table,
                                         const std::vector<int>& numbers)
{
    constexpr int most_named = 20;
    const WaitCursor wait;
    std::string list;
    int found = 0;
    for (size_t i = 0; i < numbers.size(); ++i) {
        const std::vector<std::string>& values = table.records[numbers[i] - 1];
        const auto back = run.back ? run.back(static_cast<int>(i)) : std::nullopt;
        const bool lacks_one =
            dbs_lacks_barcode(label, values) ||
            (back && dbs_lacks_barcode(with_table_of_front(back->document, label.database, table), values));
        if (lacks_one && ++found <= most_named)
            list += (found > 1 ? ", " : "") + std::to_string(numbers[i]);
    }
    return found == 0 ? ""
                      : fill_in(txt::aus_diesen_datensaetzen_laesst_sich, {list + (found > most_named ? " ..." : "")});
}

std::optional<LabelRun> prt_run_of_records(HWND owner, const RecordRun& wanted, RunFor purpose)
{
    const auto& [label, table, records] = wanted;
    LabelRun run;
    run.format = label.format;
    run.counts_on = true;
    const bool needs_own_sheet = fills_single_parts(label);
    std::vector<int> numbers;
    std::vector<std::string> backs;
    RecordsOfBacks records_of_backs;
    for (const ChosenRecord& record : records) {
        if (record.record < 1 || record.record > static_cast<int>(table->records.size()))
            continue;
        numbers.push_back(record.record);
        run.copies.push_back(std::max(record.copies, 1));
        if (needs_own_sheet)
            run.single_parts.push_back(static_cast<int>(numbers.size()));
        backs.push_back(record.back.file.empty() ? "" : join_path(record.back.folder, record.back.file));
        records_of_backs[backs.back()].push_back(record.record);
    }
    std::optional<SheetFormat> format = label.format;
    FileFinder search;
    Document design = design_alone(label);
    std::vector<std::string> missing_fields;
    find_fields(design, *table, missing_fields);
    if (numbers.empty() || !prt_check_run_files(owner, backs, format, search) ||
        !can_fill_backs(owner, records_of_backs, label.database, *table, search, missing_fields))
        return std::nullopt;
    look_for_pictures(search, label, *table, numbers);
    if (!prt_may_go_on(owner, purpose, search, run))
        return std::nullopt;
    run.front = [numbers, table = wanted.table, design, file_name = app_get_file_name(g_open.path),
                 place = label.current_label](int number) {
        return RunDesign{fill(design, *table, numbers[number]), file_name, place,
                         fill_in(txt::datensatz_prozent_d, {std::to_string(numbers[number])}), design};
    };
    prt_add_back_sides(run, std::move(backs));
    for (std::string warning :
         {dbs_missing_fields_text(missing_fields), missing_barcodes_text(label, run, *table, numbers)})
        if (!warning.empty())
            run.warnings.push_back(std::move(warning));
    fill_backs(run, label.database, numbers, table);
    return run;
}

void prt_show_db_print_dialog(HWND owner, const RecordRun& wanted)
{
    if (auto run = prt_run_of_records(owner, wanted, RunFor::paper))
        prt_show_run_dialog(owner, std::move(*run), RunOf::records);
}

void prt_show_db_preview(HWND owner, const RecordRun& wanted)
{
    if (auto run = prt_run_of_records(owner, wanted, RunFor::preview))
        prt_show_preview_of(owner, prt_run_pages(std::move(*run)));
}
