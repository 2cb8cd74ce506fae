#include "database/form_record.h"

#include <algorithm>

#include "barcode/barcode_element.h"
#include "canvas/canvas_state.h"
#include "database/document_link.h"
#include "database/fill_label.h"
#include "kits/dbase/production_index.h"
#include "kits/tables/tables.h"

// Positions after the last one show the last record.
static int record_at(const DbaseTable& table, const DatabaseLink& link, int position)
{
    const std::vector<int> order = dbase_record_order(link.path, table, link.index_tag);
    return order.empty() ? 0 : order[std::clamp<int>(position, 1, static_cast<int>(order.size())) - 1];
}

static void fill_box(const Document& document, ElementRecord& box, const std::string& value)
{
    box.text = value;
    box.bitmap = {};
    ElementRecord field = box;
    field.kind = ElementKind::db_field;
    static FileFinder search;  // once for the boxes of all labels
    const ElementRecord shown = dbs_fill_field(document, field, value, search);
    if (shown.kind == ElementKind::barcode) {
        if (const auto symbol = bc_element_symbol(shown))
            box.bitmap = bc_symbol_to_dib(*symbol, 2);
    } else if (shown.is_picture()) {
        box.bitmap = shown.bitmap;
    }
}

// Shows a record of the open label's dBase table in its database edit boxes; while a form is filled in, also in its
// fields. The position counts from 1 in the order of the index that the document names.
static void show_record_by_index(int position)
{
    Document& document = g_open.document;
    const auto table = read_dbase_table(document.database.path);
    if (!table)
        return;
    dbs_find_fields(document);
    const int record = record_at(*table, document.database, position);
    for (ElementRecord& element : document.elements()) {
        const std::string value = dbase_text(*table, record, element.db_table);
        if (element.kind == ElementKind::db_edit_box) {
            element.db_value = position;
            fill_box(document, element, value);
        } else if (element.kind == ElementKind::db_field && g_canvas.filling_in) {
            dbs_show_text(element, value);
        }
    }
    doc_show_again();
}

void dbs_show_record_again()
{
    const Elements& elements = g_open.document.elements();
    const auto box = std::ranges::find(elements, ElementKind::db_edit_box, &ElementRecord::kind);
    if (box != elements.end())
        show_record_by_index(std::max(box->db_value, 1));
}
