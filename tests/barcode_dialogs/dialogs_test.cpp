#include <gtest/gtest.h>

#include "barcode/barcode_element.h"
#include "barcode/barcode_size.h"
#include "barcode/series.h"
#include "barcode/series_type.h"
#include "barcode_dialogs/barcode_maker.h"
#include "barcode_dialogs/barcode_picker.h"
#include "barcode_dialogs/date_elements.h"
#include "barcode_dialogs/series_maker.h"
#include "barcode_dialogs/series_sheet.h"
#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/new_element.h"
#include "canvas/text_click.h"
#include "dialog_layout.h"
#include "doc/document_operations.h"
#include "doc/element_file.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "geometry/aligning.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/new_element_fit.h"
#include "geometry/orientation.h"
#include "geometry/overhang.h"
#include "geometry/seen_place.h"
#include "print/even_labels.h"
#include "program.h"
#include "program_folder.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/gdi.h"
#include "support/text.h"
#include "text/char_color_presets.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "text_dialogs/text_changes.h"
#include "ui.h"

// A sheet of twelve labels of 100 x 60 mm lies open.
class BarcodeDialogs : public testing::Test {
protected:
    BarcodeDialogs()
    {
        SheetFormat format;
        format.code = "xx";
        format.label_width = 100, format.label_height = 60;
        format.columns = 2, format.rows = 6;
        g_open = {};
        g_open.document = doc_new_on_format(format, 1);
        geo_apply_label_size(g_open.document, g_open.view);
        text_measure_default_font("xx", 1);
    }
    ~BarcodeDialogs() { undo_clear_all(); }

    static const Elements& elements() { return g_open.document.elements(); }

    TestFolder folder_;
    Answers user_;
};

using Fields = std::vector<std::pair<int, std::string>>;

// Fills in fields of the page that is shown, clicks its buttons and then one of the dialog.
static UiScript::Step fill_in_page(Fields fields, std::vector<int> clicks, int button)
{
    return [=](HWND dialog) {
        HWND page = shown_page(dialog);
        for (const int control : clicks)
            SendDlgItemMessageA(page, control, BM_CLICK, 0, 0);
        for (const auto& [control, text] : fields) {
            SetFocus(GetDlgItem(page, control));
            SetDlgItemTextA(page, control, text.c_str());
            SendDlgItemMessageA(page, control, EM_SETMODIFY, TRUE, 0);
        }
        press(GetDlgItem(dialog, button) ? dialog : page, button);
        return true;
    };
}

static std::string field(HWND page, int control)
{
    char text[64];
    GetDlgItemTextA(page, control, text, sizeof text);
    return text;
}

TEST_F(BarcodeDialogs, AreWellLaidOut)
{
    for (const int command : {560, 1410, 1420, 1430, 1440, 1450, 1460, 1470, 616, 617}) {
        UiScript look({[=](HWND dialog) {
            EXPECT_EQ(dialog_layout::faults(shown_page(dialog)), std::vector<std::string>()) << command;
            press(dialog, IDCANCEL);
            return true;
        }});
        bc_show_type_picker(nullptr, command);
    }
    for (const SeriesPage page : {SeriesPage::number, SeriesPage::barcode, SeriesPage::month, SeriesPage::registers}) {
        UiScript look({[](HWND dialog) {
            EXPECT_EQ(dialog_layout::faults(shown_page(dialog)), std::vector<std::string>());
            press(dialog, IDCANCEL);
            return true;
        }});
        ser_show_series_sheet(nullptr, page);
    }
    EXPECT_TRUE(elements().empty());
}

TEST_F(BarcodeDialogs, MakeAndChangeABarcode)
{
    {
        UiScript user({fill_in_page({{100, "40063813339"}}, {}, IDOK),
                       fill_in_page({{100, "400638133393"}, {444, "12345"}}, {333}, IDOK)});
        bc_show_type_picker(nullptr, 1410);
    }
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].source, "4006381333931");
    EXPECT_EQ(elements()[0].face_name, "12345");
    EXPECT_EQ(g_open.selection, std::vector<int>{0});

    // Opened again it is changed in place, and accepting all as it is changes nothing.
    ElementRecord& barcode = g_open.document.elements()[0];
    barcode.left = 40, barcode.box_width = 200, barcode.style_flags = style_mirrored;
    barcode.sub_kind = sub_kind_second_text, barcode.text2 = "Artikel";
    const ElementRecord before = barcode;
    {
        UiScript user({fill_in_page({}, {}, IDOK)});
        bc_show_type_picker(nullptr, 1410);
    }
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_TRUE(elements()[0] == before);

    {
        UiScript user({fill_in_page({{100, "123"}}, {}, IDCANCEL)});
        bc_show_type_picker(nullptr, 1440);
        EXPECT_TRUE(elements()[0] == before);
    }
    UiScript user({[](HWND dialog) {
        const HWND code = GetDlgItem(shown_page(dialog), 100);
        const int end = GetWindowTextLengthA(code);
        SendMessageA(code, EM_SETSEL, end - 2, end);
        SendMessageA(code, EM_REPLACESEL, FALSE, reinterpret_cast<LPARAM>("48"));
        return fill_in_page({}, {}, IDOK)(dialog);
    }});
    bc_show_type_picker(nullptr, 1410);
    EXPECT_EQ(elements()[0].source, "4006381333948") << "the last two digits of another article";
}

TEST_F(BarcodeDialogs, ASecondBarcodeFindsRoomBesideTheFirst)
{
    UiScript user({fill_in_page({{100, "4006381333931"}}, {}, IDOK), fill_in_page({{100, "Los 7"}}, {}, IDOK),
                   fill_in_page({{100, "Los 8"}}, {}, IDOK), fill_in_page({{100, "96385074"}}, {}, IDOK)});
    bc_show_type_picker(nullptr, 1410);
    user_.questions = {Answer::no};  // it shall not replace the first, which is still marked
    bc_show_type_picker(nullptr, 1470);
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(user_.told, std::vector{ui_string(txt::markierten_barcode_ersetzen)});
    bc_show_type_picker(nullptr, 1470);  // shows the second to change it
    bc_show_type_picker(nullptr, 1420);  // is to replace it
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[1].source, "96385074");
    RECT common;
    const RECT first = geo_get_exact_box(g_open.scene(), elements()[0]),
               second = geo_get_exact_box(g_open.scene(), elements()[1]);
    EXPECT_FALSE(IntersectRect(&common, &first, &second));
}

TEST_F(BarcodeDialogs, WhoTypesAnUmlautReadsThatNoBarHasIt)
{
    UiScript user({[](HWND dialog) {
        const HWND page = shown_page(dialog);
        for (const char* typed : {"K", "Kä"})
            SetDlgItemTextA(page, 100, typed);
        EXPECT_EQ(field(page, 100), "K");
        return press(dialog, IDCANCEL), true;
    }});
    bc_show_type_picker(nullptr, 1470);
    EXPECT_EQ(user_.told, std::vector{ui_string(txt::barcode_ohne_umlaute)});
}

TEST_F(BarcodeDialogs, ACodeAsWideAsTheLabelLiesBelowWhatIsWritten)
{
    for (const size_t letters : {40, 50, 60}) {
        g_open.document.elements() = {text_new_element("Musterstadt")};
        g_open.selection.clear();
        ASSERT_TRUE(bc_make_element(
            nullptr, {.symbology = Symbology::code128, .text = std::string(letters, 'x'), .start_stop = 'B'}));
        EXPECT_GE(geo_get_exact_box(g_open.scene(), elements()[1]).top,
                  geo_get_exact_box(g_open.scene(), elements()[0]).bottom)
            << letters;
    }
}

TEST_F(BarcodeDialogs, LongCodesAreShrunkAndWhatLeavesTheLabelIsRefused)
{
    const BarcodeRequest article = {.symbology = Symbology::ean13, .text = "400638133393"};
    const std::string fifty_letters(50, 'x');
    ASSERT_TRUE(bc_make_element(nullptr, {.symbology = Symbology::code128, .text = fifty_letters, .start_stop = 'B'}));
    const auto [before, behind] = bc_white_beside(elements()[0]);
    EXPECT_NEAR(elements()[0].box_width + before + behind, g_open.view.label_width(), 1);

    g_open.selection.clear();
    UiScript user({[](HWND dialog) {
        constexpr int magnification = 601, twofold = 9;
        SendDlgItemMessageA(shown_page(dialog), magnification, CB_SETCURSEL, twofold, 0);
        return fill_in_page({{100, "400638133393"}}, {}, IDOK)(dialog);
    }});
    bc_show_type_picker(nullptr, 1410);
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_NEAR(units_to_mm(elements()[1].box_width), 2 * 0.33 * bc_element_symbol(elements()[1])->width, 0.2);

    BarcodeRequest enlarged = article;
    enlarged.magnification = 5;
    EXPECT_FALSE(bc_make_element(nullptr, enlarged));
    EXPECT_EQ(user_.last(), ui_string(txt::barcode_passt_nicht_in_das_fenster));

    EXPECT_EQ(undo_step_count(), 2);
}

TEST_F(BarcodeDialogs, CodesThatGrowInTheirPlaceStayOnTheLabel)
{
    for (const int orientation : {0, 90, 180, 270}) {
        g_open.document.orientation = g_open.view.orientation = orientation;
        g_open.document.elements().clear();
        ASSERT_TRUE(bc_make_element(nullptr, {.symbology = Symbology::ean8, .text = "1234567"}));
        ASSERT_TRUE(bc_make_pdf417_element(nullptr, {.text = "Ulm"}));
        for (ElementRecord& element : g_open.document.elements()) {
            geo_set_seen_place(g_open.scene(), element, {9999, 9999});
            geo_bring_onto_label(g_open.scene(), element);
        }
        user_.questions = {Answer::no};  // it shall not keep its size
        EXPECT_TRUE(bc_make_element(nullptr, {.symbology = Symbology::code39, .text = "LAGER 12-B"}, 0)) << orientation;
        EXPECT_TRUE(bc_make_pdf417_element(nullptr, {.text = "Kiste 7, Regal 12, Halle 3, Werk Ulm"}, 1))
            << orientation;
        for (const ElementRecord& element : elements())
            EXPECT_TRUE(geo_lies_on_label(g_open.scene(), element)) << orientation;
    }
}

TEST_F(BarcodeDialogs, ACodeHoldsNoMoreThanItsFileKeeps)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    g_open.document = doc_new_on_format(fmt_select_by_code("vo", 1)->format, 1);
    g_open.document.format.label_width = 200, g_open.document.format.label_height = 100;
    geo_apply_label_size(g_open.document, g_open.view);
    EXPECT_FALSE(bc_make_pdf417_element(nullptr, {.text = std::string(1500, '7')}));
    const std::string text(1456, '7');
    ASSERT_TRUE(bc_make_pdf417_element(nullptr, {.text = text}));
    const Document read = doc_parse_label_file(doc_build_label_file(g_open.document, {}), "test.ds", {}).document;
    ASSERT_EQ(read.elements().size(), 1u);
    EXPECT_EQ(read.elements()[0].memo, text);
}

// Also where he has begun to type without a click
TEST_F(BarcodeDialogs, ABarcodeFindsRoomNearTheTextBeingTyped)
{
    for (const int orientation : {0, 90, 180, 270}) {
        g_open.document.orientation = g_open.view.orientation = orientation;
        g_open.document.elements().clear();
        canvas_begin_text({g_open.view.shown_width_px() - 10, 20});
        EXPECT_TRUE(bc_make_element(nullptr, {.symbology = Symbology::ean8, .text = "1234567"})) << orientation;
        g_canvas.caret_shown = false;
        const RECT box = geo_get_element_view_box(g_open.scene(), elements().back());
        constexpr int white = 10;  // which readers need
        EXPECT_NEAR(box.right, g_open.view.shown_width_px() - white, 2) << orientation;
        EXPECT_NEAR(box.top, 20, 1) << orientation;
    }
}

TEST_F(BarcodeDialogs, MakeAPdf417SymbolOfTheSelectedTexts)
{
    ser_insert_text_element("Kiste 7");
    ser_insert_text_element("Ulm");
    g_open.selection = {0, 1};
    UiScript user({fill_in_page({}, {}, IDOK)});
    bc_show_type_picker(nullptr, 560);
    ASSERT_EQ(elements().size(), 3u);
    EXPECT_EQ(elements()[2].memo, "Kiste 7\r\nUlm\r\n");
    const int width = elements()[2].bitmap.width();
    EXPECT_GT(width, 0);

    // It is opened again with its text, and a longer one takes its place.
    g_open.document.elements()[2].set_style(style_mirrored, true);
    UiScript again({fill_in_page({{100, "Kiste 7, Regal 12, Halle 3, Werk Ulm, Eingang am 24. Dezember"}}, {}, IDOK)});
    bc_show_type_picker(nullptr, 560);
    ASSERT_EQ(elements().size(), 3u);
    EXPECT_GT(elements()[2].bitmap.width(), width);
    EXPECT_TRUE(elements()[2].has_style(style_mirrored));
    EXPECT_EQ(elements()[2].pic_width, elements()[2].bitmap.width()) << "which it gets when it is turned";

    g_open.document.format.label_height = 25;
    UiScript too_much({fill_in_page({{100, std::string(1400, 'x')}}, {}, IDOK), fill_in_page({}, {}, IDCANCEL)});
    bc_show_type_picker(nullptr, 560);
    EXPECT_EQ(user_.last(), ui_string(txt::passt_nicht_komplett_auf_die_11500));
    EXPECT_EQ(elements()[2].memo.size(), 61u);
}

static std::string shown_numbers()
{
    std::string all;
    for (const LabelPosition& label : g_open.document.labels)
        for (const ElementRecord& element : label.elements)
            all += ser_shown_text(element) + ";";
    return all;
}

TEST_F(BarcodeDialogs, MakeARunningNumberAndChangeIt)
{
    UiScript user({fill_in_page({{100, "0098"}, {102, "4"}, {104, "Nr. "}}, {}, IDOK)});
    ser_show_series_sheet(nullptr, SeriesPage::number);
    EXPECT_EQ(shown_numbers(), "Nr. 0098;Nr. 0099;Nr. 0100;Nr. 0101;");

    const auto change = [&](UiScript::Step step) {
        UiScript again({[&](HWND sheet) {
            char title[64];
            GetWindowTextA(sheet, title, sizeof title);
            EXPECT_EQ(title, ui_string(txt::markierte_serie_aendern)) << "or a second series is expected";
            return step(sheet);
        }});
        ser_show_series_sheet(nullptr, SeriesPage::number);
        return shown_numbers();
    };
    // Wherever it is selected, it is changed as a whole.
    g_open.document.current_label = 2;
    g_open.selection = {0};
    EXPECT_EQ(change(fill_in_page({}, {}, IDOK)), "Nr. 0098;Nr. 0099;Nr. 0100;Nr. 0101;");
    EXPECT_EQ(change(fill_in_page({{101, "-1"}, {102, "3"}}, {}, IDOK)), "Nr. 0098;Nr. 0097;Nr. 0096;");
    EXPECT_EQ(g_open.selection, Selection{0});
    EXPECT_EQ(change(fill_in_page({{102, "2"}}, {}, IDOK)), "Nr. 0098;Nr. 0097;");
    EXPECT_TRUE(g_open.selection.empty());
    EXPECT_EQ(g_open.document.current_label, 0) << "the label that was shown has no number any more";

    g_open.selection = {0};
    EXPECT_EQ(change(fill_in_page({{100, "7"}}, {}, IDOK)), "Nr. 0007;Nr. 0006;") << "in the same form";
    EXPECT_EQ(change(fill_in_page({{100, "007"}}, {}, IDOK)), "Nr. 007;Nr. 006;") << "in the form that was meant";
}

// Flats of two houses: on the label where the second one begins, its name is given.
TEST_F(BarcodeDialogs, OtherWordsMayBeMeantForTheLabelsFromHereOn)
{
    const NumberSeriesRequest flats = {.first = "1", .prefix = "Haus 3/", .count = 6};
    const std::string whole = fill_in(txt::ganze_serie_aendern,
                                      {"\nHaus 4/1 ... Haus 4/6", "\nHaus 3/1 ... Haus 3/3\nHaus 4/4 ... Haus 4/6"});
    const struct {
        Fields fields;
        std::vector<Answer> answers;
        std::string asked, numbers;
    } cases[] = {
        {{}, {}, "", "Haus 3/1;Haus 3/2;Haus 3/3;Haus 3/4;Haus 3/5;Haus 3/6;"},
        {{{104, "Haus 4/"}}, {Answer::yes}, whole, "Haus 4/1;Haus 4/2;Haus 4/3;Haus 4/4;Haus 4/5;Haus 4/6;"},
        {{{104, "Haus 4/"}}, {Answer::no}, whole, "Haus 3/1;Haus 3/2;Haus 3/3;Haus 4/4;Haus 4/5;Haus 4/6;"},
        {{{104, "Haus 4/"}}, {Answer::cancel}, whole, "Haus 3/1;Haus 3/2;Haus 3/3;Haus 3/4;Haus 3/5;Haus 3/6;"},
        {{{100, "21"}, {102, "2"}},
         {Answer::no},
         fill_in(txt::ganze_serie_aendern,
                 {"\nHaus 3/21 ... Haus 3/22", "\nHaus 3/1 ... Haus 3/3\nHaus 3/21 ... Haus 3/22"}),
         "Haus 3/1;Haus 3/2;Haus 3/3;Haus 3/21;Haus 3/22;"},
        {{{100, "9"}, {102, "1"}},
         {Answer::no},
         fill_in(txt::ganze_serie_aendern, {"\nHaus 3/9", "\nHaus 3/1 ... Haus 3/3\nHaus 3/9\nHaus 3/5 ... Haus 3/6"}),
         "Haus 3/1;Haus 3/2;Haus 3/3;Haus 3/9;Haus 3/5;Haus 3/6;"},
        {{{100, "Haus 4/1"}, {102, "2"}},
         {Answer::no},
         fill_in(txt::ganze_serie_aendern,
                 {"\nHaus 4/1 ... Haus 4/2", "\nHaus 3/1 ... Haus 3/3\nHaus 4/1 ... Haus 4/2"}),
         "Haus 3/1;Haus 3/2;Haus 3/3;Haus 4/1;Haus 4/2;"}};
    for (const auto& [fields, answers, asked, numbers] : cases) {
        for (LabelPosition& label : g_open.document.labels)
            label.elements.clear();
        doc_switch_label(0);
        g_open.selection.clear();
        ASSERT_TRUE(ser_make_number_series(nullptr, flats));
        doc_switch_label(3);
        g_open.selection = {0};
        user_.told.clear();
        user_.questions.assign(answers.begin(), answers.end());
        std::vector<UiScript::Step> steps = {fill_in_page(fields, {}, IDOK)};
        if (answers == std::vector{Answer::cancel})
            steps.push_back(press_button(IDCANCEL));
        UiScript user(std::move(steps));
        ser_show_series_sheet(nullptr, SeriesPage::number);
        EXPECT_EQ(user_.last(), asked);
        EXPECT_EQ(shown_numbers(), numbers);
    }
}

// What came there with the numbers goes with them.
TEST_F(BarcodeDialogs, AShorterSeriesAsksBeforeWhatIsWrittenOnSingleLabelsGoes)
{
    for (const auto& [goes, left] : {std::pair(Answer::yes, ""), {Answer::no, "Hof 3a Hinterhaus "}}) {
        for (LabelPosition& label : g_open.document.labels)
            label.elements.clear();
        g_open.document.elements() = {text_new_element("Hof 3a")};
        ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "1", .count = 5}));
        g_open.document.labels[3].elements.push_back(text_new_element("Hinterhaus"));
        user_.told.clear();
        user_.questions = {goes};
        ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "1", .count = 2}, 1));
        EXPECT_EQ(user_.last(), fill_in(txt::eigenes_wird_frei, {"\nHinterhaus"}));
        for (const int label : {2, 3, 4}) {
            std::string texts;
            for (const ElementRecord& element : g_open.document.labels[label].elements)
                texts += element.text + " ";
            EXPECT_EQ(texts, label == 3 ? left : "") << label;
        }
    }
}

// It keeps what stands beside it, and what shows the same numbers may go with it.
TEST_F(BarcodeDialogs, TheRestOfASeriesIsASeriesOfItsOwn)
{
    g_open.document.elements() = {text_new_element("Schmidt GmbH")};
    NumberSeriesRequest flats = {.first = "1", .prefix = "H3-", .count = 4};
    ASSERT_TRUE(ser_make_number_series(nullptr, flats));
    g_open.selection.clear();
    ASSERT_TRUE(ser_make_number_series(nullptr, {.type = series_code128, .first = "1", .prefix = "H3-", .count = 4}));
    const int steps = undo_step_count();

    doc_switch_label(2);
    user_.questions = {Answer::no, Answer::yes};
    flats.prefix = "H4-", flats.count = 3;
    ASSERT_TRUE(ser_make_number_series(nullptr, flats, 1));
    EXPECT_EQ(shown_numbers(), ";H3-1;H3-1;;H3-2;H3-2;;H4-3;H4-3;;H4-4;H4-4;;H4-5;H4-5;");
    EXPECT_EQ(undo_step_count(), steps + 1);

    doc_switch_label(0);
    flats.prefix = "H5-", flats.count = 2;
    ASSERT_TRUE(ser_make_number_series(nullptr, flats, 1));
    EXPECT_EQ(shown_numbers(), ";H5-1;H5-1;;H5-2;H5-2;;H4-3;H4-3;;H4-4;H4-4;;H4-5;H4-5;");

    change_label([](Document& document) { document.elements()[1].set_font_weight(FW_BOLD); });
    EXPECT_EQ(g_open.document.labels[4].elements[1].font_weight(), FW_BOLD) << "they look like one series";
}

TEST_F(BarcodeDialogs, TellThatABarcodeDoesNotCountBeforeAnotherOneIsPrinted)
{
    for (const Symbology symbology : {Symbology::code39, Symbology::code25}) {
        UiScript user({press_button(IDCANCEL)});
        ser_show_series_sheet(nullptr, SeriesPage::barcode, {.symbology = symbology, .text = "12"});
        EXPECT_EQ(user_.last().starts_with("Für CODE 2/5 gibt es keine"), symbology == Symbology::code25);
    }
}

TEST_F(BarcodeDialogs, ANumberIsTypedWithWhatStandsBesideIt)
{
    const auto clock = local_time;
    local_time = [] { return SYSTEMTIME{2026, 12, 4, 31, 8, 0, 0, 0}; };
    const struct {
        const char *typed, *last, *numbers;
    } cases[] = {{"Inv. 2027/001", "2027/002", "Inv. 2027/001;Inv. 2027/002;"},
                 {"F49", "F51", "F49;F50;F51;"},              // next week: in place of the number that the series had
                 {"2026/26", "2026/27", "2026/26;2026/27;"},  // the year comes first
                 {"Regal 5/01", "5/02", "Regal 5/01;Regal 5/02;"},
                 {"Regal 5/25", "5/26", "Regal 5/25;Regal 5/26;"},  // goes on there
                 {"Laib 012/2027", "013/2027", "Laib 012/2027;Laib 013/2027;"},
                 {"001/2028", "", "Laib 001/2028;Laib 002/2028;"},  // in the new year
                 {"Teil 1 von 12", "2 von 12", "Teil 1 von 12;Teil 2 von 12;"},
                 {"Teil 2 von 4", "", "Teil 2 von 4;Teil 3 von 4;Teil 4 von 4;"},
                 {"W12a", "13", "W12a;W13a;"},
                 {"7", "", "W7a;W8a;"},
                 {"12 C 301/26", "302/26", "12 C 301/26;12 C 302/26;"},
                 {"A 9-2027", "A 10-2027", "A 9-2027;A 10-2027;"}};
    for (const auto& [typed, last, numbers] : cases) {
        UiScript user({[&](HWND dialog) {
            const HWND page = shown_page(dialog);
            SendDlgItemMessageA(page, 100, EM_SETSEL, 0, -1);
            for (const char letter : std::string(typed))
                SendDlgItemMessageA(page, 100, WM_CHAR, letter, 1);
            if (!*last)
                return fill_in_page({}, {}, IDOK)(dialog);
            SetFocus(GetDlgItem(page, 103));
            return fill_in_page({{103, last}}, {}, IDOK)(dialog);
        }});
        ser_show_series_sheet(nullptr, SeriesPage::number);
        EXPECT_EQ(shown_numbers(), numbers);
    }
    local_time = clock;
}

TEST_F(BarcodeDialogs, TextsTypedBesideTheNumberLaterLeaveThoseTypedWithIt)
{
    UiScript user({[](HWND dialog) {
        const HWND page = shown_page(dialog);
        const auto type = [page](int field, const char* text) {
            SendMessageA(page, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(GetDlgItem(page, field)), TRUE);
            for (const char letter : std::string(text))
                SendDlgItemMessageA(page, field, WM_CHAR, letter, 1);
        };
        type(100, "2027-001/B");
        type(102, "2");
        type(104, "Charge ");
        type(105, " kg");
        return fill_in_page({}, {}, IDOK)(dialog);
    }});
    ser_show_series_sheet(nullptr, SeriesPage::number);
    EXPECT_EQ(shown_numbers(), "Charge 2027-001/B kg;Charge 2027-002/B kg;");
}

TEST_F(BarcodeDialogs, ABarcodeBesideANumberBeginsWithIt)
{
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "0061", .prefix = "HH-27-", .count = 3}));
    user_.questions = {Answer::no};  // it shall stay
    UiScript user({fill_in_page({}, {}, IDOK)});
    ser_show_series_sheet(nullptr, SeriesPage::barcode);
    EXPECT_EQ(shown_numbers(), "HH-27-0061;HH-27-0061;HH-27-0062;HH-27-0062;HH-27-0063;HH-27-0063;");
    EXPECT_EQ(elements().back().series_type(), series_code128);
}

TEST_F(BarcodeDialogs, ANumberWithLettersMayGetABarcodeOnTheOtherPage)
{
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "0001", .prefix = "Z27-", .count = 3}));
    g_open.selection = {0};
    user_.questions = {Answer::no};  // it shall stay
    UiScript user({[](HWND dialog) {
        PropSheet_SetCurSel(dialog, nullptr, static_cast<int>(SeriesPage::barcode));
        return fill_in_page({}, {}, IDOK)(dialog);
    }});
    ser_show_series_sheet(nullptr, SeriesPage::number);
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[0].text, "Z27-0001");
    EXPECT_EQ(elements()[1].text, "Z27-0001");
    EXPECT_EQ(elements()[1].series_type(), series_code128);
}

static void make_number_and_barcode(NumberSeriesRequest request, int type)
{
    ASSERT_TRUE(ser_make_number_series(nullptr, request));
    g_open.selection.clear();
    request.type = type;
    ASSERT_TRUE(ser_make_number_series(nullptr, request));
}

// A number that was lost gets another one. The rest is still one series, which goes on together on the next sheet.
TEST_F(BarcodeDialogs, OneNumberAndItsBarcodeChangeAlone)
{
    const NumberSeriesRequest games = {.first = "1", .prefix = "L-", .count = 20};
    make_number_and_barcode(games, series_code128);
    const auto& labels = g_open.document.labels;
    const Elements first = labels[0].elements, next = labels[4].elements;
    doc_switch_label(3);
    g_open.selection = {0};
    user_.questions = {Answer::no, Answer::yes};
    NumberSeriesRequest other = games;
    other.first = "107", other.first_typed = true, other.count = 1;
    ASSERT_TRUE(ser_make_number_series(nullptr, other, 0));
    for (const ElementRecord& element : elements())
        EXPECT_EQ(element.text, "L-107");
    EXPECT_EQ(labels[0].elements, first);
    EXPECT_EQ(labels[4].elements, next);
}

// A question at the first letter swallowed the others.
TEST_F(BarcodeDialogs, LettersChooseBarsThatHaveThem)
{
    UiScript user({[](HWND dialog) {
        for (const char letter : std::string("INV-0101"))
            SendDlgItemMessageA(shown_page(dialog), 100, WM_CHAR, letter, 1);
        return fill_in_page({{102, "2"}}, {}, IDOK)(dialog);
    }});
    ser_show_series_sheet(nullptr, SeriesPage::barcode);
    EXPECT_TRUE(user_.told.empty());
    EXPECT_EQ(shown_numbers(), "INV-0101;INV-0102;");
    EXPECT_EQ(elements()[0].series_type(), series_code128);
}

TEST_F(BarcodeDialogs, MoreAreCountedAnewAndFewerAreAPartOfAll)
{
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "1", .prefix = "T", .suffix = " von 2 St.", .count = 2}));
    const auto type = [](int control, const char* typed) {
        return [=](HWND dialog) {
            const HWND field = GetDlgItem(shown_page(dialog), control);
            SetFocus(field);
            SendMessageA(field, EM_SETSEL, 0, -1);
            SendMessageA(field, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(typed));
            SetFocus(GetDlgItem(dialog, IDOK));  // as a click does
            return fill_in_page({}, {}, IDOK)(dialog);
        };
    };
    UiScript user({type(102, "3"), type(103, "2"), type(100, "2")});
    for (const char* numbers : {"T1 von 3 St.;T2 von 3 St.;T3 von 3 St.;", "T1 von 3 St.;T2 von 3 St.;",
                                "T2 von 3 St.;T3 von 3 St.;"}) {  // those that are made again
        ser_show_series_sheet(nullptr, SeriesPage::number);
        EXPECT_EQ(shown_numbers(), numbers);
    }
}

TEST_F(BarcodeDialogs, OtherWordsBesideANumberKeepTheBlankThatNobodySees)
{
    const struct {
        const char *before, *typed, *numbers;
    } cases[] = {{"Regal 5 / Fach ", "Kiste", "Kiste 01;Kiste 02;"},
                 {"Kiste ", "Kiste", "Kiste01;Kiste02;"},  // the blank alone was taken away
                 {"Kiste ", "K-", "K-01;K-02;"},
                 {"K", "W", "W01;W02;"}};
    for (const auto& [before, typed, numbers] : cases) {
        doc_open(doc_new_on_format(g_open.document.format, 1), "");
        ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "01", .prefix = before, .count = 2}));
        UiScript user({[&](HWND dialog) {
            const HWND prefix = GetDlgItem(shown_page(dialog), 104);
            SendMessageA(prefix, EM_SETSEL, 0, -1);
            SendMessageA(prefix, EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(typed));
            return fill_in_page({}, {}, IDOK)(dialog);
        }});
        ser_show_series_sheet(nullptr, SeriesPage::number);
        EXPECT_EQ(shown_numbers(), numbers);
    }
}

TEST_F(BarcodeDialogs, TheSecondSeriesOfASheetTakesItsOwnRestAlong)
{
    const auto make = [](int label, const char* plant, const char* first) {
        doc_switch_label(label);
        g_open.document.elements() = {text_new_element(plant)};
        g_open.selection.clear();
        return ser_make_number_series(nullptr, {.first = first, .count = 2});
    };
    ASSERT_TRUE(make(0, "Rosa", "147"));
    ASSERT_TRUE(make(2, "Acer", "149"));
    std::string shown;
    for (const LabelPosition& label : g_open.document.labels)
        for (const ElementRecord& element : label.elements)
            shown += element.text + ";";
    EXPECT_EQ(shown, "Rosa;147;Rosa;148;Acer;149;Acer;150;");
}

// Else a name that is copied to all labels afterwards would lie over the numbers of the later series.
TEST_F(BarcodeDialogs, TheNextSeriesOfASheetStandsWhereTheFirstOneDoes)
{
    Document& document = g_open.document;
    const auto make = [&](int label, int type, const char* first) {
        doc_switch_label(label);
        g_open.selection.clear();
        EXPECT_TRUE(ser_make_number_series(nullptr, {.type = type, .first = first, .count = 2}));
    };
    for (const int type : {series_text, series_code128}) {
        document.labels = std::vector<LabelPosition>(document.labels.size());
        doc_switch_label(0);
        document.elements() = {text_new_element("Rosa")};
        doc_set_origins(document.elements());
        make(0, type, "101");
        change_label([](Document& changed) {
            changed.elements()[1].color = RGB(200, 0, 0);
            changed.elements()[1].move_to({30, 50});
        });
        make(2, type, "201");
        document.labels[4].elements = {document.labels[0].elements[0]};  // a copy of the name
        make(4, type, "301");
        for (const int label : {2, 3, 4, 5}) {
            const ElementRecord& number = document.labels[label].elements.back();
            EXPECT_EQ(std::pair(number.left, number.top), std::pair(30, 50)) << type << " on label " << label;
            EXPECT_FALSE(ser_is_same_series(number, document.labels[0].elements[1]));
        }
        doc_switch_label(2);
        change_label([](Document& changed) { changed.elements()[0].color = RGB(0, 0, 200); });
        EXPECT_EQ(document.labels[1].elements[1].color, RGB(200, 0, 0)) << "each series has its own colour";
        EXPECT_EQ(document.labels[3].elements[0].color, RGB(0, 0, 200));
        make(2, type, "401");
        EXPECT_NE(elements().back().top, 50) << "it has one there";
    }
}

TEST_F(BarcodeDialogs, TheNumberOfASeriesThatHasNoRoomIsNamed)
{
    ElementRecord large = text_new_element("");
    large.set_letter_height(-200);
    text_take_look_of(large);
    std::string words = "W";
    while (geo_lies_on_label(g_open.scene(), text_new_element(words + "W99")))
        words += "W";
    EXPECT_FALSE(ser_make_number_series(nullptr, {.type = series_text, .first = "99", .prefix = words, .count = 2}));
    EXPECT_EQ(user_.last(), fill_in(txt::kleinere_schrift_waehlen,
                                    {ui_string(txt::texte_passen_nicht_auf_die) + "\n\n" + words + "100"}));
}

TEST_F(BarcodeDialogs, ASeriesEndsWithTheTextsThatItBeginsWith)
{
    const auto end_with = [](const char* last) {
        return [=](HWND dialog) {
            SetFocus(GetDlgItem(shown_page(dialog), 103));
            return fill_in_page({{100, "A-01"}, {103, last}}, {}, IDOK)(dialog);
        };
    };
    UiScript user({end_with("D-02"), end_with("A-03")});
    ser_show_series_sheet(nullptr, SeriesPage::number);
    EXPECT_EQ(shown_numbers(), "A-01;A-02;A-03;");
}

TEST_F(BarcodeDialogs, WhatIsNewGoesBelowWhatIsThere)
{
    const auto insert_number = [](const char* prefix) {
        return ser_make_number_series(nullptr, {.first = "1", .prefix = prefix, .count = 2});
    };
    const std::function<bool()> inserts[] = {
        [&] { return insert_number("F"); },
        [&] { return insert_number("=A1+K"); },
        [] { return ser_make_text_series(nullptr, ElementKind::month_series, 0, series_left); },
        [] { return ser_insert_text_element("24.12.2031"); },
        [] { return ser_insert_text_element("12:00:00"); },
    };
    const auto box = [](size_t index) { return geo_get_exact_box(g_open.scene(), elements()[index]); };
    for (size_t i = 0; i < std::size(inserts); ++i) {
        g_open.selection.clear();
        ASSERT_TRUE(inserts[i]());
        if (i > 0) {
            EXPECT_EQ(box(i).left, box(0).left);
            EXPECT_GE(box(i).top, box(i - 1).bottom);
        }
    }
}

// They were typed label by label. One that fills its label leaves no place, so that of the open label counts.
TEST_F(BarcodeDialogs, ANewSeriesGoesBelowTheLongestAddressOfItsLabels)
{
    const auto line = [](int top) {
        ElementRecord text = text_new_element("Adresszeile");
        text.move_to({2, top});
        return text;
    };
    std::vector<LabelPosition>& labels = g_open.document.labels;
    const auto top_of_number = [&](int count = 12) {
        EXPECT_TRUE(ser_make_number_series(nullptr, {.first = "1", .count = count}));
        const int top = elements().back().top;
        for (LabelPosition& label : labels)
            std::erase_if(label.elements, [](const ElementRecord& element) { return element.is_series(); });
        g_open.selection.clear();
        return top;
    };
    const int height = geo_get_element_size(g_open.scene(), line(0)).cy;
    labels[1].elements = {line(0)};
    const int below_one = top_of_number();
    EXPECT_GE(below_one, height);
    labels[0].elements = {line(0)};
    labels[3].elements = {line(0), line(height), line(2 * height)};
    EXPECT_GE(top_of_number(), 3 * height);
    EXPECT_EQ(top_of_number(3), below_one) << "it does not reach the long one";
    for (int top = 0; top < 230; top += height / 2)
        labels[4].elements.push_back(line(top)), labels[4].elements.back().text = std::string(60, 'M');
    EXPECT_EQ(top_of_number(), below_one);
}

TEST_F(BarcodeDialogs, OnlyWholeNumbersMakeASeries)
{
    const Fields wrong[] = {{{100, "5"}, {101, "0"}}, {{101, "1,5"}}, {{101, "2a"}}, {{101, "2"}, {102, "3 x"}}};
    std::vector<UiScript::Step> steps;
    for (const Fields& fields : wrong)
        steps.push_back(fill_in_page(fields, {}, IDOK));
    steps.push_back(fill_in_page({{102, "3"}}, {}, IDOK));
    UiScript user(std::move(steps));
    ser_show_series_sheet(nullptr, SeriesPage::number);
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(shown_numbers(), "5;7;9;");
}

TEST_F(BarcodeDialogs, LettersAndPartsOfValuesAreNotCountedUnasked)
{
    const std::string whole = UiText(txt::nummern_sind_ganze_zahlen).value;
    const struct {
        const char *first, *step, *count;
        std::string told, numbers;
    } cases[] = {
        {"+0,25", "0,25", "4", whole, ""},
        {"II", "1", "4", UiText(txt::nummer_zaehlt_mit_ziffern).value, ""},
        {"+0,00", "25", "4", whole, ""},
        {"+0,25", "25", "4", fill_in(txt::nummer_zaehlt_hinter_dem_komma, {"+0,100"}), ""},
        {"+0,25", "25", "3", "", "+0,25;+0,50;+0,75;"},
        {"Regal 3,9", "1", "2", fill_in(txt::nummer_zaehlt_hinter_dem_komma, {"Regal 3,10"}), "Regal 3,9;Regal 3,10;"},
        {"1.000", "100", "3", UiText(txt::nummern_zaehlen_ohne_punkt).value, ""},
        {"1.500", "500", "3", fill_in(txt::nummer_zaehlt_hinter_dem_punkt, {"1.1500"}), ""},
        {"3.001", "1", "3", "", "3.001;3.002;3.003;"}};
    for (const auto& [first, step, count, told, numbers] : cases) {
        for (LabelPosition& label : g_open.document.labels)
            label.elements.clear();
        g_open.selection.clear();
        user_.told.clear();
        user_.questions = {numbers.empty() ? Answer::no : Answer::yes};
        std::vector<UiScript::Step> steps = {fill_in_page({{100, first}, {101, step}, {102, count}}, {}, IDOK)};
        if (numbers.empty())
            steps.push_back(fill_in_page({}, {}, IDCANCEL));
        UiScript user(std::move(steps));
        ser_show_series_sheet(nullptr, SeriesPage::number);
        EXPECT_EQ(user_.last(), told) << first;
        EXPECT_EQ(shown_numbers(), numbers);
    }
}

TEST_F(BarcodeDialogs, AWrongLastNumberGetsAnExampleOfItsSeries)
{
    const struct {
        const char *step, *last, *example;
    } cases[] = {{"1", "F12", "12"}, {"5", "13", "12"}, {"5", "alle", "47"}};
    for (const auto& [step, last, example] : cases) {
        UiScript user({fill_in_page({{100, "2"}, {101, step}, {103, last}}, {}, IDOK), fill_in_page({}, {}, IDCANCEL)});
        ser_show_series_sheet(nullptr, SeriesPage::number);
        EXPECT_EQ(user_.last(), fill_in(txt::endwert_zum_beispiel, {example})) << last;
    }
}

TEST_F(BarcodeDialogs, ArticleNumbersTakeNoPrefixOver)
{
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "7", .prefix = "2024", .suffix = "/B", .count = 2}));
    UiScript user({[](HWND dialog) {
        EXPECT_EQ(field(shown_page(dialog), 104) + field(shown_page(dialog), 105), "2024/B") << "bars with letters";
        SendDlgItemMessageA(shown_page(dialog), series_ean13, BM_CLICK, 0, 0);
        EXPECT_EQ(field(shown_page(dialog), 104) + field(shown_page(dialog), 105), "");
        return fill_in_page({{100, "400638133393"}, {102, "2"}}, {}, IDOK)(dialog);
    }});
    ser_show_series_sheet(nullptr, SeriesPage::barcode, {.symbology = Symbology::ean13});
    EXPECT_EQ(shown_numbers(), "400638133393;400638133394;");
}

TEST_F(BarcodeDialogs, ASeriesTakesTheRestOfTheLabelAlong)
{
    ElementRecord number = text_new_element("1");  // of a series that the file of a single label had
    number.kind = ElementKind::running_number, number.sub_kind = series_text;
    number.source = "1", number.series_count = 3, number.series_step = 1;
    for (const Answer answer : {Answer::yes, Answer::no}) {
        g_open.sheet_view = false;
        g_open.document.elements() = {text_new_element("Archiv K\xF6ln"), number, text_new_element("7")};
        g_open.selection = {2};
        const Document before = g_open.document;
        user_.questions = {answer};
        ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "7", .count = 3}, 2));
        EXPECT_TRUE(g_open.sheet_view) << "the file of a single label would lose the others";
        std::string others;
        for (int label = 1; label < 4; ++label)
            for (const ElementRecord& element : g_open.document.labels[label].elements)
                others += element.text + "/";
        EXPECT_EQ(others, answer == Answer::yes ? "Archiv K\xF6ln/2/8/Archiv K\xF6ln/3/9/" : "8/9/");
        doc_switch_label(2);
        undo_step_back();
        EXPECT_EQ(g_open.document, before);
        EXPECT_FALSE(g_open.sheet_view) << "a single label can be printed on each place";
        undo_step_forward();
        EXPECT_TRUE(g_open.sheet_view);
        g_open.path = "Archiv.ds", g_open.sheet_view = true;
        undo_step_back();
        EXPECT_TRUE(g_open.sheet_view) << "it was saved as a sheet";
        g_open.path.clear();
    }
}

TEST_F(BarcodeDialogs, ASeriesTakesTheRestFurtherThanAShorterOne)
{
    g_open.document.elements() = {text_new_element("Akten")};
    ASSERT_TRUE(ser_make_text_series(nullptr, ElementKind::register_series, 1, series_left));
    g_open.selection.clear();
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "951", .count = 300}));
    EXPECT_EQ(user_.told.size(), 2u);
    for (size_t label = 0; label < g_open.document.labels.size(); ++label) {
        const Elements& on_label = g_open.document.labels[label].elements;
        EXPECT_EQ(on_label.size(), label < 4 ? 3u : 2u) << label;
        EXPECT_EQ(on_label.front().text, "Akten") << label;
        EXPECT_EQ(on_label.back().text, std::to_string(951 + label));
    }
}

TEST_F(BarcodeDialogs, ASeriesTakesTheRestAlongAfterAWeekWithOneLabel)
{
    g_open.document.elements() = {text_new_element("Kiste")};
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "7", .count = 1}));
    EXPECT_TRUE(user_.told.empty());
    EXPECT_FALSE(g_open.sheet_view);
    geo_group_elements(g_open.document.elements(), std::vector{0, 1});
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "8", .count = 3}, 1));
    EXPECT_EQ(user_.last(), ui_string(txt::serie_mit_uebrigen_elementen));
    EXPECT_TRUE(g_open.sheet_view) << "the file of a single label would lose the others";
    std::string shown;
    for (const LabelPosition& label : g_open.document.labels)
        for (const ElementRecord& element : label.elements)
            shown += element.text + ";";
    EXPECT_EQ(shown, "Kiste;8;Kiste;9;Kiste;10;");
    const Elements& second = g_open.document.labels[1].elements;
    EXPECT_TRUE(geo_share_group(second[0], second[1]));
    EXPECT_EQ(undo_step_count(), 2);
}

TEST_F(BarcodeDialogs, TheNextSeriesMayTakeAlongWhatStandsBesideTheOneBefore)
{
    for (const Answer answer : {Answer::yes, Answer::no}) {
        Document& document = g_open.document;
        document.labels = std::vector<LabelPosition>(12);
        doc_switch_label(0);
        document.elements() = {text_new_element("Seeverwaltung")};
        g_open.selection.clear();
        user_.questions = {Answer::yes};
        ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "1", .count = 3}));
        document.labels[1].elements.push_back(text_new_element("reserviert"));
        doc_switch_label(3);
        g_open.selection.clear();
        user_.questions = {answer};
        user_.told.clear();
        ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "4", .count = 2}));
        EXPECT_EQ(user_.told, std::vector{fill_in(txt::neben_der_serie_davor, {"\nSeeverwaltung"})});
        std::string shown;
        for (int label = 3; label < 6; ++label)
            for (const ElementRecord& element : document.labels[label].elements)
                shown += element.text + ";";
        EXPECT_EQ(shown, answer == Answer::yes ? "Seeverwaltung;4;Seeverwaltung;5;" : "4;5;");
        EXPECT_EQ(elements()[g_open.selection[0]].text, "4");
    }
}

TEST_F(BarcodeDialogs, TakingTheRestAlongLeavesAnotherSeriesAsItIs)
{
    Document& document = g_open.document;
    doc_switch_label(4);
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "1", .count = 4}));
    document.labels[6].elements.clear();  // the user has no use for this one
    doc_switch_label(0);
    document.elements() = {text_new_element("Kiste")};
    g_open.selection.clear();
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "7", .count = 3}));
    EXPECT_EQ(user_.last(), ui_string(txt::serie_mit_uebrigen_elementen));
    std::string shown;
    for (int label = 0; label < 8; ++label) {
        for (const ElementRecord& element : document.labels[label].elements)
            shown += element.text + " ";
        shown += "/";
    }
    EXPECT_EQ(shown, "Kiste 7 /Kiste 8 /Kiste 9 //1 /2 //4 /");
}

// Who goes on with the next numbers gets no old ones between them unasked.
TEST_F(BarcodeDialogs, ASeriesThatLacksRoomMayTakeTheLabelsOfAnother)
{
    Document& document = g_open.document;
    const int all = static_cast<int>(document.labels.size());
    const auto make = [&](int label, const char* first, int count, std::optional<int> replaced = {}) {
        doc_switch_label(label);
        g_open.selection.clear();
        EXPECT_TRUE(ser_make_number_series(nullptr, {.first = first, .prefix = "27-", .count = count}, replaced));
    };
    const auto numbers = [&] {
        std::string shown;
        for (const LabelPosition& label : document.labels)
            for (const ElementRecord& element : label.elements)
                shown += element.number() + " ";
        return shown;
    };
    const auto count_up = [](int first, int count) {
        std::string shown;
        for (int i = 0; i < count; ++i)
            shown += std::to_string(first + i) + " ";
        return shown;
    };
    make(0, "97", 2);
    make(2, "11", all - 2);
    make(0, "31", 2, 0);
    EXPECT_TRUE(user_.told.empty()) << "as many as before";

    user_.questions = {Answer::no};
    make(0, "41", all, 0);
    EXPECT_EQ(user_.last(), fill_in(txt::andere_serie_im_weg, {std::to_string(all - 2)}));
    EXPECT_EQ(numbers(), count_up(41, 2) + count_up(11, all - 2));

    user_.questions = {Answer::yes};
    make(0, "51", 4, 0);
    EXPECT_EQ(numbers(), count_up(51, 4) + count_up(13, all - 4)) << "no more than it needs";
    make(0, "61", all, 0);
    EXPECT_EQ(numbers(), count_up(61, all));
    undo_step_back();
    EXPECT_EQ(numbers(), count_up(51, 4) + count_up(13, all - 4));
    make(0, "61", all, 0);

    document.labels[0].elements.clear();
    document.labels[1].elements.clear();
    make(0, "71", 3);
    EXPECT_EQ(numbers(), count_up(71, 3) + count_up(64, all - 3)) << "a new one";

    document.labels = std::vector<LabelPosition>(all);
    make(0, "101", 2);
    make(2, "103", all - 3);  // which leaves one label free
    user_.questions = {Answer::no};
    make(0, "101", 3, 0);
    EXPECT_EQ(user_.last(), fill_in(txt::andere_serie_im_weg, {"1"})) << "no number twice unasked";
    EXPECT_EQ(numbers(), count_up(101, all - 1) + "103 ");
    undo_step_back();
    user_.questions = {Answer::yes};
    make(0, "101", 4, 0);
    EXPECT_EQ(user_.last(), fill_in(txt::andere_serie_im_weg, {"2"}));
    EXPECT_EQ(numbers(), count_up(101, all - 1));
}

TEST_F(BarcodeDialogs, ASeriesTakesThePlaceOfCopiesOfItsText)
{
    ElementRecord number = text_new_element("0001"), elsewhere = number;
    number.left = 40, elsewhere.top = 90;
    for (LabelPosition& label : g_open.document.labels)
        label.elements = {number, text_new_element("Regal"), elsewhere};
    g_open.document.labels[3].elements[0].text = "0017";  // typed there by hand
    g_open.document.current_label = 1;
    g_open.selection = {0};
    const Document before = g_open.document;
    user_.questions = {Answer::no};
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "0001", .count = 3}, 0));
    EXPECT_EQ(user_.told, std::vector{fill_in(txt::soll_nummer_mitzaehlen, {"\n0001"})})
        << "the other labels have the rest";
    std::vector<std::string> shown;
    for (int label = 0; label < 5; ++label) {
        const Elements& elements = g_open.document.labels[label].elements;
        EXPECT_EQ(elements.size(), 3u) << label;
        EXPECT_EQ(elements.back(), elsewhere) << label;
        shown.push_back(elements[0].text);
    }
    EXPECT_EQ(shown, (std::vector<std::string>{"0001", "0001", "0002", "0003", "0001"}));
    undo_step_back();
    EXPECT_EQ(g_open.document, before);
}

TEST_F(BarcodeDialogs, TheSameNumbersOnALabelMayChangeTogether)
{
    const NumberSeriesRequest tables = {.first = "1", .prefix = "TISCH ", .count = 1};
    make_number_and_barcode(tables, series_code39);
    NumberSeriesRequest more = tables;
    more.count = 2;
    ASSERT_TRUE(ser_make_number_series(nullptr, more, 0));
    EXPECT_EQ(user_.last(), fill_in(txt::gleiche_nummern_mit_aendern, {"\nTISCH 1 ... TISCH 2", "\nTISCH 1"}));
    EXPECT_EQ(shown_numbers(), "TISCH 1;TISCH 1;TISCH 2;TISCH 2;");
    EXPECT_EQ(undo_step_count(), 3);
    EXPECT_TRUE(g_open.document.labels[1].elements[1].is_barcode());

    user_.questions = {Answer::no};
    more.first = "5";
    ASSERT_TRUE(ser_make_number_series(nullptr, more, 0));
    EXPECT_EQ(shown_numbers(), "TISCH 5;TISCH 1;TISCH 6;TISCH 2;");
}

// A voucher's number tells its code, also of those that were printed last week.
TEST_F(BarcodeDialogs, WhatRunsAlongStillBelongsToItsNumber)
{
    using Request = NumberSeriesRequest;
    constexpr const char* ean = "400123400011";
    const Request vouchers = {.first = "11", .prefix = "Nr. ", .count = 4},
                  codes = {.type = series_ean13, .first = ean, .count = 4}, seats = {.first = "5", .count = 4},
                  tens = {.first = "210", .step = 10, .count = 4}, more = {.first = "111", .count = 6};
    const auto changed = [](Request request, const char* first, int count, int step = 1, const char* prefix = "Nr. ") {
        request.first = first, request.count = count, request.step = step, request.prefix = prefix;
        return request;
    };
    const struct {
        const char* what;
        Request beside, change;
        const char* numbers;  // beside it, on the labels of the sheet
        int label = 0;
        Answer whole = Answer::yes;
    } cases[] = {
        {"the rest", codes, changed(vouchers, "13", 2), "400123400013 400123400014 "},
        {"the next ones", codes, changed(vouchers, "15", 4), "400123400015 400123400016 400123400017 400123400018 "},
        {"a lost one", codes, changed(vouchers, "3", 1), "400123400003 "},
        {"a lost one, on another label", codes, changed(vouchers, "3", 1), "400123400003 ", 2},
        {"much later", codes, changed(vouchers, "5011", 2), "400123405011 400123405012 "},
        {"the last first", codes, changed(vouchers, "14", 3, -1), "400123400014 400123400013 400123400012 "},
        {"each second", tens, changed(vouchers, "11", 2, 2), "210 230 "},
        {"in steps of its own", tens, changed(vouchers, "12", 2), "220 230 "},
        {"none before the first", seats, changed(vouchers, "1", 2), "5 6 "},
        {"other words", codes, changed(vouchers, "11", 4, 1, "Nummer "),
         "400123400011 400123400012 400123400013 400123400014 "},
        {"other words and again from 1", codes, changed(vouchers, "1", 2, 1, "B"), "400123400011 400123400012 "},
        {"a longer one", more, changed(vouchers, "13", 2), "113 114 115 116 117 118 "},
        {"already changed by hand", changed(vouchers, "81", 4, 1, ""), changed(vouchers, "81", 4, 1, ""),
         "81 81 82 82 83 83 84 84 "},
        {"from a later label", codes, changed(vouchers, "11", 4),
         "400123400011 400123400012 400123400013 400123400014 ", 2},
        {"others from a later label on", codes, changed(vouchers, "23", 4),
         "400123400011 400123400012 400123400023 400123400024 ", 2, Answer::no},
        {"other words from there on", codes, changed(vouchers, "1", 4, 1, "B"),
         "400123400011 400123400012 400123400013 400123400014 ", 2, Answer::no},
    };
    for (const auto& [what, beside, change, numbers, label, whole] : cases) {
        g_open.document.labels = std::vector<LabelPosition>(12);
        g_open.document.current_label = 0;
        g_open.selection.clear();
        user_.questions = {Answer::no};
        ASSERT_TRUE(ser_make_number_series(nullptr, vouchers)) << what;
        g_open.selection.clear();
        ASSERT_TRUE(ser_make_number_series(nullptr, beside)) << what;
        doc_switch_label(label);
        user_.questions = label ? std::deque{whole, Answer::yes} : std::deque{Answer::yes};
        ASSERT_TRUE(ser_make_number_series(nullptr, change, 0)) << what;
        std::string shown;
        for (const LabelPosition& there : g_open.document.labels)
            for (const ElementRecord& element : there.elements)
                shown += element.text_before_number().empty() ? element.text + " " : "";
        EXPECT_EQ(shown, numbers) << what;
    }
}

// The barcodes were made for one sheet, the numbers that come later need more.
TEST_F(BarcodeDialogs, ALongerSeriesTakesThoseBesideItAlong)
{
    ASSERT_TRUE(ser_make_number_series(nullptr, {.type = series_code39, .first = "0381", .count = 2}));
    g_open.selection.clear();
    user_.questions = {Answer::yes};
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "0381", .prefix = "Karton ", .count = 3}));
    EXPECT_EQ(user_.last(), fill_in(txt::gleiche_nummern_mit_aendern, {"\n0381 ... 0383", "\n0381 ... 0382"}));
    EXPECT_EQ(shown_numbers(), "0381;Karton 0381;0382;Karton 0382;Karton 0383;0383;");
}

TEST_F(BarcodeDialogs, TheSameNumbersKeepTheirOwnTextsWhenTheyChangeTogether)
{
    const NumberSeriesRequest crates = {.first = "0097", .prefix = "KISTE ", .count = 1};
    ASSERT_TRUE(ser_make_number_series(nullptr, crates));
    g_open.selection.clear();
    ASSERT_TRUE(
        ser_make_number_series(nullptr, {.type = series_code128, .first = "0097", .prefix = "KI-", .count = 1}));
    NumberSeriesRequest next_week = crates;
    next_week.first = "0105", next_week.count = 2;
    ASSERT_TRUE(ser_make_number_series(nullptr, next_week, 0));
    EXPECT_EQ(user_.last(),
              fill_in(txt::gleiche_nummern_mit_aendern, {"\nKI-0105 ... KI-0106", "\nKI-0097 ... KI-0098"}));
    EXPECT_EQ(shown_numbers(), "KISTE 0105;KI-0105;KISTE 0106;KI-0106;");

    user_.told.clear();
    next_week.prefix = "Kiste ";
    ASSERT_TRUE(ser_make_number_series(nullptr, next_week, 0));
    EXPECT_TRUE(user_.told.empty()) << "the numbers are the same as before";

    next_week.suffix = "/2027";
    ASSERT_TRUE(ser_make_number_series(nullptr, next_week, 0));
    NumberSeriesRequest code = {
        .type = series_code128, .first = "0105", .prefix = "KI-", .suffix = "/2027", .count = 2};
    ASSERT_TRUE(ser_make_number_series(nullptr, code, 1));
    next_week.suffix = "/2028";
    ASSERT_TRUE(ser_make_number_series(nullptr, next_week, 0));
    EXPECT_EQ(shown_numbers(), "Kiste 0105/2028;KI-0105/2028;Kiste 0106/2028;KI-0106/2028;")
        << "the year is that of both";
}

// A file's number stands on its label as text and as barcode. Whichever comes first, both count.
TEST_F(BarcodeDialogs, WhatSaysTheSameAsASeriesMayCountAlong)
{
    const auto on_labels = [](size_t index) {
        std::string all;
        for (int label = 0; label < 3; ++label) {
            const Elements& there = g_open.document.labels[label].elements;
            all += (index < there.size() ? doc_summary(there[index]) : "-") + " ";
        }
        return all;
    };
    const NumberSeriesRequest files = {.first = "117", .prefix = "2026/", .count = 3},
                              articles = {.first = "400638133393", .count = 3}, last = {.first = "9999998", .count = 3};
    const struct {
        NumberSeriesRequest series;
        std::optional<Symbology> symbology;  // else a text
        const char *text, *counted;
    } cases[] = {{files, Symbology::code128, "2026/117", "2026/117 2026/118 2026/119 "},
                 {files, Symbology::code39, "117", "117 118 119 "},
                 {files, {}, "2026/117", "2026/117 2026/118 2026/119 "},
                 {files, {}, "Nr. 2026/117, A", "Nr. 2026/117, A Nr. 2026/118, A Nr. 2026/119, A "},
                 {files, {}, "Nr. 2026/1170", nullptr},
                 {articles, Symbology::ean13, "400638133393", "400638133393 400638133394 400638133395 "},
                 {files, Symbology::code128, "2026/17", nullptr},
                 {last, Symbology::ean8, "9999998", nullptr},
                 {files, Symbology::code25, "117", nullptr}};
    for (const auto& [series, symbology, text, counted] : cases)
        for (const bool is_first : {true, false})
            for (const Answer answer : {Answer::yes, Answer::no}) {
                const std::string which = std::string(text) + (is_first ? " first " : " later ");
                g_open.document.labels = std::vector<LabelPosition>(12);
                const auto make_other = [&, symbology = symbology, text = text] {
                    g_open.selection.clear();
                    if (symbology)
                        return bc_make_element(nullptr, {.symbology = *symbology, .text = text});
                    return canvas_insert_element(text_new_element(text));
                };
                const auto make_series = [&, series = series] {
                    g_open.selection.clear();
                    return ser_make_number_series(nullptr, series);
                };
                user_.questions = {answer};
                user_.told.clear();
                ASSERT_TRUE(is_first ? make_other() && make_series() : make_series() && make_other()) << which;
                const ElementRecord before = elements()[!is_first];
                ASSERT_TRUE(is_first || prt_are_labels_even(nullptr, g_open.document, "", false,
                                                            [](const SheetChange& make) { change_label(make); }));
                const std::string same = doc_summary(before) + " ";
                if (counted && answer == Answer::yes) {
                    EXPECT_EQ(on_labels(!is_first), counted) << which;
                    EXPECT_EQ(user_.told.size(), 1u) << which << user_.last();
                    const ElementRecord& after = elements()[!is_first];
                    EXPECT_EQ(std::tuple(after.left, after.top, after.box_width, after.box_height),
                              std::tuple(before.left, before.top, before.box_width, before.box_height));
                    EXPECT_EQ(bc_element_symbology(after), symbology);
                } else if (answer == Answer::yes || (counted && is_first)) {
                    EXPECT_EQ(on_labels(!is_first), same + same + same) << which;
                } else {
                    EXPECT_EQ(on_labels(!is_first).substr(0, same.size()), same) << which;
                }
            }
}

TEST_F(BarcodeDialogs, OtherNumbersOnALabelMayEndWithAChangedSeries)
{
    const NumberSeriesRequest books = {.type = series_code128, .first = "0201", .prefix = "GN-", .count = 30};
    ASSERT_TRUE(ser_make_number_series(nullptr, books));
    g_open.selection.clear();
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "1", .suffix = ". Buch", .count = 30}));
    NumberSeriesRequest more = books;
    more.first = "0231", more.count = 2;
    user_.questions = {Answer::no};
    ASSERT_TRUE(ser_make_number_series(nullptr, more, 0));
    EXPECT_EQ(user_.last(),
              fill_in(txt::gleiche_nummern_mit_aendern, {"\n31. Buch ... 32. Buch", "\n1. Buch ... 2. Buch"}));
    EXPECT_EQ(shown_numbers(), "GN-0231;1. Buch;GN-0232;2. Buch;");
    more.count = 3;
    user_.questions = {Answer::yes};
    ASSERT_TRUE(ser_make_number_series(nullptr, more, 0));
    EXPECT_EQ(user_.last(),
              fill_in(txt::gleiche_nummern_mit_aendern, {"\n1. Buch ... 3. Buch", "\n1. Buch ... 2. Buch"}));
    EXPECT_EQ(shown_numbers(), "GN-0231;1. Buch;GN-0232;2. Buch;GN-0233;3. Buch;");
}

TEST_F(BarcodeDialogs, SeriesFieldsFollowEachOther)
{
    UiScript user({[](HWND dialog) {
        HWND page = shown_page(dialog);
        auto type = [=](int control, const char* text) {
            SetFocus(GetDlgItem(page, control));
            SetDlgItemTextA(page, control, text);
            SetFocus(GetDlgItem(page, 104));
        };
        EXPECT_EQ(field(page, 102), "12");  // all labels of the sheet
        type(100, "5"), type(101, "2"), type(102, "4");
        EXPECT_EQ(field(page, 103), "11");
        type(103, "21");
        EXPECT_EQ(field(page, 102), "9");
        type(103, "20");  // no step leads there
        EXPECT_EQ(field(page, 102), "9");
        type(100, "10"), type(101, "-3"), type(103, "1");
        EXPECT_EQ(field(page, 102), "4");
        type(103, "22");  // up again
        EXPECT_EQ(field(page, 101) + ", " + field(page, 102), "3, 5");
        type(103, "4");
        EXPECT_EQ(field(page, 101) + ", " + field(page, 102) + ", " + field(page, 103), "-3, 3, 4");
        press(dialog, IDCANCEL);
        return true;
    }});
    ser_show_series_sheet(nullptr, SeriesPage::number);
    EXPECT_TRUE(elements().empty());
}

TEST_F(BarcodeDialogs, ASecondSeriesGoesAsFarAsTheFirst)
{
    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "97", .prefix = "Kiste ", .count = 20}));
    g_open.selection.clear();
    UiScript user({fill_in_page({{100, "97"}}, {series_code128}, IDOK)});
    ser_show_series_sheet(nullptr, SeriesPage::barcode);
    ASSERT_EQ(elements().size(), 2u);
    EXPECT_EQ(elements()[1].series_count, 20) << "else the second sheet has no barcodes";
}

TEST_F(BarcodeDialogs, OtherBarsKeepWhatWasTypedAsFarAsTheyHaveIt)
{
    UiScript user({[](HWND dialog) {
        HWND page = shown_page(dialog);
        SendDlgItemMessageA(page, series_code128, BM_CLICK, 0, 0);
        SetDlgItemTextA(page, 100, "1001"), SetDlgItemTextA(page, 104, "PAL");
        for (const auto& [type, prefix] : {std::pair(series_code39, "PAL"), {series_ean13, ""}}) {
            SendDlgItemMessageA(page, type, BM_CLICK, 0, 0);
            EXPECT_EQ(field(page, 100) + field(page, 104), std::string("1001") + prefix);
        }
        return press(dialog, IDCANCEL), true;
    }});
    ser_show_series_sheet(nullptr, SeriesPage::barcode);
}

TEST_F(BarcodeDialogs, ARefusedPrefixIsNotLostToTheTextTypedNext)
{
    UiScript user({[](HWND dialog) {
        HWND page = shown_page(dialog);
        SendDlgItemMessageA(page, series_code39, BM_CLICK, 0, 0);
        SetFocus(GetDlgItem(page, 104));
        SetDlgItemTextA(page, 104, "inv_");  // Code 39 has capitals only, and no such line
        SetFocus(GetDlgItem(page, 105));
        SendMessageA(GetFocus(), WM_CHAR, 'N', 1);
        EXPECT_EQ(field(page, 104), "INV_N");

        HWND other_type = GetDlgItem(page, series_code128);
        SetFocus(other_type);  // a button that loses the focus while it is pressed would not click
        EXPECT_EQ(GetFocus(), other_type);
        SendMessageA(dialog, WM_COMMAND, IDOK, reinterpret_cast<LPARAM>(GetDlgItem(dialog, IDOK)));
        EXPECT_EQ(GetFocus(), GetDlgItem(page, 104));
        press(dialog, IDCANCEL);
        return true;
    }});
    ser_show_series_sheet(nullptr, SeriesPage::barcode);
}

TEST_F(BarcodeDialogs, RefuseBarcodeNumbersThatOutgrowTheirDigits)
{
    UiScript user({fill_in_page({{100, "9999995"}}, {series_ean8}, IDOK),
                   fill_in_page({{100, "9999995"}, {102, "5"}}, {}, IDOK)});
    ser_show_series_sheet(nullptr, SeriesPage::barcode);
    EXPECT_EQ(user_.told, std::vector{ui_string(txt::barcode_ean_8_ist_7_stellig)});
    EXPECT_EQ(shown_numbers(), "9999995;9999996;9999997;9999998;9999999;");
    for (const LabelPosition& label : g_open.document.labels)
        for (const ElementRecord& element : label.elements)
            EXPECT_TRUE(bc_element_symbol(element));
}

TEST_F(BarcodeDialogs, CircularSeriesKeepTheirFormWhenTheirNumbersChange)
{
    const ArcGeometry geometry = {.inner_radius = 40, .start_angle = 30, .end_angle = 200, .from_outside = true};
    ASSERT_TRUE(ser_make_number_series(
        nullptr, {.type = series_code25_arc, .first = "1000", .count = 3, .check_digit = false, .geometry = geometry}));
    const ElementRecord before = elements()[0];
    UiScript user({fill_in_page({{100, "2000"}}, {}, IDOK)});
    ser_show_series_sheet(nullptr, SeriesPage::barcode);
    EXPECT_EQ(shown_numbers(), "2000;2001;2002;");
    ElementRecord expected = before;
    expected.source = expected.text = "2000";
    EXPECT_EQ(elements()[0], expected);

    ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "2000", .count = 3}, 0));
    EXPECT_EQ(elements()[0].letter_spacing, 0);  // where the ring began
}

TEST_F(BarcodeDialogs, ANumberBecomesABarcodeInItsPlace)
{
    for (const int angle : {0, 90, 180, 270}) {
        ElementRecord text = text_new_element("12");
        text.left = 190, text.top = 110, text.angle = static_cast<int16_t>(angle);
        g_open.document.elements() = {text};
        g_open.selection = {0};
        const RECT before = geo_get_element_box(g_open.scene(), text);
        ASSERT_TRUE(ser_make_number_series(nullptr, {.type = series_code39, .first = "12", .count = 2}, 0));
        const RECT barcode = geo_get_element_box(g_open.scene(), elements()[0]);
        EXPECT_TRUE(PtInRect(&barcode, {(before.left + before.right) / 2, (before.top + before.bottom) / 2})) << angle;

        ASSERT_TRUE(ser_make_number_series(nullptr, {.type = series_text, .first = "12", .count = 2}, 0));
        EXPECT_EQ(elements()[0].left, text.left) << angle;
        EXPECT_EQ(elements()[0].top, text.top) << angle;
    }
}

// The one just made is still selected.
TEST_F(BarcodeDialogs, ANumberAndItsBarcodeStandTogetherUnlessOneShallBecomeTheOther)
{
    const struct {
        int selected;
        SeriesPage page;
        Answer answer;
        size_t elements;
    } cases[] = {
        {series_text, SeriesPage::barcode, Answer::no, 2},  {series_text, SeriesPage::barcode, Answer::yes, 1},
        {series_code39, SeriesPage::number, Answer::no, 2}, {series_code39, SeriesPage::number, Answer::yes, 1},
        {series_text, SeriesPage::number, {}, 1},           {series_code39, SeriesPage::barcode, {}, 1}};
    for (const auto& [selected, page, answer, count] : cases) {
        for (LabelPosition& label : g_open.document.labels)
            label.elements.clear();
        g_open.selection.clear();
        ASSERT_TRUE(ser_make_number_series(nullptr, {.type = selected, .first = "100", .count = 2}));
        user_.told.clear();
        user_.questions = {answer};
        UiScript user({fill_in_page({{100, "500"}, {102, "2"}}, {series_code39}, IDOK)});
        ser_show_series_sheet(nullptr, page);
        EXPECT_EQ(user_.told.size(), answer == Answer() ? 0u : 1u) << user_.last();
        EXPECT_EQ(elements().size(), count);
        EXPECT_EQ(elements().back().number(), "500");
    }
}

TEST_F(BarcodeDialogs, ANumberInTheMiddleStaysThereWhenItGetsLonger)
{
    Document& document = g_open.document;
    document.elements() = {text_new_element("1")};
    ASSERT_TRUE(geo_centre_horizontally(document, 0));
    g_open.selection = {0};
    for (const char* first : {"9", "25", "1200", "7"}) {
        ASSERT_TRUE(ser_make_number_series(nullptr, {.first = first, .count = 3}, 0));
        for (int label = 0; label < 3; ++label) {
            const RECT box = geo_get_element_box(g_open.scene(), document.labels[label].elements.at(0));
            EXPECT_NEAR(box.left + box.right, g_open.view.label_width_px, 4) << first << " " << label;
        }
    }
}

// Where its longest number has room in the middle, but not behind the place where the first one begins
TEST_F(BarcodeDialogs, ALargeSeriesInTheMiddleStaysThereHoweverItGetsWider)
{
    Document& document = g_open.document;
    const auto set_font = [](int dots, int weight) {
        return text_change_targets(
            nullptr, [=](ElementRecord& text) { text.set_letter_height(-dots), text.set_font_weight(weight); });
    };
    const auto set_numbers = [](const char* prefix, const char* first, int count) {
        return ser_make_number_series(nullptr, {.first = first, .prefix = prefix, .count = count}, 0);
    };
    const std::pair<const char*, std::function<bool()>> changes[] = {
        {"larger", [&] { return set_font(500, 400); }},
        {"bold", [&] { return set_font(500, 700); }},
        {"fewer", [&] { return set_numbers("B ", "1", 9); }},
        {"more", [&] { return set_numbers("B ", "1", 24); }},
        {"of two digits", [&] { return set_numbers("", "12", 12); }},
        {"of one and more digits", [&] { return set_numbers("", "1", 240); }},
        {"longer", [&] { return set_numbers("Nr", "1", 12); }},
    };
    for (const int angle : {0, 90}) {
        for (LabelPosition& label : document.labels)
            label.elements.clear();
        document.format.label_width = angle == 0 ? 100 : 60, document.format.label_height = angle == 0 ? 60 : 100;
        geo_apply_label_size(document, g_open.view);
        document.orientation = g_open.view.orientation = angle;
        document.elements() = {text_new_element("B 1")};
        document.elements()[0].angle = angle, document.elements()[0].move_to({100, 200});
        g_open.selection = {0};
        ASSERT_TRUE(set_numbers("B ", "1", 24));
        change_label([](Document& changed) { geo_centre_selection(changed, g_open.view, {0}, SeenAxis::horizontal); });
        for (const auto& [name, change] : changes) {
            ASSERT_TRUE(change()) << name;
            for (const int label : {0, 8, 9, 11})
                for (const ElementRecord& number : document.labels[label].elements) {
                    const RECT box = geo_get_element_view_box(g_open.scene(), number);
                    EXPECT_NEAR(box.left + box.right, g_open.view.shown_width_px(), 6) << name << " " << number.text;
                }
        }
    }
}

TEST_F(BarcodeDialogs, ANumberInTheMiddleDoesNotRunIntoAWordThatIsPutBeforeIt)
{
    Document& document = g_open.document;
    constexpr struct {
        int16_t angle;
        int x, y;  // the way back to the word
    } ways[] = {{0, -1, 0}, {90, 0, 1}, {180, 1, 0}, {270, 0, -1}};
    for (const auto& [angle, x, y] : ways) {
        for (LabelPosition& label : document.labels)
            label.elements.clear();
        document.elements() = {text_new_element("1 von 300")};
        document.elements()[0].angle = angle, document.elements()[0].left = document.elements()[0].top = 100;
        ASSERT_TRUE(angle % 180 == 0 ? geo_centre_horizontally(document, 0) : geo_centre_vertically(document, 0));
        g_open.selection = {0};
        ASSERT_TRUE(ser_make_number_series(nullptr, {.first = "1", .suffix = " von 300", .count = 300}, 0));
        const auto place = [](const ElementRecord& number) { return std::pair(number.left, number.top); };
        const auto start = place(elements()[0]);
        const auto tenth = [&] { return place(std::as_const(document).labels[9].elements.at(0)); };
        const auto in_the_middle = tenth();
        EXPECT_NE(in_the_middle, start) << angle;

        ElementRecord word = text_new_element("Box");
        word.angle = angle;
        const RECT box = geo_get_element_box(g_open.scene(), word);
        const int length = std::max(width_of(box), height_of(box));
        word.move_to({start.first + x * length, start.second + y * length});
        change_label([&](Document& changed) { changed.elements().push_back(word); });
        EXPECT_EQ(tenth(), start) << angle;
        ElementRecord last = elements()[0];
        ser_advance_element(document, last, 299);  // some sheets later
        EXPECT_EQ(place(last), start) << angle;
        change_label([](Document& changed) { changed.elements().pop_back(); });
        EXPECT_EQ(tenth(), in_the_middle) << angle;
        ElementRecord begun = word;
        begun.text.clear();
        g_open.document.elements().push_back(begun);  // with the click, before its first letter
        change_label([&](Document& changed) { changed.elements().back() = word; });
        EXPECT_EQ(tenth(), start) << angle;
    }
}

TEST_F(BarcodeDialogs, ANumberShowsTheColoursThatItsFileKeeps)
{
    ElementRecord text = text_new_element("12");
    text.char_colors.edit().fill(RGB(255, 0, 0));
    text.set_state(state_char_colors, true);
    g_open.document.elements() = {text};
    g_open.selection = {0};
    ASSERT_TRUE(ser_make_number_series(nullptr, {.type = series_text, .first = "12", .count = 2}, 0));
    ByteWriter file;
    doc_write_element(file, elements()[0]);
    ByteReader stored(file.result());
    EXPECT_EQ(text_char_colors(elements()[0]), text_char_colors(doc_parse_element(stored).value()));
}

TEST_F(BarcodeDialogs, ABarcodeStartsToCountInItsPlace)
{
    const auto press_series = [](const char* text) {
        return UiScript::Step([=](HWND dialog) {
            constexpr int series_button = 500;
            if (text)
                SetDlgItemTextA(shown_page(dialog), 100, text);
            return press(shown_page(dialog), series_button), true;
        });
    };
    UiScript user({fill_in_page({{100, "B-0098"}}, {}, IDOK), press_series(nullptr),
                   fill_in_page({{102, "3"}}, {}, IDOK), press_series("4006381333931"), [](HWND dialog) {
                       EXPECT_EQ(field(shown_page(dialog), 100), "4006381333931") << "what was typed before";
                       return fill_in_page({{102, "2"}}, {}, IDOK)(dialog);
                   }});
    bc_show_type_picker(nullptr, 1470);
    ASSERT_EQ(elements().size(), 1u);
    g_open.document.elements()[0].left = 60, g_open.document.elements()[0].box_height = 20;
    bc_show_type_picker(nullptr, 1470);
    EXPECT_EQ(shown_numbers(), "B-0098;B-0099;B-0100;");
    EXPECT_EQ(elements()[0].left, 60);
    EXPECT_EQ(elements()[0].box_height, 20);

    g_open.selection.clear();
    bc_show_type_picker(nullptr, 1410);
    EXPECT_EQ(shown_numbers(), "B-0098;400638133393;B-0099;400638133394;B-0100;");
    EXPECT_TRUE(user.finished());
}

TEST_F(BarcodeDialogs, OnlyARunningNumberTakesThePlaceOfTypedDigits)
{
    const auto first_text_after = [](SeriesPage page) {
        g_open.document.elements() = {text_new_element("2026")};
        g_open.current_element = 0;
        g_open.selection.clear();
        g_canvas.caret_shown = true;
        UiScript user({fill_in_page({{100, "851"}, {102, "1"}}, {series_code39}, IDOK)});
        ser_show_series_sheet(nullptr, page, {.symbology = Symbology::code39});
        g_canvas.caret_shown = false;
        return elements()[0].text;
    };
    EXPECT_EQ(first_text_after(SeriesPage::number), "851");
    EXPECT_EQ(first_text_after(SeriesPage::barcode), "2026") << "the year on the label";
    EXPECT_EQ(elements().size(), 2u);
}

TEST_F(BarcodeDialogs, TwoSeriesStayTwoThroughCloningSavingAndLoading)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const auto format = fmt_select_by_code("vo", 1);
    g_open.document = doc_new_on_format(format->format, format->doc_kind);
    geo_apply_label_size(g_open.document, g_open.view);
    UiScript user({fill_in_page({{100, "100"}, {102, "3"}}, {series_code39}, IDOK)});
    ser_show_series_sheet(nullptr, SeriesPage::barcode);
    canvas_insert_element(elements()[0]);
    ser_redistribute_series(g_open.document, 1);
    g_open.selection = {1};
    user_.questions = {Answer::no};  // the first shall not have the same numbers
    UiScript again({fill_in_page({{100, "500"}}, {}, IDOK)});
    ser_show_series_sheet(nullptr, SeriesPage::barcode);
    const std::string shown = "100;500;101;501;102;502;";
    EXPECT_EQ(shown_numbers(), shown);

    const Bytes file = doc_build_label_file(g_open.document, {});
    const std::vector<LabelPosition> saved = g_open.document.labels;
    g_open.document = doc_parse_label_file(file, "test.ds", {}).document;
    EXPECT_EQ(shown_numbers(), shown);
    for (size_t label = 0; label < 3; ++label)
        EXPECT_TRUE(g_open.document.labels[label].elements == saved[label].elements) << label;
}

TEST_F(BarcodeDialogs, MakeMonthsInTheMiddle)
{
    UiScript user({fill_in_page({}, {501}, IDOK)});
    ser_show_series_sheet(nullptr, SeriesPage::month);
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].text, "|<Januar>|");
    EXPECT_TRUE(elements()[0].has_state(state_centred));
    EXPECT_EQ(ser_shown_text(g_open.document.labels[11].elements[0]), "Dezember");

    // A month series cannot become a number.
    ser_show_series_sheet(nullptr, SeriesPage::number);
    EXPECT_EQ(user_.last(), "Diese Funktion wird f\xFCr dieses Element nicht unterst\xFCtzt!");
}

TEST_F(BarcodeDialogs, MakeTheRegisterThatWasChosen)
{
    constexpr int lists = 100, six_letters = 2;
    UiScript user({[](HWND dialog) {
        SendDlgItemMessageA(shown_page(dialog), lists, CB_SETCURSEL, six_letters, 0);
        return press(dialog, IDOK), true;
    }});
    ser_show_series_sheet(nullptr, SeriesPage::registers);
    int labels = 0;
    for (const LabelPosition& label : g_open.document.labels)
        labels += !label.elements.empty();
    EXPECT_EQ(labels, 6);
}

TEST_F(BarcodeDialogs, MonthsAndRegistersHaveRoomForTheirLongestText)
{
    for (const int orientation : {0, 90})
        for (const ElementKind kind : {ElementKind::month_series, ElementKind::register_series})
            for (const SeriesAlignment alignment : {series_left, series_centred, series_right}) {
                g_open.document.orientation = g_open.view.orientation = orientation;
                g_open.selection.clear();
                for (LabelPosition& label : g_open.document.labels)
                    label.elements.clear();
                ASSERT_TRUE(ser_make_text_series(nullptr, kind, 0, alignment));
                EXPECT_TRUE(geo_lies_on_label(g_open.scene(), elements()[0])) << orientation << ", " << alignment;
            }
}

TEST_F(BarcodeDialogs, ARegisterTellsItsSheetsAndItsLongestText)
{
    constexpr int lists = 100, contents = 200, sheets = 300, hundred_tabs = 9;
    g_open.document.current_label = 8;  // four labels are left
    UiScript user({[](HWND dialog) {
        HWND page = shown_page(dialog);
        SendDlgItemMessageA(page, lists, CB_SETCURSEL, hundred_tabs, 0);
        SendMessageA(page, WM_COMMAND, MAKEWPARAM(lists, CBN_SELCHANGE), 0);
        EXPECT_TRUE(field(page, sheets).ends_with(" 25")) << field(page, sheets);
        char shown[200];
        GetDlgItemTextA(page, contents, shown, sizeof shown);
        EXPECT_NE(std::string(shown).find("Schmid A-E - Schmitt A-Z"), std::string::npos) << shown;
        press(dialog, IDCANCEL);
        return true;
    }});
    ser_show_series_sheet(nullptr, SeriesPage::registers);
}

static UiScript::Step enter_year(const char* year, int button)
{
    return [=](HWND dialog) {
        EXPECT_EQ(dialog_layout::faults(dialog), std::vector<std::string>());
        SetDlgItemTextA(dialog, 1162, year);
        press(dialog, button);
        return true;
    };
}

TEST_F(BarcodeDialogs, AddAndChangeAYear)
{
    UiScript user(
        {enter_year("", IDOK), enter_year("2031", IDOK), enter_year("1999", IDOK), enter_year("5", IDCANCEL)});
    ser_show_year_dialog(nullptr);
    EXPECT_TRUE(elements().empty());
    ser_show_year_dialog(nullptr);
    ser_show_year_dialog(nullptr);
    ser_show_year_dialog(nullptr);
    ASSERT_EQ(elements().size(), 1u);
    EXPECT_EQ(elements()[0].kind, ElementKind::year);
    EXPECT_EQ(elements()[0].text, "1999");
}

TEST_F(BarcodeDialogs, DatesAndNumbersStandBehindTheTextBeingTyped)
{
    const auto insert_number = [] {
        UiScript user({fill_in_page({{100, "7"}, {102, "1"}}, {}, IDOK)});
        ser_show_series_sheet(nullptr, SeriesPage::number);
    };
    for (const std::function<void()>& insert :
         {std::function<void()>(insert_number), std::function<void()>([] { ser_insert_text_element("24.12.2031"); })}) {
        const auto insert_behind = [&](const std::string& typed, int top) {
            g_open.document.elements().clear();
            ser_insert_text_element(typed);
            g_open.document.elements()[0].top = static_cast<int16_t>(top);
            g_open.selection.clear();
            g_canvas.caret_shown = true;
            insert();
            g_canvas.caret_shown = false;
            const int height = geo_get_element_size(g_open.scene(), elements()[0]).cy;
            return POINT{elements()[1].left - elements()[0].left, (elements()[1].top - top) / height};
        };
        constexpr int middle = 100, bottom = 200;
        const POINT behind = insert_behind("Los vom: ", middle);
        EXPECT_GT(behind.x, 20);
        EXPECT_EQ(behind.y, 0);
        std::string full_line;
        while (geo_lies_on_label(g_open.scene(), text_new_element(full_line + "n")))
            full_line += "n";
        for (const auto& [top, line] : {std::pair(middle, 1), {bottom, -1}}) {
            const POINT beside = insert_behind(full_line, top);
            EXPECT_EQ(beside.x, 0);
            EXPECT_EQ(beside.y, line);
        }

        insert_behind(full_line, middle);
        const int second_line = middle + geo_get_element_size(g_open.scene(), elements()[0]).cy;
        ElementRecord next = text_new_element("next line");
        next.move_to({elements()[0].left, second_line});
        g_open.document.elements()[1] = std::move(next);
        g_open.selection.clear();
        g_open.current_element = 0;
        g_canvas.caret_shown = true;
        insert();
        g_canvas.caret_shown = false;
        ASSERT_EQ(elements().size(), 3u);
        EXPECT_EQ(elements()[2].top, second_line);
        EXPECT_GE(elements()[1].top, second_line + (second_line - middle));
    }

    user_.buttons = {IDNO};
    EXPECT_FALSE(ser_insert_text_element(std::string(100, 'W')));
    EXPECT_EQ(elements().size(), 3u);
}

TEST_F(BarcodeDialogs, ADateHasNoPlaceBetweenTheLinesOfAFullLabel)
{
    ElementRecord line = text_new_element("");
    while (geo_lies_on_label(g_open.scene(), text_new_element(line.text + "n")))
        line.text += "n";
    const int height = geo_get_element_size(g_open.scene(), line).cy;
    for (; geo_lies_on_label(g_open.scene(), line); line.top += height)
        g_open.document.elements().push_back(line);
    const Document full = g_open.document;
    const int last = static_cast<int>(elements().size()) - 1;
    ASSERT_GT(last, 1);
    for (const int typed : {0, 1, last}) {
        g_open.selection.clear();
        g_open.current_element = typed;
        g_canvas.caret_shown = true;
        EXPECT_FALSE(ser_insert_text_element("24.12.2031")) << typed;
        g_canvas.caret_shown = false;
        EXPECT_EQ(g_open.document, full) << typed;
    }
    EXPECT_EQ(user_.told, std::vector(3, doc_no_room_for(text_new_element("24.12.2031"))));
}

TEST_F(BarcodeDialogs, ANewDateTakesThePlaceOfTheSelectedOrTypedOne)
{
    const auto clock = local_time;
    local_time = [] { return SYSTEMTIME{2027, 1, 0, 27, 8, 0, 0, 0}; };
    const auto accept = [](HWND dialog) {
        constexpr int calendar = 100;
        SYSTEMTIME day = {};
        SendDlgItemMessageA(dialog, calendar, MCM_GETCURSEL, 0, reinterpret_cast<LPARAM>(&day));
        ++day.wDay;
        SendDlgItemMessageA(dialog, calendar, MCM_SETCURSEL, 0, reinterpret_cast<LPARAM>(&day));
        NMHDR chosen = {GetDlgItem(dialog, calendar), calendar, MCN_SELCHANGE};
        SendMessageA(dialog, WM_NOTIFY, calendar, reinterpret_cast<LPARAM>(&chosen));
        press(dialog, IDOK);
        return true;
    };
    for (const bool is_typed : {false, true})
        for (const auto& [old, count] : {std::pair("1. Mai 2020", 1u), {"Ernte 2020", 2u}}) {
            g_open.document.elements().clear();
            ser_insert_text_element(old);
            g_canvas.caret_shown = is_typed, g_canvas.caret_index = 3;
            UiScript user({accept});
            EXPECT_TRUE(ser_insert_date_text(nullptr));
            g_canvas.caret_shown = false;
            ASSERT_EQ(elements().size(), count);
            EXPECT_EQ(elements().back().text, count == 1 ? "2. Mai 2020" : "28.01.2027");
        }
    g_open.document.elements().clear();
    ser_insert_text_element("haltbar bis 26.01.27, Los 4");
    g_canvas.caret_shown = true, g_canvas.caret_index = 14;
    UiScript user({accept});
    EXPECT_TRUE(ser_insert_date_text(nullptr));
    EXPECT_EQ(elements().back().text, "haltbar bis 27.01.27, Los 4");
    EXPECT_EQ(g_canvas.caret_index, 20);
    g_canvas.caret_shown = false;
    local_time = clock;
}
