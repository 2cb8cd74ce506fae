#include "doc/label_file.h"

#include <gtest/gtest.h>

#include "doc/document_operations.h"
#include "doc/element_file.h"
#include "doc/open_document.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "program.h"
#include "program_folder.h"
#include "sample_document.h"
#include "support/files.h"

static LabelFile read_back(const Document& document, const SaveOptions& options = {})
{
    return doc_parse_label_file(doc_build_label_file(document, options), "test.ds", {options.single_label});
}

static void expect_equal(const Document& read, Document written)
{
    written.format.zoom_command = read.format.zoom_command;  // follow the display
    written.format.max_zoom = read.format.max_zoom;
    ASSERT_EQ(read.labels.size(), written.labels.size());
    for (size_t label = 0; label < read.labels.size(); ++label) {
        const Elements &now = read.labels[label].elements, &before = written.labels[label].elements;
        ASSERT_EQ(now.size(), before.size()) << "label " << label;
        for (size_t i = 0; i < now.size(); ++i)
            EXPECT_TRUE(now[i] == before[i]) << "kind " << static_cast<int>(before[i].kind);
    }
    EXPECT_TRUE(read.format == written.format);
    EXPECT_TRUE(read.description == written.description);
    EXPECT_TRUE(read.database == written.database);
    EXPECT_TRUE(read.background == written.background);
    EXPECT_TRUE(read == written);
    EXPECT_EQ(doc_build_label_file(read, {}), doc_build_label_file(written, {}));
}

TEST(LabelFile, KeepsEveryFieldOfEveryKind)
{
    const TestFolder folder;
    const LabelFile read = read_back(sample_document());
    EXPECT_TRUE(read);
    EXPECT_TRUE(read.whole);
    expect_equal(read.document, sample_document());
}

TEST(LabelFile, KeepsWhatSlantedPicturesShow)
{
    ElementRecord round;
    round.kind = ElementKind::picture;
    round.left = 30, round.top = 40, round.angle = 30;
    round.source = "Foto.jpg";
    round.size_kept = 1, round.box_width = 300, round.box_height = 200;
    round.pic_width = 250, round.pic_height = 90, round.crop = {10, 20, 500, 180};
    round.set_style(style_cropped, true);
    ElementRecord outlined = round;
    round.cut_shape = 2;
    outlined.points.set({{-100, 0}, {4096, 50}, {2000, 4200}, {-100, 0}});
    outlined.set_input_name("Ansicht");
    Document written = sample_document();
    for (const ElementRecord& picture : {round, outlined})
        written.labels[0].elements.push_back(picture);
    expect_equal(read_back(written).document, written);
}

TEST(LabelFile, KeepsBannersBackgroundsAndWorkAreaColours)
{
    const TestFolder folder;
    Document d = sample_document();
    d.format.code = banner_code;
    d.format.group = 0;
    d.format.category = category_banner;
    d.format.hide_sheet_panel = true;
    d.format.surface_margin_x = d.format.surface_margin_y = 0;
    d.banner_kind = 2, d.banner_pages = 3;
    d.zoom_percent = 999;
    for (const LabelBackground& background :
         {LabelBackground{}, LabelBackground{LabelBackground::colour, 0x123456, 0x123456, 0, "", true, {}},
          LabelBackground{LabelBackground::picture, 0, 0, 0, "C:\\Holz.bmp", true, {}, 90, true}}) {
        d.background = background;
        d.work_area_picture = {0x654321, "", {}};
        expect_equal(read_back(d).document, d);
        d.work_area_picture = {0xFFFFFF, "a.bm", {}};  // a length of 4 would announce a colour
        EXPECT_EQ(read_back(d).document.work_area_picture.file, ".\\a.bm");
    }
}

TEST(LabelFile, TheLargestWorkSurfaceComesBack)
{
    const TestFolder folder;
    Document d = sample_document();
    d.format.surface_margin_x = 8500;  // mm; its dialog takes what places of elements can tell
    const LabelFile read = read_back(d);
    EXPECT_TRUE(read);
    EXPECT_EQ(read.document.labels[0].elements.size(), d.labels[0].elements.size());
}

TEST(LabelFile, SingleLabelComesBackAsTheFirst)
{
    const TestFolder folder;
    Document d = sample_document();
    d.current_label = 4;
    for (const bool has_work_area : {false, true}) {
        d.labels[4].work_area_in_force = has_work_area;
        const LabelFile read = read_back(d, {true});
        ASSERT_TRUE(read && read.whole);
        EXPECT_EQ(read.document.labels[0].elements, d.labels[4].elements);
        EXPECT_EQ(read.document.work_area(), d.work_area());
        EXPECT_TRUE(read.document.labels[4].elements.empty());
    }
}

TEST(LabelFile, TheFirstLabelDoesNotGetTheWorkAreaOfTheOneThatWasEdited)
{
    const TestFolder folder;
    Document d = sample_document();
    d.current_label = 4;
    d.labels[0].work_area_kind = d.labels[4].work_area_kind = 1;
    d.labels[0].work_area_in_force = false, d.labels[4].work_area_in_force = true;
    EXPECT_FALSE(read_back(d).document.work_area());
}

TEST(LabelFile, SingleLabelTakesItsOwnPartsAlong)
{
    const TestFolder folder;
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    Document d = doc_new_on_format(*fmt_find_by_code("Cb", 1), 1);  // two discs with two strips each
    ASSERT_EQ(d.parts.size(), 4u);
    for (size_t part = 0; part < 4; ++part) {
        d.parts[part] = {sample_element(ElementKind::text)};
        d.parts[part][0].text = std::to_string(part);
    }
    d.labels[0].elements = d.labels[1].elements = {sample_element(ElementKind::text)};
    d.current_label = 1;
    const std::vector<Elements> parts = read_back(d, {true}).document.parts;
    EXPECT_EQ(parts[0].at(0).text, "3");  // as narrow as that
    EXPECT_EQ(parts[1].at(0).text, "2");
    EXPECT_TRUE(parts[2].empty() && parts[3].empty());

    doc_open(d, "");
    for (const auto& [part, strip] : {std::pair(0, "0"), {3, "3"}, {1, "0"}}) {  // what goes with the part shown
        doc_switch_part(part);
        EXPECT_EQ(read_back(g_open.document, {true}).document.parts[0].at(0).text, strip) << part;
    }
    doc_open({}, "");
}

TEST(LabelFile, PartialReadingIsNotWhole)
{
    const TestFolder folder;
    const Bytes bytes = doc_build_label_file(sample_document(), {});
    LabelFileOptions first_label;
    first_label.most_labels = 1;
    const LabelFile preview = doc_parse_label_file(bytes, "test.ds", first_label);
    EXPECT_TRUE(preview);
    EXPECT_FALSE(preview.whole);
    EXPECT_FALSE(doc_parse_label_file(bytes, "test.ds1", {true}).whole);  // other labels would be lost

    LabelFileOptions impatient;
    impatient.go_on = [](int done, int) { return done < 3; };
    EXPECT_EQ(doc_parse_label_file(bytes, "test.ds", impatient).error, LoadError::cancelled);
}

TEST(LabelFile, MultiPartLabelKeepsItsParts)
{
    const TestFolder folder;
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    Document d = doc_new_on_format(*fmt_find_by_code("CN", 1), 1);
    ASSERT_EQ(d.parts.size(), 2u);
    d.parts = {{sample_element(ElementKind::text)}, {sample_element(ElementKind::shape)}};
    d.current_part = 1;
    for (const bool single : {false, true})
        EXPECT_EQ(read_back(d, {single}).document.parts[1].size(), 1u) << single;

    d.parts[0].resize(max_part_elements + 1, sample_element(ElementKind::text));
    const LabelFile read = read_back(d);
    EXPECT_EQ(read.document.parts[0].size(), max_part_elements);
    EXPECT_EQ(read.document.parts[1].size(), 1u);
    EXPECT_FALSE(read.whole);
}

// ---- Damaged files

static void expect_usable(const Document& d)
{
    ASSERT_FALSE(d.labels.empty());
    ASSERT_LE(d.labels.size(), max_label_positions);
    ASSERT_LE(d.work_area_count, max_work_areas);
    ASSERT_LE(d.help_lines.size(), max_help_lines);
    ASSERT_TRUE(d.orientation == 1 || d.orientation % 90 == 0);
    for (const LabelPosition& label : d.labels) {
        ASSERT_LE(label.elements.size(), max_elements / d.labels.size());
        ASSERT_TRUE(label.work_area_kind >= 0 && label.work_area_kind < max_work_areas);
        for (const ElementRecord& e : label.elements) {
            ASSERT_LE(e.text.size(), max_text_length);
            ASSERT_TRUE(e.partner >= 0 && e.partner < static_cast<int>(label.elements.size()));
            ASSERT_EQ(e.has_state(state_char_colors), static_cast<bool>(e.char_colors));
            ASSERT_TRUE(!e.is_plain_text() || std::max(std::abs(e.font_height), std::abs(e.font_width)) <= 6000)
                << "fills the memory when drawn";
        }
    }
}

static Bytes short_label_file()  // with every kind of record
{
    Document d = sample_document();
    d.format.code = banner_code;
    shorten(d.labels[0].elements);
    return doc_build_label_file(d, {});
}

TEST(DamagedLabelFile, CutAnywhereIsNeverTakenForWhole)
{
    const Bytes bytes = short_label_file();
    EXPECT_TRUE(doc_parse_label_file(bytes, "test.ds", {}).whole);
    for (size_t size = 0; size < bytes.size(); ++size) {
        const LabelFile read = doc_parse_label_file(std::span(bytes).first(size), "test.ds", {});
        ASSERT_FALSE(read.whole) << size;
        expect_usable(read.document);
    }
}

TEST(DamagedLabelFile, WrongNumbersAnywhereDoNoHarm)
{
    const Bytes bytes = short_label_file();
    for (size_t i = 0; i + 2 <= bytes.size(); ++i)
        for (const int value : {0, 0x7FFF, 0xFFFF}) {
            Bytes damaged = bytes;
            damaged[i] = static_cast<uint8_t>(value), damaged[i + 1] = static_cast<uint8_t>(value >> 8);
            expect_usable(doc_parse_label_file(damaged, "test.ds", {}).document);
            if (HasFatalFailure())
                FAIL() << "byte " << i << " value " << value;
        }
}

// ---- Files of older programs

struct OldFile {
    int version;
    int header_level;
    int element_layout;  // 0 plain, 1 and 2 with arc, 3 with style, 4 with group
};

static void put_old_element(ByteWriter& f, const OldFile& old, int kind)
{
    const bool is_line = kind == 8;
    for (const int word : {kind, 10, 20, 110, 40, is_line ? 3 : 700, is_line ? 10 : 0, is_line ? 20 : -40, 1})
        f.i16(static_cast<int16_t>(word));
    for (const int word : {is_line ? 60 : 1, is_line ? 25 : 0, 90, 0, is_line ? 0 : 2, 0, old.element_layout})
        f.i16(static_cast<int16_t>(word));
    const float arc = is_line ? 0 : 0.5f;
    switch (old.element_layout) {
    case 0:
        break;
    case 1:
        f.f32(arc), f.u16(15);
        break;
    case 2:
        f.f32(arc), f.u16(15), f.zeros(6);
        break;
    default:
        f.f32(arc);
        if (arc == 0)
            f.u16(0);
        else
            f.u16(15), f.u16(300), f.u16(0);
        f.u32(0x111111), f.u16(state_locked), f.zeros(4), f.u16(sub_kind_second_text), f.u16(0);
        f.u32(0x222222), f.u32(7), f.zeros(4), f.u32(0x333333), f.zeros(8);
        if (old.element_layout >= 4)
            f.u16(1), f.u16(2), f.u16(3);
    }
    f.u32(0x0000FF);
    f.u16(1), f.u16(100), f.u16(20);
    f.counted_text("Arial");
    if (is_line) {
        f.u16(0);
    } else {
        f.counted_text("Hallo");
        if (old.version >= 19 && old.element_layout >= 3)
            f.counted_text("zweiter");
    }
}

static Bytes old_label_file(const OldFile& old, bool with_format)
{
    ByteWriter f;
    f.u16(static_cast<uint16_t>(old.version)), f.u16(1), f.u16(100), f.u16(static_cast<uint16_t>(old.header_level));
    if (old.header_level >= 1)
        f.u16(2);
    if (old.header_level >= 2)
        f.u16(1), f.u16(1), f.u16(5), f.u16(6), f.u16(70), f.u16(80), f.u16(0);
    if (old.header_level >= 3)
        f.u16(1), f.u16(0), f.u16(1);
    if (old.header_level >= 4)
        f.i16(-1), f.u16(0), f.i16(-1), f.u16(0);
    if (old.header_level >= 5)
        f.u16(1), f.u16(0), f.u32(255), f.f32(10), f.f32(20), f.f32(30), f.u16(1), f.zeros(4), f.zeros(4);
    f.u16(0);
    f.u16(0);
    f.u16(4), f.u32(0xEEEEEE);
    if (with_format) {
        f.text("**@1"), f.f32(4), f.f32(6), f.zeros(12);
        f.counted_text("alt");
        for (const float mm : {210.f, 297.f, 10.f, 10.f})
            f.f32(mm);
        f.u16(1), f.u16(2);
        for (const float mm : {90.f, 60.f, 90.f, 60.f})
            f.f32(mm);
        f.u16(0);
    }
    f.u16(2);
    put_old_element(f, old, 9);
    put_old_element(f, old, 8);
    if (with_format)
        f.u16(0);
    return f.take();
}

TEST(OldLabelFile, EveryVersionIsReadAndKeptByTheNewOne)
{
    const TestFolder folder;
    for (const OldFile& old : {OldFile{2, 0, 0}, OldFile{3, 0, 1}, OldFile{5, 0, 2}, OldFile{16, 1, 2},
                               OldFile{17, 3, 3}, OldFile{18, 4, 3}, OldFile{19, 5, 4}, OldFile{20, 5, 4}}) {
        SCOPED_TRACE(old.version);
        const LabelFile read = doc_parse_label_file(old_label_file(old, true), "alt.lab", {});
        ASSERT_TRUE(read && read.whole);
        const Document& d = read.document;
        ASSERT_EQ(d.labels.size(), 2u);
        ASSERT_EQ(d.labels[0].elements.size(), 2u);
        const ElementRecord &text = d.labels[0].elements[0], &line = d.labels[0].elements[1];
        EXPECT_EQ(text.text, "Hallo");
        EXPECT_EQ(text.text2, old.version >= 19 ? "zweiter" : "");
        EXPECT_EQ(text.arc_amount, old.element_layout ? 0.5f : 0);
        EXPECT_EQ(text.ref_a, old.element_layout ? 15 : 0);
        EXPECT_EQ(text.color2, old.version <= 17 ? 0x0000FFu : 0x222222u);
        EXPECT_EQ(line.left, 9);  // half the pen beside its ends
        EXPECT_EQ(line.bottom, 26);
        if (old.header_level >= 5) {  // once measured from the label, not from the surface round it
            EXPECT_EQ(d.help_lines[0].position, old.version < 20 ? 13 : 10);
        }
        expect_equal(read_back(d).document, d);
    }
}

TEST(OldLabelFile, ImportsWithoutFormatGetBusinessCards)
{
    const TestFolder folder;
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const Bytes bytes = old_label_file({4, 0, 1}, false);
    const LabelFile vit = doc_parse_label_file(bytes, "KARTE.VIT", {});
    ASSERT_TRUE(vit);
    EXPECT_EQ(vit.document.format.code, "iv");
    EXPECT_EQ(vit.document.labels.back().elements.size(), 2u);  // the card on every position
    const LabelFile vms = doc_parse_label_file(bytes, "karten.vms", {});
    EXPECT_EQ(vms.document.labels[0].elements.size(), 2u);
    EXPECT_TRUE(vms.document.labels[1].elements.empty());
}

TEST(OldLabelFile, ImportsDoNotTakeTheNameOfAnotherLabel)
{
    const TestFolder folder;
    const Answers answers;
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    ASSERT_TRUE(write_file(folder / "Karte.vit", old_label_file({4, 0, 1}, false)));
    ASSERT_TRUE(doc_load_file(folder / "Karte.vit"));
    EXPECT_EQ(g_open.path, folder / "Karte.LAB");
    ASSERT_TRUE(write_file(folder / "Karte.LAB", std::string_view("ein anderes")));
    ASSERT_TRUE(doc_load_file(folder / "Karte.vit"));
    EXPECT_EQ(g_open.path, "");
    doc_open({}, "");
}

TEST(OldLabelFile, SaysWhatItCannotRead)
{
    const TestFolder folder;
    Document d = sample_document();
    Bytes bytes = doc_build_label_file(d, {});
    bytes[0] = 21;
    EXPECT_EQ(doc_parse_label_file(bytes, "neu.ds", {}).error, LoadError::unknown_version);
    d.format.code = "??";
    EXPECT_EQ(read_back(d).error, LoadError::unknown_format);
    EXPECT_EQ(doc_read_label_file(folder / "fehlt.ds").error, LoadError::missing);
}

TEST(ElementFile, SeriesWithoutTextBecomesText)
{
    ElementRecord series = sample_element(ElementKind::running_number);
    series.sub_kind = sub_kind_number_as_text;  // has the bit of a second text
    series.text.clear();
    series.text2 = "Ende";
    ByteWriter out;
    doc_write_element(out, series);
    ByteReader in(out.result());
    const auto read = doc_parse_element(in);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->kind, ElementKind::text);
    EXPECT_EQ(read->text2, "Ende");
    EXPECT_EQ(in.left(), 0u);
}
