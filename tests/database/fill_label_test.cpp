#include "database/fill_label.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>

#include "barcode/barcode_size.h"
#include "database/field_layout.h"
#include "doc/complete_elements.h"
#include "doc/named_files.h"
#include "element_engines.h"
#include "formats/format_lookup.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/orientation.h"
#include "geometry/resizing.h"
#include "geometry/seen_place.h"
#include "kits/imaging/picture_file.h"
#include "print/misfits.h"
#include "program.h"
#include "render/element_engines.h"
#include "support/files.h"

// A label of 85 x 54 mm with one field, whose table has this field and one record.
class FilledField : public testing::Test {
protected:
    const ElementRecord& fill(const std::string& name, const std::string& value,
                              const std::vector<std::string>& other_values = {})
    {
        label_.format.label_width = 85, label_.format.label_height = 54;
        label_.database.path = folder_ / "Waren.dbf";
        label_.database.fields = {{name}};
        label_.elements() = {design_};
        std::ranges::copy(others_, std::back_inserter(label_.elements()));
        TableRows table = {{name}, {{value}}};
        for (const std::string& other : other_values)
            table.records.push_back({other});
        const int records = static_cast<int>(table.records.size());
        EXPECT_TRUE(dbs_fill_label_from_record(label_, table, 1));
        EXPECT_FALSE(dbs_fill_label_from_record(label_, table, records + 1));
        return label_.elements()[0];
    }
    static ElementRecord field()
    {
        ElementRecord element;
        element.kind = ElementKind::db_field;
        element.left = element.top = 100;
        element.face_name = "Arial", element.font_height = -50;
        element.text = "|NAME";
        return element;
    }

    TestFolder folder_;
    Answers answers_;
    Document label_;
    ElementRecord design_ = field();
    Elements others_ = {};  // on the same label
};

TEST_F(FilledField, HoldsTheTextOfTheRecordAndRemembersItsDesign)
{
    const ElementRecord& filled = fill("NAME", "Bäcker");
    EXPECT_EQ(filled.kind, ElementKind::db_field);
    EXPECT_EQ(filled.text, "Bäcker");
    EXPECT_EQ(filled.prefix, "|NAME");
}

TEST_F(FilledField, BecomesTheBarcodeThatItsNameTells)
{
    const struct {
        const char *name, *value, *symbology, *data;  // no symbology: stays a text
    } cases[] = {
        {"EAN13", "400638133393", "EAN 13", "4006381333931"},
        {"EAN-13 Dose", "4006381333931", "EAN 13", "4006381333931"},
        {"EAN13_2", "4 006381 333931", "EAN 13", "4006381333931"},
        {"EAN13", "12345678901", nullptr, "12345678901"},
        {"EAN13", "96385074", "EAN 8", "96385074"},
        {"EAN13", "96385075", nullptr, "96385075"},
        {"EAN13", "1234567890123", nullptr, "1234567890123"},
        {"EAN13", "4006381333931", "EAN 13", "4006381333931"},
        {"EAN8", "96385074", "EAN 8", "96385074"},
        {"EAN8", "1234567", "EAN 8", "12345670"},
        {"CODE25", "123", "CODE 2/5", "0123"},
        {"CODE39", "K1023", "CODE 39", "K1023"},  // read as it stands in the table
        {"CODE39", "k1023", "CODE 39", "K1023"},  // it has capitals only
        {"CODE39", "k_1023", nullptr, "k_1023"},
        {"CODABAR", "A37859B", "CODABAR", "A37859B"},
        {"CODABAR", "", nullptr, ""},
        {"ean13", "123456789012", nullptr, "123456789012"},
        {"CODE128", "12345678", "CODE 128", "\x89,BXnO"},  // digits in pairs
    };
    for (const auto& [name, value, symbology, data] : cases) {
        const ElementRecord& filled = fill(name, value);
        EXPECT_EQ(filled.kind, symbology ? ElementKind::barcode : ElementKind::db_field) << name << " " << value;
        EXPECT_EQ(filled.text, symbology ? symbology : data) << name << " " << value;
        EXPECT_EQ(filled.source, symbology ? data : "") << name << " " << value;
    }
}

TEST_F(FilledField, TheColumnTellsWhetherANumberHasItsCheckDigit)
{
    const struct {
        const char* value;
        std::vector<std::string> others;
        const char* data;  // none: named before printing
    } cases[] = {
        {"614141000036", {"", "4006381333931"}, "0614141000036"},
        {"12345678905", {"4006381333931"}, "0012345678905"},
        {"614141000037", {"4006381333931"}, nullptr},
        {"404934072247", {"4006381333931"}, nullptr},  // rather 4049340722476 than a number with 04 in front
        {"404934072247", {"036000291452", "123456789012"}, "0404934072247"},
        {"200000000002",
         {"4006381333931", "200000000001", "200000000003"},
         "2000000000022"},  // numbers of a shop's own
        {"200000000002", {"4006381333931"}, nullptr},
        {"614141000036", {"400638133393", "978316148410"}, "6141410000366"},
        {"614141000036", {"036000291452", "123456789012"}, "0614141000036"},
        {"614141000036", {}, nullptr},
        {"614141000036", {"400638133393"}, nullptr},
    };
    for (const auto& [value, others, data] : cases) {
        const ElementRecord& filled = fill("EAN13", value, others);
        EXPECT_EQ(filled.source, data ? data : "") << value << " beside " << testing::PrintToString(others);
        EXPECT_EQ(filled.kind, data ? ElementKind::barcode : ElementKind::db_field);
    }
}

TEST_F(FilledField, ABarcodeIsAsLowAsItsFieldWasMade)
{
    design_.box_width = 10, design_.box_height = 500;
    const SIZE usual = {fill("EAN13", "4006381333931").box_width, label_.elements()[0].box_height};
    design_.box_height = 40;
    const ElementRecord& low = fill("EAN13", "4006381333931");
    EXPECT_LT(usual.cy, 500);
    EXPECT_EQ(low.box_height, 40);
    EXPECT_EQ(low.box_width, usual.cx);  // its bars stay as wide
}

// The frame is that of the longest number; the bars of all others are as wide.
TEST_F(FilledField, ABarcodeGrowsWithItsField)
{
    const auto fill_code = [&](const char* value) {
        const ElementRecord& code = fill("CODE128", value);
        return SIZE{code.box_width, code.box_height};
    };
    design_.text = "|CODE128";
    label_.format.label_width = 85, label_.format.label_height = 54;
    label_.database.fields = {{"CODE128"}};
    const SIZE natural_short = (design_.box_height = 500, fill_code("WX12")), natural_long = fill_code("WX1234AB");
    design_.box_width = natural_long.cx, design_.box_height = natural_long.cy;
    design_.set_usual_width(natural_long.cx), design_.size_kept = 1;
    const Scene scene = {label_, geo_unit_view(label_)};

    geo_set_seen_size(scene, design_, {natural_long.cx * 1.5, 60});
    EXPECT_EQ(fill_code("WX1234AB").cx, design_.box_width);
    EXPECT_EQ(fill_code("WX1234AB").cy, 60);
    EXPECT_NEAR(fill_code("WX12").cx, natural_short.cx * 1.5, 1);

    geo_scale_element(scene, design_, 0.3, {0, 0});  // onto a small label
    const SIZE small = fill_code("WX1234AB");
    EXPECT_LT(small.cx, natural_long.cx);
    EXPECT_FALSE(bc_has_narrow_bars(label_.elements()[0]));
    EXPECT_NEAR(small.cy, 18, 1);
    geo_scale_element(scene, design_, 1.4, {0, 0});  // onto a large one
    EXPECT_NEAR(fill_code("WX1234AB").cx, small.cx * 1.4, 1);
}

TEST_F(FilledField, APdf417CodeHasItsSizeOnAnyLabel)
{
    const ElementRecord before = fill("PDF417", "Saatgut 17");
    geo_scale_element({label_, geo_unit_view(label_)}, design_, 0.5, {0, 0});
    const ElementRecord& after = fill("PDF417", "Saatgut 17");
    EXPECT_GT(after.box_width, 0);
    EXPECT_EQ(after.box_width, before.box_width);
    EXPECT_EQ(after.box_height, before.box_height);
}

TEST_F(FilledField, LinesOfAValueStandBelowEachOtherAsInTheirCell)
{
    const auto shown = [&] {
        std::string texts;
        for (const ElementRecord& line : label_.elements())
            texts += line.text + "/";
        return texts;
    };
    fill("NAME", "Huber\r\nUlm\n");
    EXPECT_EQ(shown(), "Huber/Ulm/");
    EXPECT_GT(label_.elements()[1].top, 110);
    design_.angle = 90;
    fill("NAME", "Huber\r\nUlm");
    EXPECT_GT(label_.elements()[1].left, 110);
    EXPECT_EQ(label_.elements()[1].top, 100);
    design_.angle = 0, design_.top = 190;
    fill("NAME", "Huber\r\nUlm");
    EXPECT_EQ(shown(), "Huber/Ulm/") << "the second one beyond the edge, which is told before printing";

    design_.top = 100;
    const std::string wide = "Donaudampfschifffahrtsgesellschaft Oberdonau in Ulm";
    fill("NAME", "III\r\n" + wide + "\r\n2017");
    EXPECT_EQ(shown(), "III/" + wide + "/2017/");

    constexpr int right_end_kept = 2;
    design_.left = 260, design_.ref_a = right_end_kept;
    fill("NAME", "Huber\r\nLangenneufnach am Berg");
    EXPECT_EQ(shown(), "Huber/Langenneufnach am Berg/") << "it grows to the left, where it has room";

    design_ = field();
    ElementRecord number = field();
    number.kind = ElementKind::text, number.text = "Nr. 17", number.left = 180, number.top = 118;
    others_ = {number};
    fill("NAME", "Huber\r\nLangenneufnach am Berg");
    EXPECT_EQ(shown(), "Huber/Nr. 17/Langenneufnach am Berg/");
    fill("NAME", "Jo\r\nLangenneufnach");
    EXPECT_EQ(shown(), "Jo/Nr. 17/Langenneufnach/");
}

TEST_F(FilledField, TextsThatTheEdgeWouldCutOffBreakWhereThereIsRoom)
{
    const std::string title = "Karte des Oberamts Langenneufnach mit den Grenzen von 1806",
                      two_lines = "Karte des Oberamts Langenneufnach",
                      chemist = "Donaudampfschifffahrtsgesellschaftskapitän im Ruhestand";
    const auto field_at = [](int left, int top, int angle = 0) {
        ElementRecord element = field();
        element.left = left, element.top = top, element.angle = static_cast<int16_t>(angle);
        return element;
    };
    ElementRecord right = field_at(250, 100), centred = field_at(150, 100), bent = field_at(100, 100),
                  text = field_at(100, 130), beside = field_at(205, 100);
    constexpr int right_end_kept = 2;
    right.ref_a = right_end_kept;
    centred.set_state(state_centred, true);
    bent.arc_amount = 90;
    text.kind = beside.kind = ElementKind::text, text.text = beside.text = "Nr. 17";
    const struct {
        const char* what;
        ElementRecord design;
        Elements others;
        std::string value, shown;
    } cases[] = {
        {"fits", field_at(5, 100), {}, "Karte des Oberamts", "Karte des Oberamts"},
        {"to the edge", field_at(100, 100), {}, title, "Karte des Oberamts/Langenneufnach mit den/Grenzen von 1806"},
        {"lines of its own",
         field_at(100, 100),
         {},
         "Nr. 3\r\n" + title,
         "Nr. 3/Karte des Oberamts/Langenneufnach mit den/Grenzen von 1806"},
        {"right end kept", right, {}, title, "Karte des Oberamts Langenneufnach mit/den Grenzen von 1806"},
        {"centred", centred, {}, title, "Karte des Oberamts Langenneufnach/mit den Grenzen von 1806"},
        {"turned", field_at(100, 190, 90), {}, title, "Karte des Oberamts/Langenneufnach mit/den Grenzen von 1806"},
        {"before its neighbour",
         field_at(100, 100),
         {beside},
         title,
         "Karte des/Oberamts Langenneufnach/mit den Grenzen von 1806"},
        {"text below begins in the second line", field_at(100, 100), {text}, two_lines, two_lines},
        {"no room below", field_at(100, 180), {}, title, title},
        {"a long word", field_at(100, 100), {}, chemist, chemist},
        {"a double name",
         field_at(100, 100),
         {},
         "Maximiliane-Alexandra-Öhringen-Waldburg",
         "Maximiliane-Alexandra-/Öhringen-Waldburg"},
        {"a number", field_at(100, 100), {}, "Langenneufnach 0171-2345678", "Langenneufnach/0171-2345678"},
        {"an address", field_at(100, 100), {}, "Oberamt www.langen-neufnach.de", "Oberamt/www.langen-neufnach.de"},
        {"arc", bent, {}, title, title},
    };
    for (const auto& [what, design, others, value, shown] : cases) {
        design_ = design, others_ = others;
        std::string lines = fill("NAME", value).text;
        for (size_t i = 1 + others.size(); i < label_.elements().size(); ++i)
            lines += "/" + label_.elements()[i].text;
        EXPECT_EQ(lines, shown) << what;
        for (size_t i = 0; i < label_.elements().size() && lines != value; ++i)
            EXPECT_EQ(prt_find_missing(label_, label_.elements(), {}, i), 0) << what;
    }
}

TEST_F(FilledField, DoesNotCareAboutTheWorkAreaInForce)
{
    for (const auto& [name, value] : {std::pair("NAME", "Huber\r\nUlm"), std::pair("CODE39", "K1023456")}) {
        label_.labels[0].work_area_in_force = false;
        fill(name, value);
        const Elements expected = label_.elements();
        label_.set_work_area({0, 10, 10, 60, 30});
        fill(name, value);
        EXPECT_TRUE(label_.elements() == expected) << name;
        EXPECT_TRUE(label_.work_area());
    }
}

TEST_F(FilledField, KeepsTheCornerWhereItsTextWouldStart)
{
    const struct {
        int angle;
        bool extends_left, extends_up;
    } cases[] = {{0, false, false}, {90, false, true}, {180, true, true}, {270, true, false}};
    ASSERT_EQ(save_picture_file(folder_ / "Laub.bmp", DibDraft(40, 20, 24).finish(), PictureKind::bmp, 24),
              PictureError::none);
    for (const char* name : {"EAN8", "PDF417", "BILD"})
        for (const auto& [angle, extends_left, extends_up] : cases) {
            design_.angle = static_cast<int16_t>(angle);
            const ElementRecord& filled = fill(name, name[0] == 'B' ? "C:\\weg\\Laub.bmp" : "1234567");
            const View view = geo_unit_view(label_);
            const RECT box = geo_get_element_box({label_, view}, filled);
            EXPECT_NE(filled.kind, ElementKind::db_field) << name;
            EXPECT_NEAR(extends_left ? box.right : box.left, 100, 1) << name << " " << angle;
            EXPECT_NEAR(extends_up ? box.bottom : box.top, 100, 1) << name << " " << angle;
            EXPECT_EQ(box.right - box.left > box.bottom - box.top, angle % 180 == 0) << name << " " << angle;
        }
}

// So it can be seen, selected and aligned while the label is designed.
TEST_F(FilledField, ArticleNumbersHaveTheirRoomInTheDesign)
{
    for (const auto& [name, value] : {std::pair("EAN13", "400638133393"), std::pair("EAN8", "1234567")}) {
        const ElementRecord filled = fill(name, value);
        const View view = geo_unit_view(label_);
        const SIZE shown = geo_get_element_size({label_, view}, filled),
                   designed = geo_get_element_size({label_, view}, design_);
        EXPECT_EQ(designed.cx, shown.cx) << name;
        EXPECT_EQ(designed.cy, shown.cy) << name;
    }
}

TEST_F(FilledField, AsksOnceForPicturesOfAFolderThatIsGone)
{
    static int times_asked = 0;
    run_folder_dialog = [](HWND, const std::string&, const std::string&) -> std::optional<std::string> {
        times_asked++;
        return std::nullopt;
    };
    const std::vector<std::string> pictures = {"X:\\Fotos\\1.bmp", "X:\\Fotos\\2.bmp", "3.bmp", "4.bmp"};
    for (const std::string& picture : pictures) {
        const ElementRecord& filled = fill("BILD", picture);
        EXPECT_FALSE(filled.bitmap);
        EXPECT_EQ(filled.text, "");
    }
    EXPECT_EQ(times_asked, 0) << "it would come in the middle of printing";
    FileFinder search;
    for (const std::string& picture : pictures)
        dbs_fill_field(label_, design_, picture, search);
    EXPECT_EQ(times_asked, 2) << "once for those without a folder";
}

TEST_F(FilledField, TellsOnceThatAPictureIsDamagedAndShowsItWhenItIsMended)
{
    const std::string picture = folder_ / "Foto.bmp";
    ASSERT_TRUE(write_file(picture, "no picture"));
    for (int record = 0; record < 2; ++record)
        EXPECT_FALSE(fill("BILD", picture).bitmap);
    EXPECT_EQ(answers_.told.size(), 1u);
    ASSERT_EQ(save_picture_file(picture, DibDraft(20, 10, 24).finish(), PictureKind::bmp, 24), PictureError::none);
    EXPECT_TRUE(fill("BILD", picture).bitmap);
}

TEST_F(FilledField, ShowsAPictureAsSoonAsAnotherProgramHasReleasedIt)
{
    const std::string picture = folder_ / "Foto.bmp";
    ASSERT_EQ(save_picture_file(picture, DibDraft(20, 10, 24).finish(), PictureKind::bmp, 24), PictureError::none);
    const HANDLE held = CreateFileA(picture.c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr);
    EXPECT_FALSE(fill("BILD", picture).bitmap);
    CloseHandle(held);
    EXPECT_TRUE(fill("BILD", picture).bitmap);
}

// Thousands of records may show the same one.
TEST_F(FilledField, DecodesADamagedPictureNoMoreUntilItsFileChanges)
{
    const std::string picture = folder_ / "Foto.bmp";
    ASSERT_EQ(save_picture_file(picture, DibDraft(20, 10, 24).finish(), PictureKind::bmp, 24), PictureError::none);
    const Bytes whole = *read_file(picture);
    Bytes damaged(whole.size());
    damaged[0] = 'B', damaged[1] = 'M';
    const auto write = [&picture](const Bytes& bytes, DWORD day) {
        ASSERT_TRUE(write_file(picture, bytes));
        const FILETIME time = {0, 0x01D00000 + day};
        const UniqueHandle file(CreateFileA(picture.c_str(), GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
        SetFileTime(file.get(), nullptr, nullptr, &time);
    };
    write(damaged, 1);
    for (int record = 0; record < 2; ++record)
        EXPECT_FALSE(fill("BILD", picture).bitmap);
    write(whole, 1);
    EXPECT_FALSE(fill("BILD", picture).bitmap) << "was read again";
    write(whole, 2);
    EXPECT_TRUE(fill("BILD", picture).bitmap);
}

TEST_F(FilledField, GivesALostPictureItsSizeWhenItIsFoundOnTheOrdinaryLabel)
{
    const KeptEngines engines;
    start_element_engines();
    const std::string picture = folder_ / "Foto.bmp";
    fill("BILD", picture);
    dbs_make_ordinary(label_);
    ASSERT_EQ(save_picture_file(picture, DibDraft(2000, 1000, 24).finish(), PictureKind::bmp, 24), PictureError::none);
    doc_complete_lost(label_);
    const ElementRecord found = label_.elements()[0], &there = fill("BILD", picture);
    EXPECT_GT(there.box_width, 900);
    EXPECT_EQ(found.box_width, there.box_width);
    EXPECT_EQ(found.box_height, there.box_height);
}

TEST_F(FilledField, PairsThatAreCentredStayBesideEachOtherOnTheOrdinaryLabel)
{
    label_.format.label_width = 85, label_.format.label_height = 54;
    label_.database.fields = {{"PLZ"}, {"ORT"}};
    label_.elements() = {design_, design_};
    label_.elements()[1].db_table = 1;
    ASSERT_TRUE(dbs_pair_fields(label_, {0, 1}) && dbs_align(label_, {0, 1}, field_centred));
    ASSERT_TRUE(dbs_fill_label_from_record(label_, {{"PLZ", "ORT"}, {{"89073", "Ulm"}}}, 1));
    dbs_make_ordinary(label_);
    const Elements shown = label_.elements();
    EXPECT_GT(shown[1].left, shown[0].left + 10);
    EXPECT_TRUE(geo_settled_sheet(label_).elements() == shown) << "as it is printed";
}
