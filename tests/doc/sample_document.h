#pragma once
#include "doc/document.h"

// One element of each kind with all that it can hold, so that whatever a file loses is missed.

inline std::array<COLORREF, 256> rainbow()
{
    std::array<COLORREF, 256> colors;
    for (size_t i = 0; i < colors.size(); ++i)
        colors[i] = static_cast<COLORREF>(i * 0x10305 & 0xFFFFFF);
    return colors;
}

inline ElementRecord sample_element(ElementKind kind)
{
    ElementRecord e;
    e.kind = kind;
    e.left = 11, e.top = -12, e.right = 133, e.bottom = 44;
    e.size_kept = 1, e.box_width = 122, e.box_height = 56;
    e.angle = 90;
    e.weight = 77;
    e.font_width = 5, e.font_height = -42;
    e.charset = 2, e.italic = 1, e.strike_out = 1;
    e.letter_spacing = -3, e.first_char_offset = 4;
    e.gradient_dir = -1;
    e.color = 0x102030, e.color2 = 0x405060, e.gradient_color = 0x708090;
    e.state_flags = state_locked | state_grouped | state_not_printed | state_kept_in_place | state_opaque_text;
    e.face_name = "Schriftart mit 32 Buchstaben: \xC4\xD6";
    e.group_number = 70000, e.group_dx = 21, e.group_dy = -22, e.group_ref = 2;
    e.help_line = 1, e.help_line_align = 0x21;
    if (kind != ElementKind::shape) {
        e.underline = 1;
        e.style_flags = style_mirrored | style_gradient | style_outline;
    }
    if (!e.is_picture())
        e.box_color = 0xA0B0C0;

    const std::string long_text(max_text_length, 'T'), long_side_text(max_side_text_length, 'S');
    const auto second_text = [&] { e.sub_kind = 0x101 | sub_kind_second_text, e.text2 = long_side_text; };
    const auto char_colors = [&] { e.set_state(state_char_colors, true), e.char_colors.set(rainbow()); };
    const auto points = [&](PointList& list) {
        list.set({{0, 0}, {120, 7}, {60, 50}});
        e.ref_a = e.box_width = 120;
        e.ref_b = e.box_height = 50;
    };

    switch (kind) {
    case ElementKind::pdf417:
        e.memo = std::string(max_pdf417_length, 'P');
        e.text = "PDF 417";
        e.source = e.memo.substr(0, max_text_length);
        e.pic_width = 300, e.pic_height = 200;
        second_text();
        break;
    case ElementKind::old_picture:
    case ElementKind::symbol:
    case ElementKind::db_picture:
    case ElementKind::picture:
        e.source = "C:\\Bilder\\Gru\xDF.bmp";
        e.pic_width = 300, e.pic_height = 200, e.crop = {1, 2, 3, 4};
        second_text();
        break;
    case ElementKind::cut_picture:
        e.source = "C:\\Bilder\\Katze.jpg";
        e.cut_shape = 2;
        e.orig_width = 500, e.orig_height = 400;
        e.ref_a = e.box_width, e.ref_b = e.box_height;
        break;
    case ElementKind::shape:
        e.weight = 7, e.strike_out = 152;
        e.set_ends({10, 20}, {50, 5});
        e.left = 7, e.top = 2, e.right = 53, e.bottom = 23;
        e.box_width = 46, e.box_height = 21;
        break;
    case ElementKind::text:
        e.text = long_text;
        e.arc_amount = 0.75f, e.arc_radius = 300, e.arc_extra = -9, e.ref_a = 16;
        second_text();
        char_colors();
        break;
    case ElementKind::barcode:
        e.source = "4012345678901";
        e.text = "EAN 13";
        second_text();
        break;
    case ElementKind::db_field:
        e.text = "|NAME|";
        e.ref_a = 2, e.db_table = 300, e.pair_index = 1, e.partner = 3;
        char_colors();
        break;
    case ElementKind::edit_box:
        e.text = "Anrede";
        e.source = long_text;
        break;
    case ElementKind::db_edit_box:
        e.source = "NAME";
        e.ref_a = 1, e.db_table = 3, e.db_value = 70001;
        break;
    case ElementKind::polygon:
        points(e.points);
        break;
    case ElementKind::polygon_picture:
        points(e.points);
        e.source = "C:\\Bilder\\Katze.jpg";
        e.orig_width = 500, e.orig_height = 400;
        break;
    case ElementKind::running_number:
    case ElementKind::register_series:
    case ElementKind::month_series:
        e.source = "0099", e.prefix = long_side_text, e.text2 = long_side_text, e.text = long_text;
        e.sub_kind = 3, e.series_count = 40, e.series_step = -5, e.link_number = 6;
        if (kind != ElementKind::running_number)
            e.ref_a = 2, e.ref_b = 8;
        break;
    case ElementKind::year:
        e.text = "Jahrgang 2024";
        char_colors();
        break;
    case ElementKind::text_shape:
        e.text = " Bogen ";
        points(e.points);
        points(e.points2);
        break;
    case ElementKind::memo:
        e.memo = std::string(max_memo_length, 'M');
        break;
    case ElementKind::text_box:
        e.source = std::string(max_box_text_length, 'B');
        second_text();
        break;
    }
    return e;
}

inline Elements sample_elements()
{
    Elements elements;
    for (const auto kind : {ElementKind::pdf417,         ElementKind::symbol,
                            ElementKind::db_field,       ElementKind::db_field,
                            ElementKind::db_picture,     ElementKind::picture,
                            ElementKind::cut_picture,    ElementKind::shape,
                            ElementKind::text,           ElementKind::barcode,
                            ElementKind::edit_box,       ElementKind::db_edit_box,
                            ElementKind::polygon,        ElementKind::polygon_picture,
                            ElementKind::running_number, ElementKind::register_series,
                            ElementKind::year,           ElementKind::month_series,
                            ElementKind::text_shape,     ElementKind::memo,
                            ElementKind::text_box})
        elements.push_back(sample_element(kind));
    elements[3].partner = 2;  // the two database fields are a pair
    return elements;
}

// So that most bytes of a file are counts, kinds and sizes
inline void shorten(Elements& elements)
{
    for (ElementRecord& e : elements) {
        for (std::string* text : {&e.text, &e.text2, &e.prefix, &e.source, &e.memo, &e.face_name})
            text->resize(std::min<size_t>(text->size(), 3));
        e.char_colors.reset();
        e.set_state(state_char_colors, false);
    }
}

inline SheetFormat sample_own_format()
{
    SheetFormat format;
    format.code = own_format_code;
    format.name = "Etiketten f\xFCr Gl\xE4ser";
    format.sheet_width = 210, format.sheet_height = 297;
    format.columns = 2, format.rows = 3;
    format.label_width = 90, format.label_height = 60.5;
    format.left_offset = 10, format.top_offset = 12.25;
    format.pitch_x = 95, format.pitch_y = 70;
    format.shape_code = 6;
    format.surface_margin_x = 4, format.surface_margin_y = 6;
    format.paper_code = DMPAPER_A4;
    format.category = category_own, format.group = format_group_own;
    return format;
}

inline Document sample_document()
{
    Document d;
    d.doc_kind = 1;
    d.format = sample_own_format();
    d.orientation = 270;
    d.zoom_percent = 150;
    d.labels.resize(6);
    d.labels[0].elements = sample_elements();
    d.labels[4].elements = {sample_element(ElementKind::text)};
    d.labels[4].work_area_kind = 1;
    d.labels[4].work_area_in_force = true;
    d.work_area_count = 2;
    d.work_areas[0] = {2, 1, 2, 300, 200};
    d.work_areas[1] = {0, 30, 40, 50, 60};
    d.help_lines = {{false, 0xFF0000, true, 10.5f, 0, 50}, {true, 0x00FF00, false, 3, 4, 5}};
    d.division = {12, true, false, true, true};
    d.guide_variant = 3, d.guide_option = true;
    d.background = {LabelBackground::gradient, 0x112233, 0x445566, 90, "", false, {}};
    d.work_area_picture.file = "C:\\Bilder\\Holz.bmp";
    d.description = {"Titel", "Autor", "24.12.2024", "Bemerkung", "mehr", {1, 0, 1, 0, 1, 0}, true};
    d.database = {"C:\\Daten\\Kunden.dbf", 2, 5, "Kunden", 4, {}};
    return d;
}
