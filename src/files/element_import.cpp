#include "files/element_import.h"

#include "canvas/element_clipboard.h"
#include "database/document_link.h"
#include "doc/document_operations.h"
#include "doc/open_document.h"
#include "format_dialogs/format_change.h"
#include "geometry/orientation.h"

static void join_table(HWND owner, Document& copied)
{
    if (!doc_has_fields(copied.elements()))
        return;
    DatabaseLink& link = g_open.document.database;
    if (!link.path.empty())
        copied.database = link;
    dbs_tell_missing_fields(owner, dbs_find_fields(copied));
    link = copied.database;
}

bool file_take_elements(HWND owner, Document label)
{
    fmt_turn_contents(label, g_open.view.orientation);
    join_table(owner, label);
    Selection all;
    Elements& elements = label.elements();
    for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
        elements[i].help_line = elements[i].help_line_align = 0;  // help lines stay behind
        if (elements[i].kind != ElementKind::memo)                // its catalogue entry belongs to that label alone
            all.push_back(i);
    }
    canvas_take_elements(label, all);
    const View units = geo_unit_view(label);
    g_element_clipboard.label = {units.label_width(), units.label_height()};
    return !all.empty();
}
