#include "doc/candidate_format.h"

#include <algorithm>
#include <cmath>

#include "doc/complete_elements.h"
#include "doc/designs.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/named_files.h"
#include "formats/label_places.h"
#include "strings_main.h"
#include "support/measure.h"
#include "support/message.h"
#include "ui/file_errors.h"

bool fmt_has_room_for_surface(const SheetFormat& format)
{
    if (!ovl_lies_in_rows(format.code)) {  // discs: the last one comes nearest to the others
        const PointMm first = ovl_get_label_position(format, 0),
                      last = ovl_get_label_position(format, format.label_count() - 1);
        return std::hypot(last.x - first.x, last.y - first.y) >= format.label_width + format.surface_margin_x;
    }
    return !(format.columns > 1 && format.label_width + format.surface_margin_x > format.pitch_x) &&
           !(format.rows > 1 && format.label_height + format.surface_margin_y > format.pitch_y);
}

bool fmt_may_enlarge_surface(SheetFormat format)
{
    format.surface_margin_x = format.surface_margin_y = 4;
    return fmt_has_room_for_surface(format);
}

// The label itself stays marked as the first work area.
void fmt_enlarge_surface(Document& document)
{
    constexpr int beyond = 15;  // label units, both sides together
    SheetFormat& format = document.format;
    if (!fmt_may_enlarge_surface(format))
        return;
    WorkArea& label = document.work_areas[0];
    label.extra = 2;
    label.x = label.y = beyond / 2;
    label.width = static_cast<int16_t>(mm_to_units(format.label_width));
    label.height = static_cast<int16_t>(mm_to_units(format.label_height));
    document.work_area_count = 1;
    format.surface_margin_x = format.surface_margin_y = units_to_mm(beyond);
}

Document fmt_make_document(const CandidateFormat& candidate, bool enlarged_surface)
{
    const SheetFormat& format = candidate.format;
    Document document = doc_new_on_format(format, candidate.doc_kind);
    if (format.turn == -90)
        document.orientation = 90;
    if (format.category == category_binder)
        document.guide_variant = 0;  // the lines that belong to the product
    if (enlarged_surface)
        fmt_enlarge_surface(document);
    return document;
}

// The sheet of a template is that of the format it was chosen for; the label keeps its own size.
static SheetFormat fmt_take_candidate_layout(const SheetFormat& template_format, const SheetFormat& candidate)
{
    SheetFormat format = candidate;
    format.number = template_format.number;
    format.label_width = template_format.label_width, format.label_height = template_format.label_height;
    format.extra_labels = template_format.extra_labels;
    format.surface_margin_x = template_format.surface_margin_x;
    format.surface_margin_y = template_format.surface_margin_y;
    return format;
}

void fmt_open_candidate(const CandidateFormat& candidate, bool enlarged_surface, bool whole_sheet)
{
    doc_show(fmt_make_document(candidate, enlarged_surface), "", whole_sheet);
}

static std::optional<Document> load_template(const std::string& path, const std::optional<CandidateFormat>& candidate,
                                             bool is_preview)
{
    LabelFile file = doc_read_label_file(path);
    if (!file) {
        ui_tell_load_error(GetFocus(), path);
        return std::nullopt;
    }
    Document& document = file.document;
    if (is_preview) {
        doc_complete_file(file, path);
    } else {
        FileFinder search;
        search.find_table(document, path);
        if (doc_complete_opened(file, path, search).cancelled)
            return std::nullopt;
        doc_note_file(path, file.as_read);  // a colleague may change the same template
        search.tell_missing(GetFocus());
    }
    if (candidate) {
        doc_set_format(document, fmt_take_candidate_layout(document.format, candidate->format));
        document.doc_kind = static_cast<int16_t>(candidate->doc_kind);
    }
    return std::move(document);
}

bool fmt_preview_template(const std::string& path, const std::optional<CandidateFormat>& candidate, bool whole_sheet)
{
    std::optional<Document> document = load_template(path, candidate, true);
    if (!document)
        return false;
    doc_show(*std::move(document), "", whole_sheet);
    return true;
}

bool fmt_load_template_document(const std::string& path, const std::optional<CandidateFormat>& candidate,
                                bool whole_sheet)
{
    std::optional<Document> document = load_template(path, candidate, false);
    if (!document)
        return false;
    doc_show(*std::move(document), "", whole_sheet);
    g_open.path = doc_name_after_template(path, ".ds1");
    DatabaseLink& database = g_open.document.database;
    if (!database.path.empty() && !doc_has_table_values(g_open.document) && !doc_has_edit_boxes(g_open.document)) {
        ui_message(GetFocus(), txt::in_dieser_datei_ist_kein);
        database = {};
    }
    doc_show_again();
    return true;
}
