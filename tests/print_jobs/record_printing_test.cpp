#include "print_jobs/record_printing.h"

#include <gtest/gtest.h>

#include "barcode/barcode_element.h"
#include "barcode/barcode_request.h"
#include "barcode/series.h"
#include "database/data_source.h"
#include "doc/banner.h"
#include "doc/label_file.h"
#include "element_engines.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "kits/tables/tables.h"
#include "print/page_check.h"
#include "print/paper_panel.h"
#include "print/print_queue.h"
#include "print/sample_sheet.h"
#include "program.h"
#include "support/files.h"
#include "support/gdi.h"
#include "ui.h"
#include "ui/dialog_parts.h"

// A table of names, and a label that shows the name above a running number
struct RecordPrinting : testing::Test {
    RecordPrinting()
    {
        const std::string path = folder / "namen.dbf";
        EXPECT_TRUE(dbf_createDB(path, std::vector<DbFieldEntry>{{"NAME", 'C', 60}}));
        for (int record = 1; record <= 5; ++record)
            EXPECT_TRUE(dbf_put_record(path, record, std::vector<std::string>{word + "R" + std::to_string(record)}));
        label.database.path = path;
        label.format.columns = label.format.rows = 2;
        label.labels.resize(4);

        ElementRecord name = text_at(2, 2, "NAME");
        name.kind = ElementKind::db_field;
        ElementRecord number = text_at(2, 10, "1");
        number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
        number.source = "1", number.series_count = 100, number.series_step = 1;
        label.labels[0].elements = {name, number};
        label.labels[3].elements = {text_at(2, 2, word + "Rest")};  // of the sheet, not of the label
    }

    TestFolder folder;
    Answers user;
    std::string word = unique_word();
    Document label = doc_new_on_format(sheet_of_65(), 1);
};

static std::string words_of(const PrintedPage& page, const std::string& word)
{
    std::string text;
    for (const PrintedWord& printed : page.words)
        text += (printed.text.starts_with(word) ? printed.text.substr(word.size()) : printed.text) + " ";
    return text;
}

TEST_F(RecordPrinting, PrintsSomeSheetsAloneThenAll)
{
    constexpr int id_part = 200, id_first = 500, id_count = 501, id_left = 300;
    const std::vector<ChosenRecord> records = {{.record = 2, .copies = 3}, {.record = 9}, {.record = 5}, {.record = 1}};
    std::vector<PrintedPage> part;
    user.questions = {Answer::no};  // what is printed already is not left out
    UiScript script({[](HWND dialog) { return press(dialog, id_part), true; },
                     [&](HWND dialog) {
                         if (!GetDlgItem(dialog, id_first))
                             return false;
                         EXPECT_EQ(ui_get_text(dialog, id_left), "noch 5");
                         ui_set_text(dialog, id_first, "2");
                         ui_set_text(dialog, id_count, "1");
                         SendMessageA(dialog, WM_COMMAND, IDOK, 0);
                         part = printed_pages(word);
                         EXPECT_EQ(ui_get_text(dialog, id_left), "noch 4");
                         press(dialog, IDCANCEL);
                         return true;
                     },
                     [](HWND dialog) {
                         if (!GetDlgItem(dialog, id_part))
                             return false;
                         press(dialog, IDOK);
                         return true;
                     }});
    prt_show_db_print_dialog(nullptr, {label, dbf_get_rows(label.database.path), records});
    EXPECT_TRUE(script.finished());
    const auto all = printed_pages(word);
    ASSERT_EQ(part.size(), 1u);
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(words_of(all[0], word), "R2 R2 1 2 R2 R5 3 4 ");
    EXPECT_EQ(words_of(all[1], word), "R1 5 ");
    EXPECT_EQ(words_of(part[0], word), "R1 5 ");
}

TEST_F(RecordPrinting, EachRecordGetsABannerOfItsOwn)
{
    Document banner = fmt_make_banner({BannerDirection::across, 2, false}, {0, 0});
    banner.database = label.database;
    banner.labels[0].elements = label.labels[0].elements;
    const std::vector<ChosenRecord> records = {{.record = 2}, {.record = 5}};
    UiScript script({press_button(IDOK)});
    prt_show_db_print_dialog(nullptr, {banner, dbf_get_rows(banner.database.path), records});
    std::string words;
    for (const PrintedPage& page : printed_pages(word, 20))
        words += words_of(page, word) + "| ";
    EXPECT_EQ(words, "R2 1 | | R5 2 | | ");
}

static std::string texts_of(const SheetPages& pages, int element)
{
    std::string texts;
    for (int page = 0; page < pages.count; ++page)
        for (const Document& sheet : pages.compose(page).sheets)
            for (const LabelPosition& label : sheet.labels)
                if (element < static_cast<int>(label.elements.size()))
                    texts += label.elements[element].text + " ";
    return texts;
}

TEST_F(RecordPrinting, NumbersGoFromTheFirstRecordToTheLast)
{
    const std::vector<ChosenRecord> records = {{.record = 1, .copies = 3}, {.record = 2, .copies = 3}};
    Elements& first = label.labels[0].elements;
    first[1].series_count = 3;  // as many labels as another sheet had
    ser_spread_series(label, 1);
    label.labels[2].elements.insert(label.labels[2].elements.begin(), first[0]);
    label.parts.resize(1);
    for (const auto& [open_label, open_part] : {std::pair(0, -1), {0, 0}, {2, -1}}) {
        label.current_label = open_label, label.current_part = open_part;
        const auto run = prt_run_of_records(nullptr, {label, dbf_get_rows(label.database.path), records});
        ASSERT_TRUE(run);
        EXPECT_EQ(texts_of(prt_run_pages(*run), 1), "1 2 3 4 5 6 ") << open_label << ", " << open_part;
    }
}

TEST_F(RecordPrinting, TellsWhenTheSheetWasDesignedLabelByLabel)
{
    const std::vector<ChosenRecord> records = {{.record = 1, .copies = 5}};
    const Elements design = label.labels[0].elements;
    const auto coloured = [&](COLORREF color) {
        Elements elements = design;
        elements[0].color = color;
        return elements;
    };
    const Elements red = coloured(RGB(255, 0, 0)), blue = coloured(RGB(0, 0, 255)), green = coloured(RGB(0, 99, 0));
    const struct {
        const char* sheet;
        std::vector<Elements> others;
        std::string told;
    } cases[] = {{"empty", {{}, {}, {}}, ""},
                 {"copies", {design, design, design}, ""},
                 {"copies without the field, which came later", {{design[1]}, {design[1]}, {design[1]}}, ""},
                 {"older copies", {red, red, red}, ""},
                 {"the rest of a trial", {{}, red, {}}, ""},
                 {"a colour for each", {red, green, blue}, "2 3 4 "},
                 {"two colours", {design, red, red}, "3 4 "}};
    for (const auto& [sheet, others, told] : cases) {
        std::ranges::transform(others, label.labels.begin() + 1,
                               [](const Elements& one) { return LabelPosition{one}; });
        const auto run = prt_run_of_records(nullptr, {label, dbf_get_rows(label.database.path), records});
        ASSERT_TRUE(run);
        const SheetPages pages = prt_run_pages(*run);
        ASSERT_EQ(pages.count, 2);
        for (const int page : {0, 1}) {
            std::string found;
            for (const Misfit& misfit : pages.compose(page).misfits)
                found += misfit.lack == Lack::label ? std::to_string(misfit.label + 1) + " " : "";
            EXPECT_EQ(found, told) << sheet;
        }
        user.told.clear();
        prt_may_print(nullptr, pages, {});
        EXPECT_EQ(user.told.size(), told.empty() ? 0u : 1u) << sheet;
    }
}

TEST_F(RecordPrinting, TellsWhatWasTypedInPlaceOfAField)
{
    const KeptEngines engines;
    g_element_engines.barcode_text = bc_readable_text;
    const std::string path = folder / "praxis.dbf";
    const std::vector<DbFieldEntry> fields = {{"NAME", 'C', 20}, {"PATNR", 'C', 20}, {"ORT", 'C', 20}, {"NR", 'C', 2}};
    ASSERT_TRUE(dbf_createDB(path, fields));
    for (const std::vector<std::string>& patient : std::vector<std::vector<std::string>>{
             {"Ott", "0010231", "Ulm", "1"}, {"Ida", "0010244", "Ulm", "2"}, {"Jo", "0010402", "Bonn", "3"}})
        ASSERT_TRUE(dbf_append_record(path, patient));
    label.database = {};
    label.database.path = path;
    label.labels[0].elements.emplace_back();
    const auto is_told = [&](const ElementRecord& typed, const std::vector<ChosenRecord>& records) {
        label.labels[0].elements.back() = typed;
        const auto run = prt_run_of_records(nullptr, {label, dbf_get_rows(path), records});
        user.told.clear();
        prt_may_print(nullptr, prt_run_pages(*run), {});
        return !user.told.empty() && user.last().find(":\n" + doc_summary(typed) + "\n") != std::string::npos;
    };
    const auto barcode = [](const char* text) {
        return *bc_build_element(bc_request_for_code(Symbology::code128, text));
    };
    const auto text = [](const char* letters) { return text_at(2, 18, letters); };
    const std::vector<ChosenRecord> first = {{.record = 1}}, two = {{.record = 1}, {.record = 2}};
    for (const char* typed :
         {"|PATNR", "Bitte immer mitbringen, auch zum Labor: |PatNr!", "patnr", "0010231", "0010402"}) {
        EXPECT_TRUE(is_told(barcode(typed), two)) << typed;
        EXPECT_FALSE(is_told(text(typed), two)) << typed << ": the user prints it so";
        doc_accepted_texts.clear();
        EXPECT_TRUE(is_told(text(typed), two)) << typed;
        doc_accepted_texts.clear();
    }
    EXPECT_TRUE(is_told(barcode("Name"), two));
    doc_accepted_texts.clear();
    for (const char* typed : {"Name", "Bonn", "1", "001", "NAME 1", "Mo|Nrw"})  // the first is beside its field
        EXPECT_FALSE(is_told(text(typed), two)) << typed;
    EXPECT_FALSE(is_told(barcode("0010231"), first)) << "its own";
}

TEST_F(RecordPrinting, NamesDifferentValuesWithOneBarcode)
{
    const std::string path = folder / "halle.dbf";
    for (const auto& [column, told] : {std::pair("CODE39", "2: 12A, 1: 12a, "), {"CODE128", ""}, {"POS", ""}}) {
        ASSERT_TRUE(dbf_createDB(path, std::vector<DbFieldEntry>{{column, 'C', 20}}));
        for (const char* value : {"12a", "12A", "12b", "12b", "", "7"})
            ASSERT_TRUE(dbf_append_record(path, std::vector<std::string>{value}));
        label.database = {};
        label.database.path = path;
        dbs_read_fields(label.database);
        label.labels[0].elements[0].text = std::string("|") + column;
        std::string found;
        const std::vector<ChosenRecord> records = {{.record = 2}, {.record = 3}, {.record = 5}};
        const auto run = prt_run_of_records(nullptr, {label, dbf_get_rows(path), records});
        for (const Misfit& misfit : run->left_out)
            found += misfit.owner.substr(10, 1) + ": " + misfit.element + ", ";
        EXPECT_EQ(found, told);
    }
}

TEST_F(RecordPrinting, ALargeNumberStaysInTheMiddleBesideSmallTextsAndNamesOfAnyLength)
{
    Elements& first = label.labels[0].elements;
    label.format.label_width = 210, label.format.label_height = 148, label.format.columns = 1;
    first[1].set_letter_height(-1042), first[1].move_to({0, 50});
    ASSERT_TRUE(geo_centre_horizontally(label, 1));
    const ElementRecord name = text_at(0, 0, word + "R1");  // ends where the first number begins
    first[0].move_to({first[1].left - width_of(geo_get_element_box({label, geo_unit_view(label)}, name)), 200});
    first.push_back(text_at(10, 330, "Dorflauf"));
    const std::vector<ChosenRecord> records = {{.record = 1, .copies = 9}, {.record = 2, .copies = 91}};
    const auto run = prt_run_of_records(nullptr, {label, dbf_get_rows(label.database.path), records});
    ASSERT_TRUE(run);
    const SheetPages pages = prt_run_pages(*run);
    for (const int page : {0, 4, 49}) {
        const PaperSide side = pages.compose(page);
        const Document& sheet = side.sheets.at(0);
        const View units = geo_unit_view(sheet);
        const ElementRecord& number = sheet.labels[1].elements.at(1);
        const RECT box = geo_get_element_box({sheet, units}, number);
        EXPECT_NEAR(box.left + box.right, units.label_width_px, 4) << number.text;
    }
}

TEST_F(RecordPrinting, FieldsOnTheBackShowTheRecordOfTheFront)
{
    label.format.code = own_format_code, label.format.name = "Namen";  // known without a list of formats
    label.format.category = category_own, label.format.group = format_group_own;
    Document back = label;
    back.labels[0].elements[0].text = "|NAME";
    back.labels[0].elements[1].series_count = 1;  // as many labels as its own file has
    const std::string file = folder / "hinten.ds1";
    ASSERT_TRUE(write_file(file, doc_build_label_file(back, {.single_label = true})));
    const std::string back_side = folder / "hinten.ds1";
    const std::vector<ChosenRecord> records = {{.record = 2, .back = back_side}, {.record = 5, .back = back_side}};
    const auto rows = dbf_get_rows(label.database.path);
    const auto run = prt_run_of_records(nullptr, {label, rows, records});
    ASSERT_TRUE(run) << user.last();
    const std::string both = word + "R2 " + word + "R5 ";
    EXPECT_EQ(texts_of(prt_run_pages(*run), 0), both + both);
    EXPECT_EQ(texts_of(prt_run_pages(*run), 1), "1 2 1 2 ");

    back.labels[0].elements[0].text = "|STADT";
    label.labels[0].elements[0].text = "|ORT";
    ASSERT_TRUE(write_file(file, doc_build_label_file(back, {.single_label = true})));
    const auto without_field = prt_run_of_records(nullptr, {label, rows, records});
    ASSERT_TRUE(without_field);
    user.buttons = {IDCANCEL};
    EXPECT_FALSE(prt_may_print(nullptr, prt_run_pages(*without_field), {}));
    ASSERT_EQ(user.told.size(), 1u);
    EXPECT_TRUE(user.last().ends_with("\nORT\nSTADT\n\nTrotzdem drucken?")) << user.last();

    label.database.path = folder / "andere.dbf";
    EXPECT_FALSE(prt_run_of_records(nullptr, {label, rows, records}));
    EXPECT_TRUE(user.last().ends_with("hinten.ds1"));
}

TEST_F(RecordPrinting, NamesRecordsWithoutBarcode)
{
    const std::string path = folder / "waren.dbf";
    ASSERT_TRUE(dbf_createDB(path, std::vector<DbFieldEntry>{{"CODE39", 'C', 20}}));
    for (const char* code : {"K1", "K_2", "", "K4", "K\xE4se"})
        ASSERT_TRUE(dbf_append_record(path, std::vector<std::string>{code}));
    label.database = {};
    label.database.path = path;
    dbs_read_fields(label.database);
    const auto named = [&](const std::string& back) {
        std::vector<ChosenRecord> records;
        for (const int record : {5, 1, 2, 3})
            records.push_back({.record = record, .back = back});
        std::string found;
        const SheetPages pages = prt_run_pages(*prt_run_of_records(nullptr, {label, dbf_get_rows(path), records}));
        for (int page = 0; page < pages.count; ++page)
            for (const Misfit& misfit : pages.compose(page).misfits)
                found += misfit.lack == Lack::barcode ? misfit.owner + ": " + misfit.element + ", " : "";
        return found;
    };
    const std::string both = "Datensatz 5 der Tabelle: Käse, Datensatz 2 der Tabelle: K_2, ";
    EXPECT_EQ(named({}), both);

    const ElementRecord code = label.labels[0].elements[0];
    label.labels[0].elements.clear();
    label.parts.push_back({code});
    EXPECT_EQ(named({}), both) << "on an extra label of the sheet";
    label.parts.clear();
    EXPECT_EQ(named({}), "");

    label.format.code = own_format_code, label.format.name = "Waren";  // known without a list of formats
    label.format.category = category_own, label.format.group = format_group_own;
    Document back = label;
    back.labels[0].elements = {code};
    ASSERT_TRUE(write_file(folder / "hinten.ds1", doc_build_label_file(back, {.single_label = true})));
    EXPECT_EQ(named(folder / "hinten.ds1"), both) << "on the back";
}

TEST_F(RecordPrinting, OneQuestionNamesTheLostPicturesOfBothSides)
{
    const std::string path = folder / "tiere.dbf";
    ASSERT_TRUE(dbf_createDB(path, std::vector<DbFieldEntry>{{"BILD", 'C', 60}, {"BILD2", 'C', 60}}));
    for (const char* animal : {"Hund", "Katze"})
        ASSERT_TRUE(dbf_append_record(
            path, std::vector<std::string>{std::string(animal) + ".bmp", std::string(animal) + "2.bmp"}));
    label.format.code = own_format_code, label.format.name = "Tiere";  // known without a list of formats
    label.format.category = category_own, label.format.group = format_group_own;
    label.database.path = path;
    dbs_read_fields(label.database);
    ElementRecord& picture = label.labels[0].elements[0];
    picture.text = "|BILD2", picture.db_table = 1;
    ASSERT_TRUE(write_file(folder / "hinten.ds1", doc_build_label_file(label, {.single_label = true})));
    picture.text = "|BILD", picture.db_table = 0;

    const std::vector<ChosenRecord> records = {{.record = 1, .back = folder / "hinten.ds1"}, {.record = 2}};
    const auto run = prt_run_of_records(nullptr, {label, dbf_get_rows(path), records});
    ASSERT_TRUE(run);
    EXPECT_TRUE(prt_may_print(nullptr, prt_run_pages(*run), {}));
    ASSERT_EQ(user.told.size(), 1u);
    for (const char* file : {"Hund.bmp", "Katze.bmp", "Hund2.bmp"})
        EXPECT_NE(user.last().find(file), std::string::npos) << file;
    EXPECT_EQ(user.last().find("Katze2.bmp"), std::string::npos) << "that record has no back";
}

TEST_F(RecordPrinting, PrintsWhatTheUserChoseAlthoughTheTableHasChanged)
{
    const auto seen = dbf_get_rows(label.database.path);
    ASSERT_TRUE(dbf_delete_record(label.database.path, 1));
    UiScript script({[](HWND dialog) {
        EXPECT_TRUE(ui_get_text(dialog, 1110).ends_with(" mit: 1")) << "not with the number of the record";
        return press(dialog, IDOK), true;
    }});
    prt_show_db_print_dialog(nullptr, {label, seen, std::vector<ChosenRecord>{{.record = 2}}});
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_EQ(words_of(pages[0], word), "R2 1 ");
}

TEST_F(RecordPrinting, TellsWhichRecordsWereCorrectedSinceTheyWereChosen)
{
    const auto seen = dbf_get_rows(label.database.path);
    ASSERT_TRUE(dbf_put_field(label.database.path, 2, 0, "Neu"));
    user.buttons = {IDCANCEL};
    UiScript script(
        {press_button(IDOK), [&](HWND dialog) { return user.buttons.empty() && (press(dialog, IDCANCEL), true); }});
    EXPECT_FALSE(prt_show_db_print_dialog(nullptr, {label, seen, std::vector<ChosenRecord>{{1}, {2}}}));
    EXPECT_NE(user.last().find("\n2 " + word + "R2\n"), std::string::npos) << user.last();
    EXPECT_EQ(user.last().find("R1"), std::string::npos);
}

TEST_F(RecordPrinting, FieldsOnTheExtraLabelsOfASheetGetASheetForEachRecord)
{
    std::swap(label.labels[0].elements[0], label.parts.emplace_back(1)[0]);
    const std::vector<ChosenRecord> records = {{.record = 2, .copies = 2}, {.record = 3}};
    const auto run = prt_run_of_records(nullptr, {label, dbf_get_rows(label.database.path), records});
    ASSERT_TRUE(run);
    const SheetPages pages = prt_run_pages(*run);
    EXPECT_EQ(laid_out(pages), "1 2 . . | 3 . . . ");
    EXPECT_EQ(pages.compose(0).sheets.at(0).parts.at(0).at(0).text, word + "R2");
    EXPECT_EQ(pages.compose(1).sheets.at(0).parts.at(0).at(0).text, word + "R3");
}

TEST_F(RecordPrinting, StripsOfAnotherDiscAreNotPrintedWithTheRecords)
{
    label.format.code = "uI", label.format.columns = 1;
    label.labels.resize(2);
    label.parts.resize(12);
    label.parts[1] = label.parts[8] = {text_at(2, 2, "Film")};
    const std::vector<ChosenRecord> records = {{.record = 1}};
    const auto run = prt_run_of_records(nullptr, {label, dbf_get_rows(label.database.path), records});
    ASSERT_TRUE(run);
    const Document sheet = prt_run_pages(*run).compose(0).sheets.at(0);
    EXPECT_FALSE(sheet.parts.at(1).empty());
    EXPECT_TRUE(sheet.parts.at(8).empty());

    label.parts[1].clear();
    label.parts[8] = label.labels[1].elements = {label.labels[0].elements[0]};  // a disc with its strip
    const std::vector<ChosenRecord> both = {{.record = 1}, {.record = 2}};
    const auto without_strips = prt_run_of_records(nullptr, {label, dbf_get_rows(label.database.path), both});
    ASSERT_TRUE(without_strips);
    const SheetPages pages = prt_run_pages(*without_strips);
    EXPECT_EQ(pages.count, 1);
    EXPECT_TRUE(pages.compose(0).sheets.at(0).parts.at(8).empty());
}

// The address is printed where the user said that the envelopes lie, and the next ones go in the same way.
TEST_F(RecordPrinting, EnvelopesGoInAsTheUserChose)
{
    constexpr int id_turn = 123, id_middle = 129, id_paper_from_printer = 336;
    label.format = single_sheet(162, 114, DMPAPER_ENV_C6);
    label.format.group = format_group_envelope;
    label.labels.resize(1);
    const std::vector<ChosenRecord> records = {{.record = 1}, {.record = 2}};
    const auto print = [&](std::initializer_list<int> buttons) {
        UiScript script({[&](HWND dialog) {
            ui_set_checked(dialog, id_paper_from_printer, true);  // sheets on which an envelope leaves room beside it
            press(dialog, id_paper_from_printer);
            for (const int button : buttons)
                press(dialog, button);
            press(dialog, IDOK);
            return true;
        }});
        prt_show_db_print_dialog(nullptr, {label, dbf_get_rows(label.database.path), records});
        EXPECT_TRUE(script.finished());
        return printed_pages(word);
    };
    for (const auto& pages : {print({id_turn, id_middle}), print({})}) {
        ASSERT_EQ(pages.size(), 2u);
        const PrintedWord* name = pages[1].find(word + "R2");
        ASSERT_TRUE(name);
        constexpr double right_edge = (210 + 114) / 2.0, letter_height = 3.5;
        EXPECT_NEAR(name->left, right_edge - 2 - letter_height, 0.5);
        EXPECT_NEAR(name->top, 2, 0.5);
    }
    paper_panel_keep(label.format, {});
}
