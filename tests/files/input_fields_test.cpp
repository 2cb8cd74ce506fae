#include "files/input_fields.h"

#include "doc/open_document.h"
#include "doc/undo.h"
#include "kits/table/table.h"
#include "program.h"
#include "strings_main.h"
#include "ui.h"

static ElementRecord element_of(ElementKind kind, const std::string& content)
{
    ElementRecord element;
    element.kind = kind;
    (kind == ElementKind::text ? element.text : element.source) = content;
    return element;
}

TEST(InputFields, NamesAreGivenAndEachIsThereOnce)
{
    EXPECT_EQ(fill_check_field_names({"Name", "name", "Preis"}), std::nullopt);
    EXPECT_EQ(fill_check_field_names({"Name", "Preis", "Name", ""}),
              (FieldNameFault{2, txt::die_bezeichnung_gibt_es_schon}));
    EXPECT_EQ(fill_check_field_names({"Name", ""}), (FieldNameFault{1, txt::bitte_geben_sie_eine_bezeichnung_an}));
}

struct InputFieldDialog : testing::Test {
    InputFieldDialog()
    {
        g_open = {};
        g_open.sheet_view = true;  // there names can be taken without saving
        g_open.document.elements() = {element_of(ElementKind::text, "Honig"), element_of(ElementKind::text, "alt"),
                                      element_of(ElementKind::barcode, "4711")};
        fill_name_input_fields(g_open.document.elements(), {1}, {"Alter"}, false);
    }
    ~InputFieldDialog()
    {
        undo_clear_all();
        g_open = {};
    }
    static std::string names()
    {
        std::string names;
        for (const ElementRecord& element : g_open.document.elements())
            names += (element.has_second_text() ? element.text2 : "-") + " ";
        return names;
    }

    static constexpr int id_grid = 101, id_take = 1002, id_close = 9999;
    TestFolder folder;
    Answers user;
};

TEST_F(InputFieldDialog, EnterLeadsFromNameToName)
{
    const auto type_names = [](HWND dialog) {
        post_text("Ware");
        post_key(VK_RETURN);
        return PostMessageA(dialog, WM_COMMAND, id_take, 0) != 0;  // the second has no name yet
    };
    const auto type_second = [&](HWND dialog) {
        if (user.told.empty())
            return false;
        EXPECT_EQ(CKTBLGetText(GetDlgItem(dialog, id_grid), 1, 2), "4711") << "in the order of marking";
        post_text("Preis");
        return PostMessageA(dialog, WM_COMMAND, id_take, 0) != 0;
    };
    UiScript script({type_names, type_second});
    fill_show_create_fields_dialog(nullptr, {2, 0}, true);
    EXPECT_TRUE(script.finished());
    EXPECT_EQ(user.told, std::vector<std::string>{"Bitte geben Sie eine Bezeichnung an!"});
    EXPECT_EQ(names(), "Preis - Ware ");
    undo_step_back();
    EXPECT_EQ(names(), "- Alter - ");
}

TEST_F(InputFieldDialog, ClosingChangesNothing)
{
    UiScript script({[](HWND dialog) {
        post_text("Ware");
        return PostMessageA(dialog, WM_COMMAND, id_close, 0) != 0;
    }});
    fill_show_create_fields_dialog(nullptr, {0}, true);
    EXPECT_EQ(names(), "- Alter - ");
    EXPECT_FALSE(g_open.modified);
}
