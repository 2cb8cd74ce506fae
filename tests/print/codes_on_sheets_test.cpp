#include <gtest/gtest.h>

#include "barcode_dialogs/barcode_maker.h"
#include "doc/undo.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/picture_file.h"
#include "picture/shapes.h"
#include "print/paper_lacks.h"
#include "print/sheet_drawer.h"
#include "printed_pages.h"
#include "program.h"
#include "sample_sheet.h"

// Either two readers of others read a code on its sheet, or the question before printing has named it.

constexpr double printer_margin_mm = 4.2;

enum class Around { white, frame_round_label, frame, edge_of_paper };

static const struct CodeCase {
    std::optional<Symbology> symbology;  // none: PDF 417
    const char *text, *zxing, *zbar;
} codes[] = {
    {Symbology::ean13, "4006381333931", "4006381333931", "4006381333931"},
    {Symbology::ean8, "9638507", "96385074", "96385074"},
    {Symbology::upc_a, "03600029145", "036000291452", "036000291452"},
    {Symbology::upc_e, "425261", "04252614", "0042100005264"},
    {Symbology::code39, "REGAL-7", "\"REGAL-7\"", ":REGAL-7"},
    {Symbology::code93, "REGAL-7", "REGAL-7", "REGAL-7"},
    {Symbology::codabar, "40156", "40156", "40156"},
    {Symbology::code25, "1234567", "12345670", "12345670"},
    {Symbology::code128, "Regal 7 ok", "Regal 7 ok", "Regal 7 ok"},
    {{}, "Regal 7 ok", "Regal 7 ok", ""},
};

static void draw_frame(LabelPoint corner, SIZE size)
{
    ElementRecord frame;
    frame.kind = ElementKind::shape;
    frame.set_ends(corner, {corner.x + static_cast<int>(size.cx), corner.y + static_cast<int>(size.cy)});
    ShapeCode{form_rectangle, fill_none}.put_into(frame);
    frame.set_pen_width(1);
    shape_update_line_bounds(frame);
    g_open.document.elements().push_back(frame);
}

static void make_label(const CodeCase& code, Around around)
{
    SheetFormat format = single_sheet(70, 45, DMPAPER_USER);
    format.label_width = 60, format.label_height = 35, format.top_offset = 5;
    format.left_offset = around == Around::edge_of_paper ? 0 : 5;
    g_open = {};
    g_open.document = doc_new_on_format(format, 1);
    geo_apply_label_size(g_open.document, g_open.view);
    const bool done = code.symbology ? bc_make_element(nullptr, {.symbology = *code.symbology,
                                                                 .text = code.text,
                                                                 .check_digit = bc_row(*code.symbology).check_is_usual})
                                     : bc_make_pdf417_element(nullptr, {.text = code.text});
    ASSERT_TRUE(done) << code.text;
    const ElementRecord made = g_open.document.elements()[0];
    if (around == Around::frame)
        draw_frame({made.left, made.top}, geo_get_label_size(made));
    if (around == Around::frame_round_label)
        draw_frame({0, 0}, {g_open.view.label_width_px - 1, g_open.view.label_height_px - 1});
}

// What reaches the paper, as a picture with more white round it; true when the user hears of it before
static bool print(const std::string& file, int dpi)
{
    const SheetFormat& format = g_open.document.format;
    SheetView place;
    place.px_per_mm = dpi / 25.4;
    const auto px = [&](double mm) { return rounded(mm * place.px_per_mm); };
    place.origin = {-px(printer_margin_mm), -px(printer_margin_mm)};
    const SIZE printed = {px(format.sheet_width - 2 * printer_margin_mm),
                          px(format.sheet_height - 2 * printer_margin_mm)};
    const PaperSide page = prt_look_at_paper(prt_document_pages(g_open.document, ""), [&](const PaperSide&) {
                               return PrinterPaper{format, place, printed};
                           }).compose(0);

    const int beyond = px(8);
    const SIZE size = {printed.cx + 2 * beyond, printed.cy + 2 * beyond};
    const UniqueBitmap paper(CreateBitmap(size.cx, size.cy, 1, 1, nullptr));
    {
        const MemoryDc dc(nullptr, paper.get());
        PatBlt(dc, 0, 0, size.cx, size.cy, WHITENESS);
        SetViewportOrgEx(dc, beyond, beyond, nullptr);
        IntersectClipRect(dc, 0, 0, printed.cx, printed.cy);
        prt_draw_page(dc, page, place, {}, View::printer);
    }
    EXPECT_EQ(save_picture_file(file, dib_from_bitmap(paper.get()), PictureKind::png, 1), PictureError::none);
    return !page.misfits.empty();
}

TEST(CodesOnSheets, AreReadOrNamedBeforePrinting)
{
    const Answers user;
    const std::string folder = "/tmp/sheets-" + std::to_string(GetCurrentProcessId());
    CreateDirectoryA(("Z:" + folder).c_str(), nullptr);
    struct Picture {
        const CodeCase* code;
        Around around;
        int dpi;
        bool is_named;
    };
    std::vector<Picture> pictures;
    for (const CodeCase& code : codes)
        for (const Around around : {Around::white, Around::frame_round_label, Around::frame, Around::edge_of_paper}) {
            ASSERT_NO_FATAL_FAILURE(make_label(code, around));
            for (const int dpi : {203, 300, 600}) {
                const std::string file = "Z:" + folder + "/" + std::to_string(pictures.size() + 1) + ".png";
                pictures.push_back({&code, around, dpi, print(file, dpi)});
            }
        }
    undo_clear_all();
    g_open = {};
    const auto zxing = read_pictures(folder, static_cast<int>(pictures.size()), "ZXingReader -1 -noscale"),
               zbar = read_pictures(folder, static_cast<int>(pictures.size()), "zbarimg -q --nodbus");
    run_on_host("rm -r " + folder);
    for (size_t i = 0; i < pictures.size(); ++i) {
        const auto& [code, around, dpi, is_named] = pictures[i];
        const bool is_read =
            zxing[i].find(code->zxing) != std::string::npos && zbar[i].find(code->zbar) != std::string::npos;
        const std::string which = std::string(code->text) + ", " + std::to_string(dpi) + " dpi, case " +
                                  std::to_string(static_cast<int>(around)) + ": " + zxing[i] + " / " + zbar[i];
        EXPECT_TRUE(is_read || is_named) << which;
        const bool is_as_placed = around == Around::white || around == Around::frame_round_label;
        EXPECT_TRUE(!is_as_placed || (is_read && !is_named)) << which;
    }
}
