// Texts and years changed in stored label files.
#include "files/change_files.h"

#include <gtest/gtest.h>

#include "canvas/view_aids.h"
#include "doc/complete_elements.h"
#include "doc/label_file.h"
#include "element_engines.h"
#include "files/change_sheet.h"
#include "files/search_change_dialog.h"
#include "files/text_replacement.h"
#include "formats/format_record.h"
#include "geometry/centring.h"
#include "geometry/element_box.h"
#include "geometry/groups.h"
#include "geometry/orientation.h"
#include "label_documents.h"
#include "program.h"
#include "program_folder.h"
#include "strings_main.h"
#include "support/bytes.h"
#include "support/files.h"
#include "ui.h"

static ElementRecord text_element(const std::string& text, ElementKind kind = ElementKind::text)
{
    ElementRecord element;
    element.kind = kind;
    element.text = text;
    return element;
}

TEST(TextReplacement, FindsAndReplaces)
{
    const std::string full(max_text_length - 4, 'x');
    const struct {
        const char *from, *to;
        bool whole, match_case;
        std::string text, after;  // the same = nothing was replaced
    } cases[] = {
        {"wein", "Sekt", false, false, "Rotwein Wein", "RotSekt Wein"},
        {"wein", "Sekt", false, true, "Rotwein Wein", "RotSekt Wein"},
        {"Wein", "Sekt", false, true, "Rotwein Wein", "Rotwein Sekt"},
        {"GRÖßE", "Maß", false, false, "Große Größe", "Große Maß"},
        {"wein", "Sekt", true, false, "Wein", "Sekt"},
        {"wein", "Sekt", true, true, "Wein", "Wein"},
        {"wein", "Sekt", true, false, "Weine", "Weine"},
        {"Wein", "Weinberg", false, false, full + "Wein", full + "Wein"},
        {"archiv", "Stadtarchiv", false, false, "Archiv Bonn", "Stadtarchiv Bonn"},
        {"archiv", "Stadtarchiv", false, false, "Stadtarchiv Bonn", "Stadtarchiv Bonn"},  // pressed twice
        {"archiv", "Stadtarchiv", false, false, "Stadtarchiv, Archiv", "Stadtarchiv, Stadtarchiv"},
        {"stadtarchiv", "Stadtarchiv", false, false, "STADTARCHIV", "Stadtarchiv"},
        {"39,95", "42,50", false, false, "Decke 139,95 EUR", "Decke 139,95 EUR"},
        {"39,95", "42,50", false, false, "Set 139,95 statt 39,95.", "Set 139,95 statt 42,50."},
        {"139,95", "142,50", false, false, "Bett 1.139,95", "Bett 1.139,95"},
        {"39,9", "42,5", false, false, "39,95", "39,95"},
        {"39", "42", false, false, "39,95", "39,95"},
        {"95", "50", false, false, "39,95", "39,95"},
        {"39,95", "42,50", false, false, "39,95, 5 St.", "42,50, 5 St."},
        {"2026", "2027", false, false, "31.12.2026", "31.12.2027"},
        {"2026", "2027", false, false, "2026-014", "2027-014"},
        {"EUR 3", "EUR 4", false, false, "EUR 39", "EUR 39"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text.substr(0, 20) + ": " + c.from);
        for (const ElementKind kind : {ElementKind::text, ElementKind::text_shape}) {  // bent, it is a text still
            ElementRecord element = text_element(c.text, kind);
            EXPECT_EQ(c.text != c.after,
                      file_replace_text(element, {c.from, c.to, ElementKind::text, c.whole, c.match_case}));
            EXPECT_EQ(c.after, element.text);
        }
    }
    ElementRecord field = text_element("Wein", ElementKind::db_field);
    EXPECT_FALSE(file_replace_text(field, {"Wein", "Sekt"}));
}

class StoredFiles : public testing::Test {
protected:
    ~StoredFiles() override { doc_open({}, ""); }

    std::string store(const std::string& name, const std::vector<std::string>& texts)
    {
        const std::string path = join_path(folders.data, name);
        write_label_file(path, label_document(texts));
        return path;
    }
    // A file that ends in the middle of its last label
    std::string store_damaged(const std::string& name)
    {
        const std::string path = store(name, {"Wein", std::string(300, 'W')});
        Bytes bytes = read_file(path).value();
        bytes.resize(bytes.size() - 350);
        write_file(path, bytes);
        return path;
    }

    TestFolder folder;
    Answers answers;
};

TEST_F(StoredFiles, ChangeEachByItself)
{
    const std::string good = store("Gut.ds", {"Wein", "", "Wein"}), other = store("Anders.ds", {"Bier"}),
                      damaged = store_damaged("Kaputt.ds"), missing = join_path(folders.data, "Weg.ds"),
                      label = store("Etikett.ds1", {"Wein"}), open = store("Offen.ds", {"Wein"});
    const Bytes damaged_before = read_file(damaged).value();
    doc_load_file(open);
    g_open.modified = true;

    std::vector<FileToChange> files;
    for (const std::string& path : {damaged, good, missing, other, open, label})
        files.push_back({path, path});
    const auto to_sekt = [](Document& document, const std::string&) {
        return file_replace_everywhere(document, {"Wein", "Sekt"});
    };
    const FileChanges changes = file_change_each(nullptr, files, to_sekt);

    EXPECT_EQ(2, changes.changed);
    EXPECT_EQ("Sekt||Sekt|", texts_in(good));
    EXPECT_EQ("Sekt|", texts_in(label));
    EXPECT_EQ("Bier|", texts_in(other));
    EXPECT_EQ("Wein|", texts_in(open)) << "the user has not saved his own changes yet";
    EXPECT_EQ(damaged_before, read_file(damaged).value());
    ASSERT_EQ(3u, changes.failures.size());
    EXPECT_TRUE(changes.failures[0].starts_with("Kaputt.ds: "));

    g_open.modified = false;
    file_change_each(nullptr, {{open, open}}, to_sekt);
    EXPECT_EQ("Sekt", g_open.document.labels[0].elements.at(0).text) << "else saving would take the change back";
    EXPECT_FALSE(g_open.modified);

    const auto change_other = [&other] {
        return file_change_each(nullptr, {{other, other}}, [](Document& document, const std::string&) {
            return file_replace_everywhere(document, {"Bier", "Sekt"});
        });
    };
    const auto write = file_write;
    file_write = [](HANDLE, const void*, size_t) { return false; };  // the disk is full
    const FileChanges full_disk = change_other();
    file_write = write;
    EXPECT_EQ(0, full_disk.changed);
    EXPECT_EQ(1u, full_disk.failures.size());

    SetFileAttributesA(other.c_str(), FILE_ATTRIBUTE_READONLY);  // as copies from a disc are
    EXPECT_TRUE(change_other().failures.at(0).ends_with(ui_string(txt::die_datei_ist_schreibgeschuetzt)));
    SetFileAttributesA(other.c_str(), FILE_ATTRIBUTE_NORMAL);
    EXPECT_EQ("Bier|", texts_in(other));
}

// Those could not read what this one writes.
TEST_F(StoredFiles, OfTheOldestProgramsStayAsTheyAre)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    ByteWriter card;  // without elements
    for (const int word : {4, 1, 100, 0, 0, 0, 4, 0xEEEE, 0xEE, 0})
        card.u16(static_cast<uint16_t>(word));
    const Bytes before = card.take();
    const std::string path = join_path(folders.data, "Karte.vit");
    write_file(path, before);
    ASSERT_TRUE(doc_read_label_file(path));
    const FileChanges changes =
        file_change_each(nullptr, {{path, path}}, [](Document&, const std::string&) { return Change{true}; });
    EXPECT_EQ(changes.failures.size(), 1u);
    EXPECT_EQ(read_file(path), before);
}

TEST_F(StoredFiles, AreChangedWithoutTheirPictures)
{
    static int loaded;
    const KeptEngines engines;
    g_element_engines.load_picture = [](const std::string&) {
        ++loaded;
        return DibDraft(40, 20, 24).finish();
    };
    const std::string photo = join_path(folders.data, "Foto.bmp"), path = join_path(folders.data, "Wein.ds1");
    write_file(photo, "x");
    for (const bool has_size : {true, false}) {
        Document document = label_document({"Wein"});
        ElementRecord picture;
        picture.kind = ElementKind::picture;
        picture.source = photo;
        if (has_size) {
            picture.size_kept = 1;
            picture.pic_width = picture.box_width = 90;
            picture.pic_height = picture.box_height = 60;
        }
        document.elements().push_back(picture);
        write_label_file(path, document);
        loaded = 0;
        file_change_each(nullptr, {{path, path}}, [](Document& changed, const std::string&) {
            return file_replace_everywhere(changed, {"Wein", "Sekt"});
        });
        const Document after = doc_read_label_file(path).document;
        EXPECT_EQ(after.labels[0].elements.at(0).text, "Sekt");
        EXPECT_EQ(after.labels[0].elements.at(1).source, photo);
        EXPECT_EQ(after.labels[0].elements.at(1).box_width, has_size ? 90 : 40);
        EXPECT_EQ(loaded, has_size ? 0 : 1);
    }
}

TEST_F(StoredFiles, WhoseTextNowLeavesTheLabelAreNamed)
{
    create_folders(join_path(folders.data, "Meier"));  // each customer has a label of that name
    const std::string paths[] = {store("Karte.ds", {"Honig"}), store("Meier\\Karte.ds", {"Wein"})};
    const FileChanges changes = file_change_each(
        nullptr, {{paths[0], paths[0]}, {paths[1], paths[1]}}, [](Document& document, const std::string&) {
            const Change made = file_replace_everywhere(document, {"Honig", "Met"});
            return made.made ? made : file_replace_everywhere(document, {"Wein", std::string(200, 'W')});
        });
    EXPECT_EQ(2, changes.changed);
    EXPECT_EQ(std::vector<std::string>{"Meier\\Karte.ds"}, changes.lacking_room);
    file_tell_changes(nullptr, changes);
    EXPECT_NE(std::string::npos, answers.last().find("Meier\\Karte.ds"));
}

TEST_F(StoredFiles, WhoChangesWhatReadsSoAlreadyIsToldThat)
{
    const std::string path = store("Blut.ds", {"EDTA-Plasma"});
    for (const auto& [from, to, told] : {std::tuple("Plasma", "EDTA-Plasma", "Der neue Text steht schon da"),
                                         {"EDTA-Plasma", "EDTA-Plasma", "Der neue Text steht schon da"},
                                         {"Serum", "EDTA-Plasma", "Nichts gefunden"}}) {
        const auto change = [&](Document& document, const std::string&) {
            return file_replace_everywhere(document, {from, to});
        };
        file_tell_changes(nullptr, file_change_each(nullptr, {{path, path}}, change));
        EXPECT_NE(answers.last().find(told), std::string::npos) << from << ": " << answers.last();
    }
}

TEST_F(StoredFiles, TheResultOfAChangeStaysUntilItIsRead)
{
    show_notice = [](HWND, const std::string&) { ADD_FAILURE() << "closes before it is read"; };
    FileChanges changes;
    changes.changed = 1;
    file_tell_changes(nullptr, changes);
    EXPECT_EQ(answers.last(), "Eine Datei wurde geändert.");
}

// Each end of a cable label has its name.
TEST_F(StoredFiles, ALongerTextThatRunsIntoAnotherLacksRoom)
{
    const struct {
        const char *text, *beside;
        int gap;
        const char* to;
        bool lacks_room;
    } cases[] = {
        {"Tuner", "Tuner", 5, "Tuner Endstufe KW", true},     // both grow
        {"Tuner", "Antenne", 5, "Tuner Endstufe KW", true},   // only the left one does
        {"Antenne", "Tuner", 5, "Tuner Endstufe KW", false},  // to the free side
        {"Tuner", "Tuner", 5, "VFO", false},
        {"Tuner", "Tuner", 60, "Tuner Endstufe KW", false},
        {"Tuner", "Tuner", 200, "Tuner für Endstufe und Antenne auf KW", true},  // moved left to stay on the label
        {"Tuner", "Antenne", -10, "Tuner Endstufe KW", false},  // they did before: the user wants it so
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.text) + " " + c.beside + " " + std::to_string(c.gap) + " " + c.to);
        Document document = label_document({c.text});
        Elements& elements = document.elements();
        elements[0].set_letter_height(-33);
        const RECT box = geo_get_element_box({document, geo_unit_view(document)}, elements[0]);
        elements.push_back(elements[0]);
        elements[1].text = c.beside;
        elements[1].left = box.right + c.gap;
        const Change change = file_replace_everywhere(document, {"Tuner", c.to});
        EXPECT_TRUE(change.made);
        EXPECT_EQ(change.lacks_room, c.lacks_room);
    }
}

// The user is told, and takes a shorter one.
TEST_F(StoredFiles, ATextThatWasTooLongForAWhileBeginsWhereItDid)
{
    Document document = label_document({"Hofladen"});
    geo_move_element(document.elements()[0], 15, 0);
    const int left = document.elements()[0].left;
    EXPECT_TRUE(file_replace_everywhere(document, {"Hofladen", std::string(200, 'W')}).lacks_room);
    EXPECT_FALSE(file_replace_everywhere(document, {std::string(200, 'W'), "Hofladen"}).lacks_room);
    EXPECT_EQ(document.elements()[0].left, left);
}

TEST_F(StoredFiles, TextsKeepTheirPlaceOnAHelpLine)
{
    Document document = label_document({"9,90"});
    document.help_lines = {{.position = 20, .start = 10, .length = 40}};
    ElementRecord& price = document.elements()[0];
    price.help_line_align = on_help_line | on_help_line_only | at_line_end;
    view_align_element_to_help_line(document, price);
    const auto right_end = [&] { return geo_get_element_box({document, geo_unit_view(document)}, price).right; };
    const LONG before = right_end();
    ASSERT_TRUE(file_replace_everywhere(document, {"9,90", "1.299,00"}).made);
    EXPECT_EQ(right_end(), before);
}

TEST_F(StoredFiles, NamesInTheMiddleStayThere)
{
    Document document = label_document({"Anna"});
    ASSERT_TRUE(geo_centre_horizontally(document, 0));
    const auto middle = [&] {
        const RECT box = geo_get_element_box({document, geo_unit_view(document)}, document.elements()[0]);
        return (box.left + box.right) / 2;
    };
    const LONG before = middle();
    ASSERT_TRUE(file_replace_everywhere(document, {"Anna", "Annemarie"}).made);
    EXPECT_NEAR(middle(), before, 1);
}

TEST_F(StoredFiles, SearchKnowsYearsFromTexts)
{
    Document year = label_document({"2004"});
    year.labels[2].elements = {text_element("2004", ElementKind::year)};
    const std::string below = join_path(folders.data, "Alt");
    create_folders(below);
    write_label_file(join_path(folders.data, "Jahr.ds"), year);
    write_label_file(join_path(below, "Jahr.DSM"), year);
    store("Text.ds", {"2004"});
    store_damaged("Kaputt.ds");

    const auto names = [&](bool with_subfolders, const TextReplacement& text) {
        std::string names;
        for (const FileListEntry& file : file_find_text(nullptr, folders.data, with_subfolders, text).files)
            names += file.name + " ";
        return names;
    };
    EXPECT_EQ("Jahr.ds ", names(false, {"2004", "", ElementKind::year, true}));
    EXPECT_EQ("Jahr.ds Jahr.DSM ", names(true, {"2004", "", ElementKind::year, true}));
    EXPECT_EQ("Jahr.ds Text.ds ", names(false, {"2004", "", ElementKind::text, true}));
    EXPECT_EQ("", names(true, {"200", "", ElementKind::year, true}));
    EXPECT_EQ(file_find_text(nullptr, folders.data, false, {"2004", "", ElementKind::year, true}).within_texts,
              (std::vector<std::string>{"Jahr.ds", "Text.ds"}));
    EXPECT_EQ(1u, file_find_text(nullptr, folders.data, false, {"Wein"}).unreadable.size());

    Document box = label_document({"Amt"});
    box.labels[0].elements.push_back(text_element("", ElementKind::text_box));
    box.labels[0].elements.back().source = "An das Archiv";
    write_label_file(join_path(folders.data, "Box.ds"), box);
    const TextSearch archive = file_find_text(nullptr, folders.data, false, {"Archiv"});
    EXPECT_TRUE(archive.files.empty());
    EXPECT_EQ(archive.elsewhere, std::vector<std::string>{"Box.ds"});
}

TEST_F(StoredFiles, SearchDialogChangesOnlyTheMarkedLabels)
{
    const std::string path = store("Karte.ds", {"Wein", "Wein", "", "Wein"});
    {
        UiScript user({[](HWND dialog) {
            SetDlgItemTextA(dialog, 1219, "Sekt");
            press(dialog, IDOK);
            return true;
        }});
        EXPECT_TRUE(doc_show_search_change_dialog(nullptr, {{path, 1}, {path, 3}}, "wein", false));
    }
    EXPECT_EQ("Wein|Sekt||Sekt|", texts_in(path));

    g_open.path = "Meins.ds";
    UiScript user({[](HWND dialog) {
                       SetDlgItemTextA(dialog, 1219, "Saft");
                       CheckDlgButton(dialog, 1220, BST_CHECKED);
                       press(dialog, IDOK);
                       return true;
                   },
                   [](HWND sheet) {  // the program's own dialog to save
                       HWND page = shown_page(sheet);
                       if (!GetDlgItem(page, 900))
                           return false;
                       SetDlgItemTextA(page, 900, "Neu");
                       press(page, 702);
                       return true;
                   }});
    EXPECT_TRUE(doc_show_search_change_dialog(nullptr, {{path, 0}, {path, 1}}, "Wein", true));
    EXPECT_EQ("Wein|Sekt||Sekt|", texts_in(path));
    EXPECT_EQ("Saft|Sekt||Sekt|", texts_in(join_path(folders.data, "Neu.ds")));
    EXPECT_EQ("Meins.ds", g_open.path);
}

TEST_F(StoredFiles, LongerNumbersChangeOnlyWhenTheUserAgrees)
{
    for (const Answer answer : {Answer::no, Answer::yes})
        for (const bool in_sheet : {true, false}) {
            const std::string path = store("Preis.ds", {"Decke 139,95 EUR", "Kissen 39,95 EUR"});
            answers.questions = {answer};
            UiScript user({[&](HWND dialog) {
                               HWND page = in_sheet ? shown_page(dialog) : dialog;
                               if (in_sheet && page == dialog)
                                   return false;
                               if (in_sheet) {
                                   SetDlgItemTextA(page, 100, "39,95");
                                   SetDlgItemTextA(page, 101, "42,50");
                                   CheckDlgButton(page, 554, BST_CHECKED);
                                   for (const int button : {300, 400, 500})
                                       press(page, button);
                               } else {
                                   SendMessageA(GetFocus(), EM_REPLACESEL, FALSE, reinterpret_cast<LPARAM>("42,50"));
                                   press(page, IDOK);
                               }
                               return true;
                           },
                           press_button(IDCANCEL)});
            if (in_sheet)
                doc_show_change_element_sheet(nullptr, 1);
            else
                doc_show_search_change_dialog(nullptr, {{path, 0}, {path, 1}}, "39,95", false);
            EXPECT_EQ(texts_in(path), answer == Answer::yes ? "Decke 142,50 EUR|Kissen 42,50 EUR|"
                                                            : "Decke 139,95 EUR|Kissen 42,50 EUR|");
        }
}

TEST_F(StoredFiles, SheetGivesMarkedFilesAnotherText)
{
    const std::string first = store("A.ds1", {"Wein"}), second = store("B.ds1", {"wein"});
    UiScript user({[](HWND sheet) {
                       HWND page = shown_page(sheet);
                       if (page == sheet)
                           return false;
                       SetDlgItemTextA(page, 100, "Wein");
                       SetDlgItemTextA(page, 101, "Sekt");
                       const auto press_enter_in = [&](int field) {
                           PostMessageA(page, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(GetDlgItem(page, field)), TRUE);
                           press(sheet, IDOK);
                       };
                       press_enter_in(100);  // finds the files
                       press(page, 400);
                       press_enter_in(101);  // changes them
                       return true;
                   },
                   press_button(IDCANCEL)});
    doc_show_change_element_sheet(nullptr, 1);
    EXPECT_EQ("Sekt|", texts_in(first));
    EXPECT_EQ("wein|", texts_in(second)) << "listed, but only what is written the same is changed";
}

TEST_F(StoredFiles, SheetOffersPartsOfTextsWhenNoWholeOneIsFound)
{
    const std::string path = store("Bad.ds1", {"Familie Huber"});
    answers.questions = {Answer::yes};
    UiScript user({[](HWND sheet) {
                       HWND page = shown_page(sheet);
                       if (page == sheet)
                           return false;
                       SetDlgItemTextA(page, 100, "Huber");
                       SetDlgItemTextA(page, 101, "Maier");
                       for (const int button : {300, 400, 500})
                           press(page, button);
                       return true;
                   },
                   press_button(IDCANCEL)});
    doc_show_change_element_sheet(nullptr, 1);
    EXPECT_EQ("Familie Maier|", texts_in(path));
}

// On the page for years, which is noted: the sheet turns to that for texts when it finds none.
static UiScript::Step search_year(HWND& years, const char* from, const char* to)
{
    return [=, &years](HWND sheet) {
        years = shown_page(sheet);
        if (years == sheet)
            return false;
        SetDlgItemTextA(years, 100, from);
        SetDlgItemTextA(years, 101, to);
        SetFocus(GetDlgItem(years, 300));
        return press(years, 300), true;
    };
}

TEST_F(StoredFiles, SheetThatTurnsToItsPageForTextsTakesKeysThere)
{
    store("Wein.ds1", {"Riesling 2004"});
    answers.questions = {Answer::yes};
    HWND years = nullptr;
    UiScript user({search_year(years, "2004", ""), [&](HWND sheet) {
                       if (shown_page(sheet) == years)
                           return false;
                       EXPECT_TRUE(IsChild(shown_page(sheet), GetFocus()));
                       return press(sheet, IDCANCEL), true;
                   }});
    doc_show_change_element_sheet(nullptr, 0);
}

TEST_F(StoredFiles, ANewYearLeavesProjectNumbersThatBeginWithTheOldOne)
{
    const std::string path = store("Ordner.ds", {"2026-014", "2026"});
    answers.questions = {Answer::yes, Answer::no};
    HWND years = nullptr;
    UiScript user({search_year(years, "2026", "2027"),
                   [&](HWND sheet) {
                       if (shown_page(sheet) == years)
                           return false;
                       for (const int button : {400, 500})
                           press(shown_page(sheet), button);
                       return true;
                   },
                   press_button(IDCANCEL)});
    doc_show_change_element_sheet(nullptr, 0);
    EXPECT_EQ("2026-014|2027|", texts_in(path));
}

TEST_F(StoredFiles, SheetLeadsOnToLongerTextsThatStillHaveTheOldOne)
{
    const std::string path = store("Becker.ds", {"2026", "Becker 2026"});
    store("Fertig.ds", {"Heft 2026/27"});  // has the new text already
    HWND years = nullptr;
    const auto change_all = [&](HWND sheet) {
        if (shown_page(sheet) == years)
            return false;
        for (const int button : {400, 500})
            press(shown_page(sheet), button);
        return true;
    };
    UiScript user({search_year(years, "2026", "2026/27"), change_all,
                   [&](HWND sheet) {
                       EXPECT_EQ(texts_in(path), "2026/27|Becker 2026|");
                       EXPECT_NE(answers.last().find("Becker.ds"), std::string::npos) << answers.last();
                       EXPECT_EQ(answers.last().find("Fertig.ds"), std::string::npos) << answers.last();
                       return change_all(sheet);
                   },
                   press_button(IDCANCEL)});
    doc_show_change_element_sheet(nullptr, 0);
    EXPECT_EQ(texts_in(path), "2026/27|Becker 2026/27|");
}

TEST_F(StoredFiles, SheetAsksBeforeItChangesThoseOfAnArchiveToo)
{
    create_folders(join_path(folders.data, "Archiv"));
    const std::string path = store("Haus.ds1", {"Rathaus"}), old = store("Archiv\\Haus.ds1", {"Rathaus"});
    answers.questions = {Answer::no, Answer::yes};
    UiScript user({[&](HWND sheet) {
                       HWND page = shown_page(sheet);
                       if (page == sheet)
                           return false;
                       SetDlgItemTextA(page, 100, "Rathaus");
                       SetDlgItemTextA(page, 101, "Schule");
                       for (const int button : {300, 400, 500})
                           press(page, button);
                       return true;
                   },
                   [&](HWND sheet) {
                       EXPECT_NE(answers.last().find("\\Archiv"), std::string::npos) << answers.last();
                       EXPECT_EQ("Rathaus|Rathaus|", texts_in(path) + texts_in(old));
                       return press(shown_page(sheet), 500), true;
                   },
                   press_button(IDCANCEL)});
    doc_show_change_element_sheet(nullptr, 1);
    EXPECT_EQ("Schule|Schule|", texts_in(path) + texts_in(old));
}

TEST_F(StoredFiles, SheetOffersToChangeTypedYearsOnlyWhenNoYearElementIsLeft)
{
    const std::string path = join_path(folders.data, "Wein.ds");
    Document wine = label_document({"Riesling 2004"});
    wine.labels[0].elements.push_back(text_element("2004", ElementKind::year));
    write_label_file(path, wine);
    answers.questions = {Answer::no};
    UiScript user({[](HWND sheet) {
                       HWND page = shown_page(sheet);
                       if (page == sheet)
                           return false;
                       SetDlgItemTextA(page, 100, "2004");
                       SetDlgItemTextA(page, 101, "2005");
                       press(page, 300);
                       press(page, 400);
                       press(page, 500);
                       return true;
                   },
                   press_button(IDCANCEL)});
    doc_show_change_element_sheet(nullptr, 0);
    EXPECT_EQ("2005", doc_read_label_file(path).document.labels[0].elements.at(1).text);
    ASSERT_EQ(3u, answers.told.size()) << "folders below are searched, too; one file was changed; the question";
    EXPECT_NE(std::string::npos, answers.last().find("Wein.ds"));
}
