#include "print_jobs/record_printing.h"

#include <algorithm>

#include "database/fill_label.h"
#include "doc/open_document.h"
#include "doc/part_table.h"
#include "print/label_run_dialog.h"
#include "print/print_preview.h"
#include "print/run_files.h"
#include "support/paths.h"

// The label alone: what else lies on its sheet is not printed with the records.
static Document design_alone(Document design)
{
    design.labels = {design.labels[design.current_label]};
    design.current_label = 0;
    return design;
}

static Document fill(Document label, const TableRows& table, int record)
{
    for (int part = -1; part < static_cast<int>(label.parts.size()); ++part) {
        label.current_part = part;
        dbs_fill_label_from_record(label, table, record);
    }
    label.current_part = -1;
    return label;
}

// Whether the part is there beside every label of the sheet and so can be printed with each record
static bool goes_with_label(const Document& design, int part)
{
    if (ovl_label_of_part(design.format, part) != design.current_label)
        return false;
    for (int label = 0; label < design.format.label_count(); ++label)
        if (ovl_part_like(design.format, part, label) < 0)
            return false;
    return true;
}

// Other extra labels, such as the one for the case of a disc, are on the sheet only once. Where the fields lie on these
// alone, each record needs a whole sheet.
static int labels_for_record(Document design)
{
    const int labels_of_sheet = design.format.label_count();
    const bool has_parts = !design.parts.empty();
    for (int part = 0; part < static_cast<int>(design.parts.size()); ++part)
        if (!goes_with_label(design, part))
            design.parts[part].clear();
    return has_parts && !dbs_has_fields(design) ? labels_of_sheet : 1;
}

std::optional<LabelRun> prt_run_of_records(HWND owner, const RecordRun& wanted)
{
    const auto& [label, table, records] = wanted;
    LabelRun run;
    run.format = label.format;
    run.counts_on = true;
    const int labels = labels_for_record(label);
    std::vector<int> numbers;
    std::vector<std::string> backs;
    for (const ChosenRecord& record : records) {
        if (record.record < 1 || record.record > static_cast<int>(table->records.size()))
            continue;
        numbers.push_back(record.record);
        run.copies.push_back(std::max(record.copies, 1) * labels);
        backs.push_back(record.back.file.empty() ? "" : join_path(record.back.folder, record.back.file));
    }
    std::optional<SheetFormat> format = label.format;
    if (numbers.empty() || !prt_check_run_files(owner, backs, format))
        return std::nullopt;
    dbs_ask_again_for_pictures();
    run.front = [numbers, table = wanted.table, design = design_alone(label),
                 file_name = app_get_file_name(g_open.path), place = label.current_label](int number) {
        return RunDesign{fill(design, *table, numbers[number]), file_name, place};
    };
    prt_add_back_sides(run, std::move(backs));
    return run;
}

void prt_show_db_print_dialog(HWND owner, const RecordRun& wanted)
{
    if (auto run = prt_run_of_records(owner, wanted))
        prt_show_run_dialog(owner, std::move(*run), RunOf::records);
}

void prt_show_db_preview(HWND owner, const RecordRun& wanted)
{
    if (auto run = prt_run_of_records(owner, wanted))
        prt_show_preview_of(owner, prt_run_pages(std::move(*run)));
}
