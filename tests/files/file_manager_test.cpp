#include "files/file_manager.h"
#include "files/document_files.h"

#include <gtest/gtest.h>

#include <commctrl.h>
#include <shellapi.h>

#include "../kits/samples.h"
#include "barcode/series.h"
#include "canvas/element_clipboard.h"
#include "database/data_source.h"
#include "doc/candidate_format.h"
#include "doc/label_file_kinds.h"
#include "doc/recent_files.h"
#include "doc/replace_document.h"
#include "doc/saved_state.h"
#include "doc/undo.h"
#include "file_dialog.h"
#include "files/file_list.h"
#include "files/label_file_dialogs.h"
#include "files/label_folders.h"
#include "files/save_selection.h"
#include "kits/tables/tables.h"
#include "label_documents.h"
#include "print/job_grid.h"
#include "program.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/settings.h"
#include "ui.h"
#include "ui/controls/app.h"
#include "ui/controls/files.h"
#include "ui/dialog_parts.h"

static UiScript::Step save_as(const std::string& name)
{
    return [=](HWND sheet) {
        SetDlgItemTextA(shown_page(sheet), id_manager_name, name.c_str());
        press(shown_page(sheet), id_manager_save);
        return true;
    };
}

static UiScript::Step press_with_row(int row, int button)
{
    return [=](HWND sheet) {
        HWND page = shown_page(sheet), list = GetDlgItem(page, id_manager_files);
        if (row >= 0) {
            if (ListView_GetItemCount(list) <= row)
                return false;
            ListView_SetItemState(list, row, LVIS_SELECTED, LVIS_SELECTED);
        }
        press(page, button);
        return true;
    };
}

static const UiScript::Step close_sheet = [](HWND sheet) {
    press(sheet, IDCANCEL);
    return true;
};

class FileManagement : public testing::Test {
protected:
    FileManagement()
    {
        doc_open(label_document({"A", "", "C"}), "");
        g_open.modified = true;
    }
    ~FileManagement() override
    {
        doc_open({}, "");
        doc_may_be_replaced = [](const std::string&) { return true; };
    }
    std::string in_data_folder(const std::string& name) { return join_path(folders.data, name); }

    TestFolder folder;
    Answers answers;
};

TEST_F(FileManagement, SavesUnderAnyGoodNameAndOpensAgain)
{
    folders.data = folder / "Ordner\\" + std::string(180 - (folder / "Ordner\\").size(), 'x');
    create_folders(folders.data);
    const std::string name = "Müller & Söhne v1.2 Fest am 1.5.";
    {
        UiScript user({save_as(name)});
        EXPECT_TRUE(file_save_manager(nullptr, kind_sheet));
    }
    const std::string path = in_data_folder(name + ".ds");
    EXPECT_GT(path.size(), 200u);
    EXPECT_EQ(g_open.path, path);
    EXPECT_FALSE(g_open.modified);
    EXPECT_EQ(doc_recent_files().front(), path);
    EXPECT_EQ(texts_in(path), "A||C|");

    doc_open({}, "");
    UiScript user({press_with_row(0, id_manager_open)});
    file_open_manager(nullptr, kind_sheet);
    EXPECT_EQ(g_open.path, path);
    EXPECT_EQ(g_open.document.labels.at(2).elements.at(0).text, "C");
    EXPECT_TRUE(answers.told.empty());
}

TEST_F(FileManagement, ANewFolderMayBeNamedAfterAnyFirm)
{
    UiScript user(
        {[](HWND sheet) { return press(shown_page(sheet), id_new_folder), true; },
         [](HWND dialog) {
             if (!GetDlgItem(dialog, id_new_folder_name))
                 return false;
             SetDlgItemTextA(dialog, id_new_folder_name, "Huber & Co.");
             return press(dialog, IDOK), true;
         },
         [](HWND sheet) { return GetDlgItem(shown_page(sheet), id_manager_name) && save_as("Steuer 2026")(sheet); }});
    EXPECT_TRUE(file_save_manager(nullptr, kind_sheet));
    EXPECT_EQ(g_open.path, in_data_folder("Huber & Co\\Steuer 2026.ds"));
    EXPECT_TRUE(answers.told.empty());
}

TEST_F(FileManagement, FilesGetTheirPicturesAfterTheirNames)
{
    Document label = label_document({"A"});
    label.format.surface_margin_x = 1;
    write_label_file(in_data_folder("Karte.ds"), label);
    int first = 0;
    const auto picture = [](HWND sheet) {
        LVITEMA item = {};
        item.mask = LVIF_IMAGE;
        SendMessageA(GetDlgItem(shown_page(sheet), id_manager_files), LVM_GETITEMA, 0, reinterpret_cast<LPARAM>(&item));
        return item.iImage;
    };
    UiScript user({[&](HWND sheet) { return first = picture(sheet), true; },
                   [&](HWND sheet) { return picture(sheet) == category_label && close_sheet(sheet); }});
    file_open_manager(nullptr, kind_sheet);
    EXPECT_EQ(first, category_not_read);
    EXPECT_TRUE(user.finished());
}

TEST_F(FileManagement, KindsWithoutAPageAreFoundOnAnother)
{
    const struct {
        const char* file;
        int page;
    } cases[] = {{"Adressen.dsm", kind_sheet}, {"Wein.lab", kind_label}, {"Visite.car", kind_label}};
    for (const auto& [file, page] : cases) {
        write_label_file(in_data_folder(file), label_document({"A"}));
        UiScript user({press_with_row(0, id_manager_open)});
        file_open_manager(nullptr, page);
        EXPECT_EQ(g_open.path, in_data_folder(file));
        DeleteFileA(g_open.path.c_str());
    }
}

TEST_F(FileManagement, KindsWithoutAPageStayWhatTheyAre)
{
    for (const std::string file : {"Kunden.dsm", "Antrag.dsf", "Antrag.ts1"}) {
        doc_open(label_document({"A"}), in_data_folder(file));
        answers.files = {in_data_folder("Neu")};
        EXPECT_TRUE(file_save_manager(nullptr, label_file_kind(file)));
        EXPECT_EQ(g_open.path, in_data_folder("Neu" + file_extension(file)));
    }
}

TEST_F(FileManagement, ALabelIsOpenedWhateverItsKind)
{
    for (const std::string file : {"A.ds1", "B.dsv", "C.dsm", "D.dsf", "E.ts1", "F.lab"}) {
        write_label_file(in_data_folder(file), label_document({"A"}));
        answers.files = {in_data_folder(file_stem(file))};
        EXPECT_EQ(file_open_by_dialog(nullptr, false), in_data_folder(file));
    }
}

TEST_F(FileManagement, ImportedFieldsBringTheirTableAlong)
{
    const std::string table = folder / "Kunden.dbf";
    ASSERT_TRUE(dbf_createDB(table, std::vector<DbFieldEntry>{{"ORT", 'C', 20, 0}}));
    Document label = label_document({"|ORT|"});
    ElementRecord& field = label.labels[0].elements[0];
    field.kind = ElementKind::db_field, label.database.path = table;
    write_label_file(folder / "Adresse.ds1", label);
    answers.files = {folder / "Adresse.ds1"};
    ASSERT_TRUE(doc_import_from_file(nullptr));
    ASSERT_EQ(g_element_clipboard.elements.size(), 1u);
    EXPECT_EQ(g_element_clipboard.elements[0].kind, ElementKind::db_field);
    EXPECT_EQ(g_open.document.database.path, table);
    EXPECT_TRUE(answers.told.empty()) << answers.last();
}

TEST_F(FileManagement, RefusesNamesThatWouldLeadElsewhere)
{
    for (const char* name : {"", "..\\Karte", "a:b", "a|b", "nul", "a, b", "Ende..", "."}) {
        UiScript user({save_as(name), close_sheet});
        EXPECT_FALSE(file_save_manager(nullptr, kind_label)) << name;
    }
    EXPECT_EQ(answers.told.size(), 8u);
    EXPECT_TRUE(g_open.modified);
    EXPECT_TRUE(file_walk_folder(folders.data, ".ds1").empty());
}

TEST_F(FileManagement, KeepsAnOldFileUnlessTheUserAgrees)
{
    const std::string path = in_data_folder("Karte.ds");
    write_label_file(path, label_document({"alt"}));
    answers.buttons = {IDNO};
    UiScript user({save_as("Karte"), close_sheet});
    EXPECT_FALSE(file_save_manager(nullptr, kind_sheet));
    EXPECT_EQ(texts_in(path), "alt|");
    EXPECT_TRUE(g_open.modified);
}

TEST_F(FileManagement, AFileOpenedFromAnywhereGoesBackThere)
{
    create_folders(folder / "Server\\Kunden 2.0");
    create_folders(in_data_folder("Etiketten\\Ringweg"));
    for (const std::string& path : {folder / "Server\\Kunden 2.0\\Größe 5.ds", in_data_folder("Etiketten\\Größe 5.ds"),
                                    in_data_folder("Etiketten\\Ringweg\\Größe 5.ds"), in_data_folder("Größe 5.ds")}) {
        write_label_file(path, label_document({"alt"}));
        ASSERT_TRUE(file_load_document(path));
        g_open.document.labels[0].elements[0].text = "neu";
        answers.buttons = {IDYES};
        for (const bool is_deleted : {false, true}) {
            EXPECT_TRUE(!is_deleted || DeleteFileA(path.c_str()));
            UiScript user({[&](HWND sheet) {
                const HWND page = shown_page(sheet);
                EXPECT_EQ(with_backslash(ui_get_text(page, id_manager_data_folder)),
                          with_backslash(app_get_folder(path)));
                const HWND tree = GetDlgItem(page, id_folders);
                EXPECT_EQ(TreeView_GetNextSibling(tree, TreeView_GetRoot(tree)) == nullptr,
                          lies_in(path, with_backslash(folders.data)));
                return press(page, id_manager_save), true;
            }});
            EXPECT_TRUE(file_save_manager(nullptr, kind_sheet));
            EXPECT_EQ(texts_in(path), "neu|");
        }
    }
    EXPECT_EQ(answers.told.size(), 4u);  // whether the file is to be replaced
    EXPECT_EQ(answers.last(), ui_string(txt::den_dateinamen_gibt_es_schon_moechten_32721));
}

TEST_F(FileManagement, WhatAColleagueHasChangedIsNotReplacedUnnoticed)
{
    const std::string path = in_data_folder("Karte.ds");
    write_label_file(path, label_document({"alt"}));
    ASSERT_TRUE(file_load_document(path));
    Sleep(20);
    write_label_file(path, label_document({"vom Kollegen"}));
    answers.buttons = {IDNO};
    EXPECT_FALSE(file_may_be_written(nullptr, path));
    EXPECT_TRUE(answers.last().starts_with("Jemand hat diese Datei geändert"));
    answers.buttons = {IDNO};
    EXPECT_FALSE(file_may_be_written_again(nullptr, path));
    EXPECT_FALSE(file_save_document(path));
    EXPECT_EQ(texts_in(path), "vom Kollegen|");
    answers.buttons = {IDYES};
    EXPECT_TRUE(file_may_be_written_again(nullptr, path));
    ASSERT_TRUE(file_save_document(path));
    EXPECT_TRUE(file_may_be_written_again(nullptr, path));
    file_may_be_written(nullptr, path);
    EXPECT_EQ(answers.last(), ui_string(txt::den_dateinamen_gibt_es_schon_moechten_32721));

    {
        const UndoPause pause;
        const KeptDocument before;  // a dialog saves another document in its place
        doc_show(label_document({"anders"}), "", true);
        ASSERT_TRUE(file_save_document(in_data_folder("Andere.ds")));
        doc_put_back(before);
    }
    EXPECT_TRUE(doc_is_as_saved()) << "so taking back what comes next leaves nothing to save";
    Sleep(20);
    write_label_file(path, label_document({"vom Kollegen"}));
    answers.buttons = {IDNO};
    EXPECT_FALSE(file_may_be_written_again(nullptr, path));
}

TEST_F(FileManagement, ATemplateThatAColleagueHasChangedIsNotReplacedUnnoticed)
{
    const std::string path = in_data_folder("Honig.dv1");
    const auto choose_with_format = [](const std::string& file) {
        return fmt_load_template_document(file, std::nullopt, false);
    };
    for (bool (*const open)(const std::string&) : {file_load_document, +choose_with_format}) {
        write_label_file(path, label_document({"Honig"}));
        ASSERT_TRUE(open(path));
        Sleep(20);
        write_label_file(path, label_document({"vom Kollegen"}));
        answers.buttons = {IDNO};
        UiScript user({save_as("Honig"), close_sheet});
        EXPECT_FALSE(file_save_manager(nullptr, kind_label_template));
        EXPECT_TRUE(answers.last().starts_with("Jemand hat diese Datei geändert")) << answers.last();
        EXPECT_EQ(texts_in(path), "vom Kollegen|");
    }
}

// The label may come from a stranger. A driver would have told that the table has no such column.
TEST_F(FileManagement, OpeningALabelAsksNoDriverForItsTable)
{
    if (sizeof(void*) < 8)
        GTEST_SKIP() << "there is no such driver for 32 bits";
    Document label = label_document({"|ORT|"});
    label.labels[0].elements[0].kind = ElementKind::db_field;
    label.database.path = sample("preise.sqlite"), label.database.table = "Nummern";
    label.database.source_kind = last_dbase_kind + 1;
    write_label_file(in_data_folder("Karte.ds"), label);
    EXPECT_TRUE(file_load_document(in_data_folder("Karte.ds")));
    EXPECT_TRUE(answers.told.empty()) << answers.last();
    EXPECT_FALSE(dbs_field_names(g_open.document.database).empty()) << "it is there for who asks for its records";
}

TEST_F(FileManagement, EnterReplacesOnesOwnFileButNoOtherNorWhatAColleagueHasChanged)
{
    const std::string path = in_data_folder("Karte.ds"), other = in_data_folder("Andere.ds");
    write_label_file(other, label_document({"anders"}));
    write_label_file(path, label_document({"alt"}));
    ASSERT_TRUE(file_load_document(path));
    show_message_box = [](HWND, const std::wstring&, const std::wstring&, UINT style) {
        return style & MB_DEFBUTTON2 ? IDNO : IDYES;
    };
    EXPECT_TRUE(file_may_be_written(nullptr, path));
    EXPECT_FALSE(file_may_be_written(nullptr, other));
    Sleep(20);
    write_label_file(path, label_document({"vom Kollegen"}));
    EXPECT_FALSE(file_may_be_written(nullptr, path));
}

TEST_F(FileManagement, WhatAColleagueSavesWhileTheQuestionStandsIsNotReplaced)
{
    static std::string path;
    path = in_data_folder("Karte.ds");
    write_label_file(path, label_document({"alt"}));
    show_message_box = [](HWND, const std::wstring&, const std::wstring&, UINT) {
        write_label_file(path, label_document({"vom Kollegen"}));
        return IDYES;
    };
    ASSERT_TRUE(file_may_be_written(nullptr, path));
    show_message_box = [](HWND, const std::wstring&, const std::wstring&, UINT) { return IDOK; };
    EXPECT_FALSE(file_save_document(path));
    EXPECT_EQ(texts_in(path), "vom Kollegen|");
}

TEST_F(FileManagement, OneLabelOfASheetDoesNotStandForIt)
{
    ElementRecord pasted;
    pasted.kind = ElementKind::picture, pasted.source = folders.temp + "0#tmpb01.bmp";
    ASSERT_TRUE(write_file(pasted.source, "Pixel"));
    g_open.document.elements().push_back(pasted);
    const Document sheet = g_open.document;
    UiScript user({save_as("Etikett")});
    EXPECT_TRUE(file_save_manager(nullptr, kind_label));
    EXPECT_EQ(texts_in(in_data_folder("Etikett.ds1")), "A|");
    EXPECT_EQ(g_open.document, sheet) << "its picture lies beside the label now, which may be deleted";
    EXPECT_EQ(g_open.path, "");
    EXPECT_TRUE(g_open.modified);
}

TEST_F(FileManagement, ALabelWithARunningNumberIsSavedWhole)
{
    doc_open(label_document({"A", "", ""}), "");
    ElementRecord number;
    number.kind = ElementKind::running_number;
    for (LabelPosition& label : g_open.document.labels)
        label.elements.push_back(number);
    g_open.modified = true;
    EXPECT_TRUE(file_save_document(in_data_folder("Nummern.ds1")));
    EXPECT_FALSE(g_open.modified);
    EXPECT_EQ(g_open.path, in_data_folder("Nummern.ds1"));
}

static ElementRecord three_numbers()
{
    ElementRecord number;
    number.kind = ElementKind::running_number;
    number.sub_kind = sub_kind_number_as_text;
    number.text = number.source = "7";
    number.series_count = 3, number.series_step = 1;
    return number;
}

TEST_F(FileManagement, ALabelThatCannotBeSavedAsSheetStaysAsItWas)
{
    g_open.document = label_document({""});
    g_open.document.labels[0].elements = {three_numbers()};
    g_open.path = in_data_folder("Nummern.ds1");
    g_open.sheet_view = false;
    const Document before = g_open.document;
    EXPECT_FALSE(file_save_document(folder / "fehlt\\Nummern.ds"));
    EXPECT_EQ(g_open.document, before);
    EXPECT_TRUE(file_save_document(in_data_folder("Nummern.ds")));
    EXPECT_NE(g_open.document, before);
}

TEST_F(FileManagement, TakesAnotherFolderOnceWhileItsOwnIsAway)
{
    ini_write("Daten", "Path", folders.data = "Q:\\Etiketten");
    answers.questions = {Answer::yes, Answer::no};  // another try, then another folder
    answers.files = {folder / "Wein.ds"};
    EXPECT_TRUE(file_save_manager(nullptr, kind_sheet));
    EXPECT_TRUE(file_exists(folder / "Wein.ds"));
    EXPECT_EQ(answers.told.size(), 2u);
    EXPECT_EQ(ini_read("Daten", "Path"), "Q:\\Etiketten");
}

TEST_F(FileManagement, ADataFolderThatHasMovedIsNotMadeAnewWithoutItsLabels)
{
    const std::string moved = folder / "Praxis 2027";
    create_folders(moved);
    ini_write("Daten", "Path", folders.data = folder / "Praxis");
    answers.folders = {moved};
    const auto browse = [](HWND dialog) {
        press(dialog, id_data_browse);
        return true;
    };
    UiScript user({press_button(IDOK), browse, press_button(IDOK), save_as("Katze")});
    EXPECT_TRUE(file_save_manager(nullptr, kind_sheet));
    EXPECT_TRUE(user.finished());
    EXPECT_EQ(answers.told.size(), 2u);
    EXPECT_FALSE(folder_exists(folder / "Praxis"));
    EXPECT_TRUE(file_exists(join_path(moved, "Katze.ds")));
}

TEST_F(FileManagement, OpeningStopsWhenTheUserStays)
{
    write_label_file(in_data_folder("Karte.ds"), label_document({"anders"}));
    doc_may_be_replaced = [](const std::string&) { return false; };
    UiScript user({press_with_row(0, id_manager_open)});
    file_open_manager(nullptr, kind_sheet);
    EXPECT_EQ(g_open.document.labels.at(0).elements.at(0).text, "A");
    EXPECT_TRUE(g_open.modified);
}

TEST_F(FileManagement, ATemplateBecomesANewDocument)
{
    write_label_file(in_data_folder("Honig 2.5.dv1"), label_document({"Honig"}));
    UiScript user({press_with_row(0, id_manager_open)});
    file_open_manager(nullptr, kind_label_template);
    EXPECT_EQ(g_open.path, in_data_folder("Honig 2.5.ds1"));
    EXPECT_EQ(doc_recent_files().front(), "");
}

// Its first document has its name; what becomes of the second has none yet.
TEST_F(FileManagement, ASeriesOfATemplateFillsTheSheetEachTime)
{
    Document label = label_document({""});
    label.labels[0].elements = {three_numbers()};
    write_label_file(in_data_folder("Nummern.dv1"), label);
    for (const char* sheet : {"Nummern.ds", "Neu.ds"}) {
        ASSERT_TRUE(file_load_document(in_data_folder("Nummern.dv1")));
        ASSERT_TRUE(file_save_document(in_data_folder(sheet)));
        write_label_file(in_data_folder("Nummern.ds1"), label);
        EXPECT_EQ(texts_in(in_data_folder(sheet)), "7|8|9|") << sheet;
    }
}

static int64_t count_in_recycle_bin()
{
    SHQUERYRBINFO bin = {sizeof bin, 0, 0};
    SHQueryRecycleBinA(nullptr, &bin);
    return bin.i64NumItems;
}

TEST_F(FileManagement, DeletesWhatIsMarkedAndNeverTheDataFolder)
{
    const int64_t deleted_before = count_in_recycle_bin();
    const std::string path = in_data_folder("Karte.ds");
    write_label_file(path, label_document({"A"}));
    create_folders(in_data_folder("Karte_ds"));
    ASSERT_TRUE(write_file(in_data_folder("Karte_ds\\i000.bmp"), "Pixel"));
    ASSERT_TRUE(file_load_document(path));
    UiScript user({press_with_row(-1, id_delete_folder), press_with_row(0, id_delete_file), close_sheet});
    file_open_manager(nullptr, kind_sheet);
    EXPECT_EQ(answers.told.front(), "Bitte markieren Sie einen Ordner!");
    EXPECT_TRUE(folder_exists(folders.data));
    EXPECT_FALSE(file_exists(path));
    EXPECT_TRUE(doc_is_deleted(path));
    EXPECT_FALSE(folder_exists(in_data_folder("Karte_ds"))) << "its own pictures";
    EXPECT_EQ(deleted_before + 2, count_in_recycle_bin()) << "both can be taken back";

    // What came with an archive may be the only table of customers.
    for (const char* name : {"Karte_ds\\Kunden.dbf", "Karte_ds\\Kunden.sqlite", "Karte_ds\\Preise.csv"}) {
        const std::string table = in_data_folder(name);
        write_label_file(path, label_document({"A"}));
        create_folders(in_data_folder("Karte_ds"));
        ASSERT_TRUE(write_file(table, "Huber"));
        EXPECT_TRUE(file_delete(nullptr, path));
        EXPECT_TRUE(file_exists(table)) << name;
        DeleteFileA(table.c_str());
    }
}

TEST_F(FileManagement, PicturesStayWhileACopyOfTheirLabelShowsThem)
{
    create_folders(in_data_folder("2026\\Umzug"));
    for (const char* copy : {"", "Bad - Kopie.ds1", "2026\\Umzug\\Bad.ds1"}) {
        const std::string path = in_data_folder("Bad.ds1"), picture = in_data_folder("Bad_ds1\\i000.bmp");
        create_folders(app_get_folder(picture));
        ASSERT_TRUE(write_file(picture, "Pixel"));
        Document document = label_document({"A"});
        document.labels[0].elements[0].kind = ElementKind::picture;
        document.labels[0].elements[0].source = picture;
        write_label_file(path, document);
        if (*copy)
            write_label_file(in_data_folder(copy), document);
        EXPECT_TRUE(file_delete(nullptr, path));
        EXPECT_EQ(file_exists(picture), *copy != 0) << copy;
        DeleteFileA(in_data_folder(copy).c_str());
    }

    const std::string path = in_data_folder("Bad.ds1"), damaged = in_data_folder("Umzug.ds1");
    for (const std::string shown : {"Bad_ds1", "Hof_ds1"}) {
        ASSERT_TRUE(write_file(path, "") && write_file(damaged, "C:\\Etiketten\\" + shown + "\\i000.bmp"));
        EXPECT_TRUE(file_delete(nullptr, path));
        EXPECT_EQ(folder_exists(in_data_folder("Bad_ds1")), shown == "Bad_ds1") << shown;
    }
}

TEST_F(FileManagement, TheQuestionAboutAFolderNamesWhatIsNoLabelAndItComesBackFromTheRecycleBin)
{
    create_folders(in_data_folder("Steuer"));
    ASSERT_TRUE(write_file(in_data_folder("Steuer\\Bescheid.pdf"), "2025"));
    answers.questions = {Answer::no};
    EXPECT_FALSE(file_delete_selected_folder(nullptr, "Steuer"));
    EXPECT_TRUE(answers.last().ends_with("Steuer:\nBescheid.pdf")) << answers.last();
    EXPECT_TRUE(file_exists(in_data_folder("Steuer\\Bescheid.pdf")));

    const int64_t deleted_before = count_in_recycle_bin();
    EXPECT_TRUE(file_delete_selected_folder(nullptr, "Steuer"));
    EXPECT_FALSE(folder_exists(in_data_folder("Steuer")));
    EXPECT_EQ(deleted_before + 1, count_in_recycle_bin()) << "with all in it";
}

TEST_F(FileManagement, FoldersOfPicturesAreNotOfferedAsFoldersOfLabels)
{
    for (const char* name : {"Karte_ds1", "Karte_ds1-2", "Kunden_ds", "Neu_ds", "Urlaub"})
        create_folders(in_data_folder(name));
    for (const char* picture : {"Karte_ds1\\i000.bmp", "Karte_ds1-2\\Logo.bmp"})
        ASSERT_TRUE(write_file(in_data_folder(picture), "Pixel"));
    write_label_file(in_data_folder("Kunden_ds\\Huber.ds"), label_document({"A"}));
    EXPECT_EQ(file_label_folders(), (std::vector<std::string>{"Kunden_ds", "Neu_ds", "Urlaub"}));
}

TEST_F(FileManagement, FoldersWithinAFolderAppearWhenItIsChosen)
{
    create_folders(in_data_folder("2025\\Akten"));
    create_folders(in_data_folder("2025\\Akten\\Plan_ds"));  // pictures of a label
    const std::string path = in_data_folder("2025\\Akten\\Bau.ds");
    write_label_file(path, label_document({"A"}));
    const auto enter_first = [](HWND sheet) {
        HWND tree = GetDlgItem(shown_page(sheet), id_folders);
        HTREEITEM below = TreeView_GetChild(tree, TreeView_GetSelection(tree));
        return below && TreeView_SelectItem(tree, below);
    };
    UiScript user({enter_first, enter_first, [&](HWND sheet) { return !enter_first(sheet) && close_sheet(sheet); }});
    file_open_manager(nullptr, kind_sheet);
    UiScript next_time({press_with_row(0, id_manager_open)});
    file_open_manager(nullptr, kind_sheet);
    EXPECT_EQ(g_open.path, path);
}

TEST_F(FileManagement, AFolderShowsItsLabelsWhateverTheirKind)
{
    const std::string path = in_data_folder("2025\\Urkunden.ds");
    create_folders(in_data_folder("2025"));
    write_label_file(path, label_document({"A"}));
    const auto choose_folder = [](HWND sheet) {
        HWND tree = GetDlgItem(shown_page(sheet), id_folders);
        return TreeView_SelectItem(tree, TreeView_GetChild(tree, TreeView_GetRoot(tree))) != FALSE;
    };
    char title[80] = "";
    const auto read_title = [&](HWND sheet) {
        TCITEMA tab = {};
        tab.mask = TCIF_TEXT;
        tab.pszText = title, tab.cchTextMax = sizeof title;
        return SendMessageA(PropSheet_GetTabControl(sheet), TCM_GETITEMA, kind_sheet, reinterpret_cast<LPARAM>(&tab));
    };
    UiScript user({choose_folder, read_title, press_with_row(0, id_manager_open)});
    file_open_manager(nullptr, kind_label);
    EXPECT_EQ(g_open.path, path);
    EXPECT_EQ(title, ui_string(txt::standard_bogen_ds) + ": 1");
}

TEST_F(FileManagement, OpeningBeginsWhereLabelsAre)
{
    for (const char* file : {"Kunden.dsm", "Urkunden.dsv"}) {
        write_label_file(in_data_folder(file), label_document({"A"}));
        UiScript user({press_with_row(0, id_manager_open)});
        EXPECT_EQ(file_open_manager(nullptr, kind_label), in_data_folder(file));
        DeleteFileA(in_data_folder(file).c_str());
    }
}

static UiScript::Step save_all_as(const char* name)
{
    return [=](HWND dialog) {
        SetDlgItemTextA(dialog, 101, name);
        CheckDlgButton(dialog, 333, BST_CHECKED);
        return press(dialog, IDOK), true;
    };
}

TEST_F(FileManagement, WritesAllLabelsOfASheetAsSingleOnes)
{
    UiScript user({save_all_as("Etikett.ds1"), save_all_as("Etikett.ds1")});
    g_open.document.work_area_count = 1;
    g_open.document.set_work_area({0, 1, 2, 30, 40});  // in force on the open label
    const Document before = g_open.document;
    show_notice = [](HWND, const std::string&) { ADD_FAILURE() << "closes before it is read"; };
    EXPECT_TRUE(file_save_selection(nullptr, folders.data, ""));
    EXPECT_EQ(answers.last(), "2 Aufkleber wurden gespeichert.");
    EXPECT_EQ(texts_in(in_data_folder("Etikett1.ds1")), "A|");
    EXPECT_EQ(texts_in(in_data_folder("Etikett3.ds1")), "C|");
    EXPECT_TRUE(doc_read_label_file(in_data_folder("Etikett1.ds1")).document.work_area());
    EXPECT_FALSE(doc_read_label_file(in_data_folder("Etikett3.ds1")).document.work_area());
    EXPECT_EQ(file_walk_folder(folders.data, ".ds1").size(), 2u);
    EXPECT_TRUE(g_open.document == before);
    EXPECT_EQ(g_open.path, "");

    g_open.document.labels[0].elements[0].text = "neu";
    answers.questions = {Answer::no};  // the old files are to stay
    EXPECT_FALSE(file_save_selection(nullptr, folders.data, ""));
    EXPECT_EQ(texts_in(in_data_folder("Etikett1.ds1")), "A|");
}

TEST_F(FileManagement, AllLabelsOfASeriesArePrintedOnceFromTheirFiles)
{
    UiScript user({save_all_as("Ordner")});
    Document& document = g_open.document;
    document = label_document({"A"});
    ElementRecord number = document.elements()[0], month = number;
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.text = number.source = "1", number.series_count = 300, number.series_step = 1;
    month.kind = ElementKind::month_series, month.series_count = 12;
    document.elements() = {number, month};
    ser_spread_all(document);
    EXPECT_TRUE(file_save_selection(nullptr, folders.data, ""));
    std::string printed;
    for (const char* name : {"Ordner1.ds1", "Ordner2.ds1", "Ordner3.ds1", "Ordner4.ds1", "Ordner5.ds1", "Ordner6.ds1"})
        for (const JobRow& row : prt_job_rows(doc_read_label_file(in_data_folder(name)).document))
            printed += row.texts.at(0) + " " + row.texts.at(1) + ";";
    EXPECT_EQ(printed, "1 Januar;2 Februar;3 März;4 April;5 Mai;6 Juni;");
}

TEST_F(FileManagement, WritesALabelThatHasOnlyABackground)
{
    UiScript user({save_all_as("Blau")});
    g_open.document = label_document({});
    g_open.document.background.kind = LabelBackground::colour;
    EXPECT_TRUE(file_save_selection(nullptr, folders.data, ""));
    EXPECT_EQ(file_walk_folder(folders.data, ".ds1").size(), 1u);
}

TEST(SystemFileDialogs, OpenALabelAndDeleteItWhenTheUserAgrees)
{
    const TestFolder folder;
    AnswersBesideFileDialog answers;
    const std::string path = join_path(folders.data, "Größe 5.ds1");
    write_label_file(path, label_document({"Wein"}));
    const UiScript::Step type_name = [&](HWND dialog) { return type_file(dialog, path); };
    {
        const UiScript user({type_name});
        EXPECT_EQ(file_open_by_dialog(nullptr, true), path);
    }
    EXPECT_EQ(g_open.document.elements().at(0).text, "Wein");
    answers.questions = {Answer::no, Answer::yes};
    for (const bool agrees : {false, true}) {
        const UiScript user({type_name});
        file_delete_label_file(nullptr);
        EXPECT_EQ(file_exists(path), !agrees);
    }
    doc_open({}, "");
}

TEST_F(FileManagement, TheSystemsSaveDialogWritesByExtension)
{
    answers.files = {in_data_folder("Größe 2.5"), in_data_folder("Etikett.ds1")};
    ini_write("Path", "Load", folder / "anderswo");
    g_open.sheet_view = true;
    EXPECT_TRUE(file_save_by_dialog(nullptr, kind_sheet));
    EXPECT_EQ(texts_in(in_data_folder("Größe 2.5.ds")), "A||C|");
    EXPECT_EQ(with_backslash(ini_read("Path", "Load")), with_backslash(folders.data)) << "where the next one begins";
    EXPECT_TRUE(file_save_by_dialog(nullptr, kind_sheet));
    EXPECT_EQ(texts_in(in_data_folder("Etikett.ds1")), "A|");
    EXPECT_FALSE(file_save_by_dialog(nullptr, kind_sheet));  // cancelled
    EXPECT_EQ(g_open.path, in_data_folder("Größe 2.5.ds"));

    static std::wstring first;
    run_save_dialog = [](OPENFILENAMEW& dialog) { return first = dialog.lpstrInitialDir, FALSE; };
    g_open.path = folders.templates + "Wein.ds";  // as a template was opened
    file_save_by_dialog(nullptr, kind_sheet);
    EXPECT_EQ(first, wide_path(with_backslash(folders.data)));
}
