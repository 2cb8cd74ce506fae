#include <gtest/gtest.h>

#include "barcode/series.h"
#include "barcode/series_type.h"
#include "barcode_dialogs/barcode_maker.h"
#include "barcode_dialogs/series_maker.h"
#include "canvas/label_change.h"
#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/undo.h"
#include "element_engines.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "geometry/aligning.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "geometry/turning.h"
#include "print/sheet_pages.h"
#include "printed_pages.h"
#include "program.h"
#include "program_folder.h"
#include "render/element_drawer.h"
#include "render/element_engines.h"

struct PaperCase {
    int type;
    const char* first;
    int orientation, angle;
    POINT edge;  // towards which it is moved
    const char* zxing;
    const char* zbar;
};
static const PaperCase cases[] = {
    {series_ean8, "9638507", 0, 0, {1, 0}, "EAN-8 \"", "EAN-8:"},
    {series_ean13, "400638133393", 90, 0, {1, 1}, "EAN-13 \"", "EAN-13:"},
    {series_code39, "98", 180, 0, {1, 0}, "Code39 \"", "CODE-39:"},
    {series_code39, "98", 0, 90, {0, -1}, "Code39 \"", "CODE-39:"},
    {series_code93, "98", 270, 0, {1, 0}, "Code93 \"", "CODE-93:"},
    {series_code128, "98", 0, 180, {-1, 0}, "Code128 \"", "CODE-128:"},
    {series_code128, "98", 90, 270, {0, 1}, "Code128 \"", "CODE-128:"},
    {series_codabar, "98", 90, 0, {-1, 1}, "Codabar \"", "Codabar:A"},
};

constexpr int count = 20, labels_on_sheet = 8, dpi = 300;

// What a user does with a series: the open sheet holds it then.
static void work_on_series(const PaperCase& row)
{
    const auto format = fmt_select_by_code("vo", 1);
    g_open = {};
    g_open.document = doc_new_on_format(format->format, format->doc_kind);
    g_open.document.orientation = g_open.view.orientation = row.orientation;
    geo_apply_label_size(g_open.document, g_open.view);
    Document& document = g_open.document;

    ASSERT_TRUE(ser_make_number_series(nullptr, {.type = row.type, .first = row.first, .count = count}));
    ElementRecord& series = document.elements()[0];
    ASSERT_TRUE(change_label([&](Document&) {
        geo_set_seen_place(g_open.scene(), series, {60, 80});
        return geo_turn_element(g_open.scene(), series, row.angle, Pivot::middle);
    }));
    const POINT way = geo_limit_way(geo_get_overhang(g_open.scene(), series), {row.edge.x * 999, row.edge.y * 999});
    ASSERT_TRUE(change_label([&](Document&) { return geo_shift_selection(document, g_open.view, {0}, way); }));

    document.current_label = 5;
    ASSERT_TRUE(ser_make_number_series(nullptr, {.type = row.type, .first = row.first, .count = count}, 0));
    document = doc_parse_label_file(doc_build_label_file(document, {}), "test.ds", {}).document;
}

// ---- Single codes

struct CodeCase {
    std::function<bool(const char* text, std::optional<int> in_place)> make;
    const char *first, *changed;
    const char *zxing, *zbar;  // empty: that reader knows no such codes
};

static auto linear(Symbology symbology)
{
    return [=](const char* text, std::optional<int> in_place) {
        return bc_make_element(nullptr, {.symbology = symbology, .text = text}, in_place);
    };
}

static bool make_circular(const char* digits, std::optional<int> in_place)
{
    return bc_make_element(
        nullptr, {.symbology = Symbology::code25_arc, .text = digits, .geometry = {.inner_radius = 40}}, in_place);
}

static bool make_halves(const char* digits, std::optional<int> in_place)
{
    return bc_make_element(nullptr, {.symbology = Symbology::arc_mixed, .text = digits, .check_digit = false},
                           in_place);
}

static bool make_pdf417(const char* text, std::optional<int> in_place)
{
    return bc_make_pdf417_element(nullptr, {.text = text}, in_place);
}

static const CodeCase codes[] = {
    {linear(Symbology::ean13), "400638133393", "978316148410", "EAN-13 \"9783161484100", "EAN-13:9783161484100"},
    {linear(Symbology::ean8), "1234567", "9638507", "EAN-8 \"96385074", "EAN-8:96385074"},
    {linear(Symbology::upc_e), "123456", "425261", "UPC-E \"04252614", "EAN-13:0042100005264"},
    {linear(Symbology::code39), "AB", "REGAL-7", "Code39 \"REGAL-7", "CODE-39:REGAL-7"},
    {linear(Symbology::code128), "AB", "Regal 7 ok", "Code128 \"Regal 7 ok", "CODE-128:Regal 7 ok"},
    {linear(Symbology::code25), "123", "1234567", "ITF \"12345670", "I2/5:12345670"},
    {make_circular, "123", "98765", "", "I2/5:987653"},
    {make_halves, "123456", "987654", "", "CODE-39:987654"},
    {make_pdf417, "Kiel", "Kiel, Regal 7", "PDF417 \"Kiel, Regal 7\"", ""},
};

static void open_empty_label(int orientation)
{
    const auto format = fmt_select_by_code("vo", 1);
    g_open = {};
    g_open.document = doc_new_on_format(format->format, format->doc_kind);
    g_open.document.orientation = g_open.view.orientation = orientation;
    geo_apply_label_size(g_open.document, g_open.view);
}

// Each is made, turned, moved to an edge and changed there, then saved and opened.
TEST(CodesOnPaper, AreReadAsTheyWereChanged)
{
    const KeptEngines engines;
    const TestFolder folder;
    Answers user;
    start_element_engines();
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    static constexpr POINT edges[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}, {1, 1}};
    PrintedPages paper;
    int turn = 0;
    for (const CodeCase& code : codes) {
        open_empty_label(turn * 90 % 360);
        ASSERT_TRUE(code.make(code.first, {})) << code.first << user.last();
        ElementRecord& element = g_open.document.elements()[0];
        const View& seen = g_open.view;  // in the middle there is room to turn
        geo_set_seen_place(
            g_open.scene(), element,
            {(seen.shown_width_px() - element.box_width) / 2, (seen.shown_height_px() - element.box_height) / 2});
        ASSERT_TRUE(geo_turn_element(g_open.scene(), element, turn * 270 % 360, Pivot::middle)) << code.first;
        const POINT edge = edges[turn % std::size(edges)];
        const POINT way = geo_limit_way(geo_get_overhang(g_open.scene(), element), {edge.x * 999, edge.y * 999});
        geo_shift_selection(g_open.document, g_open.view, {0}, way);  // unless it is there already
        user.questions = {Answer::no};                                // another size
        ASSERT_TRUE(code.make(code.changed, 0)) << code.changed << user.last();

        LabelFile file = doc_parse_label_file(doc_build_label_file(g_open.document, {}), "test.ds", {});
        doc_complete_file(file, "test.ds");
        View view = geo_unit_view(file.document);
        view.target = View::printer, view.zoom = 96.0 / dpi;
        geo_apply_label_size(file.document, view);
        paper.add_page([&](HDC dc) {
            draw_element_array(dc, {file.document, view}, file.document.elements(), {100, 100});
        });
        ++turn;
    }
    undo_clear_all();
    g_open = {};
    const auto zxing = paper.read("ZXingReader -1 -noscale"), zbar = paper.read("zbarimg -q --nodbus");
    for (size_t page = 0; page < std::size(codes); ++page) {
        EXPECT_NE(zxing[page].find(codes[page].zxing), std::string::npos) << zxing[page] << codes[page].changed;
        EXPECT_NE(zbar[page].find(codes[page].zbar), std::string::npos) << zbar[page] << codes[page].changed;
    }
}

TEST(SeriesOnPaper, AreReadAsTheyWereTyped)
{
    const TestFolder folder;
    const Answers user;
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    PrintedPages paper;
    std::vector<std::pair<const PaperCase*, std::string>> printed;
    for (const PaperCase& row : cases) {
        ASSERT_NO_FATAL_FAILURE(work_on_series(row)) << row.zxing << row.orientation;
        const Document& document = g_open.document;
        ASSERT_EQ(prt_count_pages(document), 3);
        View view = geo_unit_view(document);
        view.target = View::printer, view.zoom = 96.0 / dpi;
        geo_apply_label_size(document, view);
        for (int number = 0; number < count; ++number) {
            if (number % 6 != 0 && number != 2 && number != count - 1)
                continue;
            const Document sheet = prt_compose_page(document, number / labels_on_sheet);
            const Elements& elements = sheet.labels[number % labels_on_sheet].elements;
            paper.add_page([&](HDC dc) { draw_element_array(dc, {sheet, view}, elements, {100, 100}); });
            printed.emplace_back(&row, std::to_string(std::stoll(row.first) + number));
        }
    }
    undo_clear_all();
    g_open = {};
    const auto zxing = paper.read("ZXingReader -1 -noscale"), zbar = paper.read("zbarimg -q --nodbus");
    for (size_t page = 0; page < printed.size(); ++page) {
        const auto& [row, number] = printed[page];
        EXPECT_NE(zxing[page].find(row->zxing + number), std::string::npos) << zxing[page] << ", " << number;
        EXPECT_NE(zbar[page].find(row->zbar + number), std::string::npos) << zbar[page] << ", " << number;
    }
}
