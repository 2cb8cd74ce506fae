#pragma once
#include "doc/document.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "support/files.h"

// A sheet of 2 x 3 own labels with a text on each that is given; empty = nothing on that label.
inline Document label_document(const std::vector<std::string>& texts, const std::string& format_name = "Gläser")
{
    Document d;
    d.doc_kind = 1;
    SheetFormat& format = d.format;
    format.code = own_format_code;
    format.name = format_name;
    format.sheet_width = 210, format.sheet_height = 297;
    format.columns = 2, format.rows = 3;
    format.label_width = 90, format.label_height = 60;
    format.left_offset = format.top_offset = 10;
    format.pitch_x = 95, format.pitch_y = 70;
    format.category = category_own, format.group = format_group_own;
    d.labels.resize(6);
    for (size_t i = 0; i < texts.size(); ++i)
        if (!texts[i].empty()) {
            ElementRecord text;
            text.kind = ElementKind::text;
            text.text = texts[i];
            d.labels[i].elements = {text};
        }
    return d;
}

// As another program does it
inline void write_label_file(const std::string& path, const Document& document)
{
    write_file(path, doc_build_label_file(document, {doc_is_single_label_file(path)}));
}

// What stands on the labels of a file: "A||C"
inline std::string texts_in(const std::string& path)
{
    std::string texts;
    for (const LabelPosition& label : doc_read_label_file(path).document.labels) {
        for (const ElementRecord& e : label.elements)
            texts += e.text;
        texts += '|';
    }
    while (texts.ends_with("||"))
        texts.pop_back();
    return texts;
}
