#include "files/catalogue_dialog.h"

#include <gtest/gtest.h>

#include "canvas/canvas_state.h"
#include "canvas/mouse.h"
#include "files/catalogue_entry_dialog.h"
#include "files/catalogue_list.h"
#include "files/document_files.h"
#include "label_documents.h"
#include "program.h"
#include "strings_main.h"
#include "support/settings.h"
#include "ui.h"
#include "ui/dialog_parts.h"
#include "ui/main_window.h"

constexpr int id_title1 = 201, id_title2 = 202, id_place = 209, id_first = 100, id_next = 102, id_save = 335,
              id_delete = 336;

class CatalogueDialogs : public testing::Test {
protected:
    ~CatalogueDialogs() override { doc_open({}, ""); }

    std::string make_label(const std::string& name)
    {
        const std::string path = join_path(folders.data, name + ".ds1");
        write_label_file(path, label_document({name}));
        return path;
    }
    void enter_open_label(const std::string& title)
    {
        cat_show_entry_dialog(nullptr);
        ui_set_text(g_modeless_dialog, id_title1, title);
        press(g_modeless_dialog, IDOK);
        handle_messages();
        EXPECT_FALSE(g_modeless_dialog);
    }
    Catalogue entries() { return cat_read_catalogue(cat_catalogue_in_use()).value(); }

    TestFolder folder;
    Answers answers;
};

TEST_F(CatalogueDialogs, EnterEachLabelOnceAndMarkIt)
{
    const std::string wine = make_label("Wein"), honey = make_label("Honig");
    ASSERT_TRUE(file_load_document(wine));
    enter_open_label("Rotwein");
    EXPECT_FALSE(g_open.modified);
    enter_open_label("Weißwein");
    ASSERT_EQ(1u, entries().size());
    EXPECT_EQ("Weißwein", entries()[0].title1);
    EXPECT_EQ(cat_entry_text(entries()[0], 0), doc_read_label_file(wine).document.elements().back().memo);

    ASSERT_TRUE(file_load_document(honey));
    enter_open_label("Honig");
    EXPECT_EQ(2u, entries().size());

    // A copy under another name is another label, though it has the mark.
    ASSERT_TRUE(file_save_document(join_path(folders.data, "Met.ds1")));
    enter_open_label("Met");
    EXPECT_EQ(3u, entries().size());

    // One that was given another name is still the same.
    const std::string renamed = join_path(folders.data, "Honigwein.ds1");
    ASSERT_TRUE(MoveFileA(g_open.path.c_str(), renamed.c_str()));
    ASSERT_TRUE(file_load_document(renamed));
    enter_open_label("Honigwein");
    ASSERT_EQ(3u, entries().size());
    EXPECT_EQ(renamed, entries()[2].label_file);
    EXPECT_EQ("Honigwein", entries()[2].title1);
}

TEST_F(CatalogueDialogs, TheMarkReplacesNoWorkOfOthersUnasked)
{
    const std::string wine = make_label("Wein");
    ASSERT_TRUE(file_load_document(wine));
    Sleep(20);
    write_label_file(wine, label_document({"vom Kollegen"}));
    answers.buttons = {IDNO};
    enter_open_label("Rotwein");
    EXPECT_EQ("vom Kollegen|", texts_in(wine));
    EXPECT_TRUE(g_open.modified);
}

// Both have opened the template before either has saved his label.
TEST_F(CatalogueDialogs, TheMarkReplacesNoLabelThatAColleagueMadeFromTheSameTemplate)
{
    const std::string blank = join_path(folders.data, "Preis.dv1"), label = join_path(folders.data, "Preis.ds1");
    write_label_file(blank, label_document({"Vorlage"}));
    ASSERT_TRUE(file_load_document(blank));
    ASSERT_EQ(label, g_open.path);
    write_label_file(label, label_document({"vom Kollegen"}));
    answers.buttons = {IDNO};
    enter_open_label("Preis");
    EXPECT_EQ("vom Kollegen|", texts_in(label));
    EXPECT_TRUE(g_open.modified);
}

TEST_F(CatalogueDialogs, ShowLabelsAndStoreWhatWasTyped)
{
    Catalogue catalogue;
    for (const char* name : {"Wein", "Honig", "Met"}) {
        CatalogueEntry& entry = catalogue.emplace_back();
        entry.title1 = name;
        entry.label_file = make_label(name);
    }
    ASSERT_TRUE(cat_write_catalogue(cat_catalogue_in_use(), catalogue));
    const UiScript script({
        [](HWND dialog) {
            EXPECT_EQ("Wein", g_open.document.elements().at(0).text);
            ui_set_text(dialog, id_title2, "rot");
            press(dialog, id_next);
            return true;
        },
        [](HWND dialog) {
            EXPECT_EQ("2", ui_get_text(dialog, id_place));
            EXPECT_EQ("Honig", g_open.document.elements().at(0).text);
            press(dialog, id_delete);
            return true;
        },
        [](HWND dialog) {
            EXPECT_EQ("rot", ui_get_text(dialog, id_title2));
            press(dialog, id_next);
            return true;
        },
        [](HWND dialog) {
            press(dialog, IDCANCEL);
            return true;
        },
    });
    cat_show_catalogue_dialog(nullptr);
    ASSERT_EQ(2u, entries().size());
    EXPECT_EQ("rot", entries()[0].title2);
    EXPECT_EQ(catalogue[2].label_file, g_open.path);
}

TEST_F(CatalogueDialogs, TellWhatHasNoRoomOfATextDraggedIntoATitle)
{
    ASSERT_TRUE(file_load_document(make_label("Stadtbücherei Musterstadt am Fluss")));
    cat_show_entry_dialog(nullptr);
    const HWND title = GetDlgItem(g_modeless_dialog, id_title1);
    const auto drag_text = [&] {
        RECT field;
        GetWindowRect(title, &field);
        SetCursorPos(field.left + 5, field.top + 5);
        g_canvas.take_text(0);
        canvas_release_outside(ReleasedOver::other_window);
    };
    ui_set_text(g_modeless_dialog, id_title1, "");
    drag_text();
    EXPECT_EQ("Stadtbücherei Musterstadt", ui_get_text(g_modeless_dialog, id_title1));
    EXPECT_EQ(answers.last(), fill_in(txt::text_ist_zu_lang_fuer_das_feld, {"25"}));
    ui_set_text(g_modeless_dialog, id_title1, "Rücken");
    drag_text();
    EXPECT_EQ("Rücken Stadtbücherei Must", ui_get_text(g_modeless_dialog, id_title1));
    press(g_modeless_dialog, IDCANCEL);
    handle_messages();
}

TEST_F(CatalogueDialogs, ShowWhatColleaguesChangeMeanwhile)
{
    static Catalogue catalogue;
    catalogue.assign(3, {});
    for (size_t place = 0; place < catalogue.size(); ++place)
        catalogue[place].title1 = "Wein " + std::to_string(place);
    ASSERT_TRUE(cat_write_catalogue(cat_catalogue_in_use(), catalogue));
    const UiScript script({
        [](HWND dialog) {
            catalogue[1].title1 = "Honig";
            cat_write_catalogue(cat_catalogue_in_use(), catalogue);
            press(dialog, id_next);
            return true;
        },
        [](HWND dialog) {
            EXPECT_EQ("Honig", ui_get_text(dialog, id_title1));
            catalogue.erase(catalogue.begin() + 1);
            cat_write_catalogue(cat_catalogue_in_use(), catalogue);
            press(dialog, id_delete);
            return true;
        },
        [](HWND dialog) {
            EXPECT_EQ("Wein 2", ui_get_text(dialog, id_title1));
            press(dialog, IDCANCEL);
            return true;
        },
    });
    cat_show_catalogue_dialog(nullptr);
    EXPECT_EQ(answers.last(), ui_string(txt::dieser_datensatz_wurde_inzwischen_an));
    EXPECT_EQ(catalogue, entries());
}

TEST_F(CatalogueDialogs, AskBeforeTheyKeepAnEntryBesideThatOfAColleague)
{
    for (const bool wants_both : {false, true}) {
        static Catalogue changed;
        changed.assign(1, {});
        ASSERT_TRUE(cat_write_catalogue(cat_catalogue_in_use(), changed));
        const UiScript script({
            [](HWND dialog) {
                changed[0].title1 = "vom Kollegen";
                cat_write_catalogue(cat_catalogue_in_use(), changed);
                ui_set_text(dialog, id_title2, "eigenes");
                press(dialog, id_save);
                return true;
            },
            press_button(IDCANCEL),
        });
        answers.questions = {wants_both ? Answer::yes : Answer::no, Answer::no};
        cat_show_catalogue_dialog(nullptr);
        ASSERT_EQ(entries().size(), wants_both ? 2u : 1u);
        EXPECT_EQ(entries()[0], changed[0]);
        EXPECT_EQ(entries().back().title2, wants_both ? "eigenes" : "");
    }
}

TEST_F(CatalogueDialogs, KeepWhatIsTypedWhenTheQuestionForItIsCancelled)
{
    ASSERT_TRUE(cat_write_catalogue(cat_catalogue_in_use(), Catalogue(2)));
    const UiScript script({[](HWND dialog) {
                               ui_set_text(dialog, id_title1, "Rotwein");
                               return press(dialog, id_next), true;
                           },
                           [](HWND dialog) {
                               EXPECT_EQ(ui_get_text(dialog, id_title1), "Rotwein");
                               return press(dialog, IDCANCEL), true;
                           }});
    answers.questions = {Answer::cancel, Answer::no};
    cat_show_catalogue_dialog(nullptr);
    EXPECT_TRUE(script.finished());
}

TEST_F(CatalogueDialogs, FindALabelThatGotAnotherName)
{
    const std::string before = make_label("Wein"), after = join_path(folders.data, "Rotwein.ds1");
    CatalogueEntry entry;
    entry.label_file = before;
    ASSERT_TRUE(cat_write_catalogue(cat_catalogue_in_use(), {entry}) && MoveFileA(before.c_str(), after.c_str()));
    answers.files = {after};
    {
        const UiScript script({press_button(IDCANCEL)});
        cat_show_catalogue_dialog(nullptr);
    }
    EXPECT_EQ(g_open.path, after);
    EXPECT_EQ(entries().at(0).label_file, after);

    ASSERT_TRUE(DeleteFileA(after.c_str()));
    answers.questions = {Answer::no};
    const UiScript script({press_button(IDCANCEL)});
    cat_show_catalogue_dialog(nullptr);
    EXPECT_NE(answers.last().find(after), std::string::npos) << "nothing stays blank without a word";
}

// Each customer has a folder with labels of the same names, and the catalogue lies in one of them.
TEST_F(CatalogueDialogs, ShowTheLabelThatWasEnteredThoughOneOfItsNameLiesBesideThem)
{
    const std::string catalogue = join_path(folders.data, "Meier\\Kunden.kds");
    ini_write("Katalog", "Name", catalogue);
    for (const char* customer : {"Meier", "Schulz", "Kopie"})
        create_folders(join_path(folders.data, customer));
    for (const char* name : {"Meier\\Adresse", "Schulz\\Adresse"}) {
        ASSERT_TRUE(file_load_document(make_label(name)));
        enter_open_label(name);
    }
    const auto show = [](int button) {
        const UiScript script({press_button(button), press_button(IDCANCEL)});
        cat_show_catalogue_dialog(nullptr);
        return g_open.path;
    };
    const std::string label = join_path(folders.data, "Schulz\\Adresse.ds1");
    EXPECT_EQ(label, show(id_next));
    ASSERT_TRUE(DeleteFileA(label.c_str()));
    EXPECT_EQ(label, show(id_next)) << "nothing took the place of what is open still";

    // With a copy of its folder came copies of the labels.
    const std::string copied_label = make_label("Kopie\\Adresse"), copy = join_path(folders.data, "Kopie\\Kunden.kds");
    ASSERT_TRUE(CopyFileA(catalogue.c_str(), copy.c_str(), TRUE));
    ini_write("Katalog", "Name", copy);
    EXPECT_EQ(copied_label, show(id_first));
}

// A backup was brought back to another drive, or the program folder has a new place.
TEST_F(CatalogueDialogs, FindLabelsThatMovedWithTheirWholeFolder)
{
    const std::string before = join_path(folders.data, "Alt"), after = join_path(folders.data, "Neu");
    create_folders(before + "\\Kataloge");
    create_folders(before + "\\Ordner");
    CatalogueEntry entry;
    entry.catalogue = before + "\\Kataloge\\katalog.kds";
    entry.label_file = make_label("Alt\\Ordner\\Wein");
    ASSERT_TRUE(cat_write_catalogue(entry.catalogue, {entry}) && MoveFileA(before.c_str(), after.c_str()));
    ini_write("Katalog", "Name", after + "\\Kataloge\\katalog.kds");
    const UiScript script({press_button(IDCANCEL)});
    cat_show_catalogue_dialog(nullptr);
    EXPECT_EQ(g_open.path, after + "\\Ordner\\Wein.ds1");
    EXPECT_EQ(answers.told, std::vector<std::string>());
}

TEST(CatalogueSearch, EnterTakesTheChosenEntry)
{
    constexpr int id_list = 1172;
    const Catalogue catalogue(3);
    int shown = -1;
    const UiScript script({[](HWND dialog) {
                               HWND list = GetDlgItem(dialog, id_list);
                               SetFocus(list);
                               ListView_SetItemState(list, 1, LVIS_SELECTED, LVIS_SELECTED);
                               return post_key(VK_RETURN), true;
                           },
                           press_button(IDCANCEL)});
    cat_show_search_dialog(nullptr, catalogue, [&](int place) { shown = place; });
    EXPECT_EQ(1, shown);
    EXPECT_FALSE(script.finished()) << "it had to be closed by its button";
}

TEST(CatalogueSearch, FindsBeginningsElseWhatStandsFurtherOnAndAnythingInRemarks)
{
    Catalogue catalogue(3);
    catalogue[0].title1 = "Österreich", catalogue[0].remarks = "im roten Ordner";
    catalogue[1].title1 = "Wein aus Österreich";
    constexpr int title = 0, remarks = 7;
    EXPECT_EQ(std::vector({0}), cat_find_entries(catalogue, {title, "öst"}));
    EXPECT_EQ(std::vector({1}), cat_find_entries(catalogue, {title, "aus öst"}));
    EXPECT_EQ(std::vector({0}), cat_find_entries(catalogue, {remarks, "ROTEN"}));
    EXPECT_EQ(std::vector({0, 1, 2}), cat_find_entries(catalogue, {title, ""}));
}
