#pragma once
#include <cmath>
#include <vector>

#include "doc/document.h"
#include "geometry/orientation.h"

// A label of 100 x 70 mm with an element of every kind, each in a cell of its own.
struct EveryKind {
    static constexpr int cell_width = 62, cell_height = 52, columns = 6;

    Document document;

    EveryKind()
    {
        document.format.label_width = 100, document.format.label_height = 70;
        document.database.fields = {{"ORT"}, {"PLZ"}};
        add_texts();
        add_pictures();
        add_shapes();
    }

    View view(int orientation, double zoom) const
    {
        View view;
        view.orientation = orientation, view.zoom = zoom;
        geo_apply_label_size(document, view);
        return view;
    }

private:
    ElementRecord& add(ElementKind kind, int box_width = 54, int box_height = 44)
    {
        Elements& elements = document.elements();
        const int cell = static_cast<int>(elements.size());
        ElementRecord& element = elements.emplace_back();
        element.kind = kind;
        element.left = 4 + cell % columns * cell_width;
        element.top = 4 + cell / columns * cell_height;
        element.box_width = box_width, element.box_height = box_height;
        element.size_kept = 1;
        element.face_name = "Arial";
        element.font_height = -50;
        return element;
    }

    static Dib picture(int bits)  // a slope in a frame
    {
        DibDraft draft(60, 40, bits);
        for (int y = 0; y < 40; ++y)
            for (int x = 0; x < 60; ++x) {
                const bool is_ink = x < 3 || y < 3 || x > 56 || y > 36 || x * 2 < y * 3;
                draft.set(x, y, bits == 1 ? !is_ink : is_ink ? 0xB02020 : 0xFFE080);
            }
        return draft.finish();
    }

    void add_texts()
    {
        add(ElementKind::text).text = "Äpfel";
        ElementRecord& turned = add(ElementKind::text);
        turned.text = "schräg", turned.angle = 40, turned.top += 30, turned.color = RGB(0, 0, 200);
        ElementRecord& mirrored = add(ElementKind::text);
        mirrored.text = "Spiegel", mirrored.style_flags = style_mirrored;
        ElementRecord& gradient = add(ElementKind::text);
        gradient.text = "Farbe", gradient.style_flags = style_gradient | style_transparent;
        gradient.font_height = -60, gradient.weight = 700;
        gradient.color = RGB(255, 0, 0), gradient.gradient_color = RGB(0, 0, 255);
        ElementRecord& outline = add(ElementKind::text);
        outline.text = "Rand", outline.style_flags = style_outline, outline.font_height = -60;
        ElementRecord& box = add(ElementKind::text_box);
        box.source = "Ein Text zwei", box.sub_kind = 0x10 | 0x01 | 0x04;
        box.set_state(state_box_background, true), box.box_color = RGB(200, 240, 200);

        ElementRecord& first = add(ElementKind::db_field);
        first.text = "PLZ", first.pair_index = 1, first.partner = 7, first.ref_a = 1, first.db_table = 1;
        ElementRecord& second = add(ElementKind::db_field);
        second.text = "Ort", second.pair_index = 2, second.partner = 6, second.ref_a = 1;
        second.left = first.left + 30;
        ElementRecord& edit = add(ElementKind::edit_box, 30, 18);
        edit.text = "Meier", edit.source = "N", edit.style_flags = style_framed;
        edit.set_state(state_opaque_text, true), edit.color2 = RGB(120, 200, 120);
        add(ElementKind::db_edit_box, 50, 18).text = "Feld";
        add(ElementKind::year).text = "2024";
        ElementRecord& month = add(ElementKind::month_series);
        month.text = "Monat", month.series_count = 12;
    }

    void add_pictures()
    {
        ElementRecord& picture_element = add(ElementKind::picture, 160, 130);
        picture_element.bitmap = picture(24), picture_element.color = 24;
        ElementRecord& drawing = add(ElementKind::picture, 130, 160);
        drawing.bitmap = picture(1), drawing.color = 1, drawing.angle = 90;
        ElementRecord& cut = add(ElementKind::cut_picture, 30, 30);
        cut.bitmap = picture(24), cut.cut_shape = 2;
        cut.font_width = cut.left - 10, cut.font_height = cut.top - 5, cut.orig_width = 160, cut.orig_height = 130;
        ElementRecord& polygon = add(ElementKind::polygon_picture);
        polygon.bitmap = picture(24), polygon.font_width = polygon.left, polygon.font_height = polygon.top;
        polygon.orig_width = 160, polygon.orig_height = 130;
        polygon.points.set({{25, 0}, {50, 40}, {0, 40}});
        ElementRecord& barcode = add(ElementKind::barcode, 54, 40);
        barcode.text = "CODE 39", barcode.source = "A7", barcode.underline = 1;
        ElementRecord& number = add(ElementKind::running_number, 54, 40);
        number.text = "1234567", number.sub_kind = 601;
    }

    ElementRecord& add_shape(int code)
    {
        ElementRecord& shape = add(ElementKind::shape);
        shape.set_ends({shape.left, shape.top}, {shape.left + 50, shape.top + 30});
        shape.strike_out = static_cast<uint8_t>(code), shape.weight = 2;
        shape.color = RGB(255, 200, 0), shape.color2 = RGB(0, 100, 0), shape.gradient_color = RGB(0, 0, 160);
        return shape;
    }

    void add_bent_texts()
    {
        ElementRecord& arc = add(ElementKind::text);
        arc.text = "rundum", arc.font_height = -35, arc.arc_amount = 1, arc.arc_radius = arc.arc_extra = 16;
        arc.top += 26;
        ElementRecord& wave = add(ElementKind::text_shape, 52, 40);
        wave.text = "Welle", wave.color = RGB(160, 0, 80), wave.style_flags = style_transparent;
        wave.points.set({{0, 12}, {26, 0}, {52, 12}});
        wave.points2.set({{0, 40}, {26, 24}, {52, 40}});
    }

    void add_shapes()
    {
        add_shape(0);
        add_shape(3);
        add_shape(152).gradient_dir = 90;
        add_shape(5).letter_spacing = 4;
        ElementRecord& polygon = add(ElementKind::polygon);
        polygon.points.set({{0, 20}, {30, 0}, {50, 40}}), polygon.strike_out = 3, polygon.color = RGB(80, 80, 255);
        polygon.weight = 1;
        ElementRecord& dashed = add_shape(12);
        dashed.italic = PS_DASH;

        ElementRecord& number = add(ElementKind::running_number);
        number.text = "Nr. 7", number.sub_kind = sub_kind_number_as_text;
        ElementRecord& index = add(ElementKind::register_series);
        index.text = "A-B", index.series_count = 1;
        ElementRecord& pdf417 = add(ElementKind::pdf417, 150, 60);
        pdf417.bitmap = picture(1), pdf417.color = 1;
        ElementRecord& opaque = add(ElementKind::text);
        opaque.text = "fett", opaque.weight = 700, opaque.underline = 1, opaque.angle = 90, opaque.top += 34;
        opaque.set_state(state_opaque_text, true), opaque.color2 = RGB(90, 200, 255);
        add_bent_texts();
    }
};
