#include "database/open_database.h"

#include "../kits/samples.h"
#include "database/document_link.h"
#include "doc/open_document.h"
#include "kits/tables/tables.h"
#include "program.h"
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
