#include "doc/document_operations.h"

#include <algorithm>
#include <cstdio>

#include "doc/candidate_format.h"
#include "doc/saved_state.h"
#include "doc/undo.h"
#include "formats/label_places.h"
#include "formats/zoom_steps.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/message.h"

std::set<std::string> doc_accepted_texts;

std::string doc_today()
{
    const SYSTEMTIME now = local_time();
    char text[16];
    snprintf(text, sizeof text, "%02d.%02d.%d", now.wDay, now.wMonth, now.wYear);
    return text;
}

Document doc_new_on_format(const SheetFormat& format, int doc_kind)
{
    Document document;
    document.doc_kind = static_cast<int16_t>(doc_kind);
    document.orientation = format.orientation;
    document.zoom_percent = zoom_step_of_command(format.zoom_command).percent;
    document.description.created = doc_today();
    document.description.print_footer = true;
    doc_set_format(document, format);
    return document;
}

void doc_set_format(Document& document, const SheetFormat& format)
{
    const int old_columns = std::max(document.format.columns, 1), columns = std::max(format.columns, 1);
    const int old_count = static_cast<int>(document.labels.size());
    const int count = std::min(format.label_count(), max_label_positions);

    std::vector<LabelPosition> labels(count);
    int current = 0;
    for (int i = 0; i < count; ++i) {
        const int row = i / columns, column = i % columns, old = row * old_columns + column;
        if (column >= old_columns || old >= old_count)
            continue;
        labels[i] = std::move(document.labels[old]);
        labels[i].elements.resize(std::min<size_t>(labels[i].elements.size(), max_elements / count));
        if (old == document.current_label)
            current = i;
    }
    document.labels = std::move(labels);
    document.current_label = current;
    document.parts.resize(fmt_product(format.code).parts.size());
    if (document.current_part >= static_cast<int>(document.parts.size()))
        document.current_part = -1;
    if (format.group == format_group_own)
        document.division = {};
    document.format = format;
}

std::vector<Elements*> doc_element_lists(Document& document)
{
    std::vector<Elements*> lists;
    for (LabelPosition& label : document.labels)
        lists.push_back(&label.elements);
    for (Elements& part : document.parts)
        lists.push_back(&part);
    return lists;
}

std::vector<Elements*> doc_element_lists_of_current_label(Document& document)
{
    std::vector<Elements*> lists = {&document.labels[document.current_label].elements};
    for (Elements& part : document.parts)
        lists.push_back(&part);
    return lists;
}

static bool any_element(const Document& document, bool (*wanted)(const ElementRecord&))
{
    const auto in = [&](const Elements& elements) { return std::any_of(elements.begin(), elements.end(), wanted); };
    return std::any_of(document.labels.begin(), document.labels.end(),
                       [&](const LabelPosition& label) { return in(label.elements); }) ||
           std::any_of(document.parts.begin(), document.parts.end(), in);
}

static bool counts(const ElementRecord& element)
{
    return element.kind != ElementKind::memo && !element.has_only_begun();
}

bool doc_is_filled(const Elements& elements) { return std::ranges::any_of(elements, counts); }
bool doc_any_elements(const Document& document) { return any_element(document, counts); }

bool doc_has_fields(const Elements& elements)
{
    return std::ranges::count(elements, ElementKind::db_field, &ElementRecord::kind) > 0;
}

// Bars show how it is aligned; older programs set the name between angle brackets.
std::string doc_designed_name(const ElementRecord& field)
{
    std::string_view name = field.designed_text();
    const bool has_bars = name.starts_with('|') || name.ends_with('|');
    if (!has_bars && !name.starts_with('<'))
        return "";
    if (name.starts_with(has_bars ? '|' : '<'))
        name.remove_prefix(1);
    if (name.ends_with(has_bars ? '|' : '>'))
        name.remove_suffix(1);
    return std::string(name);
}

bool doc_is_blank(const Document& document)
{
    const bool has_register = document.division.tabs >= 0 || document.division.printed;
    return !doc_any_elements(document) && document.background.kind == LabelBackground::none &&
           document.help_lines.empty() && !has_register;
}

// The rows of a register's cover sheet, with numbers or letters and room to write
static bool prints_register_rows(const Document& document)
{
    const bool has_rows = document.division.tabs >= 0 || document.format.group == format_group_register;
    return has_rows && document.division.printed && document.format.label_count() == 1;
}

bool doc_is_printed(const Document& document, int label)
{
    return doc_is_filled(document.labels[label].elements) || prints_register_rows(document) ||
           (label == document.current_label && document.background.printed &&
            document.background.kind != LabelBackground::none && !doc_any_elements(document));
}

bool doc_has_edit_boxes(const Document& document)
{
    return any_element(document, [](const ElementRecord& e) { return e.is_edit_box(); });
}

bool doc_has_table_values(const Document& document)
{
    return any_element(document, [](const ElementRecord& e) { return e.is_table_value(); });
}

static void check_references(const Document& document, Elements& elements)
{
    const int count = static_cast<int>(elements.size());
    for (int i = 0; i < count; ++i) {
        ElementRecord& e = elements[i];
        if (e.partner < 0 || e.partner >= count || e.partner == i)
            e.pair_index = e.partner = 0;
        const bool is_on_spine = document.guide_variant >= 0;  // then it counts the lines between its strips
        if (e.help_line < 0 || (!is_on_spine && e.help_line >= static_cast<int>(document.help_lines.size())))
            e.help_line = e.help_line_align = 0;
        if (e.db_table < 0)
            e.db_table = 0;
    }
}

void doc_check_references(Document& document)
{
    for (Elements* elements : doc_element_lists(document))
        check_references(document, *elements);
}

// The user sees other elements: nothing is selected, nothing half done.
static void begin_editing()
{
    g_open.selection.clear();  // first: the elements that it names are gone
    g_open.current_element = 0;
    g_document_events.leave_tool_mode();
    g_document_events.layout();
    doc_show_again();
}

void doc_reset_document()
{
    Document& open = g_open.document;
    SheetFormat format = open.format;
    format.surface_margin_x = format.surface_margin_y = 0;
    Document fresh = doc_new_on_format(format, open.doc_kind);
    fresh.orientation = open.orientation;
    fresh.zoom_percent = open.zoom_percent;
    fresh.banner_kind = open.banner_kind, fresh.banner_pages = open.banner_pages;
    fresh.guide_variant = open.guide_variant, fresh.guide_option = open.guide_option;
    if (fmt_product(format.code).cover_sheet)  // the next cover sheet has the same tabs
        fresh.division = open.division;
    if (g_wants_larger_surface)
        fmt_enlarge_surface(fresh);
    open = std::move(fresh);
    g_open.path.clear();
    doc_note_saved();
    begin_editing();
    undo_clear_all();
}

int doc_label_for_records(const Document& sheet)
{
    const auto first = std::ranges::find_if(sheet.labels, doc_has_fields, &LabelPosition::elements);
    const bool stays = first == sheet.labels.end() || doc_has_fields(sheet.labels[sheet.current_label].elements);
    return stays ? sheet.current_label : static_cast<int>(first - sheet.labels.begin());
}

void doc_enter_label(Document& document, int label)
{
    if (label == document.current_label)
        return;
    document.current_label = label;
}

bool doc_switch_label(int label)
{
    Document& document = g_open.document;
    if (label < 0 || label >= static_cast<int>(document.labels.size()) ||
        (label == document.current_label && document.current_part < 0))
        return false;

    g_document_events.leave_tool_mode();  // a text that was begun and is still empty goes from its own label
    doc_enter_label(document, label);
    document.current_part = -1;
    begin_editing();
    return true;
}

bool doc_switch_part(int part)
{
    Document& document = g_open.document;
    if (part < -1 || part >= static_cast<int>(document.parts.size()) || part == document.current_part)
        return false;
    g_document_events.leave_tool_mode();
    if (const int label = part < 0 ? -1 : ovl_label_of_part(document.format, part); label >= 0)
        doc_enter_label(document, label);  // it is stored and printed with that one
    document.current_part = part;
    begin_editing();
    return true;
}

bool doc_has_room_for(int more)
{
    const Document& document = g_open.document;
    if (static_cast<int>(document.elements().size()) + more <= document.capacity())
        return true;
    ui_error(GetFocus(), txt::maximale_anzahl_von_elementen);
    return false;
}
