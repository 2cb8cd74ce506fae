#include "print_jobs/job_files.h"

#include <gtest/gtest.h>

#include <commctrl.h>

#include <algorithm>
#include <array>
#include <iterator>
#include <random>
#include <sstream>

#include "barcode/series.h"
#include "barcode/series_type.h"
#include "database/data_source.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "files/label_documents.h"
#include "formats/format_applier.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "kits/table/table.h"
#include "kits/tables/tables.h"
#include "print/job_grid.h"
#include "print_jobs/composition_wizard.h"
#include "print_jobs/found_again.h"
#include "print_jobs/job_wizards.h"
#include "print_jobs/record_printing.h"
#include "program.h"
#include "support/files.h"
#include "ui.h"
#include "ui/dialog_parts.h"

class PrintJobs : public testing::Test {
protected:
    PrintJobs()
    {
        create_folders(folder / "Druckauftrag");
        create_folders(folder / "DB_Druckauftrag");
        doc_open({}, "");
    }
    ~PrintJobs() override { doc_open({}, ""); }

    void write_job(const std::string& name, const LabelJob& job)
    {
        write_file(prt_job_file(JobKind::labels, name), prt_build_job_file(job));
    }

    TestFolder folder;
    Answers user;
};

static UiScript::Step save_as(const char* name)
{
    return [=](HWND dialog) {
        ui_set_text(dialog, 100, name);
        ui_set_text(dialog, 102, "Frau Müller");
        ui_set_text(dialog, 103, "jeden\r\nMontag");
        press(dialog, IDOK);
        return true;
    };
}

// A label whose fields show a table of guests
static Document guest_label(const TestFolder& folder, const char* text)
{
    Document label = label_document({text});
    label.database.path = folder / "gaeste.dbf";
    EXPECT_TRUE(dbf_createDB(label.database.path, std::vector<DbFieldEntry>{{"NAME", 'C', 20, 0}}));
    for (const char* name : {"Anna", "Bert", "Carl"})
        EXPECT_TRUE(dbf_append_record(label.database.path, std::vector<std::string>{name}));
    return label;
}

// The same with a field, saved and open
static Document open_guest_field(const TestFolder& folder)
{
    Document label = guest_label(folder, "|NAME|");
    label.elements()[0].kind = ElementKind::db_field;
    write_label_file(folder / "Gast.ds", label);
    doc_open(label, folder / "Gast.ds");
    return label;
}

static void save_records(const Document& label, const std::vector<ChosenRecord>& records)
{
    prt_show_db_job_save_dialog(nullptr, {label, dbs_read_table(label.database), records});
}

// ---- Files

static const LabelJob two_files = {
    {"24.12.2026", "Anna", ""}, "xx", {{0, "C:\\Wein\\Rot.ds", 3, "C:\\Rück\\seite.ds1"}, {1, "D:\\b.ds1", 0}}};

TEST_F(PrintJobs, TakeTheBytesThatOtherProgramsKnow)
{
    const Bytes file = prt_build_job_file(two_files);
    ASSERT_EQ(file.size(), 1050u + 2 * 1032 + 8 + 9 + 4);
    ByteReader reader(file);
    EXPECT_EQ(reader.text(14), std::string("xx\1\0", 4) + "24.12.2026");
    reader.seek(1038);
    EXPECT_EQ(reader.i16(), 1);
    reader.seek(1046);
    EXPECT_EQ(reader.i32(), 2);
    reader.skip(2 + 512);
    EXPECT_EQ(reader.fixed_text(512), "Rot.ds");
    EXPECT_EQ(reader.u16(), 3);
    EXPECT_EQ(reader.counted_text(), "C:\\Rück\\");
}

TEST_F(PrintJobs, WhatIsDamagedIsNoJob)
{
    write_job("Wein", two_files);
    const auto job = prt_read_job_file("Wein");
    ASSERT_TRUE(job);
    EXPECT_EQ(job->note.date, "24.12.2026");
    EXPECT_EQ(job->rows.at(0).back, "C:\\Rück\\seite.ds1");

    Bytes file = prt_build_job_file(two_files);
    for (const size_t size : {size_t{0}, size_t{1049}, file.size() - 1}) {
        write_file(prt_job_file(JobKind::labels, "Wein"), std::span(file).first(size));
        EXPECT_FALSE(prt_read_job_file("Wein")) << size;
    }
    file[1049] = 0x7F;  // a count of two thousand million
    write_file(prt_job_file(JobKind::labels, "Wein"), file);
    EXPECT_FALSE(prt_read_job_file("Wein"));
}

TEST_F(PrintJobs, WithoutBackSidesHaveShorterRows)
{
    const RecordJob job = {{}, "xx", "C:\\a.ds1", "C:\\a.dbf", {{7, 2, {}}, {9, 1, {}}}};
    Bytes file = prt_build_job_file(job);
    file[1038] = 0;
    file.erase(file.end() - 4, file.end());
    file.erase(file.end() - 10, file.end() - 6);
    file.insert(file.end(), 20, 'x');  // what some programs told behind them
    write_file(prt_job_file(JobKind::records, "kurz"), file);
    const auto read = prt_read_db_job_file("kurz");
    ASSERT_TRUE(read);
    EXPECT_EQ(read->records.at(1).record, 9);
}

// ---- Saving

TEST_F(PrintJobs, AreSavedUnderAnyGoodNameAndNeverReplacedUnasked)
{
    {
        UiScript script({save_as("..\\Wein"), save_as(""), save_as("Wein 2.5")});
        prt_show_job_save_dialog(nullptr, two_files);
        EXPECT_TRUE(script.finished());
        EXPECT_EQ(user.told.size(), 2u);
    }
    EXPECT_EQ(prt_list_job_files(JobKind::labels), std::vector<std::string>{"Wein 2.5"});
    EXPECT_EQ(prt_read_job_file("Wein 2.5")->note.remark, "jeden\r\nMontag");

    user.questions = {Answer::no};
    UiScript script({save_as("Wein 2.5"), press_button(IDCANCEL)});
    prt_show_job_save_dialog(nullptr, {});
    EXPECT_EQ(prt_read_job_file("Wein 2.5")->rows.size(), 2u);
}

TEST_F(PrintJobs, ALabelWithoutAFileIsKeptBesideItsJob)
{
    const Document label = guest_label(folder, "Gast");
    const std::string not_saved = folder / "Aus Vorlage.ds1";  // as a template names it
    doc_open(label, not_saved);
    UiScript script({save_as("Serie")});
    save_records(label, {{2, 4, {}}});
    EXPECT_FALSE(file_exists(not_saved));
    const auto job = prt_read_db_job_file("Serie");
    ASSERT_TRUE(job);
    EXPECT_EQ(job->label_file, folder / "DB_Druckauftrag\\Serie.dv1");
    EXPECT_EQ(texts_in(job->label_file), "Gast|");
    EXPECT_EQ(job->records.at(0).copies, 4);
    EXPECT_TRUE(user.last().starts_with("Der Druckauftrag hat eine eigene Kopie")) << user.last();
}

TEST_F(PrintJobs, UnsavedChangesReplaceTheLabelsFileOnlyWhenTheUserAgrees)
{
    const std::string path = folder / "Karte.ds1";
    write_label_file(path, label_document({"alt"}));
    const Document changed = guest_label(folder, "neu");
    doc_open(changed, path);
    g_open.modified = true;
    user.questions = {Answer::no};
    UiScript script({save_as("Serie")});
    save_records(changed, {});
    EXPECT_EQ(user.told.at(0), "Karte.ds1\n\nMöchten Sie speichern?");
    EXPECT_EQ(texts_in(path), "alt|");
    EXPECT_EQ(texts_in(prt_read_db_job_file("Serie")->label_file), "neu|");

    UiScript agreeing({save_as("Serie 2")});
    save_records(changed, {});
    EXPECT_EQ(texts_in(path), "neu|");
    EXPECT_EQ(prt_read_db_job_file("Serie 2")->label_file, path);
    EXPECT_FALSE(g_open.modified);
}

TEST_F(PrintJobs, AreNotSavedWithTheNumbersThatRecordsHadBefore)
{
    const Document label = guest_label(folder, "Gast");
    doc_open(label, "");
    UiScript script({[&](HWND dialog) {
        EXPECT_TRUE(dbf_delete_record(label.database.path, 1));  // by a colleague, while the name is typed
        return save_as("Serie")(dialog);
    }});
    save_records(label, {{2, 1, {}}});
    EXPECT_TRUE(user.last().starts_with("Die Datenbank wurde inzwischen")) << user.last();
    EXPECT_TRUE(prt_list_job_files(JobKind::records).empty());
}

// ---- The wizards

// None of a dialog without pages
static UiScript::Step choose_job(const char* name)
{
    return [=](HWND sheet) {
        HWND list = GetDlgItem(shown_page(sheet), 100);
        SendMessageA(list, LB_SELECTSTRING, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(name));
        SendMessageA(shown_page(sheet), WM_COMMAND, MAKEWPARAM(100, LBN_SELCHANGE), reinterpret_cast<LPARAM>(list));
        PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_NEXT, 0);
        return true;
    };
}

static std::string column_of(HWND grid, int column)
{
    std::string texts;
    for (int row = 1; row <= CKTBLGetRowCount(grid); ++row)
        texts += CKTBLGetText(grid, row, column) + ",";
    return texts;
}

// Once the labels of a job are listed
static UiScript::Step on_grid(std::function<void(HWND page, HWND grid)> act)
{
    return [=](HWND sheet) {
        HWND page = shown_page(sheet), grid = GetDlgItem(page, 101);
        if (!CKTBLGetRowCount(grid))
            return false;
        act(page, grid);
        return true;
    };
}

// Opens a job in its wizard, does the steps there and leaves it.
static void open_job(const char* name, std::vector<UiScript::Step> steps)
{
    steps.insert(steps.begin(), choose_job(name));
    steps.push_back([](HWND sheet) { return shown_page(sheet) != sheet && (press(sheet, IDCANCEL), true); });
    UiScript script(std::move(steps));
    prt_show_job_wizard(nullptr);
    EXPECT_TRUE(script.finished());
}

TEST_F(PrintJobs, ComeBackWithTheirCopies)
{
    constexpr int id_preview = 999;
    write_label_file(folder / "Rot.ds", label_document({"A", "B", "C"}));  // the third label is new
    write_label_file(folder / "Weiss.ds", label_document({"D"}));
    const std::string red = folder / "Rot.ds";
    write_job("Wein", {{}, "xx", {{0, red, 0}, {0, red, 2}, {1, folder / "Weiss.ds", 1}}});
    open_job("Wein", {on_grid([](HWND page, HWND grid) {
                          EXPECT_EQ(column_of(grid, job_column::texts), "A,B,C,D,");
                          EXPECT_EQ(column_of(grid, job_column::copies), "0,2,0,1,");
                          press(page, id_preview);  // of what has copies
                      }),
                      [](HWND preview) { return shown_page(preview) == preview && (press(preview, IDCANCEL), true); },
                      on_grid([](HWND, HWND grid) {
                          EXPECT_EQ(CKTBLGetSelectedRows(grid), (std::vector<int>{2, 4}));
                      })});
}

TEST_F(PrintJobs, TellThatTheirLabelsHaveTheMeasuresFromBeforeTheirSheetWasCorrected)
{
    Document label = guest_label(folder, "Saft");
    ASSERT_TRUE(fmt_add_own_format(label.format));
    const FormatRecord made = own_formats().front();
    label.format = fmt_apply_record(made, format_group_own);
    write_label_file(folder / "Saft.ds", label);
    write_job("Saft", {{}, label.format.code, {{0, folder / "Saft.ds", 1}}});
    const auto open = [] { open_job("Saft", {on_grid([](HWND, HWND) {})}); };
    open();
    EXPECT_TRUE(user.told.empty());
    label.format.top_offset += 0.5;
    ASSERT_TRUE(fmt_replace_own_format(made, label.format));
    open();
    ASSERT_EQ(user.told.size(), 1u);
    EXPECT_NE(user.last().find("Saft.ds"), std::string::npos);

    write_file(
        prt_job_file(JobKind::records, "Saft"),
        prt_build_job_file(RecordJob{{}, label.format.code, folder / "Saft.ds", label.database.path, {{1}, {2}}}));
    UiScript script({choose_job("Saft"),
                     [](HWND sheet) { return GetDlgItem(shown_page(sheet), 1172) && (press(sheet, IDCANCEL), true); }});
    prt_show_db_job_wizard(nullptr);
    EXPECT_TRUE(script.finished());
    EXPECT_EQ(user.told, std::vector(2, user.told[0]));
    Sleep(20);
    write_file(folder / "Saft.ds", read_file(folder / "Saft.ds").value());  // changed after the job
    open();
    ASSERT_EQ(user.told.size(), 3u) << "one message tells both";
    EXPECT_TRUE(user.last().starts_with("Seit der Druckauftrag") && user.last().ends_with(user.told[0]));
    fmt_delete_own_format(FormatRecord(own_formats().front()));  // deleting reads the library anew
}

TEST_F(PrintJobs, TellThatABackSideHasChanged)
{
    const Document label = guest_label(folder, "Karte");
    const std::string front = folder / "Karte.ds", back = folder / "hinten.ds1";
    write_label_file(front, label);
    write_job("Karte", {{}, label.format.code, {{0, front, 1, back}}});
    write_file(prt_job_file(JobKind::records, "Karte"),
               prt_build_job_file(RecordJob{
                   {}, label.format.code, front, label.database.path, {{.record = 1, .copies = 1, .back = back}}}));
    Sleep(20);
    write_label_file(back, label);
    open_job("Karte", {on_grid([](HWND, HWND) {})});
    UiScript script({choose_job("Karte"),
                     [](HWND sheet) { return GetDlgItem(shown_page(sheet), 1172) && (press(sheet, IDCANCEL), true); }});
    prt_show_db_job_wizard(nullptr);
    EXPECT_TRUE(script.finished());
    ASSERT_EQ(user.told.size(), 2u);
    for (const std::string& told : user.told)
        EXPECT_NE(told.find("hinten.ds1"), std::string::npos) << told;
}

TEST_F(PrintJobs, OfRecordsShowTheFileThatTheyName)
{
    const Document guests = open_guest_field(folder);
    for (const std::string name : {"Gast.dv1", "Gast.dsm"}) {
        const std::string path = folder / name;
        write_label_file(path, guests);
        Sleep(20);
        write_label_file(folder / "Gast.ds1", guests);  // made from the template, perhaps for one guest alone
        const std::vector<ChosenRecord> records = {{.record = 1, .back = path}};
        write_file(prt_job_file(JobKind::records, "Fest"),
                   prt_build_job_file(RecordJob{{}, "xx", path, guests.database.path, records}));
        UiScript script({choose_job("Fest"), [&](HWND sheet) {
                             HWND list = GetDlgItem(shown_page(sheet), 1172);
                             if (!list)
                                 return false;
                             EXPECT_EQ(g_open.path, path);
                             EXPECT_EQ(list_text(list, 0, 2), name);
                             EXPECT_FALSE(g_open.sheet_view) << "only one label is filled: " << name;
                             return press(sheet, IDCANCEL), true;
                         }});
        prt_show_db_job_wizard(nullptr);
        EXPECT_TRUE(script.finished());
    }
}

TEST_F(PrintJobs, FindTheirLabelsOnAChangedSheet)
{
    constexpr int id_save = 333;
    const std::string red = folder / "Rot.ds";
    write_job("Wein", {{}, "xx", {{0, red, 1, {}, " 1\tA"}, {0, red, 2, {}, " 2\tB"}, {0, red, 3, {}, " 3\tC"}}});
    Sleep(20);
    write_label_file(folder / "Rot.ds", label_document({"B", "neu", "Cc"}));
    open_job("Wein", {on_grid([](HWND page, HWND grid) {
                          EXPECT_EQ(column_of(grid, job_column::copies), "2,0,3,");
                          press(page, id_save);
                      }),
                      save_as("Wein neu")});
    ASSERT_EQ(user.told.size(), 1u) << "one message tells both";
    EXPECT_NE(user.last().find("Rot.ds"), std::string::npos);
    EXPECT_TRUE(user.last().ends_with("mit der Anzahl 0 in der Liste:\nneu")) << user.last();
    EXPECT_EQ(prt_read_job_file("Wein neu")->rows.at(2).label, " 3\tCc");
}

TEST_F(PrintJobs, KeepTheirCopiesWhenASeriesBeginsWithAnotherNumber)
{
    Document sheet = label_document({"52"});  // it began with 51
    ElementRecord& number = sheet.elements()[0];
    number.kind = ElementKind::running_number, number.sub_kind = series_text;
    number.source = number.text, number.series_count = 9, number.series_step = 1;
    ser_spread_series(sheet, 0);
    write_label_file(folder / "Akten.ds", sheet);
    LabelJob job = {{}, "xx", {}};
    for (int place = 1; place <= 9; ++place)
        job.rows.push_back({0,
                            folder / "Akten.ds",
                            place,
                            {},
                            (place > 6 ? "+ " : " ") + std::to_string(place) + "\t" + std::to_string(50 + place)});
    write_job("Akten", job);
    open_job("Akten", {on_grid([](HWND, HWND grid) {
                 EXPECT_EQ(column_of(grid, job_column::texts), "52,53,54,55,56,57,58,59,60,");
                 EXPECT_EQ(column_of(grid, job_column::copies), "1,2,3,4,5,6,7,8,9,");
             })});
}

// One misprinted label is printed again without the other twenty, but numbers told for several belong together.
TEST_F(PrintJobs, AskWhetherOnlyMarkedLabelsArePrinted)
{
    constexpr int id_copies = 100, id_count = 100, id_finish = 12325, id_printer = 1139;
    using Rows = std::vector<int>;
    const Rows all = {1, 2, 3};
    struct Case {
        int first_copies;
        Rows marked;
        const char* typed;
        std::deque<Answer> answer;
        Rows printed;
    };
    const Case cases[] = {
        {1, {2}, "", {Answer::yes}, {2}}, {1, {2}, "", {Answer::no}, all}, {1, {2}, "3", {Answer::yes}, {2}},
        {5, {2}, "", {Answer::yes}, {2}}, {5, {2}, "3", {}, all},          {1, all, "", {}, all},
    };
    const std::string file = folder / "Tore.ds";
    write_label_file(file, label_document({"Tor A", "Tor B", "Tor C"}));
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message() << &c - cases);
        write_job("Tore", {{}, "xx", {{0, file, c.first_copies}, {0, file, 1}, {0, file, 1}}});
        HWND labels = nullptr;
        std::vector<UiScript::Step> steps = {on_grid([&](HWND page, HWND grid) {
            labels = grid;
            CKTBLSelectRows(grid, c.marked);
            if (*c.typed)
                press(page, id_copies);
        })};
        if (*c.typed)
            steps.push_back([&](HWND dialog) {
                if (shown_page(dialog) != dialog)
                    return false;
                ui_set_text(dialog, id_count, c.typed);
                return press(dialog, IDOK), true;
            });
        steps.push_back([&](HWND sheet) { return shown_page(sheet) != sheet && (press(sheet, id_finish), true); });
        steps.push_back([&](HWND dialog) {
            if (!GetDlgItem(dialog, id_printer))
                return false;
            EXPECT_EQ(CKTBLGetSelectedRows(labels), c.printed);
            return press(dialog, IDCANCEL), true;
        });
        user.questions = c.answer;
        user.told.clear();
        open_job("Tore", steps);
        EXPECT_EQ(user.told.size(), c.answer.size()) << user.last();
    }
}

TEST_F(PrintJobs, LoseABackSideThatIsNotWantedAnyMore)
{
    constexpr int id_back_side = 106, id_none = 202;
    write_label_file(folder / "Rot.ds", label_document({"A", "B"}));
    const std::string red = folder / "Rot.ds";
    write_job("Wein", {{}, "xx", {{0, red, 1, red}, {0, red, 1, red}}});
    open_job("Wein", {on_grid([](HWND page, HWND grid) {
                          CKTBLSelectRows(grid, std::vector{2});
                          press(page, id_back_side);
                      }),
                      press_button(id_none),
                      on_grid([](HWND, HWND grid) { EXPECT_EQ(column_of(grid, job_column::back), "Rot.ds,,"); })});
}

TEST_F(PrintJobs, GoOnWithTheLabelsThatAreFound)
{
    create_folders(folder / "neu");
    write_label_file(folder / "neu\\Rot.ds", label_document({"A"}));
    write_label_file(folder / "Druckauftrag\\Blau.ds", label_document({"B"}));  // beside the job
    const auto lost = [&](int design, const char* name) { return LabelJob::Row{design, folder / name, 1}; };
    write_job("Wein", {{}, "xx", {lost(0, "alt\\Rot.ds"), lost(1, "weg\\Weiss.ds"), lost(2, "weg\\Blau.ds")}});
    user.folders = {folder / "neu"};
    open_job("Wein", {on_grid([](HWND, HWND grid) { EXPECT_EQ(column_of(grid, job_column::texts), "A,B,"); })});
    ASSERT_EQ(user.told.size(), 1u);
    EXPECT_NE(user.last().find(folder / "weg\\Weiss.ds"), std::string::npos) << user.last();
}

TEST_F(PrintJobs, AreNotOpenedWithoutTheirFiles)
{
    write_job("Wein", two_files);
    open_job("Wein", {[&](HWND sheet) {
                          if (user.told.empty())
                              return false;
                          EXPECT_TRUE(GetDlgItem(shown_page(sheet), 305));  // still on the first page
                          press(shown_page(sheet), 3);
                          return true;
                      },
                      [&](HWND sheet) {
                          if (user.told.size() < 2)
                              return false;
                          EXPECT_EQ(SendDlgItemMessageA(shown_page(sheet), 100, LB_GETCOUNT, 0, 0), 0);
                          return true;
                      }});
    EXPECT_TRUE(user.told[0].ends_with("gefunden:\nC:\\Rück\\seite.ds1\nC:\\Wein\\Rot.ds\nD:\\b.ds1")) << user.told[0];
    EXPECT_TRUE(prt_list_job_files(JobKind::labels).empty());
}

TEST_F(PrintJobs, OfRecordsShowTheirLabelAndLeaveTheOpenOneAlone)
{
    const std::string table = folder / "gaeste.dbf";
    ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"NAME", 'C', 20, 0}}));
    for (const char* name : {"Anna", "Bert"})
        ASSERT_TRUE(dbf_put_record(table, dbf_get_anz_records(table) + 1, std::vector<std::string>{name}));
    Document label = label_document({"|NAME|", "|NAME|"});
    for (const int number : {0, 1}) {
        ElementRecord& field = label.labels[number].elements[0];
        field.kind = ElementKind::db_field;
        field.db_table = 3;  // the table had others before it then
    }
    label.database.path = table;
    write_label_file(folder / "Gast.ds", label);
    const RecordJob job = {{}, "xx", folder / "Gast.ds", table, {{2, 3, folder / "weg.ds1"}, {1, 1, {}}, {40, 1, {}}},
                           1};
    write_file(prt_job_file(JobKind::records, "Fest"), prt_build_job_file(job));

    doc_open(label_document({"offen"}), "");
    g_open.modified = true;
    char back_side[100] = "?";
    UiScript script({choose_job("Fest"), [&](HWND sheet) {
                         HWND list = GetDlgItem(shown_page(sheet), 1172);
                         if (!list)
                             return false;
                         EXPECT_EQ(ListView_GetItemCount(list), 2);  // the table has no record 40
                         ListView_GetItemText(list, 0, 2, back_side, sizeof back_side);
                         EXPECT_EQ(g_open.document.current_label, 1);
                         ListView_SetItemState(list, 0, LVIS_SELECTED, LVIS_SELECTED);
                         EXPECT_EQ(g_open.document.elements().at(0).text, "Bert");
                         press(sheet, IDCANCEL);
                         return true;
                     }});
    prt_show_db_job_wizard(nullptr);
    EXPECT_TRUE(script.finished());
    ASSERT_EQ(user.told.size(), 2u);
    EXPECT_NE(user.told[0].find(folder / "weg.ds1"), std::string::npos) << user.told[0];
    EXPECT_STREQ(back_side, "");  // such a job can be printed
    EXPECT_EQ(g_open.document.elements().at(0).text, "offen");
    EXPECT_TRUE(g_open.modified);

    for (const int last : {1, 2}) {  // the second one is gone
        write_file(prt_job_file(JobKind::records, "Fest"),
                   prt_build_job_file(RecordJob{{}, "xx", job.label_file, table, {{1}, {last}}}));
        ASSERT_TRUE(last == 1 ? dbf_delete_record(table, 1) : dbf_put_field(table, 1, 0, "Carl"));
        UiScript again({choose_job("Fest"), [&](HWND sheet) {
                            return GetDlgItem(shown_page(sheet), 1172) && (press(sheet, IDCANCEL), true);
                        }});
        prt_show_db_job_wizard(nullptr);
        EXPECT_TRUE(again.finished());
        EXPECT_NE(user.last().find(table), std::string::npos) << "it was changed after the job was saved";
    }
}

// What stands in these columns when a job of records is opened, and a + when the page says that new ones are missing
static std::string listed_records(const char* job, std::initializer_list<int> columns)
{
    constexpr int id_list = 1172, id_new_are_missing = 309;
    std::string listed;
    UiScript opening({choose_job(job), [&](HWND sheet) {
                          HWND list = GetDlgItem(shown_page(sheet), id_list);
                          if (!list)
                              return false;
                          for (int row = 0; row < ListView_GetItemCount(list); ++row) {
                              for (const int column : columns)
                                  listed += list_text(list, row, column);
                              listed += " ";
                          }
                          if (GetWindowLongA(GetDlgItem(shown_page(sheet), id_new_are_missing), GWL_STYLE) & WS_VISIBLE)
                              listed += "+";
                          return press(sheet, IDCANCEL), true;
                      }});
    prt_show_db_job_wizard(nullptr);
    EXPECT_TRUE(opening.finished());
    return listed;
}
constexpr int copies_column = 1, back_column = 2, first_field_column = 4;

// Their numbers change when a colleague deletes one before them.
TEST_F(PrintJobs, OfRecordsKnowThemByWhatStandsInThem)
{
    Document label = open_guest_field(folder);
    const std::string table = label.database.path;
    ASSERT_TRUE(dbf_add_field(table, "KURS", 20));
    ASSERT_TRUE(dbf_add_field(table, "TELEFON", 20));  // which the label does not show
    ASSERT_TRUE(dbf_put_record(table, 3, std::vector<std::string>{"Carl", "Yoga", "0731 5"}));
    ElementRecord course = label.elements()[0];
    course.text = "|KURS|";
    course.db_table = 1;
    label.elements().push_back(course);
    write_label_file(folder / "Gast.ds", label);
    doc_open(label, folder / "Gast.ds");
    UiScript saving({save_as("Fest")});
    save_records(label, {{3, 5}, {2, 1}});

    ASSERT_TRUE(dbf_delete_record(table, 1));
    const std::string asked = "2 Karl Yoga\n\nSollen sie";  // only the user knows whether that is Carl
    const struct {
        std::vector<std::string> carl;
        const char* listed;
        std::vector<std::string> told;
    } cases[] = {{{"Carl", "Yoga", "0731 5"}, "5Carl 1Bert ", {}},
                 {{"Carl", "Yoga", "0228 7"}, "5Carl 1Bert ", {}},
                 {{"Carl", "Chor", "0731 5"}, "5Carl 1Bert ", {"geändert:\n2 Carl Chor (bisher Carl Yoga)\n"}},
                 {{"Karl", "Yoga", "0731 5"}, "1Bert 1Karl ", {"nicht mehr in der Datenbank:\n3 Carl Yoga", asked}}};
    for (const auto& c : cases) {
        user.told.clear();
        user.questions = {Answer::yes};
        ASSERT_TRUE(dbf_put_record(table, 2, c.carl));
        EXPECT_EQ(listed_records("Fest", {copies_column, first_field_column}), c.listed);
        ASSERT_EQ(user.told.size(), c.told.size()) << c.listed;
        for (size_t i = 0; i < c.told.size(); ++i)
            EXPECT_NE(user.told[i].find(c.told[i]), std::string::npos) << user.told[i];
    }
    ASSERT_TRUE(dbf_delete_record(table, 2));
    EXPECT_EQ(listed_records("Fest", {copies_column, first_field_column}), "1Bert ");
    EXPECT_TRUE(user.last().ends_with("Datenbank:\n3 Carl Yoga")) << user.last();
}

// A label gets next year's list, while this year's stays in its folder.
TEST_F(PrintJobs, OfRecordsAskWhichTableCountsWhenTheirLabelHasAnotherOne)
{
    Document label = open_guest_field(folder);
    UiScript saving({save_as("Fest")});
    save_records(label, {{2, 5}});
    label.database.path = folder / "gaeste 2027.dbf";
    ASSERT_TRUE(dbf_createDB(label.database.path, std::vector<DbFieldEntry>{{"NAME", 'C', 20, 0}}));
    for (const char* name : {"Dora", "Emil", "Bert"})
        ASSERT_TRUE(dbf_append_record(label.database.path, std::vector<std::string>{name}));
    write_label_file(folder / "Gast.ds", label);
    user.questions = {Answer::no};
    EXPECT_EQ(listed_records("Fest", {first_field_column}), "Bert ");
    user.questions = {Answer::yes};
    EXPECT_EQ(listed_records("Fest", {first_field_column}), "Bert +");
}

// A new best-before date stands behind long ingredients.
TEST_F(PrintJobs, NameRecordsOnceThatBeginAsBefore)
{
    Document label = open_guest_field(folder);
    const std::string table = label.database.path, ingredients(60, 'x');
    ASSERT_TRUE(dbf_add_field(table, "TEE", 80));
    label.elements().push_back(label.elements()[0]);
    label.elements()[1].text = "|TEE|", label.elements()[1].db_table = 1;
    write_label_file(folder / "Gast.ds", label);
    doc_open(label, folder / "Gast.ds");
    ASSERT_TRUE(dbf_put_field(table, 3, 1, ingredients + "2027"));
    UiScript saving({save_as("Fest")});
    save_records(label, {{3, 1}});
    ASSERT_TRUE(dbf_put_field(table, 3, 1, ingredients + "2028"));
    EXPECT_EQ(listed_records("Fest", {first_field_column}), "Carl ");
    EXPECT_NE(user.last().find("geändert:\n3 Carl xxx"), std::string::npos) << user.last();
    EXPECT_NE(user.last().find("xxx...\n"), std::string::npos) << user.last();
    EXPECT_EQ(user.last().find("bisher"), std::string::npos) << user.last();
}

// All users of the program folder can read print jobs.
TEST_F(PrintJobs, TellNothingOfRecordsThatWereNotChosen)
{
    const Document label = open_guest_field(folder);
    UiScript saving({save_as("Fest")});
    save_records(label, {{2, 1}});
    const Bytes file = read_file(prt_job_file(JobKind::records, "Fest")).value();
    const std::string text(file.begin(), file.end());
    EXPECT_NE(text.find("Bert"), std::string::npos) << "to tell the user when he is gone";
    for (const char* other : {"Anna", "Carl"})
        EXPECT_EQ(text.find(other), std::string::npos) << other;
}

// A club prints for all its members, and has new ones each week.
TEST_F(PrintJobs, OfAllRecordsOfferThoseThatHaveComeSince)
{
    const Document label = open_guest_field(folder);
    const std::string back = folder / "Club.ds";
    write_label_file(back, label_document({"Club"}));
    const struct {
        const char* job;
        std::vector<ChosenRecord> saved;
        Answer answer;
        const char* listed;
    } cases[] = {{"Alle",
                  {{3, 5, back}, {1, 1, back}, {2, 1, back}},
                  Answer::yes,
                  "5Club.dsCarl 1Club.dsAnna 1Club.dsBert 1Club.dsDora "},
                 {"Paare", {{1, 2, back}, {2, 2}, {3, 2}}, Answer::yes, "2Club.dsAnna 2Bert 2Carl 2Dora "},
                 {"Ohne neue", {{1}, {2}, {3}}, Answer::no, "1Anna 1Bert 1Carl +"},
                 {"Einige", {{3, 5}, {1, 1}}, Answer::yes, "5Carl 1Anna +"}};
    for (const auto& c : cases) {
        UiScript saving({save_as(c.job)});
        save_records(label, c.saved);
    }
    ASSERT_TRUE(dbf_append_record(label.database.path, std::vector<std::string>{"Dora"}));
    for (const auto& c : cases) {
        user.questions = {c.answer};
        user.told.clear();
        EXPECT_EQ(listed_records(c.job, {copies_column, back_column, first_field_column}), c.listed) << c.job;
        EXPECT_EQ(user.told.size(), std::string(c.job) == "Einige" ? 0u : 1u);
    }
}

// The first line names the columns.
static TableRows table_of(const std::vector<std::string>& lines)
{
    TableRows table;
    for (const std::string& line : lines) {
        std::vector<std::string>& texts = table.fields.empty() ? table.fields : table.records.emplace_back();
        std::istringstream cells(line);
        for (std::string text; std::getline(cells, text, ',');)
            texts.push_back(text);
    }
    return table;
}

static std::vector<FoundAgain> find_again(const TableRows& then, const TableRows& now)
{
    return prt_find_again(prt_take_fingerprint(then), prt_take_fingerprint(now));
}

TEST(FoundAgain, ARecordIsKnownByWhatTellsItApart)
{
    const struct {
        const char* what;
        std::vector<std::string> then, now;
        std::vector<int> found;
    } cases[] = {
        {"two have moved house, and the list was sorted",
         {"TITEL,NAME,ORT,NR", "Herr,Maier,Ulm,77", "Frau,Groß,Ulm,50", "Herr,Alt,Trier,12"},
         {"TITEL,NAME,ORT,NR", "Frau,Groß,Köln,50", "Herr,Maier,Bonn,77", "Herr,Kurz,Ulm,20"},
         {2, 1, -1}},
        {"one has left, and her husband has moved",
         {"VORNAME,NAME,ORT", "Dora,Vogel,Bonn", "Karl,Vogel,Bonn", "Ida,Kurz,Bonn"},
         {"VORNAME,NAME,ORT", "Karl,Vogel,Ulm", "Ida,Kurz,Bonn"},
         {-1, 1, 2}},
        {"one has left, and another one of her name is new",
         {"VORNAME,NAME,ORT", "Ida,Kurz,Bonn", "Dora,Vogel,Bonn", "Emil,Alt,Ulm"},
         {"VORNAME,NAME,ORT", "Ida,Kurz,Bonn", "Emil,Alt,Ulm", "Dora,Huber,Köln"},
         {1, -1, 2}},
        {"columns have come, gone and changed places",
         {"Name,Ort,Straße", "Kurz,Ulm,Weg 1", "Kurz,Ulm,Weg 2", "Alt,Ulm,Weg 3"},
         {"KDNR,STRASSE,NAME", "1,Weg 2,Kurz", "2,Weg 3,Alt", "3,Weg 1,Kurz"},
         {3, 1, 2}},
        {"a new price list with one more article",
         {"ARTIKEL,GRÖSSE,PREIS", "Dübel,6,1.00", "Dübel,8,2.00", "Nagel,8,3.00"},
         {"ARTIKEL,GRÖSSE,PREIS", "Dübel,6,2.00", "Dübel,7,1.50", "Dübel,8,3.00", "Nagel,8,4.00"},
         {1, 3, 4}},
        {"one has moved between one who has stayed and one who has left",
         {"NAME,ORT", "Alt,Ulm", "Kurz,Bonn", "Groß,Trier"},
         {"NAME,ORT", "Alt,Ulm", "Kurz,Köln", "Neu,Essen"},
         {1, 2, -1}},
        {"one has moved between one who has left and one who has stayed",
         {"NAME,ORT", "Groß,Trier", "Kurz,Bonn", "Alt,Ulm"},
         {"NAME,ORT", "Neu,Essen", "Kurz,Köln", "Alt,Ulm"},
         {-1, 2, 3}},
        {"all have got new numbers and lie in another order",
         {"NR,ARTIKEL,GRÖSSE", "1,Dübel,6", "2,Dübel,8", "3,Nagel,8"},
         {"NR,ARTIKEL,GRÖSSE", "71,Nagel,8", "72,Dübel,8", "73,Dübel,6"},
         {3, 2, 1}},
        {"telephones are written in another way, and one has moved",
         {"VORNAME,NAME,ORT,TELEFON", "Ida,Alt,Ulm,0731-5", "Udo,Kurz,Bonn,0228-7", "Eva,Groß,Trier,0651-2"},
         {"VORNAME,NAME,ORT,TELEFON", "Ida,Alt,Ulm,+49 731 5", "Udo,Kurz,Köln,+49 221 9", "Mia,Neu,Essen,+49 201 4"},
         {1, 2, -1}},
        {"a new export has a new date, and one has moved",
         {"VORNAME,NAME,ORT,STAND", "Ida,Alt,Ulm,1.1.", "Udo,Kurz,Bonn,1.1.", "Eva,Groß,Trier,1.1."},
         {"VORNAME,NAME,ORT,STAND", "Eva,Groß,Trier,1.2.", "Ida,Alt,Ulm,1.2.", "Mia,Neu,Essen,1.2.",
          "Udo,Kurz,Köln,1.2."},
         {2, 4, 1}},
        {"one has left, and who is new has no telephone either",
         {"NAME,TELEFON,FAX,ORT", "Alt,,,Bonn", "Kurz,,,Ulm"},
         {"NAME,TELEFON,FAX,ORT", "Alt,,,Bonn", "Neu,,,Trier"},
         {1, -1}},
        {"one has left a course, and who is new there shares it and the town, as others do",
         {"KURS,TAG,RAUM,ORT,NAME,WEG", "Yoga,Mo,1,Ulm,Alt,7", "Yoga,Mo,1,Ulm,Groß,3", "Yoga,Mo,1,Ulm,Kurz,5",
          "Chor,Di,2,Ulm,Huber,2"},
         {"KURS,TAG,RAUM,ORT,NAME,WEG", "Yoga,Mo,1,Ulm,Alt,8", "Yoga,Mo,1,Ulm,Neu,9", "Yoga,Mo,1,Ulm,Kurz,5",
          "Chor,Di,2,Ulm,Huber,2"},
         {1, -1, 3, 4}},
        {"who is new has no telephone either, by which the others are known",
         {"ANREDE,TELEFON,NAME", "Frau,1,Alt", "Herr,2,Groß", "Frau,,Kurz"},
         {"ANREDE,TELEFON,NAME", "Frau,1,Alt", "Herr,2,Lang", "Frau,,Neu"},
         {1, 2, -1}},
        {"new prices that others had before",
         {"ARTIKEL,GRÖSSE,PREIS", "Dübel,6,1.00", "Dübel,8,1.20", "Dübel,10,1.44"},
         {"ARTIKEL,GRÖSSE,PREIS", "Dübel,10,1.20", "Dübel,8,1.00", "Dübel,6,0.90"},
         {3, 2, 1}},
        {"who is new in a short list lives where one lived who has left",
         {"NAME,ORT", "Alt,Ulm", "Kurz,Bonn", "Groß,Trier", "Huber,Essen"},
         {"NAME,ORT", "Alt,Ulm", "Neu,Bonn", "Groß,Trier", "Huber,Essen"},
         {1, -1, 3, 4}},
        {"one of two has left who were told apart by a column that is gone",
         {"NAME,ORT,WEG", "Alt,Ulm,1", "Alt,Ulm,2", "Kurz,Bonn,3"},
         {"NAME,ORT", "Alt,Ulm", "Kurz,Bonn"},
         {-1, -1, 2}},
        {"new numbers and new prices",
         {"NR,ARTIKEL,GRÖSSE,PREIS", "1,Dübel,6,1.00", "2,Dübel,8,1.20", "3,Nagel,8,1.44"},
         {"NR,ARTIKEL,GRÖSSE,PREIS", "13,Nagel,8,1.60", "12,Dübel,8,1.44", "11,Dübel,6,1.20"},
         {3, 2, 1}},
        {"one article has got another price",
         {"ARTIKEL,PREIS", "Dübel,1.00", "Nagel,1.20", "Haken,1.44", "Öse,2.00"},
         {"ARTIKEL,PREIS", "Dübel,1.00", "Nagel,1.30", "Haken,1.44", "Öse,2.00"},
         {1, 2, 3, 4}},
        {"new prices, and one article is listed twice for two labels",
         {"ARTIKEL,PREIS", "Dübel,1.00", "Nagel,1.20", "Nagel,1.20"},
         {"ARTIKEL,PREIS", "Nagel,1.30", "Nagel,1.30", "Dübel,1.20"},
         {3, 1, 2}},
        {"who is new in a list of three lives where one lived who has left",
         {"NAME,ORT", "Alt,Ulm", "Kurz,Bonn", "Groß,Trier"},
         {"NAME,ORT", "Alt,Ulm", "Neu,Bonn", "Groß,Trier"},
         {1, -1, 3}},
        {"one has left, and the others got the numbers of their rows again",
         {"NR,NAME,ORT", "1,Alt,Ulm", "2,Kurz,Bonn", "3,Groß,Trier"},
         {"NR,NAME,ORT", "1,Kurz,Bonn", "2,Groß,Trier"},
         {-1, 1, 2}},
        {"the only one has left", {"NAME,ORT", "Alt,Ulm"}, {"NAME,ORT", "Neu,Bonn"}, {-1}},
        {"who is listed twice stays so", {"NAME", "Alt", "Kurz", "Alt"}, {"NAME", "Kurz", "Alt", "Alt"}, {2, 1, 3}},
    };
    for (const auto& c : cases) {
        std::vector<int> found;
        for (const FoundAgain& again : find_again(table_of(c.then), table_of(c.now)))
            found.push_back(again.record);
        EXPECT_EQ(found, c.found) << c.what;
    }
}

// Of 400 pupils there is always one of the same name, town and year.
TEST(FoundAgain, HardlyAnybodyTakesThePlaceOfAStrangerWhoHasLeft)
{
    std::mt19937 chance(1);
    const auto pupil = [&] {
        std::vector<std::string> texts;
        for (const int different : {2, 12, 16, 60, 7, 8, 3, 500})
            texts.push_back(std::to_string(chance() % different));
        return texts;
    };
    TableRows then = table_of({"A,B,C,D,E,F,G,H"});
    std::ranges::generate_n(std::back_inserter(then.records), 400, pupil);
    TableRows now = then;
    std::ranges::generate_n(now.records.begin(), 40, pupil);
    const auto found = find_again(then, now);
    EXPECT_LE(std::ranges::count_if(found, &FoundAgain::is_changed), 40 / 10);
    EXPECT_EQ(found[40].record, 41);
}

// Lists as offices keep them, some of which are short. What is changed is told before it is printed.
TEST(FoundAgain, NobodyIsPrintedForSomebodyElse)
{
    std::mt19937 chance(1);
    const auto below = [&](size_t count) { return static_cast<int>(chance() % count); };
    const auto text = [&](int column) { return std::to_string(below(std::array{10000, 30, 300, 10000}[column])); };
    int chosen = 0, untold = 0, wrong = 0, lost = 0;
    for (int run = 0; run < 2000; ++run) {
        const int columns = 2 + run % 3, rows = 3 + below(8);
        int people = 0;
        const auto newcomer = [&] {  // the last column tells who it is, and is taken off the tables
            std::vector<std::string> texts;
            for (int column = 0; column < columns; ++column)
                texts.push_back(text(column));
            texts.push_back(std::to_string(people++));
            return texts;
        };
        TableRows then = {{"NAME", "ORT", "VORNAME", "STRASSE"}, {}};
        then.fields.resize(columns);
        std::ranges::generate_n(std::back_inserter(then.records), rows, newcomer);
        TableRows now = then;
        auto& records = now.records;
        for (int change = below(4); change >= 0; --change) {
            const int row = below(records.size()), column = below(columns);
            switch (below(6)) {
            case 0:
                records.push_back(newcomer());
                break;
            case 1:
                if (records.size() > 1)
                    records.erase(records.begin() + row);
                break;
            case 2:  // who has left is followed by one from the same town
                records.push_back(newcomer());
                std::swap(records[row], records.back());
                records[row][1] = records.back()[1];
                records.pop_back();
                break;
            case 3:
                records[row][1] = text(1);
                break;
            case 4:
                std::ranges::sort(records, {}, [=](const auto& texts) { return texts[column]; });
                break;
            case 5:
                records[row][column] += "x";
            }
        }
        const auto take_people = [](TableRows& table) {
            std::vector<std::string> people;
            for (auto& texts : table.records) {
                people.push_back(texts.back());
                texts.pop_back();
            }
            return people;
        };
        const auto before = take_people(then), after = take_people(now);
        const std::vector<FoundAgain> found = find_again(then, now);
        for (int i = 0; i < rows; ++i, ++chosen) {
            const auto [record, is_changed] = found[i];
            if (record < 0)
                lost += static_cast<int>(std::ranges::count(after, before[i]));
            else if (after[record - 1] != before[i])
                ++(is_changed ? wrong : untold);
        }
    }
    EXPECT_EQ(untold, 0);
    EXPECT_LT(wrong, chosen / 1000);
    EXPECT_LT(lost, chosen / 30) << "such as those whose name was corrected";
}

TEST_F(PrintJobs, OfRecordsFollowTheirLabelToItsConvertedOrRenamedTable)
{
    const std::string table = folder / "gaeste.dbf", workbook = folder / "gaeste.xls";
    ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"NAME", 'C', 20, 0}}));
    ASSERT_TRUE(dbf_put_record(table, 1, std::vector<std::string>{"Anna"}));
    ASSERT_TRUE(write_file(workbook, "from which it was made"));
    Document label = label_document({"|NAME"});
    ElementRecord& field = label.elements()[0];
    field.kind = ElementKind::db_field;
    label.database.path = table, label.database.source_kind = 1;
    write_label_file(folder / "Gast.ds", label);
    for (const std::string& of_job : {workbook, folder / "frueher.dbf"}) {
        write_file(prt_job_file(JobKind::records, "Fest"),
                   prt_build_job_file(RecordJob{{}, "xx", folder / "Gast.ds", of_job, {{1}}}));
        UiScript script({choose_job("Fest"), [&](HWND sheet) {
                             HWND list = GetDlgItem(shown_page(sheet), 1172);
                             EXPECT_TRUE(list) << of_job << user.last();
                             EXPECT_EQ(ListView_GetItemCount(list), 1);
                             press(sheet, IDCANCEL);
                             return true;
                         }});
        prt_show_db_job_wizard(nullptr);
        EXPECT_TRUE(script.finished());
    }
}

TEST_F(PrintJobs, SheetsArePutTogetherFromChosenFiles)
{
    constexpr int id_found = 1172, id_add = 103, id_kind = 333, id_copies = 100, id_count = 100, id_all = 200;
    const Document wine = label_document({"Rot", "", "Weiß"});
    write_label_file(folder / "Ordner\\Wein.ds", wine);
    write_label_file(folder / "Ordner\\Bier.ds", label_document({"Bier"}));
    write_label_file(folder / "Ordner\\Anders.ds", label_document({"Saft"}, "Flaschen"));  // another sheet
    HWND first_page = nullptr;
    UiScript script(
        {[&](HWND sheet) {
             first_page = shown_page(sheet);
             return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_NEXT, 0), true;
         },
         [&](HWND sheet) {
             HWND page = shown_page(sheet);
             if (page == first_page)
                 return false;
             HWND found = GetDlgItem(page, id_found);
             EXPECT_EQ(ListView_GetItemCount(found), 2);  // whole sheets, as the open one
             for (const int kind : {1, 0}) {
                 SendDlgItemMessageA(page, id_kind, CB_SETCURSEL, kind, 0);
                 SendMessageA(page, WM_COMMAND, MAKEWPARAM(id_kind, CBN_SELCHANGE), 0);
                 EXPECT_EQ(ListView_GetItemCount(found), kind == 0 ? 2 : 0);
             }
             ListView_SetItemState(found, -1, LVIS_SELECTED, LVIS_SELECTED);
             SendMessageA(page, WM_COMMAND, id_add, 0);
             return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_NEXT, 0), true;
         },
         [&](HWND sheet) {
             HWND grid = GetDlgItem(shown_page(sheet), 101);
             if (GetDlgItem(shown_page(sheet), id_found) || !CKTBLGetRowCount(grid))
                 return false;
             EXPECT_EQ(column_of(grid, job_column::texts), "Bier,Rot,Weiß,");
             EXPECT_EQ(column_of(grid, job_column::copies), "1,1,1,");
             CKTBLSelectRows(grid, {2});
             return press(shown_page(sheet), id_copies), true;
         },
         [&](HWND dialog) {
             if (shown_page(dialog) != dialog)
                 return false;
             SetDlgItemTextA(dialog, id_count, "7");
             return press(dialog, IDOK), true;
         },
         [&](HWND sheet) { return shown_page(sheet) != sheet && (press(shown_page(sheet), id_copies), true); },
         [&](HWND dialog) {
             if (shown_page(dialog) != dialog)
                 return false;
             EXPECT_EQ(ui_get_text(dialog, id_count), "7") << "who only looks changes nothing";
             return press(dialog, IDOK), true;
         },
         [&](HWND sheet) {
             if (shown_page(sheet) == sheet)
                 return false;
             return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_BACK, 0), true;
         },
         [&](HWND sheet) {  // one file less
             HWND page = shown_page(sheet), chosen = GetDlgItem(page, 1173);
             if (!chosen)
                 return false;
             ListView_SetItemState(chosen, 0, LVIS_SELECTED, LVIS_SELECTED);
             SendMessageA(page, WM_COMMAND, 104, 0);
             return PostMessageA(sheet, PSM_PRESSBUTTON, PSBTN_NEXT, 0), true;
         },
         [&](HWND sheet) {
             HWND grid = GetDlgItem(shown_page(sheet), 101);
             if (GetDlgItem(shown_page(sheet), id_found))
                 return false;
             EXPECT_EQ(column_of(grid, job_column::texts), "Rot,Weiß,");
             EXPECT_EQ(column_of(grid, job_column::copies), "7,1,");
             SendMessageA(shown_page(sheet), WM_COMMAND, id_all, 0);
             EXPECT_EQ(GetFocus(), grid) << "a number that is typed now is for the marked labels";
             return press(sheet, IDCANCEL), true;
         }});
    g_open.sheet_view = true;
    prt_show_composition_wizard(nullptr, wine.format);
    g_open.sheet_view = false;
    EXPECT_TRUE(script.finished());
    EXPECT_TRUE(user.told.empty());
}
