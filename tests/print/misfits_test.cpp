#include "print/misfits.h"

#include <gtest/gtest.h>

#include "barcode/series.h"
#include "doc/complete_elements.h"
#include "element_engines.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "kits/imaging/picture_file.h"
#include "picture/shapes.h"
#include "print/label_run.h"
#include "print/page_check.h"
#include "print/run_files.h"
#include "program.h"
#include "sample_sheet.h"
#include "strings_main.h"
#include "support/files.h"
#include "ui.h"

constexpr char long_name[] = "Müller-Lüdenscheidt-Hohenstein";

static ElementRecord field_at(double x_mm, const std::string& column)
{
    ElementRecord field = text_at(x_mm, 5, column);
    field.kind = ElementKind::db_field;
    return field;
}

static ElementRecord filled(ElementRecord field, const std::string& value)
{
    field.prefix = std::exchange(field.text, value);
    return field;
}

// Millimetres that are missing on a label 38.1 mm wide; 0 = all is there
static double missing_mm(const ElementRecord& designed, const ElementRecord& printed)
{
    const auto misfits = prt_find_misfits(doc_new_on_format(sheet_of_65(), 1), 0, -1, {printed}, {designed});
    return misfits.empty() ? 0 : misfits[0].missing_mm;
}

TEST(Misfits, AreWhatFillingPushesOverTheEdge)
{
    const ElementRecord name = field_at(20, "NAME"), long_column = field_at(20, "VERY_LONG_NAME_OF_A_COLUMN");
    EXPECT_EQ(missing_mm(name, filled(name, "Ott")), 0);
    EXPECT_NEAR(missing_mm(name, filled(name, long_name)), 23, 3);
    EXPECT_NEAR(missing_mm(long_column, filled(long_column, long_name)), 23, 3);  // its own name is never printed

    ElementRecord right_aligned = name;
    right_aligned.ref_a = 2;
    EXPECT_NEAR(missing_mm(right_aligned, filled(right_aligned, long_name)), 13, 3);  // on the left

    ElementRecord may_leave = name;
    may_leave.set_state(state_may_leave_label, true);
    EXPECT_EQ(missing_mm(may_leave, filled(may_leave, long_name)), 0);

    const ElementRecord laid_over = text_at(20, 5, long_name);
    EXPECT_EQ(missing_mm(laid_over, laid_over), 0);
}

TEST(Misfits, AreRecordsWithoutTheirBarcode)
{
    Document label = doc_new_on_format(sheet_of_65(), 1);
    label.database.fields = {{.name = "EAN13"}, {.name = "BILD"}};
    ElementRecord code = field_at(1, "EAN13"), picture = field_at(1, "BILD");
    picture.db_table = 1;
    const auto found = prt_find_misfits(label, 0, -1, {filled(code, ""), filled(picture, "")}, {code, picture});
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].lack, Lack::code);
    EXPECT_EQ(found[0].element, "EAN13");
}

// Texts may begin beyond the edge if the user wants it so, but nobody can read a part of a barcode.
TEST(Misfits, AreBarcodesBeyondTheEdgeAlsoWhereTheirFieldLiesSo)
{
    Document label = doc_new_on_format(sheet_of_65(), 1);
    label.database.fields = {{.name = "CODE128"}};
    ElementRecord code = field_at(20, "CODE128");
    code.box_width = 100, code.box_height = 20, code.size_kept = 1;
    ElementRecord printed = filled(code, "");
    printed.kind = ElementKind::barcode;
    const auto found = prt_find_misfits(label, 0, -1, {printed}, {code});
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].lack, Lack::room);
}

TEST(Misfits, AreErrorsThatTheTableHasInPlaceOfValues)
{
    const Document label = doc_new_on_format(sheet_of_65(), 1);
    const ElementRecord name = field_at(1, "NAME");
    const auto found_for = [&](const char* value) {
        return prt_find_misfits(label, 0, -1, {filled(name, value)}, {name});
    };
    for (const char* error : {"#WERT!", "#DIV/0!", "#NAME?", "#NV"}) {
        const auto found = found_for(error);
        ASSERT_EQ(found.size(), 1u) << error;
        EXPECT_EQ(found[0].lack, Lack::value);
        EXPECT_EQ(found[0].element, "NAME");
    }
    for (const char* value : {"#12", "NV", "#NV 3"})
        EXPECT_TRUE(found_for(value).empty()) << value;
}

TEST(Misfits, AreTextsThatRunIntoTheNextOne)
{
    Document label = doc_new_on_format(sheet_of_65(), 1);
    label.database.fields = {{.name = "NAME"}, {.name = "BILD"}};
    const ElementRecord first = field_at(1, "VORNAME"), last = field_at(20, "NAME");
    ElementRecord below = field_at(20, "ORT");
    below.top += rounded(mm_to_units(2.4));  // as lines that stand close
    const auto found = [&](const Elements& designed, const std::string& a, const std::string& b) {
        std::string texts;
        for (const Misfit& misfit :
             prt_find_misfits(label, 0, -1, {filled(designed[0], a), filled(designed[1], b)}, designed))
            texts += misfit.lack == Lack::gap ? misfit.element : "?";
        return texts;
    };
    EXPECT_EQ(found({first, last}, "Jo", "Ott"), "");
    EXPECT_EQ(found({first, last}, "Anna-Sophie Maria", "Ott"), "Anna-Sophie Maria + Ott");
    EXPECT_EQ(found({last, first}, "Ott", "Anna-Sophie Maria"), "Ott + Anna-Sophie Maria");
    const ElementRecord long_column = field_at(1, "VORNAME_DES_MITGLIEDS");  // its name runs into the next one
    EXPECT_EQ(found({long_column, last}, "Jo", "Ott"), "");
    EXPECT_EQ(found({long_column, last}, "Anna-Sophie Maria", "Ott"), "Anna-Sophie Maria + Ott");
    EXPECT_EQ(found({first, below}, "Anna-Sophie Maria", "Ott"), "");
    EXPECT_EQ(found({first, first}, "Jo", "Jo"), "") << "the user laid them there";
    ElementRecord number = field_at(1, "NR");
    number.set_letter_height(-10 * std::abs(first.letter_height()));
    for (const bool is_on_digits : {false, true}) {
        number.top = first.top - (is_on_digits ? rounded(std::abs(number.letter_height()) / dots_per_unit / 2) : 0);
        EXPECT_EQ(found({first, number}, "Jo", "88"), is_on_digits ? "Jo + 88" : "") << "white is above large digits";
    }

    const ElementRecord code = field_at(1, "PLZ");
    ElementRecord town = last;
    const int width = geo_get_element_size({label, geo_unit_view(label)}, filled(code, "01099")).cx;
    for (const int gap : {0, 1, 2}) {
        town.left = code.left + width + gap;
        EXPECT_EQ(found({code, town}, "01099", "Dresden"), "01099 + Dresden") << "one word at " << gap;
    }
    town.left = code.left + width + width / 10 + 1;  // a blank
    EXPECT_EQ(found({code, town}, "01099", "Dresden"), "");
    ElementRecord upright_code = code, upright_town = last;
    upright_code.angle = upright_town.angle = 270;  // read downwards
    upright_town.left = upright_code.left, upright_code.top = 0, upright_town.top = width;
    EXPECT_EQ(found({upright_code, upright_town}, "01099", "Dresden"), "01099 + Dresden");
    upright_town.top += width / 10 + 1;
    EXPECT_EQ(found({upright_code, upright_town}, "01099", "Dresden"), "");

    const Elements with_new_line = {filled(first, "Jo"), filled(below, "Ott"), filled(below, "Ulm")};
    EXPECT_EQ(prt_find_misfits(label, 0, -1, with_new_line, {first, below}).size(), 1u) << "a value of several lines";
    const Elements close_lines = {filled(first, "Anna-Sophie Maria"), filled(below, "Ott")};
    EXPECT_EQ(prt_find_misfits(label, 0, -1, close_lines, {first}).size(), 1u) << "the user has not laid them so";
    ElementRecord ground;
    ground.kind = ElementKind::picture, ground.pic_width = ground.pic_height = 1000;
    EXPECT_TRUE(
        prt_find_misfits(label, 0, -1, {ground, filled(first, "Jo"), filled(below, "Ott")}, {ground, first}).empty())
        << "they lie on a picture";

    ElementRecord photo = field_at(20, "BILD");
    photo.db_table = 1, photo.box_width = photo.box_height = 150;
    EXPECT_EQ(found({first, photo}, "Anna-Sophie Maria", ""), "") << "this record has none";
    ElementRecord shown = filled(photo, ""), logo = photo;
    shown.kind = ElementKind::db_picture, logo.kind = ElementKind::picture;
    logo.pic_width = logo.pic_height = 150;
    for (const auto& [designed, picture] : {std::pair(photo, shown), std::pair(logo, logo)}) {
        const auto count_beside = [&](const std::string& name) {
            return prt_find_misfits(label, 0, -1, {filled(first, name), picture}, {first, designed}).size();
        };
        EXPECT_EQ(count_beside("Anna-Sophie Maria"), 1u);
        EXPECT_EQ(count_beside("Jo"), 0u);
        const Elements on_picture = {picture, filled(first, "Anna-Sophie Maria")};
        EXPECT_TRUE(prt_find_misfits(label, 0, -1, on_picture, {designed, first}).empty()) << "all letters are seen";
    }
    logo.left -= 20;
    EXPECT_TRUE(prt_find_misfits(label, 0, -1, {logo, shown}, {logo, photo}).empty()) << "a photo in a drawn frame";
}

TEST(Misfits, AreValuesThatRunOverTheLineOfAFrame)
{
    Document label = doc_new_on_format(sheet_of_65(), 1);
    label.database.fields = {{.name = "NAME"}};
    const auto runs_over = [&](const char* name, int left_mm, int right_mm, ShapeFill fill, int angle) {
        ElementRecord field = field_at(2, "NAME"), frame;
        frame.kind = ElementKind::shape;
        ShapeCode{form_rectangle, fill}.put_into(frame);
        const int left = rounded(mm_to_units(left_mm)), right = rounded(mm_to_units(right_mm));
        const int top = field.top - 8, bottom = field.top + 25;
        if (angle == 270)
            std::swap(field.left, field.top), field.angle = angle, field.left += 12;
        angle == 270 ? frame.set_ends({top, left}, {bottom, right}) : frame.set_ends({left, top}, {right, bottom});
        shape_update_line_bounds(frame);
        const Elements designed = {field, frame}, printed = {filled(field, name), frame};
        return std::ranges::count(prt_find_misfits(label, 0, -1, printed, designed), Lack::gap, &Misfit::lack) > 0;
    };
    for (const int angle : {0, 270}) {
        EXPECT_FALSE(runs_over("Jo", 1, 15, fill_none, angle)) << angle;
        EXPECT_TRUE(runs_over("Anna-Sophie", 1, 15, fill_none, angle)) << "out of it, " << angle;
        EXPECT_FALSE(runs_over("Jo", 12, 20, fill_none, angle)) << angle;
        EXPECT_TRUE(runs_over("Anna-Sophie", 12, 20, fill_none, angle)) << "into it, " << angle;
        EXPECT_FALSE(runs_over("Anna-Sophie", 12, 20, fill_color, angle)) << "onto a ground, " << angle;
    }
}

// A help line holds the end of texts that run along it alone.
TEST(Misfits, UprightTextsOnALevelHelpLineKeepTheirStart)
{
    Document label = doc_new_on_format(sheet_of_65(), 1);
    label.help_lines.resize(1);
    ElementRecord name = field_at(10, "NAME");
    name.top = static_cast<int16_t>(rounded(mm_to_units(20)));
    name.angle = 90, name.help_line_align = on_help_line | at_line_end;
    EXPECT_TRUE(prt_find_misfits(label, 0, -1, {filled(name, "Ludwig Ott")}, {name}).empty());
}

// On a disc of 117 mm, with the text centred that far below its top
static double missing_on_disc_mm(double y_mm, ElementRecord text, int shape = shape_ring)
{
    Document disc = doc_new_on_format(single_sheet(117, 117, DMPAPER_A4), 1);
    disc.format.shape_code = static_cast<int16_t>(shape);
    disc.format.inner_diameter = shape == shape_ring ? 41 : 0;
    const int width = geo_get_element_size({disc, geo_unit_view(disc)}, text).cx;
    text.move_to({(rounded(mm_to_units(117)) - width) / 2, rounded(mm_to_units(y_mm))});
    ElementRecord designed = text;
    designed.text = designed.text.substr(0, 1);
    const auto misfits = prt_find_misfits(disc, 0, -1, {text}, {designed});
    EXPECT_EQ(prt_find_misfits(disc, 0, -1, {text}, {text}).size(), misfits.size()) << "also where the user laid it";
    return misfits.empty() ? 0 : misfits[0].missing_mm;
}

TEST(Misfits, AreAlsoWhatARoundEdgeCutsOff)
{
    ElementRecord title = text_at(0, 0, long_name);  // 43 mm: the disc is as wide from 4.1 mm below its top on
    for (const int shape : {shape_round, shape_ring, shape_round_in_square}) {
        EXPECT_EQ(missing_on_disc_mm(5, title, shape), 0);
        EXPECT_NEAR(missing_on_disc_mm(1, title, shape), 2, 1);
    }
    EXPECT_EQ(missing_on_disc_mm(1, title, shape_rectangle), 0);
    title.color = RGB(255, 255, 255);
    EXPECT_NEAR(missing_on_disc_mm(1, title), 2, 1);
    title.set_state(state_may_leave_label, true);
    EXPECT_EQ(missing_on_disc_mm(1, title), 0);
    EXPECT_EQ(missing_on_disc_mm(0.2, text_at(0, 0, "www.www")), 0) << "only corners of its box lie outside";
}

TEST(Misfits, AreAlsoWhatTheHoleOfADiscCutsOff)
{
    const ElementRecord title = text_at(0, 0, long_name);  // begins 1 mm beside the hole
    EXPECT_EQ(missing_on_disc_mm(34, title), 0);
    EXPECT_NEAR(missing_on_disc_mm(37, title), 2, 1);
    EXPECT_NEAR(missing_on_disc_mm(57, title), 20, 1);
    EXPECT_EQ(missing_on_disc_mm(57, title, shape_round), 0);
}

TEST(Misfits, AreLettersInTheRoomThatIsCutAway)
{
    Document label = doc_new_on_format(sheet_of_65(), 1);
    const auto has_misfit = [&](double x_mm) {
        const ElementRecord name = field_at(x_mm, "NAME");
        return !prt_find_misfits(label, 0, -1, {filled(name, "Schmidt")}, {name}).empty();
    };
    EXPECT_TRUE(has_misfit(30));
    EXPECT_FALSE(has_misfit(20));
    label.format.surface_margin_x = 16;  // 8 mm on each side
    EXPECT_TRUE(has_misfit(30 + 8));
    EXPECT_FALSE(has_misfit(20 + 8));
}

TEST(Misfits, LaterNumbersOfASeriesAreMeasuredEachByItself)
{
    SheetFormat format = sheet_of_65();
    format.columns = format.rows = 2;
    Document document = doc_new_on_format(format, 1);
    ElementRecord number = text_at(35.2, 1, "98");
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.source = "98", number.series_count = 6, number.series_step = 1, number.link_number = 1;
    document.elements() = {number};
    ser_spread_series(document, 0);
    const SheetPages pages = prt_document_pages(document, "");
    std::string found;
    for (int page = 0; page < pages.count; ++page)
        for (const Misfit& misfit : pages.compose(page).misfits)
            found += std::to_string(page) + ":" + std::to_string(misfit.label) + " " + misfit.element + " ";
    EXPECT_EQ(found, "0:2 100 0:3 101 1:0 102 1:1 103 ");

    LabelRun stored;  // one after the other from the file of the sheet
    stored.format = format, stored.copies = {1, 1, 1, 1};
    stored.front = [&](int label) { return prt_run_design(document, "", document.labels[label].elements, label); };
    found.clear();
    for (const Misfit& misfit : prt_run_pages(stored).compose(0).misfits)
        found += misfit.element + " ";
    EXPECT_EQ(found, "100 101 ");
}

TEST(Misfits, WhoCancelsTheSearchForThemIsTold)
{
    Answers user;
    SheetPages pages = prt_document_pages(numbered_sheet(sheet_of_65(), "n"), "");
    pages.count = 9;
    pages.compose = [compose = pages.compose](int) {
        if (HWND window = FindWindowA("#32770", ui_string(txt::bitte_warten).c_str()))
            SendMessageA(window, WM_COMMAND, MAKEWPARAM(IDCANCEL, BN_CLICKED), 0);
        else
            Sleep(150);  // until it is there
        return compose(0);
    };
    EXPECT_FALSE(prt_may_print(nullptr, pages, {}));
    EXPECT_EQ(user.last(), ui_string(txt::druck_vorher_abgebrochen));
}

TEST(Misfits, TheUserIsAskedOnceBeforeThePrint)
{
    Answers user;
    const ElementRecord name = field_at(20, "NAME");
    LabelRun run;
    run.format = sheet_of_65();
    run.copies = {1, 3, 1};
    run.front = [&](int label) {
        RunDesign design = {doc_new_on_format(run.format, 1)};
        design.document.labels.resize(1);
        design.designed = design.document;
        design.designed.labels[0].elements = {name};
        design.document.labels[0].elements = {filled(name, label == 1 ? long_name : "Ott")};
        design.name = "Datensatz " + std::to_string(label);
        return design;
    };
    const SheetPages pages = prt_run_pages(run);
    user.buttons = {IDCANCEL};
    EXPECT_FALSE(prt_may_print(nullptr, pages, {}));
    ASSERT_EQ(user.told.size(), 1u);
    EXPECT_TRUE(
        user.last().starts_with("3 von 5 Aufklebern passen nicht ganz. Lange Texte brauchen kleinere Schrift oder "
                                "Platz darunter:\nDatensatz 1: „Müller"))
        << user.last();
    EXPECT_TRUE(prt_may_print(nullptr, pages, {.labels = {true, false, false, false, true}}));  // those are left out
    EXPECT_EQ(user.told.size(), 1u);
}

// The Enter that was meant for the print dialog is often pressed twice.
TEST(Misfits, ArePrintedOnlyByWhoAgrees)
{
    UiScript user({[](HWND) { return post_key(VK_RETURN), true; }, press_button(IDOK)});
    EXPECT_FALSE(prt_prints_anyway(nullptr, "Ott ragt 1 mm über den Rand"));
    EXPECT_TRUE(prt_prints_anyway(nullptr, "Ott ragt 1 mm über den Rand"));
}

TEST(Misfits, StandApartInTheLineOfThePreview)
{
    PaperSide side = {{numbered_sheet(sheet_of_65(), "n")}};
    side.misfits = {{.label = 0, .element = "Ott", .missing_mm = 1},
                    {.label = 4, .element = "Ida", .missing_mm = 2},
                    {.label = 4, .element = "Kunigunde", .missing_mm = 321},
                    {.label = 4, .element = "ORT", .lack = Lack::column}};
    EXPECT_EQ(prt_misfit_text(side),
              "2 von 65 Aufklebern passen nicht ganz. Lange Texte brauchen kleinere Schrift oder Platz darunter: Seite "
              "1, Nr. 5: „Kunigunde“ passt nicht auf den Aufkleber; Seite "
              "1, Nr. 5: „Ida“ ragt 2 mm über den Rand; Seite 1, Nr. 1: „Ott“ "
              "ragt 1 mm über den Rand; Diese Felder gibt es in der Datenbank nicht mehr, sie bleiben leer: ORT");
}

TEST(Misfits, LostPicturesAreNamedOnce)
{
    Answers user;
    Document document = numbered_sheet(sheet_of_65(), "n");
    ElementRecord picture;
    picture.kind = ElementKind::picture, picture.source = "c:\\fotos\\logo.png";
    for (LabelPosition& label : document.labels)
        label.elements.push_back(picture);
    EXPECT_TRUE(prt_may_print(nullptr, prt_document_pages(document, ""), {}));
    EXPECT_EQ(
        user.last(),
        "Diese Dateien fehlen oder sind beschädigt:\nc:\\fotos\\logo.png\n\nTrotzdem drucken?\n„Nein“ sucht nach den "
        "Dateien.");
}

// A server that did not answer while the label was opened
TEST(Misfits, LostPicturesArePrintedOnceTheyAreInTheirFolderAgain)
{
    Answers user;
    const TestFolder server;
    const KeptEngines engines;
    g_element_engines.load_picture = [](const std::string& path) { return load_picture_file(path).dib; };
    Document document = numbered_sheet(sheet_of_65(), "n");
    ElementRecord picture;
    picture.kind = ElementKind::picture, picture.source = server / "logo.bmp";
    document.labels[0].elements = {picture};
    const SheetPages pages = prt_document_pages(document, "");

    ASSERT_TRUE(write_file(picture.source, std::string_view("damaged")));
    user.buttons = {IDNO, IDCANCEL};
    EXPECT_FALSE(prt_may_print(nullptr, pages, {}));
    EXPECT_EQ(user.told.size(), 2u) << "it cannot be read";

    ASSERT_TRUE(save_picture_file(picture.source, DibDraft(2, 2, 24).finish(), PictureKind::bmp, 24) ==
                PictureError::none);
    EXPECT_TRUE(prt_may_print(nullptr, pages, {}));
    EXPECT_EQ(user.told.size(), 2u);
    EXPECT_TRUE(pages.compose(0).sheets[0].labels[0].elements[0].bitmap);
}
