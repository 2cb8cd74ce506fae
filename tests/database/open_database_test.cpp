#include "database/open_database.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "../kits/samples.h"
#include "canvas/drop.h"
#include "database/data_source.h"
#include "database/document_link.h"
#include "database/fill_label.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "doc/replace_document.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "kits/dbase/column_names.h"
#include "kits/tables/tables.h"
#include "program.h"
#include "program_folder.h"
#include "strings_main.h"
#include "support/files.h"
#include "ui.h"

class OpenDatabase : public testing::Test {
protected:
    OpenDatabase() { g_open = {}; }
    ~OpenDatabase() override { g_open = {}; }

    static DatabaseLink& link() { return g_open.document.database; }

    TestFolder folder;
    Answers answers;
};

TEST_F(OpenDatabase, TakesTheChosenTableOfAWorkbook)
{
    constexpr int tables = 100;
    const std::string path = sample("preise97.xls");
    const std::vector<std::string> names = Tablora_gettabelle(path);
    ASSERT_GT(names.size(), 1u);
    answers.files = {path, path};
    {
        const UiScript user({[](HWND dialog) { return press(dialog, IDCANCEL), true; }});
        EXPECT_FALSE(dbs_open_database(nullptr));
        EXPECT_EQ(link(), DatabaseLink());
    }
    const UiScript user({[](HWND dialog) {
        SendDlgItemMessageA(dialog, tables, LB_SETCURSEL, 1, 0);
        return press(dialog, IDOK), true;
    }});
    EXPECT_TRUE(dbs_open_database(nullptr));
    EXPECT_EQ(link().path, path);
    EXPECT_EQ(link().table, names[1]);
}

TEST_F(OpenDatabase, TheRowWithTheNamesIsOfferedAndChosen)
{
    constexpr int has_names = 200, rows = 201;
    const std::string path = sample("preise97.xls");
    const struct {
        int checked, row;
        std::vector<std::string> names;
    } cases[] = {{BST_CHECKED, -1, {"Artikel", "Preis"}},
                 {BST_CHECKED, 1, {"Käse \"würzig\" €", "1.234,50 €"}},
                 {BST_UNCHECKED, -1, {"F1", "F2"}}};
    for (const auto& c : cases) {
        answers.files = {path};
        const UiScript user({[&](HWND dialog) {
            if (c.row >= 0)
                SendDlgItemMessageA(dialog, rows, CB_SETCURSEL, c.row, 0);
            CheckDlgButton(dialog, has_names, c.checked);
            return press(dialog, IDOK), true;
        }});
        ASSERT_TRUE(dbs_open_database(nullptr));
        std::vector<std::string> names = dbs_field_names(link());
        names.resize(2);
        EXPECT_EQ(names, c.names);
    }
}

TEST_F(OpenDatabase, TellsOnceThatResultsOfFormulasAreMissing)
{
    answers.files = {sample("shown\\anreden-calc.xls")};
    const UiScript user({[](HWND dialog) { return press(dialog, IDOK), true; }});
    ASSERT_TRUE(dbs_open_database(nullptr));
    EXPECT_EQ(answers.told.size(), 1u);
    EXPECT_EQ(answers.last(), fill_in(txt::formeln_ohne_ergebnis, {"2"}));
    ASSERT_TRUE(dbs_read_records(nullptr, g_open.document));
    EXPECT_EQ(answers.told.size(), 1u);
}

TEST_F(OpenDatabase, TellsThatRowsHiddenByAFilterArePrintedToo)
{
    answers.files = {sample("gefiltert-calc.xls")};
    const UiScript user({[](HWND dialog) { return press(dialog, IDOK), true; }});
    ASSERT_TRUE(dbs_open_database(nullptr));
    ASSERT_EQ(answers.told.size(), 1u);
    EXPECT_EQ(answers.last(), fill_in(txt::zeilen_sind_ausgeblendet, {"2"}));
}

TEST_F(OpenDatabase, TellsOnceWhichLettersOfATableAreUnknown)
{
    DatabaseLink table;
    table.path = sample("namen-calc.dbf");  // one of them is Łukasz
    table.source_kind = 1;
    ASSERT_TRUE(dbs_read_table(table));
    EXPECT_TRUE(answers.told.empty());
    dbs_tell_shortcomings(nullptr, table);
    dbs_tell_shortcomings(nullptr, table);
    ASSERT_EQ(answers.told.size(), 1u);
    EXPECT_TRUE(answers.last().starts_with(ui_string(txt::zeichen_gibt_es_nicht)));
}

TEST_F(OpenDatabase, TellsThatPostcodesHaveLostTheirZero)
{
    DatabaseLink table;
    table.path = sample("postleitzahlen-calc.xls");
    table.source_kind = 8;
    table.table = "Mitglieder";  // one of them lives in Vienna
    dbs_tell_shortcomings(nullptr, table);
    EXPECT_TRUE(answers.told.empty());
    table.table = "Export";
    ASSERT_EQ(dbs_read_table(table)->records.size(), 3u);
    EXPECT_TRUE(answers.told.empty()) << "not yet: a preview may want it";
    dbs_tell_shortcomings(nullptr, table);
    EXPECT_EQ(answers.last(), fill_in(txt::postleitzahlen_ohne_null, {"4109", "Lieferadresse PLZ"}));

    // In Saxony all of them begin with it, in Switzerland none has more than four digits.
    constexpr GEOID germany = 94, switzerland = 223;
    const GEOID before = GetUserGeoID(GEOCLASS_NATION);
    for (const GEOID home : {switzerland, germany}) {
        answers.told.clear();
        table.path = folder / std::to_string(home) + ".xls";
        ASSERT_TRUE(write_file(table.path, read_file(sample("postleitzahlen-sachsen-calc.xls")).value()));
        SetUserGeoID(home);
        dbs_tell_shortcomings(nullptr, table);  // its only table has another name
        EXPECT_EQ(answers.told.size(), home == germany ? 1u : 0u);
    }
    SetUserGeoID(before);
}

// Other programs add, move, rename and delete columns.
TEST_F(OpenDatabase, FieldsAreFoundByTheirNamesOrStayEmpty)
{
    const struct {
        std::vector<std::string> columns;
        const char* shown;
    } cases[] = {
        {{"NAME", "ORT"}, "=ORT"},      {{"NAME", "PLZ", "Ort"}, "=Ort"},
        {{"ORT", "NAME"}, "=ORT"},      {{"ORT", "ORT", "PLZ"}, "=ORT"},
        {{"NAME", "PLZ"}, ""},          {{"NAME"}, ""},
        {{"NAME", "STADT", "PLZ"}, ""},
    };
    for (const auto& [columns, shown] : cases) {
        Document label;
        for (const char* text : {"|ORT", "ORT|", "|ORT|"}) {
            ElementRecord& field = label.elements().emplace_back();
            field.kind = ElementKind::db_field, field.text = text, field.db_table = 1;
        }
        TableRows table = {columns, {{}}};
        for (const std::string& column : columns)
            table.records[0].push_back("=" + column);
        const std::vector<std::string> missing = dbs_find_fields(label, columns);
        EXPECT_EQ(missing, *shown ? std::vector<std::string>() : std::vector<std::string>{"ORT"});
        ASSERT_TRUE(dbs_fill_label_from_record(label, table, 1));
        for (const ElementRecord& field : label.elements())
            EXPECT_EQ(field.text, shown) << columns.size() << columns[1 % columns.size()];
    }
}

// Somebody deletes the title above a list, or writes one there.
TEST_F(OpenDatabase, TheRowWithTheNamesIsFoundAgainWhereItIsNow)
{
    Document label;
    label.database.path = sample("preise97.xls"), label.database.source_kind = 8, label.database.table = "Preise";
    const auto records = dbs_read_table(label.database)->records.size();
    label.database.table_pick = dbs_pick_table(5, 3);
    ElementRecord& field = label.elements().emplace_back();
    field.kind = ElementKind::db_field, field.text = "|PLZ", field.db_table = 2;
    const auto table = dbs_read_records(nullptr, label);
    ASSERT_TRUE(table);
    EXPECT_EQ(table->records.size(), records);
    EXPECT_EQ(table->fields.at(label.elements()[0].db_table), "PLZ");
    EXPECT_EQ(label.database.table_pick, dbs_pick_table(5, 1)) << "its place stays";

    label.database.path = sample("gefiltert-calc.xls"), label.database.table = "Januar";  // the file has but one
    label.database.table_pick = dbs_pick_table(0, 3);
    field.text = "|Ort";
    const auto renamed = dbs_read_records(nullptr, label);
    ASSERT_TRUE(renamed);
    EXPECT_EQ(renamed->fields, (std::vector<std::string>{"Name", "Ort"}));
}

// Spreadsheets allow more in them than dBase, also what marks a field in the design.
TEST_F(OpenDatabase, FieldsAreFoundWhateverSignsTheirNamesHave)
{
    for (const std::string name : {"ORT", "Umsatz <2025>", "<neu>", "Preis >"})
        for (const std::string& text : {"|" + name, name + "|", "|" + name + "|", "<" + name + ">"}) {
            Document label;
            ElementRecord& field = label.elements().emplace_back();
            field.kind = ElementKind::db_field, field.text = text;
            EXPECT_TRUE(dbs_find_fields(label, {"NAME", name}).empty()) << text;
            EXPECT_EQ(field.db_table, 1) << text;
        }
}

// Labels from when they did not have their fields without a box, and go on showing the number.
TEST_F(OpenDatabase, SheetsGivePicturesAndBarcodesLikeDBaseTables)
{
    const struct {
        const char* name;
        int box;
        ElementKind shown;
    } cases[] = {{"Bild", 100, ElementKind::db_picture},
                 {"Bildung", 0, ElementKind::db_field},
                 {"EAN13", 100, ElementKind::barcode},
                 {"ean8", 0, ElementKind::db_field}};
    Document label;
    label.format.label_width = 85, label.format.label_height = 54;
    label.database.path = sample("barcodes-xlwt.xls");
    label.database.source_kind = 8, label.database.table = "Artikel";
    for (const auto& c : cases) {
        ElementRecord& field = label.elements().emplace_back();
        field.kind = ElementKind::db_field, field.text = std::string("|") + c.name;
        field.face_name = "Arial", field.font_height = -50;
        field.box_width = field.box_height = c.box;
    }
    const auto table = dbs_read_records(nullptr, label);
    ASSERT_TRUE(table);
    ASSERT_TRUE(dbs_fill_label_from_record(label, *table, 1));
    for (size_t i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(label.elements()[i].kind, cases[i].shown) << cases[i].name;
    EXPECT_EQ(label.elements()[3].text, "40123455");
}

// Many words begin like the name of a column with pictures.
TEST_F(OpenDatabase, TheValuesTellWhetherAColumnWithALongerNameShowsPictures)
{
    const DbFieldEntry fields[] = {
        {"BILD", 'C', 20}, {"BILDSCHIRM", 'C', 20}, {"BILDDATEI", 'C', 20}, {"BILDER", 'C', 20}};
    const std::vector<std::string> record = {"0815", "24 Zoll", "pc.jpg", ""};
    DatabaseLink table;
    table.path = folder / "Inventar.dbf";
    ASSERT_TRUE(dbf_createDB(table.path, fields) && dbf_append_record(table.path, record) == 1);
    dbs_read_fields(table);
    std::vector<std::string> names;
    std::ranges::transform(table.fields, std::back_inserter(names), &DbField::name);
    EXPECT_EQ(names, (std::vector<std::string>{"BILD", "", "BILDDATEI", "BILDER"}));
}

TEST_F(OpenDatabase, ABarcodeOfASheetIsTheSameAfterSavingAndOpening)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    Document& label = g_open.document = doc_new_on_format(fmt_select_by_code("iv", 1).value().format, 1);
    link().path = sample("barcodes-xlwt.xls");
    link().source_kind = 8, link().table = "Artikel";
    dbs_find_fields(label);
    const std::vector<std::string> names = dbs_field_names(link());
    const auto column = std::ranges::find(names, "EAN13") - names.begin();
    ElementRecord field = canvas_new_db_field("|EAN13", static_cast<int>(column));
    dbs_give_barcode_box(label, field);
    label.elements() = {field};
    Document opened = doc_parse_label_file(doc_build_label_file(label, {}), "", {}).document;
    for (Document* document : {&label, &opened}) {
        const auto table = dbs_read_records(nullptr, *document);
        ASSERT_TRUE(table);
        ASSERT_TRUE(dbs_fill_label_from_record(*document, *table, 1));
    }
    EXPECT_EQ(opened.elements().at(0).kind, ElementKind::barcode);
    EXPECT_EQ(opened.elements().at(0), label.elements()[0]);
}

TEST_F(OpenDatabase, ASheetThatGotAnotherNameIsChosenAnew)
{
    const std::string path = sample("preise97.xls");
    link().path = path, link().source_kind = 8, link().table = "Preise 2004";
    ElementRecord& field = g_open.document.elements().emplace_back();
    field.kind = ElementKind::db_field, field.text = "|PLZ", field.db_table = 0;
    {
        const UiScript user({[](HWND dialog) { return press(dialog, IDCANCEL), true; }});
        EXPECT_FALSE(dbs_read_records(nullptr, g_open.document));
        EXPECT_EQ(answers.told.size(), 1u) << "nothing is wrong with the file";
    }
    answers.told.clear();
    const UiScript user({[](HWND dialog) { return press(dialog, IDOK), true; }});
    dbs_reattach_database();
    ASSERT_FALSE(answers.told.empty());
    EXPECT_TRUE(answers.told[0].starts_with("Die Tabelle „Preise 2004“ gibt es")) << answers.told[0];
    EXPECT_EQ(link().table, "Preise");
    EXPECT_EQ(g_open.document.elements()[0].db_table, 2);
}

// Sheets get other places and names in their workbook, and a new price list has the columns of the old one. With other
// columns the user decides.
TEST_F(OpenDatabase, ATableWithTheSameColumnsKeepsTheDesign)
{
    const DbFieldEntry converted[] = {{"ARTIKEL", 'C', 20}, {"GEWICHTINK", 'C', 20}};
    ASSERT_TRUE(dbf_createDB(folder / "alt.dbf", converted));
    const std::string workbook = sample("preise97.xls"), dbase = folder / "alt.dbf";
    const struct {
        std::string path;
        int kind;
        const char *table, *field, *then;
        int pick = 0;
    } cases[] = {
        {workbook, 8, "Preise", "PLZ", "PLZ"},        {workbook, 8, "Preise", "PLZ", "PLZ", 3},
        {upper(workbook), 8, "Preise", "PLZ", "PLZ"}, {workbook, 8, "Preise 2004", "PLZ", "PLZ"},
        {dbase, 1, "", "ARTIKEL", "Artikel"},         {dbase, 1, "", "GEWICHTINK", nullptr},
    };
    static int new_designs;
    const auto before = std::exchange(doc_start_afresh, [] { return ++new_designs > 0; });
    for (const auto& c : cases) {
        new_designs = 0;
        answers.told.clear();
        answers.questions = {Answer::yes};
        g_open = {};
        link().path = c.path, link().table = c.table;
        link().source_kind = static_cast<int16_t>(c.kind), link().table_pick = static_cast<int16_t>(c.pick);
        ElementRecord& field = g_open.document.elements().emplace_back();
        field.kind = ElementKind::db_field, field.text = "|" + std::string(c.field);
        answers.files = {workbook};
        const UiScript user({[](HWND dialog) { return press(dialog, IDOK), true; }});
        EXPECT_TRUE(dbs_open_database(nullptr));
        EXPECT_EQ(link().table, "Preise");
        const std::string then = c.then ? c.then : c.field;
        EXPECT_EQ(g_open.document.elements()[0].text, "|" + then) << c.path;
        std::erase_if(answers.told, [](const std::string& text) {  // of the table itself
            return text.starts_with(ui_string(txt::zeichen_gibt_es_nicht));
        });
        EXPECT_EQ(answers.told.empty(), c.then != nullptr) << c.field;
    }
    doc_start_afresh = before;
}

// Headings above narrow columns have two lines, and who types them often ends with a blank.
TEST_F(OpenDatabase, NamesOfColumnsStandOnOneLine)
{
    std::vector<std::string> columns = {"Preis\nnetto ", "Name ", "Name"};
    tidy_column_names(columns);
    EXPECT_EQ(columns, (std::vector<std::string>{"Preis netto", "Name (1)", "Name (2)"}));
    Document label;
    ElementRecord& field = label.elements().emplace_back();
    field.kind = ElementKind::db_field, field.text = "|Preis\nnetto ", field.db_table = 1;
    EXPECT_TRUE(dbs_find_fields(label, columns).empty()) << "as labels had them before";
    EXPECT_EQ(label.elements()[0].db_table, 0);
}

// Customers have an address for invoices and one for deliveries.
TEST_F(OpenDatabase, OneOfTwoColumnsOfTheSameNameIsFoundAgain)
{
    std::vector<std::string> columns = {"Name", "Straße", "Ort", "Straße"};
    tidy_column_names(columns);
    EXPECT_EQ(columns, (std::vector<std::string>{"Name", "Straße (1)", "Ort", "Straße (2)"}));
    std::vector<std::string> more = {"Nr", "Name", "Land", "Straße", "Ort", "Straße"};
    tidy_column_names(more);
    const struct {
        const char* field;
        int16_t before;
        int found, found_in_more;
    } cases[] = {{"Straße (2)", 3, 3, 5}, {"Straße (1)", 1, 1, 3}, {"Straße", 3, 3, 3}};  // the last: of an older label
    for (const auto& c : cases) {
        Document label;
        ElementRecord& field = label.elements().emplace_back();
        field.kind = ElementKind::db_field, field.text = "|" + std::string(c.field), field.db_table = c.before;
        Document in_more = label;
        EXPECT_TRUE(dbs_find_fields(label, columns).empty());
        EXPECT_EQ(label.elements()[0].db_table, c.found) << c.field;
        EXPECT_TRUE(dbs_find_fields(in_more, more).empty());
        EXPECT_EQ(in_more.elements()[0].db_table, c.found_in_more) << c.field;
    }
}

// Texts that were taken from a table one by one look like its fields, but have no name between bars.
TEST_F(OpenDatabase, LabelsKeepTheirTableWhileTheyShowAField)
{
    const std::string path = folder / "Kunden.dbf";
    const DbFieldEntry fields[] = {{"NAME", 'C', 20}};
    ASSERT_TRUE(dbf_createDB(path, fields));
    for (const char* text : {"|NAME", "NAME|", "|NAME|", "Huber"}) {
        g_open = {};
        link().path = path;
        link().source_kind = 1;
        ElementRecord& element = g_open.document.elements().emplace_back();
        element.kind = ElementKind::db_field, element.text = text;
        dbs_reattach_database();
        const bool is_field = text != std::string("Huber");
        EXPECT_EQ(link().path, is_field ? path : "") << text;
        EXPECT_EQ(element.kind, is_field ? ElementKind::db_field : ElementKind::text) << text;
    }
    g_open = {};
    link().path = path;
    link().source_kind = 1;
    Elements& form = g_open.document.elements();
    form.resize(2);
    form[0].kind = ElementKind::db_field, form[0].text = "Huber";
    form[1].kind = ElementKind::db_edit_box;
    dbs_reattach_database();
    EXPECT_EQ(link().path, path) << "the form was saved while it showed a record";
}
