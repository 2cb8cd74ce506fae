#pragma once
#include "doc/document.h"
#include "doc/document_operations.h"
#include "print/print_run.h"
#include "print/sheet_pages.h"
#include "support/measure.h"

// Sheets of labels as users have them
inline SheetFormat sheet_of_65()
{
    SheetFormat format;
    format.code = "xx";
    format.sheet_width = 210, format.sheet_height = 297, format.paper_code = DMPAPER_A4;
    format.columns = 5, format.rows = 13;
    format.label_width = 38.1, format.label_height = 21.2;
    format.left_offset = 4.75, format.top_offset = 10.7;
    format.pitch_x = 40.6, format.pitch_y = 21.2;
    return format;
}

inline SheetFormat single_sheet(double width, double height, int paper_code)
{
    SheetFormat format;
    format.code = "xx";
    format.sheet_width = format.label_width = format.pitch_x = width;
    format.sheet_height = format.label_height = format.pitch_y = height;
    format.columns = format.rows = 1;
    format.paper_code = static_cast<int16_t>(paper_code);
    return format;
}

inline ElementRecord text_at(double x_mm, double y_mm, const std::string& text)
{
    ElementRecord element;
    element.kind = ElementKind::text;
    element.left = static_cast<int16_t>(rounded(mm_to_units(x_mm)));
    element.top = static_cast<int16_t>(rounded(mm_to_units(y_mm)));
    element.face_name = "Arial", element.font_height = -33;  // 8 point
    element.text = text;
    return element;
}

// Each label says its number after the word, 2 mm from its corner.
inline Document numbered_sheet(const SheetFormat& format, const std::string& word)
{
    Document document = doc_new_on_format(format, 1);
    for (size_t label = 0; label < document.labels.size(); ++label)
        document.labels[label].elements = {text_at(2, 2, word + std::to_string(label + 1))};
    return document;
}

inline bool print_document(const Document& document, const Printer& printer, const PrintOptions& options = {})
{
    return prt_print_pages(nullptr, prt_document_pages(document, ""), printer, options);
}

// "a b . | c": what lies on each place of the pages, "." = nothing
inline std::string laid_out(const SheetPages& pages)
{
    std::string text;
    for (int number = 0; number < pages.count; ++number) {
        const PaperSide page = pages.compose(number);
        text += number > 0 ? "| " : "";
        text += page.is_back ? "back " : "";
        for (int place = 0; place < pages.format.label_count(); ++place) {
            std::string label;
            for (const Document& sheet : page.sheets)
                for (const ElementRecord& element : sheet.labels[place].elements)
                    label += element.text;
            text += (label.empty() ? "." : label) + " ";
        }
    }
    return text;
}
