#include <gtest/gtest.h>

#include "doc/label_file.h"
#include "files/archive.h"
#include "files/archive_dialogs.h"
#include "files/catalogue.h"
#include "files/cd_export_wizards.h"
#include "files/document_files.h"
#include "files/email_dialog.h"
#include "files/sibling_programs.h"
#include "files/template_export.h"
#include "label_documents.h"
#include "mail/mapi_stand_in.h"
#include "program.h"
#include "support/files.h"
#include "support/settings.h"
#include "ui.h"
#include "ui/dialog_parts.h"

constexpr int id_next = 12324, id_finish = 12325;

class ExchangeDialogs : public testing::Test {
protected:
    ~ExchangeDialogs() override { doc_open({}, ""); }

    std::string new_file(const std::string& path, const std::string& contents)
    {
        create_folders(app_get_folder(path));
        EXPECT_TRUE(write_file(path, contents));
        return path;
    }
    // An open label with a picture and an input field
    std::string open_label(const std::string& name)
    {
        Document d = label_document({"Wein"});
        d.labels[0].elements[0].sub_kind = sub_kind_second_text;
        d.labels[0].elements[0].text2 = "Sorte";
        ElementRecord picture;
        picture.kind = ElementKind::picture;
        picture.source = new_file(folder / "Bilder\\Logo.png", "eins");
        d.labels[0].elements.push_back(picture);
        const std::string path = join_path(folders.data, name);
        write_label_file(path, d);
        EXPECT_TRUE(file_load_document(path));
        return path;
    }

    TestFolder folder;
    Answers answers;
};

TEST_F(ExchangeDialogs, PackTheOpenLabelAndOpenItElsewhere)
{
    open_label("Wein.ds");
    answers.files = {folder / "Wein.zds", folder / "Wein.zds"};
    {
        const UiScript script({press_button(IDOK)});
        xchg_show_export_dialog(nullptr, g_open.path);
    }
    ASSERT_TRUE(file_exists(folder / "Wein.zds")) << answers.last();

    delete_folder(folder / "Bilder");
    ASSERT_TRUE(create_folders(folder / "Ziel"));
    answers.folders = {folder / "Ziel"};
    const UiScript script({press_button(IDOK)});
    xchg_show_import_dialog(nullptr);
    EXPECT_EQ(folder / "Ziel\\Wein.ds", g_open.path);
    EXPECT_EQ(folder / "Ziel\\Wein_ds\\Logo.png", g_open.document.elements().at(1).source);
    EXPECT_EQ(folder / "Ziel", ini_read("Path", "IMPORTaus"));
}

TEST_F(ExchangeDialogs, HandTheLabelToTheMailProgram)
{
    char program[MAX_PATH];
    GetModuleFileNameA(nullptr, program, sizeof program);
    SetDllDirectoryA((app_get_folder(program) + "\\stand_ins").c_str());
    const UniqueLibrary library(LoadLibraryA("MAPI32.DLL"));
    MapiStandIn& mapi = *reinterpret_cast<GetMapiStandIn>(GetProcAddress(library.get(), "mapi_stand_in"))();
    WriteProfileStringA("MAIL", "MAPI", "1");

    open_label("e_Wein.ds1");  // it has come by mail itself
    g_open.document.elements()[0].text = "noch nicht gespeichert";
    const std::string archive = folders.temp + "e_Wein.zds";
    const size_t files_before = list_folder(folders.data).size();
    for (const ULONG result : {SUCCESS_SUCCESS, MAPI_USER_ABORT, MAPI_E_FAILURE}) {
        mapi = {};
        mapi.send_result = result;
        const UiScript script({[](HWND dialog) {
            EXPECT_EQ("hilfe@example.org", ui_get_text(dialog, 100));
            ui_set_text(dialog, 100, "max@muster.de");
            press(dialog, IDOK);
            return true;
        }});
        xchg_show_email_dialog(nullptr, "hilfe@example.org");
        EXPECT_NE(std::string::npos, mapi.calls.find("max@muster.de")) << mapi.calls;
        EXPECT_NE(std::string::npos, mapi.calls.find("file -1 " + archive)) << mapi.calls;
        EXPECT_EQ(result == MAPI_E_FAILURE, answers.last().starts_with("Kann E-Mail-Programm nicht starten!"));
    }
    EXPECT_EQ(files_before, list_folder(folders.data).size());
    ASSERT_TRUE(create_folders(folder / "Ziel"));
    const auto received = xchg_read_archive(nullptr, archive, folder / "Ziel");
    EXPECT_EQ("noch nicht gespeichert|", texts_in(received.value_or("")));

    g_open.sheet_view = true;  // the label has become a sheet
    g_open.document.labels[1].elements = {g_open.document.elements()[0]};
    {
        const UiScript script({press_button(IDOK)});
        xchg_show_email_dialog(nullptr, "hilfe@example.org");
    }
    const auto sheet = xchg_read_archive(nullptr, archive, folder / "Ziel");
    EXPECT_EQ("noch nicht gespeichert|noch nicht gespeichert|", texts_in(sheet.value_or("")));
    EXPECT_EQ(join_path(folders.data, "e_Wein.ds1"), g_open.path);

    Document label = label_document({"7"});  // made from a template: without a name it goes as a sheet
    ElementRecord& number = label.labels[0].elements[0];
    number.kind = ElementKind::running_number, number.sub_kind = sub_kind_number_as_text;
    number.source = "7", number.series_count = 3, number.series_step = 1;
    doc_open(label, "");
    {
        const UiScript script({press_button(IDOK)});
        xchg_show_email_dialog(nullptr, "hilfe@example.org");
    }
    const auto numbers = xchg_read_archive(nullptr, folders.temp + "e_mail.zds", folder / "Ziel");
    EXPECT_EQ("7|8|9|", texts_in(numbers.value_or("")));
    EXPECT_EQ(label, g_open.document);
    SetDllDirectoryA(nullptr);
}

// ---- Templates for the template program

TEST_F(ExchangeDialogs, ReplaceATemplateAsAWholeOrNotAtAll)
{
    open_label("Wein.ds1");
    const Document before = g_open.document;
    const std::string program = folder / "Mervask", filled_in = program + "\\ETool\\SVerz\\Wein\\alt.txt";
    for (int time = 0; time < 2; ++time) {
        ASSERT_TRUE(fill_write_template(nullptr, program, "Wein", false)) << answers.last();
        EXPECT_EQ(before, g_open.document);
        EXPECT_FALSE(file_exists(filled_in));
        const Document written = doc_read_label_file(program + "\\ETool\\Wein.TV1", {true}).document;
        EXPECT_EQ(program + "\\ETool\\SVerz\\Wein\\INHALT\\Logo.png", written.elements().at(1).source);
        EXPECT_TRUE(file_exists(written.elements()[1].source));
        g_open.document.elements()[1].source = written.elements()[1].source;  // as if opened from there
        new_file(filled_in, "");
        EXPECT_EQ(1u, list_folder(program + "\\ETool\\SVerz").size());
        g_open.document = time ? g_open.document : before;
    }
    g_open.document.elements()[1].source = folder / "verloren.png";
    EXPECT_FALSE(fill_write_template(nullptr, program, "Wein", false));
    EXPECT_TRUE(answers.last().ends_with("verloren.png"));
    EXPECT_TRUE(file_exists(filled_in));
    for (const char* name : {"", ".", "..", " ", "a\\b"})
        EXPECT_FALSE(fill_write_template(nullptr, program, name, false)) << name;
    EXPECT_TRUE(file_exists(filled_in));

    g_open.document = before;
    const std::string label = program + "\\ETool\\Wein.TV1";
    {
        const UniqueHandle in_use(CreateFileA(label.c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr));
        EXPECT_FALSE(fill_write_template(nullptr, program, "Wein", false));
    }
    EXPECT_TRUE(file_exists(filled_in));
    EXPECT_TRUE(file_exists(doc_read_label_file(label, {true}).document.elements().at(1).source));
    EXPECT_EQ(1u, list_folder(program + "\\ETool\\SVerz").size());
}

TEST_F(ExchangeDialogs, RefuseSeriesAndSayWhatIsMissing)
{
    open_label("Wein.ds1");
    g_open.document.elements()[0].kind = ElementKind::running_number;
    fill_show_export_dialog(nullptr);
    EXPECT_EQ("Serien werden nicht unterstützt!", answers.last());
    EXPECT_FALSE(xchg_find_template_program());
    EXPECT_FALSE(xchg_find_catalogue_program());
}

// ---- CDs

TEST_F(ExchangeDialogs, PutProgramAndCatalogueIntoAFolder)
{
    for (const char* name : {"Drovel.exe", "Postvane.dll", "geheim.txt"})
        new_file(folder / name, name);
    for (const char* name : {"Setup.exe", "Setup.ini", "AUTORUN.INF", "Zor.ICO"})
        new_file(join_path(folder / "Vesdrov", name), name);
    ASSERT_TRUE(cat_write_catalogue(cat_catalogue_in_use(), {}));
    const std::string cd = folder / "CD";
    answers.folders = {cd};
    const UiScript script({
        press_button(id_next),
        [](HWND wizard) {
            HWND page = shown_page(wizard);
            if (!GetDlgItem(page, 900))
                return false;
            SendMessageA(page, WM_COMMAND, 900, 0);
            press(wizard, id_next);
            return true;
        },
        [&](HWND wizard) {  // the page stays: a file of the set-up is missing
            EXPECT_TRUE(answers.last().ends_with("Vesdrov\\N1.hlp")) << answers.last();
            new_file(folder / "Vesdrov\\N1.hlp", "Hilfe");
            press(wizard, id_next);
            return true;
        },
        press_button(id_finish),
    });
    xchg_run_catalogue_export_wizard(nullptr, folder / "");
    for (const char* name : {"EXE\\Drovel.exe", "EXE\\Postvane.dll", "Setup.exe", "N1.hlp"})
        EXPECT_TRUE(file_exists(join_path(cd, name))) << name;
    EXPECT_FALSE(file_exists(cd + "\\EXE\\geheim.txt"));
    char shown[MAX_PATH];  // as the other program reads it
    GetPrivateProfileStringA("Katalog", "Name", "", shown, sizeof shown, catalogue_program_ini().c_str());
    EXPECT_EQ(cd + "\\EXE\\Katalog\\" + app_get_file_name(cat_catalogue_in_use()), shown);
}
