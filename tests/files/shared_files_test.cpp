// Files that several users change at the same time.
#include "support/shared_file.h"

#include <gtest/gtest.h>

#include "doc/label_file.h"
#include "doc/open_document.h"
#include "doc/sample_document.h"
#include "files/catalogue.h"
#include "files/change_files.h"
#include "files/element_library.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "kits/tables/tables.h"
#include "label_documents.h"
#include "print/adjustment_table.h"
#include "print/feed_adjustment.h"
#include "program.h"
#include "support/files.h"
#include "support/message.h"

static void have_no_patience(const std::string&, const std::function<bool()>& is_over) { EXPECT_FALSE(is_over()); }

TEST(SharedFiles, StayAsTheyAreWhileSomebodyElseHasHisTurn)
{
    const TestFolder folder;
    Answers user;
    SheetFormat format = sample_document().format;
    format.code = "vo";
    const std::string catalogue = folder / "k.kds", table = folder / "k.dbf", label = folder / "Wein.ds1",
                      stored = folder / "Bier.ds1";
    write_label_file(stored, label_document({"Bier"}));
    ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"NAME", 'C', 10}}));
    g_open.document = label_document({"Wein"});
    CatalogueEntry wine;
    wine.title1 = "Wein";

    const std::pair<std::string, std::function<bool()>> changes[] = {
        {catalogue, [&] { return cat_store_entry(catalogue, nullptr, wine).has_value(); }},
        {catalogue, [&] { return cat_delete_entry(catalogue, wine); }},
        {cat_library_file(), [] { return cat_add_to_library(cat_library_file(), label_document({"A"}).elements()); }},
        {cat_library_file(), [] { return cat_remove_from_library(cat_library_file(), {}); }},
        {own_library_path(), [&] { return fmt_add_own_format(format); }},
        {folder / "zordrgb.lib",
         [] {
             return prt_save_printer_adjustment("Büro", {1, 2});
         }},
        {folder / "ZORVERRGB0.lib",
         [&] {
             return prt_save_feed_adjustment("Büro", format, {{1, 2}, {3, 4}});
         }},
        {table, [&] { return dbf_append_record(table, std::vector<std::string>{"Huber"}) > 0; }},
        {stored,
         [&] {
             const auto change = [](Document& document, const std::string&) {
                 return document.elements()[0].text = "Sekt", Change{true};
             };
             return file_change_each(nullptr, {{stored, stored}}, change).changed == 1;
         }},
        {label, [&] { return doc_save_file(label); }},
    };
    for (const auto& [path, change] : changes) {
        const auto before = read_shared_file(path);
        {
            const FileTurn of_another(path);
            const auto patient = std::exchange(wait_for_turn, have_no_patience);
            EXPECT_FALSE(change()) << path;
            wait_for_turn = patient;
        }
        EXPECT_EQ(read_shared_file(path), before) << path;
        EXPECT_TRUE(change()) << path;
    }
    EXPECT_TRUE(user.last().ends_with("Die Datei ist gerade in einem anderen Programm geöffnet.")) << user.last();
}

// Two users have answered that they want to write over a label, and one of them waits for the other.
TEST(SharedFiles, ALabelThatWasSavedMeanwhileIsNotWrittenOver)
{
    const TestFolder folder;
    Answers user;
    const std::string path = folder / "Wein.ds1";
    g_open.document = label_document({"meins"});
    ASSERT_TRUE(doc_save_file(path));
    static std::string label;
    label = path;
    const auto patient = std::exchange(wait_for_turn, [](const std::string&, const std::function<bool()>& is_over) {
        write_file(label, "von anderen");
        EXPECT_TRUE(is_over());
    });
    static decltype(show_message_box) answer;
    answer = std::exchange(
        show_message_box, [](HWND owner, const std::wstring& text, const std::wstring& caption, UINT style) {
            EXPECT_FALSE(somebody_has_turn(label)) << "others wait until the user has read the message";
            return answer(owner, text, caption, style);
        });
    EXPECT_FALSE(doc_save_file(path));
    wait_for_turn = patient;
    EXPECT_EQ(user.last(), "Jemand hat diese Datei geändert, seit Sie sie geöffnet haben.");
    EXPECT_EQ(read_file(path)->size(), 11u);
}
