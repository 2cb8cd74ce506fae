#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/named_files.h"
#include "kits/imaging/picture_file.h"
#include "program.h"
#include "sample_document.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/files.h"
#include "support/paths.h"
#include "ui/long_work.h"

// The open document is a sample at first; engines and events are as at start again at the end.
class DocumentFiles : public testing::Test {
protected:
    DocumentFiles()
    {
        local_time = [] { return SYSTEMTIME{2026, 12, 3, 30, 9, 32, 0, 0}; };
        doc_open(sample_document(), "");
    }
    ~DocumentFiles() override
    {
        local_time = real_time_;
        g_element_engines = {};
        doc_open({}, "");
    }

    void put_picture(const std::string& path) { ASSERT_TRUE(write_file(path, std::string_view("Pixel"))); }

    TestFolder folder;
    Answers answers;
    const std::string path = folder / "Karte.ds";

private:
    SYSTEMTIME (*real_time_)() = local_time;
};

TEST_F(DocumentFiles, SavedDocumentOpensAgain)
{
    const Document saved = g_open.document;
    ASSERT_TRUE(doc_save_file(path));
    doc_reset_document();
    EXPECT_FALSE(doc_any_elements(g_open.document));
    ASSERT_TRUE(doc_load_file(path));
    EXPECT_EQ(g_open.document.labels, saved.labels);
    EXPECT_EQ(g_open.path, path);
    EXPECT_TRUE(g_open.sheet_view);
    ASSERT_EQ(answers.told.size(), 1u);
    EXPECT_NE(answers.last().find("C:\\Bilder\\Katze.jpg"), std::string::npos) << "its pictures are nowhere";
}

// Work that is going on locks all windows, and would take the Esc of a question for its own.
TEST_F(DocumentFiles, NoWorkGoesOnWhileTheUserIsAskedForLostPictures)
{
    static HWND window;
    static bool is_locked;
    window = CreateWindowA("STATIC", "", WS_POPUP | WS_VISIBLE, 0, 0, 50, 50, nullptr, nullptr, nullptr, nullptr);
    is_locked = true;
    run_folder_dialog = [](HWND, const std::string&, const std::string&) -> std::optional<std::string> {
        is_locked = !IsWindowEnabled(window);
        return std::nullopt;
    };
    ASSERT_TRUE(doc_save_file(path));
    EXPECT_TRUE(doc_load_file(path));
    EXPECT_FALSE(is_locked);
    DestroyWindow(window);
}

TEST_F(DocumentFiles, FailedSavingIsToldAndLeavesTheOldFile)
{
    ASSERT_TRUE(doc_save_file(path));
    const auto before = read_file(path);
    Elements& elements = g_open.document.elements();
    elements.assign(1, sample_element(ElementKind::picture));
    put_picture(elements[0].source = folders.temp + "0#tmpb01.bmp");

    const auto write = file_write;
    file_write = [](HANDLE, const void*, size_t) { return false; };  // the disk is full
    EXPECT_FALSE(doc_save_file(path));
    file_write = write;
    EXPECT_EQ(answers.last(), "Kann Datei nicht speichern!\n" + path);
    EXPECT_FALSE(doc_save_file("Z:\\sys\\Karte.ds"));  // nobody may write there
    EXPECT_EQ(answers.last(),
              "Kann Datei nicht speichern!\nZ:\\sys\\Karte.ds\n\nIn diesem Ordner dürfen Sie nicht speichern.");
    {
        const UniqueHandle in_use(CreateFileA(path.c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr));
        EXPECT_FALSE(doc_save_file(path));
        EXPECT_TRUE(answers.last().ends_with("Die Datei ist gerade in einem anderen Programm geöffnet."));
    }

    EXPECT_EQ(read_file(path), before);
    EXPECT_EQ(list_folder(folder / "", "Karte*").size(), 1u);  // nothing half written is left
}

static void die_while_saving(const std::string& path)
{
    file_write = [](HANDLE file, const void* bytes, size_t size) -> bool {
        DWORD written;
        WriteFile(file, bytes, static_cast<DWORD>(size / 2), &written, nullptr);
        return TerminateProcess(GetCurrentProcess(), 77);
    };
    doc_save_file(path);
}

// Starts itself once more; that one gets the path by its surroundings and dies.
TEST_F(DocumentFiles, KilledProgramLeavesTheOldFile)
{
    char target[MAX_PATH];
    if (GetEnvironmentVariableA("SAVE_TO", target, sizeof target))
        return die_while_saving(target);

    ASSERT_TRUE(doc_save_file(path));
    const auto before = read_file(path);
    SetEnvironmentVariableA("SAVE_TO", path.c_str());
    // or the test may be left to another part
    SetEnvironmentVariableA("GTEST_TOTAL_SHARDS", nullptr);
    SetEnvironmentVariableA("GTEST_SHARD_INDEX", nullptr);
    char program[MAX_PATH];
    GetModuleFileNameA(nullptr, program, sizeof program);
    std::string command = std::string("\"") + program + "\" --gtest_filter=*KilledProgramLeavesTheOldFile";
    STARTUPINFOA startup = {};
    startup.cb = sizeof startup;
    PROCESS_INFORMATION process;
    ASSERT_TRUE(
        CreateProcessA(nullptr, command.data(), nullptr, nullptr, FALSE, 0, nullptr, nullptr, &startup, &process));
    SetEnvironmentVariableA("SAVE_TO", nullptr);
    const UniqueHandle handle(process.hProcess), thread(process.hThread);
    ASSERT_EQ(WaitForSingleObject(handle.get(), 60000), WAIT_OBJECT_0);
    DWORD code = 0;
    GetExitCodeProcess(handle.get(), &code);
    ASSERT_EQ(code, 77u);
    EXPECT_EQ(read_file(path), before);
}

TEST_F(DocumentFiles, DamagedFileIsShownWithoutItsName)
{
    ASSERT_TRUE(doc_save_file(path));
    Bytes bytes = *read_file(path);
    bytes.resize(bytes.size() - 100);
    ASSERT_TRUE(write_file(path, bytes));
    EXPECT_TRUE(doc_load_file(path));
    EXPECT_TRUE(answers.told.at(0).starts_with("Fehler beim Lesen der Datei: Karte.ds"));
    EXPECT_TRUE(doc_any_elements(g_open.document));
    EXPECT_EQ(g_open.path, "");

    const Document open = g_open.document;
    EXPECT_FALSE(doc_load_file(folder / "fehlt.ds"));
    EXPECT_EQ(answers.last(),
              "Kann Datei nicht laden!\n" + (folder / "fehlt.ds") + "\n\nDie Datei ist nicht mehr an ihrem Platz.");
    EXPECT_TRUE(g_open.document == open);
}

TEST_F(DocumentFiles, FilesThatCannotBeReadSayWhyAndChangeNothing)
{
    Document foreign = g_open.document;
    foreign.format.code = "??";
    Bytes newer = doc_build_label_file(g_open.document, {});
    newer[0] = 21;
    const struct {
        Bytes file;
        int told;
    } cases[] = {{newer, txt::das_dateiformat_wird_von_diesem},
                 {doc_build_label_file(foreign, {}), txt::datei_enthaelt_ein_format_das_von}};
    const Document open = g_open.document;
    for (const auto& row : cases) {
        ASSERT_TRUE(write_file(path, row.file));
        EXPECT_FALSE(doc_load_file(path));
        EXPECT_EQ(answers.last(), ui_string(row.told));
        EXPECT_TRUE(g_open.document == open);
    }
    EXPECT_FALSE(doc_load_file(folder / "?ukasz.ds1"));
    EXPECT_TRUE(answers.last().starts_with(ui_string(txt::name_hat_andere_zeichen))) << answers.last();
}

TEST_F(DocumentFiles, TemporaryPicturesMoveBesideTheDocument)
{
    const std::string pasted = folders.temp + "0#tmpb01.bmp", own = folder / "bilder\\Hund.bmp";
    const std::string beside = folder / "Karte_ds\\";
    put_picture(pasted);
    put_picture(own);
    create_folders(beside);
    put_picture(beside + "i20261230093200000.bmp");  // of an earlier run

    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(3, sample_element(ElementKind::picture));
    elements[0].source = elements[1].source = pasted;
    elements[2].source = own;
    ASSERT_TRUE(doc_save_file(path));
    EXPECT_EQ(elements[0].source, beside + "i20261230093200001.bmp");
    EXPECT_EQ(elements[1].source, beside + "i20261230093200001.bmp");
    EXPECT_EQ(elements[2].source, own);
    EXPECT_TRUE(file_exists(beside + "i20261230093200001.bmp"));
}

TEST_F(DocumentFiles, LabelsOfOneNameKeepTheirPicturesWhenTheirFoldersBecomeOne)
{
    const std::string pasted = folders.temp + "0#tmpb01.bmp";
    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(1, sample_element(ElementKind::picture));
    std::vector<std::string> pictures;
    for (const std::string street : {"A", "B"}) {
        create_folders(folder / street);
        ASSERT_TRUE(write_file(pasted, std::string_view(street)));
        elements[0].source = pasted;
        ASSERT_TRUE(doc_save_file(folder / (street + "\\Karte.ds")));
        pictures.push_back(elements[0].source);
        local_time = [] { return SYSTEMTIME{2026, 12, 3, 30, 9, 32, 7, 0}; };
    }
    create_folders(folder / "Karte_ds");
    for (const std::string& picture : pictures)
        ASSERT_TRUE(MoveFileA(picture.c_str(), (folder / ("Karte_ds\\" + app_get_file_name(picture))).c_str()));
    EXPECT_EQ(read_file(doc_find_file(pictures[0], path)), Bytes{'A'});
    EXPECT_EQ(read_file(doc_find_file(pictures[1], folder / "Karte (2).ds")), Bytes{'B'});
}

TEST_F(DocumentFiles, WhoCancelsSavingReadsOfNoFault)
{
    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(1, sample_element(ElementKind::picture));
    put_picture(elements[0].source = folders.temp + "0#tmpb01.bmp");
    const Elements before = elements;
    const auto real_clock = std::exchange(clock_ms, [] {
        static uint64_t now_ms = 0;
        return now_ms += 500;  // long enough to show a window
    });
    {
        LongWork work(nullptr, "Kopiere Datei");
        EXPECT_TRUE(work.go_on());
        PostMessageA(FindWindowA("#32770", "Bitte warten!"), WM_COMMAND, IDCANCEL, 0);
        EXPECT_FALSE(doc_save_file(path));
    }
    clock_ms = real_clock;
    EXPECT_TRUE(answers.told.empty()) << answers.last();
    EXPECT_FALSE(file_exists(path));
    EXPECT_EQ(elements, before);
}

TEST_F(DocumentFiles, ACopyKeepsItsPicturesWhenTheFirstLabelIsDeletedWithItsFolder)
{
    put_picture(folders.temp + "0#tmpb01.bmp");
    create_folders(folder / "alt");
    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(1, sample_element(ElementKind::picture));
    elements[0].source = folders.temp + "0#tmpb01.bmp";
    ASSERT_TRUE(doc_save_file(folder / "alt\\Karte.ds"));
    ASSERT_TRUE(doc_save_file(path));
    ASSERT_TRUE(delete_folder(folder / "alt"));
    EXPECT_EQ(elements[0].source, folder / "Karte_ds\\i20261230093200000.bmp");
    EXPECT_TRUE(file_exists(elements[0].source));
}

TEST_F(DocumentFiles, APathWithoutRoomForItsPicturesIsRefused)
{
    const std::string deep = folder / std::string(120, 'o');
    const std::string too_long = deep + "\\" + std::string(MAX_PATH - 9 - deep.size(), 'k') + ".ds";
    create_folders(deep);
    put_picture(folders.temp + "0#tmpb01.bmp");
    g_open.document.labels[0].elements.assign(1, sample_element(ElementKind::picture));
    g_open.document.labels[0].elements[0].source = folders.temp + "0#tmpb01.bmp";
    EXPECT_FALSE(doc_save_file(too_long));
    EXPECT_TRUE(answers.last().ends_with(ui_string(txt::der_dateiname_ist_zusammen_mit))) << answers.last();
    EXPECT_FALSE(file_exists(too_long));
}

TEST_F(DocumentFiles, ALabelSavedAloneTakesOnlyItsOwnPictures)
{
    Document& sheet = g_open.document;
    for (int label = 0; label < 2; ++label) {
        const std::string pasted = folders.temp + "0#tmpb0" + std::to_string(label) + ".bmp";
        put_picture(pasted);
        sheet.labels[label].elements.assign(1, sample_element(ElementKind::picture));
        sheet.labels[label].elements[0].source = pasted;
    }
    sheet.current_label = 1;
    ASSERT_TRUE(doc_save_file(folder / "Karte.ds1"));
    EXPECT_EQ(sheet.labels[1].elements[0].source, folder / "Karte_ds1\\i20261230093200000.bmp");
    EXPECT_EQ(sheet.labels[0].elements[0].source, folders.temp + "0#tmpb00.bmp");
    EXPECT_EQ(list_folder(folder / "Karte_ds1").size(), 1u);
    EXPECT_EQ(doc_read_label_file(folder / "Karte.ds1").document.elements()[0].source,
              sheet.labels[1].elements[0].source);
}

// As after an offline server or a stick that was pulled out
TEST_F(DocumentFiles, PicturesThatAreOnlyInMemoryAreWrittenWithTheDocument)
{
    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(2, sample_element(ElementKind::picture));
    elements[0].source = "X:\\Stick\\Hund.png", elements[1].source = "X:\\lange weg.png";
    elements[0].bitmap = DibDraft(4, 3, 24).finish();
    ASSERT_TRUE(doc_save_file(path));
    EXPECT_EQ(elements[0].source, folder / "Karte_ds\\i20261230093200000.png");
    EXPECT_EQ(load_picture_file(elements[0].source).dib.width(), 4);
    EXPECT_EQ(elements[1].source, "X:\\lange weg.png");
}

TEST_F(DocumentFiles, PicturesOnAStickStayOnlyWithDocumentsThatLieThereToo)
{
    const std::string on_stick = folder / "Hund.jpg", elsewhere = "\\\\?\\" + path;  // as if on another drive
    put_picture(on_stick);
    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(1, sample_element(ElementKind::picture));
    elements[0].source = on_stick;
    const auto drives = drive_type;
    drive_type = [](const std::string&) -> UINT { return DRIVE_REMOVABLE; };
    EXPECT_TRUE(doc_save_file(path));
    EXPECT_EQ(elements[0].source, on_stick);
    EXPECT_TRUE(doc_save_file(elsewhere));
    drive_type = drives;
    EXPECT_EQ(elements[0].source, "\\\\?\\" + (folder / "Karte_ds\\i20261230093200000.jpg"));
    EXPECT_EQ(read_file(elements[0].source), read_file(on_stick));
}

TEST_F(DocumentFiles, PicturesOfThisComputerGoWithADocumentOnAServer)
{
    const std::string photo = folder / "Logo.jpg", of_template = folders.templates + "Wein.jpg";
    put_picture(photo), put_picture(of_template);
    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(2, sample_element(ElementKind::picture));
    elements[0].source = photo, elements[1].source = of_template;
    ASSERT_TRUE(doc_save_file(path));
    EXPECT_EQ(elements[0].source, photo);
    const std::string server = "\\\\?\\";  // has no drive letter either
    ASSERT_TRUE(doc_save_file(server + path));
    EXPECT_EQ(elements[0].source, server + (folder / "Karte_ds\\i20261230093200000.jpg"));
    EXPECT_EQ(elements[1].source, of_template) << "which everybody has";
}

// On another computer their short names are others.
TEST_F(DocumentFiles, PicturesWithOtherLettersInTheirNamesGoWithTheDocument)
{
    const std::wstring photo = to_wide(folder / "") + L"\u0141\u00F3d\u017A.jpg";
    CloseHandle(CreateFileW(photo.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_NEW, 0, nullptr));
    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(1, sample_element(ElementKind::picture));
    elements[0].source = take_path(photo);
    EXPECT_TRUE(doc_save_file(path));
    EXPECT_EQ(elements[0].source, folder / "Karte_ds\\i20261230093200000.jpg");
}

// As those on discs are. The user deletes the folder of his labels one day.
TEST_F(DocumentFiles, CopiesOfWriteProtectedPicturesCanBeDeleted)
{
    const std::string photo = folder / "Brief_ds\\i000.jpg";
    create_folders(folder / "Brief_ds");
    put_picture(photo);
    g_open.document.labels[0].elements.assign(1, sample_element(ElementKind::picture));
    g_open.document.labels[0].elements[0].source = photo;
    SetFileAttributesA(photo.c_str(), FILE_ATTRIBUTE_READONLY);
    const bool saved = doc_save_file(path);
    SetFileAttributesA(photo.c_str(), FILE_ATTRIBUTE_NORMAL);
    EXPECT_TRUE(saved);
    EXPECT_TRUE(file_exists(folder / "Karte_ds\\i20261230093200000.jpg"));
    EXPECT_TRUE(delete_folder(folder / "Karte_ds"));
}

// Beside a document lies what is its own, so a picture from elsewhere must not have that name.
TEST_F(DocumentFiles, ADocumentShowsThePicturesThatItWasSavedWith)
{
    put_picture(folder / "Hund.bmp");
    const std::string other = folder / "Fotos\\Hund.bmp";
    create_folders(folder / "Fotos");
    ASSERT_TRUE(write_file(other, std::string_view("ein anderer")));
    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(1, sample_element(ElementKind::picture));
    for (const std::string document : {"Karte.ds", "Fotos\\Karte.ds"}) {
        elements[0].source = other;
        ASSERT_TRUE(doc_save_file(folder / document));
        Document saved = doc_read_label_file(folder / document).document;
        doc_find_files(saved, folder / document);
        EXPECT_EQ(read_file(saved.labels[0].elements[0].source), read_file(other)) << document;
    }
    EXPECT_FALSE(folder_exists(folder / "Fotos\\Karte_ds"));
}

TEST_F(DocumentFiles, ADocumentHasTheTableThatItWasSavedWithThoughAnotherLiesBesideIt)
{
    const std::string last_year = folder / "2025\\Kunden.dbf", this_year = folder / "2026\\Kunden.dbf",
                      card = folder / "2026\\Karte.ds";
    for (const std::string& file : {last_year, this_year, folder / "2025\\Karte.ds"}) {
        create_folders(app_get_folder(file));
        put_picture(file);
    }
    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(1, sample_element(ElementKind::db_field));
    for (const std::string& table : {last_year, this_year}) {
        g_open.document.database.path = table;
        ASSERT_TRUE(doc_save_file(card));
        EXPECT_EQ(g_open.document.database.path, table);
        Document saved = doc_read_label_file(card).document;
        doc_find_files(saved, card);
        FileFinder().find_table(saved, card);
        EXPECT_EQ(saved.database.path, table);
    }
}

TEST_F(DocumentFiles, AnotherFileBesideADocumentDoesNotStandInForOneThatIsAway)
{
    const std::string card = folder / "Karten\\Karte.ds", server = folder / "Server", other = folder / "Server2";
    for (const std::string name : {"\\Kunden.dbf", "\\Logo.png"})
        for (const std::string& place : {server, app_get_folder(card)}) {
            create_folders(place);
            ASSERT_TRUE(write_file(place + name, place));
        }
    Elements& elements = g_open.document.labels[0].elements;
    elements = {sample_element(ElementKind::picture), sample_element(ElementKind::db_field)};
    elements[0].source = server + "\\Logo.png";
    g_open.document.database.path = server + "\\Kunden.dbf";
    ASSERT_TRUE(doc_save_file(card));

    Document saved = doc_read_label_file(card).document;
    ASSERT_TRUE(MoveFileA(server.c_str(), other.c_str()));
    doc_find_files(saved, card);
    EXPECT_FALSE(file_exists(saved.database.path)) << saved.database.path;
    EXPECT_FALSE(file_exists(saved.labels[0].elements[0].source)) << saved.labels[0].elements[0].source;

    answers.folders = {other};
    FileFinder().find_table(saved, card);
    doc_find_files(saved, card);
    EXPECT_EQ(saved.database.path, other + "\\Kunden.dbf");
    EXPECT_EQ(saved.labels[0].elements[0].source, other + "\\Logo.png") << "has moved with it";
}

// Another logo of that name lies beside the card.
static void save_with_logo(const std::string& card, const std::string& logo)
{
    for (const std::string& file : {card, logo, join_path(app_get_folder(card), "Logo.png")}) {
        create_folders(app_get_folder(file));
        ASSERT_TRUE(write_file(file, file));
    }
    g_open.document = sample_document();
    g_open.document.elements() = {sample_element(ElementKind::picture)};
    g_open.document.elements()[0].source = logo;
    ASSERT_TRUE(doc_save_file(card));
}

TEST_F(DocumentFiles, ADocumentKeepsItsPictureWhenALabelIsSavedBesideThat)
{
    const std::string card = folder / "Karten\\Karte.ds", logo = folder / "Logos\\Logo.png";
    save_with_logo(card, logo);
    put_picture(folder / "Logos\\Etikett.ds");
    ASSERT_TRUE(doc_load_file(card));
    EXPECT_EQ(g_open.document.elements()[0].source, logo);
}

TEST_F(DocumentFiles, APictureThatHasMovedIsNotTheOneOfItsNameBesideTheDocument)
{
    const std::string card = folder / "Karten\\Huber\\Karte.ds", logo = folder / "Logos\\Huber\\Logo.png";
    save_with_logo(card, logo);
    ASSERT_TRUE(MoveFileA((folder / "Logos").c_str(), (folder / "Zeichen").c_str()));
    put_picture(folder / "Zeichen\\Huber\\Etikett.ds");
    answers.folders = {folder / "Zeichen\\Huber"};
    ASSERT_TRUE(doc_load_file(card));
    EXPECT_EQ(g_open.document.elements()[0].source, folder / "Zeichen\\Huber\\Logo.png");
}

TEST_F(DocumentFiles, OpeningFindsWhatHasMovedAndWritesNothing)
{
    static int loaded = 0;
    g_element_engines.load_picture = [](const std::string&) { return ++loaded, Dib(); };
    Elements& elements = g_open.document.labels[0].elements;
    elements.assign(3, sample_element(ElementKind::picture));
    for (ElementRecord& element : elements)
        element.source = "X:\\alt\\Hund.bmp";
    ASSERT_TRUE(doc_save_file(path));
    put_picture(folder / "Hund.bmp");
    const auto before = read_file(path);
    ASSERT_TRUE(doc_load_file(path));
    EXPECT_EQ(loaded, 1);  // for all elements
    EXPECT_EQ(g_open.document.labels[0].elements[2].source, folder / "Hund.bmp");
    EXPECT_EQ(read_file(path), before);
    EXPECT_FALSE(g_open.modified);
    EXPECT_FALSE(doc_is_changed_by_others(path));
}

TEST_F(DocumentFiles, OpeningKnowsThatOthersSaveWhileItAsks)
{
    static std::string label;
    label = path;
    ASSERT_TRUE(doc_save_file(path));
    run_folder_dialog = [](HWND, const std::string&, const std::string&) -> std::optional<std::string> {
        write_file(label, std::string_view("von anderen"));
        return std::nullopt;
    };
    ASSERT_TRUE(doc_load_file(path));
    EXPECT_TRUE(doc_is_changed_by_others(path));
}

TEST_F(DocumentFiles, AMirroredFileIsChangedWhenItsContentsAre)
{
    const auto mirror = [&] {
        std::filesystem::last_write_time(path, std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    };
    ASSERT_TRUE(doc_save_file(path));
    auto file = read_file(path);
    mirror();
    EXPECT_FALSE(doc_is_changed_by_others(path));
    ASSERT_TRUE(doc_load_file(path));
    mirror();
    EXPECT_FALSE(doc_is_changed_by_others(path));
    EXPECT_TRUE(doc_save_file(path));
    file->back() ^= 1;
    ASSERT_TRUE(write_file(path, *file));
    mirror();
    EXPECT_TRUE(doc_is_changed_by_others(path));
}
