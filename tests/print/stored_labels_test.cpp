#include <windows.h>
#include <commctrl.h>
#include <gtest/gtest.h>

#include "barcode/series.h"
#include "doc/banner.h"
#include "doc/complete_elements.h"
#include "element_engines.h"
#include "files/label_documents.h"
#include "files/text_replacement.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "formats/label_places.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "kits/imaging/dib.h"
#include "kits/imaging/picture_file.h"
#include "picture/picture_loading.h"
#include "print/job_print_dialog.h"
#include "print/page_check.h"
#include "print/printer.h"
#include "print/run_files.h"
#include "print_jobs/back_side_dialog.h"
#include "print_queue.h"
#include "program.h"
#include "program_folder.h"
#include "sample_sheet.h"
#include "strings_main.h"
#include "support/text.h"
#include "text/arc_text.h"
#include "ui.h"
#include "ui/dialog_parts.h"

struct StoredLabels : testing::Test {
    void add_file(const std::string& name, const Document& document)
    {
        write_label_file(folder / name, document);
        prt_add_file_labels(labels, folder / name, designs++);
    }
    std::string pages(const ReplacedText& replacement = {})
    {
        const auto run = prt_run_of_labels(nullptr, labels, replacement);
        return run ? laid_out(prt_run_pages(*run)) : "";
    }

    TestFolder folder;
    Answers user;
    std::vector<JobLabel> labels;
    int designs = 0;
};

TEST_F(StoredLabels, MarkedRowsFillTheSheets)
{
    add_file("a.ds", label_document({"A", "B", "", "C"}));
    add_file("b.ds1", label_document({"Einzel"}));
    labels[0].copies = 0, labels[1].copies = 5, labels[2].copies = 0;
    EXPECT_EQ(pages(), "B B B B B Einzel ");
    labels[3].copies = 2;
    EXPECT_EQ(pages(), "B B B B B Einzel | Einzel . . . . . ");
    EXPECT_EQ(pages({"Einzel", "Neu"}), "B B B B B Neu | Neu . . . . . ");
    EXPECT_EQ(pages({"Ein", "Neu"}), "B B B B B Einzel | Einzel . . . . . ");
    EXPECT_TRUE(user.last().starts_with(fill_in(txt::text_steht_nirgends, {"Ein"}))) << user.last();
}

TEST_F(StoredLabels, TextsAreReplacedOnBothSides)
{
    add_file("a.ds1", label_document({"Ende 2027"}));
    write_label_file(folder / "b.ds1", label_document({"Ende 2027"}));
    labels[0].back = folder / "b.ds1";
    EXPECT_EQ(pages({"Ende 2027", "Ende 2028"}), "Ende 2028 . . . . . | back Ende 2028 . . . . . ");
}

TEST_F(StoredLabels, TextsKeepTheirMiddleHoweverTheirLettersAreReplaced)
{
    constexpr const char* longer = "Château Rebenhof-Löwenstein";
    Document design = label_document({"Weingut"});
    ElementRecord& title = design.elements()[0];
    title.face_name = "Arial", title.font_height = -50;
    title.arc_amount = 1, title.arc_radius = title.arc_extra = 400;
    text_set_arc_middle(title, 90);
    ElementRecord line = title;
    line.arc_amount = 0, line.angle = 0;
    design.elements().push_back(line);
    ASSERT_TRUE(geo_centre_horizontally(design, 1));
    add_file("a.ds1", design);

    const auto run = prt_run_of_labels(nullptr, labels, {"Weingut", longer});
    file_replace_everywhere(design, {"Weingut", longer});
    for (const Document& label : {run->front(0)->document, design}) {
        EXPECT_EQ(label.elements()[0].text, longer);
        EXPECT_NEAR(text_arc_middle(label.elements()[0]), 90, 0.5);
        const View units = geo_unit_view(label);
        const RECT box = geo_get_exact_box({label, units}, label.elements()[1]);
        EXPECT_NEAR(box.left + box.right, units.label_width_px, 3);
    }
}

// A back that stands alone on its sheet is for all.
TEST_F(StoredLabels, EachLabelOfASheetHasTheBackInItsPlace)
{
    add_file("a.ds", label_document({"Meier", "Huber", "", "Schmid"}));
    const auto backs = [&](const std::vector<std::string>& texts) {
        write_label_file(folder / "b.ds", label_document(texts));
        for (JobLabel& label : labels)
            label.back = folder / "b.ds";
        return pages();
    };
    EXPECT_EQ(backs({"1", "2", "3", "4"}), "Meier Huber Schmid . . . | back 1 2 4 . . . ");
    EXPECT_EQ(backs({"", "Logo"}), "Meier Huber Schmid . . . | back Logo Logo Logo . . . ");
}

TEST_F(StoredLabels, NumbersOnTheBackGoOnWithThoseOfTheFront)
{
    const auto numbered = [](int first, int count) {
        Document document = label_document({});
        ElementRecord& number = document.labels[0].elements.emplace_back();
        number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
        number.source = number.text = std::to_string(first);
        number.series_count = count, number.series_step = 1, number.link_number = 1;
        return document;
    };
    Document sheet = numbered(1, 8), back_sheet = numbered(101, 8);
    ser_spread_series(sheet, 0);
    ser_spread_series(back_sheet, 0);
    write_label_file(folder / "hinten.ds", back_sheet);
    write_label_file(folder / "hinten.ds1", numbered(101, 1));  // as many as its own file has
    write_label_file(folder / "vorn.ds", sheet);
    write_label_file(folder / "vorn.ds1", numbered(1, 8));
    for (const char* front : {"vorn.ds", "vorn.ds1"})
        for (const char* back : {"hinten.ds", "hinten.ds1"}) {
            labels.clear();
            prt_add_file_labels(labels, folder / front, 0);
            for (JobLabel& label : labels)
                label.back = folder / back;
            labels.front().copies = 2;  // which are alike on both sides
            EXPECT_EQ(pages(), "1 1 2 3 4 5 | back 101 101 102 103 104 105 | 6 7 8 . . . | back 106 107 108 . . . ")
                << front << ", " << back;
        }
}

static Document sheet_with_numbers(int count)
{
    Document sheet = label_document({});
    ElementRecord& number = sheet.labels[0].elements.emplace_back(text_at(2, 20, "1"));
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.source = "1", number.series_count = count, number.series_step = 1;
    number.link_number = 1;
    ser_spread_series(sheet, 0);
    return sheet;
}

// Who has changed the date there saves it, goes on to the next file and prints them together.
TEST_F(StoredLabels, FirstOfASeriesIsMeantForAllAsBeforeTheOpenLabelIsPrinted)
{
    Document sheet = sheet_with_numbers(8);
    for (LabelPosition& label : sheet.labels)
        label.elements.insert(label.elements.begin(), text_at(2, 2, &label == &sheet.labels[0] ? "neu" : "alt"));
    add_file("a.ds", sheet);
    add_file("b.ds1", label_document({"Einzel"}));

    user.questions = {Answer::yes, Answer::cancel, Answer::no};
    EXPECT_EQ(pages(), "neu1 neu2 neu3 neu4 neu5 neu6 | neu7 neu8 Einzel . . . ");
    EXPECT_TRUE(user.last().starts_with("a.ds\n")) << user.last();
    EXPECT_EQ(pages(), "");
    EXPECT_EQ(pages(), "neu1 alt2 alt3 alt4 alt5 alt6 | alt7 alt8 Einzel . . . ");
}

// Only with the last two numbers the names of the first two come again.
TEST_F(StoredLabels, WithNamesOfTheirOwnAreAskedAboutOnlyWhereThoseComeAgain)
{
    Document sheet = sheet_with_numbers(8);
    for (size_t i = 0; i < sheet.labels.size(); ++i)
        sheet.labels[i].elements.push_back(text_at(2, 2, std::string(1, static_cast<char>('A' + i))));
    add_file("a.ds", sheet);
    EXPECT_EQ(pages(), "1A 2B 3C 4D 5E 6F | 7A 8B . . . . ");
    EXPECT_NE(user.last().find("B (Aufkleber Nr. 2)"), std::string::npos) << user.last();
    user.told.clear();
    labels.resize(6);
    EXPECT_EQ(pages(), "1A 2B 3C 4D 5E 6F ");
    EXPECT_TRUE(user.told.empty()) << user.last();
}

// What the user sees of a label is what is printed for it.
TEST_F(StoredLabels, SeriesGoOnAsTheyAreListed)
{
    ElementRecord number;
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.source = number.text = "9", number.series_count = 3, number.series_step = 1;
    Document sheet = label_document({"Titel", "", "", "", "", "Los"});
    sheet.labels[5].elements.push_back(number);
    Document single = label_document({"Nr"});
    single.labels[0].elements.push_back(number);
    add_file("a.ds", sheet);
    add_file("b.ds1", single);

    std::string shown;
    for (const JobLabel& label : labels) {
        for (const std::string& text : label.row.texts)
            shown += text;
        shown += " ";
    }
    EXPECT_EQ(shown, "Titel Los9 Los10 Los11 Nr9 Nr10 Nr11 ");
    EXPECT_EQ(pages(), "Titel Los9 Los10 Los11 Nr9 Nr10 | Nr11 . . . . . ");
}

// Three discs lie on a sheet, and the labels for a case only once.
TEST_F(StoredLabels, DiscsWithACaseLabelEachGetASheetEach)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    Document disc = doc_new_on_format(*fmt_find_by_code("CD", 1), 1);
    const auto add_disc = [&](const std::string& name, const std::vector<std::string>& discs,
                              const std::string& on_case) {
        Document file = disc;
        for (size_t i = 0; i < discs.size(); ++i)
            file.labels[i].elements = {text_at(40, 20, discs[i])};
        if (!on_case.empty())
            file.parts[1] = {text_at(2, 2, on_case)};
        add_file(name, file);
    };
    add_disc("a.ds1", {"A"}, "a");
    add_disc("b.ds1", {"B"}, "b");
    add_disc("c.ds1", {"C"}, "");
    add_disc("d.ds", {"D", "E"}, "d");
    EXPECT_EQ(pages(), "A . . | B C . | D E . ");
    std::string cases;
    const SheetPages sheets = prt_run_pages(*prt_run_of_labels(nullptr, labels));
    for (int page = 0; page < sheets.count; ++page)
        for (const Document& sheet : sheets.compose(page).sheets)
            for (const ElementRecord& text : sheet.parts[1])
                cases += text.text;
    EXPECT_EQ(cases, "abd");
}

// The strips of discs are printed without them, too.
TEST_F(StoredLabels, SheetsWithNothingButStripsAreTaken)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    Document strips = doc_new_on_format(*fmt_find_by_code("Cb", 1), 1);
    int filled = 0;
    for (size_t part = 0; part < strips.parts.size(); ++part)
        if (ovl_label_of_part(strips.format, static_cast<int>(part)) >= 0)
            strips.parts[part] = {text_at(2, 2, "Streifen " + std::to_string(++filled))};
    ASSERT_GT(filled, 0);
    add_file("streifen.ds", strips);
    ASSERT_FALSE(labels.empty());
    EXPECT_EQ(labels[0].row.texts.at(0), "Streifen 1");
    const auto run = prt_run_of_labels(nullptr, labels);
    ASSERT_TRUE(run);
    int printed = 0;
    const SheetPages pages = prt_run_pages(*run);
    EXPECT_EQ(pages.count, 1);
    for (const Document& sheet : pages.compose(0).sheets)
        for (const Elements& part : sheet.parts)
            printed += static_cast<int>(part.size());
    EXPECT_EQ(printed, filled);
}

TEST_F(StoredLabels, FilesThatCannotBePrintedTogetherAreTold)
{
    add_file("a.ds1", label_document({"A"}));
    Document other = label_document({"B"}, "Andere");
    other.format.columns = 1, other.format.rows = 6;
    add_file("b.ds1", other);
    EXPECT_EQ(pages(), "");
    EXPECT_TRUE(user.last().find("b.ds1") != std::string::npos) << user.last();

    labels[1].path = folder / "weg.ds1";
    EXPECT_EQ(pages(), "");
    EXPECT_TRUE(user.last().find("weg.ds1") != std::string::npos) << user.last();

    labels[0].copies = labels[1].copies = 0;
    EXPECT_EQ(pages(), "");
    EXPECT_EQ(user.last(), ui_string(txt::bitte_geben_sie_die_anzahl_der_zu));
}

// Labels are chosen by their places on a sheet, and the print dialog may be open for long.
TEST_F(StoredLabels, StayThoseThatTheUserSawWhenOthersChangeOrDeleteTheirFiles)
{
    add_file("a.ds", label_document({"Rot", "Rosé"}));
    write_label_file(folder / "b.ds1", label_document({"Hinten"}));
    labels.erase(labels.begin());
    labels[0].back = folder / "b.ds1";
    const auto run = prt_run_of_labels(nullptr, labels);
    ASSERT_TRUE(run);

    write_label_file(folder / "a.ds", label_document({"Sekt", "Rot", "Rosé"}));
    DeleteFileA((folder / "b.ds1").c_str());
    EXPECT_EQ(laid_out(prt_run_pages(*run)), "Rosé . . . . . | back Hinten . . . . . ");
    EXPECT_EQ(pages(), "");
    EXPECT_TRUE(user.last().find("\n" + (folder / "a.ds")) != std::string::npos) << user.last();
}

// Whoever knows where they are says it there, once for each folder, and the pictures are on the labels.
TEST_F(StoredLabels, LostPicturesAreLookedForInTheQuestionBeforeThePrint)
{
    Document label = label_document({"A"});
    ElementRecord picture;
    picture.kind = ElementKind::picture;
    for (const char* file : {"X:\\Fotos\\1.bmp", "X:\\Fotos\\2.bmp", "X:\\Logos\\1.bmp"})
        picture.source = file, label.labels[0].elements.push_back(picture);
    add_file("a.ds1", label);
    add_file("b.ds1", label);
    const auto run = prt_run_of_labels(nullptr, labels);
    ASSERT_TRUE(run);
    const SheetPages sheets = prt_run_pages(*run);
    const auto count_pictures = [&] {
        const Document sheet = sheets.compose(0).sheets[0];
        int pictures = 0;
        for (const LabelPosition& one : sheet.labels)
            pictures += static_cast<int>(std::ranges::count_if(one.elements, [](const auto& e) { return !!e.bitmap; }));
        return pictures;
    };
    const KeptEngines engines;
    g_element_engines.load_picture = pic_load_file_dib;
    EXPECT_EQ(count_pictures(), 0);
    EXPECT_TRUE(user.told.empty()) << "previews show it";

    ASSERT_TRUE(CreateDirectoryA((folder / "Neu").c_str(), nullptr));
    for (const char* name : {"Neu\\1.bmp", "Neu\\2.bmp"})
        ASSERT_TRUE(save_picture_file(folder / name, DibDraft(2, 2, 24).finish(), PictureKind::bmp, 24) ==
                    PictureError::none);
    user.buttons = {IDNO, IDYES};
    user.folders = {folder / "Neu"};  // and nothing for the logos
    EXPECT_TRUE(prt_may_print(nullptr, sheets, {}));
    EXPECT_TRUE(user.folders.empty());
    ASSERT_EQ(user.told.size(), 2u);
    EXPECT_NE(user.told[0].find("Fotos\\2.bmp\nX:\\Logos\\1.bmp\n\nTrotzdem drucken?"), std::string::npos)
        << user.told[0];
    EXPECT_EQ(user.told[1].find("Fotos"), std::string::npos) << user.told[1];
    EXPECT_EQ(count_pictures(), 4);

    user.buttons = {IDCANCEL};
    EXPECT_FALSE(prt_may_print(nullptr, sheets, {}));
}

TEST_F(StoredLabels, NamesOfFieldsComeOntoPaperOnlyIfTheUserAgrees)
{
    Document series = label_document({"|Vorname"});
    series.labels[0].elements.push_back(text_at(2, 20, "|PLZ"));
    for (ElementRecord& field : series.labels[0].elements)
        field.kind = ElementKind::db_field;
    add_file("serie.ds1", series);
    add_file("zusatz.ds1", label_document({"Zusatz"}));
    labels[1].back = labels[0].path;
    user.buttons = {IDCANCEL};
    EXPECT_FALSE(prt_may_print(nullptr, prt_run_pages(*prt_run_of_labels(nullptr, labels)), {}));
    EXPECT_EQ(user.last(), ui_string(txt::feldnamen_statt_datensaetzen) + "\nserie.ds1, Nr. 1\nserie.ds1\n\n" +
                               ui_string(txt::trotzdem_drucken));
}

// Own formats of the same labels may lie on other sheets; files keep their measures less exactly than the program.
TEST_F(StoredLabels, LabelsMustLieAtTheSamePlacesOfTheirSheets)
{
    const auto is_printed_with = [&](double SheetFormat::*measure, double difference) {
        Document first = label_document({"A"}), second = first;
        second.format.*measure += difference;
        write_label_file(folder / "a.ds1", first);
        write_label_file(folder / "b.ds1", second);
        std::optional<SheetFormat> format;
        return prt_read_run_files(nullptr, std::vector{folder / "a.ds1", folder / "b.ds1"}, format);
    };
    for (const auto measure : {&SheetFormat::left_offset, &SheetFormat::top_offset, &SheetFormat::pitch_x,
                               &SheetFormat::pitch_y, &SheetFormat::label_width}) {
        EXPECT_FALSE(is_printed_with(measure, 1));
        EXPECT_TRUE(is_printed_with(measure, 0.004));
    }
}

TEST_F(StoredLabels, PrintsBothSidesFromTheChosenLabelOn)
{
    constexpr int id_sheet = 125;
    const std::string word = unique_word();
    const SheetFormat format = label_document({}).format;
    const auto label = [&](const std::string& text) {
        Document document = label_document({});
        document.labels[0].elements = {text_at(2, 2, word + text)};
        return document;
    };
    add_file("vorn.ds1", label("V"));
    write_label_file(folder / "hinten.ds1", label("H"));
    labels[0].back = folder / "hinten.ds1";

    UiScript script({[&](HWND dialog) {
        for (const int key : {VK_RIGHT, VK_SPACE})  // the second label
            SendDlgItemMessageA(dialog, id_sheet, WM_KEYDOWN, key, 1);
        choose_printer(dialog, "Duplexdrucker");
        press(dialog, IDOK);
        return true;
    }});
    EXPECT_TRUE(prt_show_job_print_dialog(nullptr, labels));
    EXPECT_EQ(prt_program_printer_name(), "Duplexdrucker");  // the next stored labels go there too
    prt_keep_program_printer("");
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 2u);
    const PrintedWord *front = pages[0].find(word + "V"), *back = pages[1].find(word + "H");
    ASSERT_TRUE(front && back);
    const double second_column = format.left_offset + format.pitch_x;
    EXPECT_NEAR(front->left, second_column + 2, 0.5);
    EXPECT_NEAR(back->left, format.sheet_width - second_column - format.label_width + 2, 0.5);
}

TEST_F(StoredLabels, BackSideIsChosenAmongFilesForTheSameSheet)
{
    write_label_file(folder / "Andere.ds1", label_document({"A"}, "Andere"));
    for (const char* file : {"Rück.ds1", "Rück.dv1", "Rück.ds", "Rück.dsm"})
        write_label_file(folder / file, label_document({"R"}));
    const std::string beside = app_get_folder(folder / "Vorn.ds1");
    UiScript script({press_button(IDOK),  // nothing is marked
                     [&](HWND dialog) {
                         if (user.told.empty())
                             return false;
                         HWND files = GetDlgItem(dialog, 1172);
                         EXPECT_EQ(ListView_GetItemCount(files), 4);
                         ListView_SetItemState(files, 3, LVIS_SELECTED, LVIS_SELECTED);
                         SendMessageA(files, WM_KEYDOWN, VK_RETURN, 1);  // as a double click
                         return true;
                     }});
    EXPECT_EQ(prt_show_back_side_dialog(nullptr, label_document({}).format, beside), beside + "\\Rück.dsm");
    EXPECT_EQ(user.last(), ui_string(txt::bitte_markieren_sie_eine_datei));

    constexpr int id_none = 202;
    UiScript taken_off({press_button(id_none)});
    EXPECT_EQ(prt_show_back_side_dialog(nullptr, label_document({}).format, beside), "");
}

TEST_F(StoredLabels, StoredBannersArePrintedPageByPage)
{
    const std::string word = unique_word();
    Document banner = fmt_make_banner({BannerDirection::across, 3, false}, {0, 0});
    banner.labels[0].elements = {text_at(fmt_banner_page_mm(banner) + 20, 20, word)};
    add_file("banner.ds1", banner);
    labels[0].copies = 2;
    UiScript script({press_button(IDOK)});
    EXPECT_TRUE(prt_show_job_print_dialog(nullptr, labels)) << user.last();
    const auto pages = printed_pages(word);
    ASSERT_EQ(pages.size(), 6u);
    for (size_t page = 0; page < pages.size(); ++page)
        EXPECT_EQ(pages[page].find(word) != nullptr, page % 3 == 1) << page;
}
