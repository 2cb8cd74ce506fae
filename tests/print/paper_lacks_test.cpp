#include "print/paper_lacks.h"

#include <gtest/gtest.h>

#include "barcode/barcode_request.h"
#include "barcode/barcode_size.h"
#include "doc/field_alignment.h"
#include "element_engines.h"
#include "picture/picture_element.h"
#include "picture/shapes.h"
#include "print/label_run.h"
#include "print/print_run.h"
#include "print/run_files.h"
#include "program.h"
#include "render/element_engines.h"
#include "sample_sheet.h"
#include "strings_main.h"

TEST(PaperLacks, WhatThePrinterDoesNotReachIsNamedBeforePrinting)
{
    Answers user;
    Document document = doc_new_on_format(single_sheet(210, 297, DMPAPER_A4), 1);
    document.elements() = {text_at(2, 50, "links"), text_at(12, 50, "daneben"), text_at(50, 3, "oben"),
                           text_at(50, 291, "unten")};
    user.buttons = {IDCANCEL};
    EXPECT_FALSE(print_document(document, *prt_open_printer("Laserdrucker")));
    EXPECT_EQ(user.last(), ui_string(txt::das_liegt_im_rand_des_druckers) +
                               "\nSeite 1, Nr. 1: links\nSeite 1, Nr. 1: oben\nSeite 1, Nr. 1: unten\n\n" +
                               ui_string(txt::trotzdem_drucken));

    const PrinterPaper paper = {document.format, {.origin = {-10, -10}}, {190, 277}, true};
    const SheetPages form =
        prt_look_at_paper(prt_document_pages(document, ""), [&](const PaperSide&) { return paper; });
    EXPECT_TRUE(form.compose(0).misfits.empty()) << "its texts are on the paper already";

    document.elements() = {text_at(50, 2, "GROSS")};
    document.elements()[0].font_height = -400;  // its letters begin far below its top
    user.told.clear();
    EXPECT_TRUE(print_document(document, *prt_open_printer("Laserdrucker")));
    EXPECT_EQ(user.last(), "");
}

TEST(PaperLacks, WhatRunsOverTheEdgeOfItsLabelIsNamedOnce)
{
    LabelRun run;
    run.format = single_sheet(210, 297, DMPAPER_A4);
    run.copies = {1};
    run.front = [&](int) {
        RunDesign design = {doc_new_on_format(run.format, 1)};
        ElementRecord name = text_at(190, 50, "NAME");
        name.kind = ElementKind::db_field;
        design.designed = design.document;
        design.designed.elements() = {name, text_at(2, 90, "links")};
        name.prefix = std::exchange(name.text, "Hohenstein-Ernstthal");
        design.document.elements() = {name, text_at(2, 90, "links")};
        return design;
    };
    const PrinterPaper paper = {run.format, {.origin = {-40, -40}, .px_per_mm = 10}, {2020, 2890}};
    std::string found;
    for (const Misfit& misfit :
         prt_look_at_paper(prt_run_pages(run), [&](const PaperSide&) { return paper; }).compose(0).misfits)
        found += (misfit.lack == Lack::room    ? "room "
                  : misfit.lack == Lack::paper ? "paper "
                                               : "? ") +
                 misfit.element + ", ";
    EXPECT_EQ(found, "room Hohenstein-Ernstthal, paper links, ");
}

// By which the user prints them again
TEST(PaperLacks, SheetsThatArePrintedInPartsKeepTheirNumbers)
{
    Answers user;
    Document document = doc_new_on_format(single_sheet(210, 297, DMPAPER_A4), 1);
    document.elements() = {text_at(2, 50, "links")};
    LabelRun run;
    run.format = document.format;
    run.copies = {3};
    run.front = [&](int) { return prt_run_design(document, "", document.elements(), 0); };
    user.buttons = {IDCANCEL};
    EXPECT_FALSE(prt_print_pages(nullptr, prt_run_pages(run, {2}), *prt_open_printer("Laserdrucker"), {}));
    EXPECT_NE(user.last().find("\nSeite 3, Nr. 1: links\n"), std::string::npos) << user.last();
}

TEST(PaperLacks, OnlyPicturesThatLoseInkAreTooNearToTheEdge)
{
    const KeptEngines engines;
    start_element_engines();
    const Document document = doc_new_on_format(single_sheet(210, 297, DMPAPER_A4), 1);
    const auto misfits = [&](int first_inked) {
        DibDraft fish(60, 40, 24);
        for (int y = 0; y < 40; y++)
            for (int x = 0; x < 60; x++)
                fish.set(x, y, x < first_inked ? 0xFFFFFF : 0xF07814);
        Document sheet = document;
        sheet.elements() = {pic_make_element(fish.finish(), "Fisch.png", {600, 400})};
        sheet.elements()[0].move_to({8, 200});  // a third of it lies in the margin
        const PrinterPaper paper = {sheet.format, {.origin = {-40, -40}, .px_per_mm = 10}, {2020, 2890}};
        return prt_look_at_paper(prt_document_pages(sheet, ""), [&](const PaperSide&) { return paper; })
            .compose(0)
            .misfits.size();
    };
    EXPECT_EQ(misfits(0), 1u);
    EXPECT_EQ(misfits(30), 0u);
}

// On a work surface that is larger than its paper
TEST(PaperLacks, PhotosMayRunOverTheEdgeOfPaperThatIsPrintedWhole)
{
    const KeptEngines engines;
    start_element_engines();
    SheetFormat format = single_sheet(210, 297, DMPAPER_A4);
    format.surface_margin_x = format.surface_margin_y = 4;
    Document sheet = doc_new_on_format(format, 1);
    DibDraft fish(60, 40, 24);
    sheet.elements() = {pic_make_element(fish.finish(), "Fisch.png", {2600, 1700})};
    const auto misfits = [&](int margin_mm) {
        const int px = margin_mm * 10;
        const PrinterPaper paper = {format, {.origin = {-px, -px}, .px_per_mm = 10}, {2100 - 2 * px, 2970 - 2 * px}};
        return prt_look_at_paper(prt_document_pages(sheet, ""), [&](const PaperSide&) { return paper; })
            .compose(0)
            .misfits.size();
    };
    EXPECT_EQ(misfits(0), 0u);
    EXPECT_EQ(misfits(4), 1u) << "a white edge would remain";
    sheet.elements() = {text_at(0, 50, "links")};
    EXPECT_EQ(misfits(0), 1u);
}

static std::string found_on_label(const ElementRecord& code, Elements others)
{
    Document document = doc_new_on_format(single_sheet(100, 60, DMPAPER_A4), 1);
    document.elements() = std::move(others);
    document.elements().push_back(code);
    std::string found;
    for (const Misfit& misfit : prt_look_at_paper(prt_document_pages(document, "")).compose(0).misfits)
        found += (misfit.lack == Lack::bars ? "bars " : misfit.lack == Lack::white ? "white " : "? ") + misfit.element;
    return found;
}

TEST(PaperLacks, BarcodesThatReadersMissAreNamedByTheirNumber)
{
    const KeptEngines engines;
    start_element_engines();
    ElementRecord code = bc_build_element(bc_request_for_code(Symbology::code128, "12345678")).value();
    bc_size_element(code, {400, 200});
    code.move_to({100, 50});
    ElementRecord light;  // readers see it as white
    light.kind = ElementKind::shape, light.color = light.color2 = RGB(255, 240, 120);
    light.set_ends({60, 30}, {300, 120});
    ShapeCode{form_rectangle, fill_color}.put_into(light);
    shape_update_line_bounds(light);
    EXPECT_EQ(found_on_label(code, {light, text_at(5, 25, "Regal"), text_at(60, 14, "Regal")}), "");
    const struct {
        int angle;
        double x_mm, y_mm;  // of a text just before its first bar
    } cases[] = {{0, 20, 14}, {90, 28, 36}, {180, 49, 17}, {270, 28, 11}};
    for (const auto& [angle, x_mm, y_mm] : cases) {
        code.angle = angle;
        EXPECT_EQ(found_on_label(code, {text_at(x_mm, y_mm, "Regal")}), "white 12345678") << angle;
    }
    code.angle = 0;
    ElementRecord price = text_at(60, 14, "PREIS");  // behind the last bar, and longer ones grow towards it
    price.kind = ElementKind::db_field;
    price.set_alignment(field_right);
    price.prefix = std::exchange(price.text, "8,00");
    EXPECT_EQ(found_on_label(code, {price}), "");
    price.text = "12.129,00 Euro";
    EXPECT_EQ(found_on_label(code, {price}), "white 12345678");
    light.color = light.color2 = RGB(0, 255, 0);  // dark in red light
    EXPECT_EQ(found_on_label(code, {light}), "white 12345678");
    code.box_width /= 2;
    EXPECT_EQ(found_on_label(code, {}), "bars 12345678");
}

// Such as a longer name that came from another label
TEST(PaperLacks, LettersBelowAPictureAreNamed)
{
    const KeptEngines engines;
    start_element_engines();
    const ElementRecord drawing = pic_make_element(DibDraft(60, 40, 24).finish(), "Kopf.png", {600, 400});
    const auto found = [&](double text_mm, bool is_above) {
        Document document = doc_new_on_format(single_sheet(100, 60, DMPAPER_A4), 1);
        document.elements() = {text_at(text_mm, 10, "Linsenkopf M4"), drawing};
        document.elements()[1].move_to({text_at(15, 10, "").left, text_at(15, 10, "").top});  // 5 mm wide
        if (is_above)
            std::swap(document.elements()[0], document.elements()[1]);
        const auto misfits = prt_look_at_paper(prt_document_pages(document, "")).compose(0).misfits;
        return misfits.empty() ? "" : misfits.front().lack == Lack::gap ? misfits.front().element : "?";
    };
    EXPECT_EQ(found(18, false), "Linsenkopf M4");
    EXPECT_EQ(found(18, true), "");
    EXPECT_EQ(found(20, false), "");
}
