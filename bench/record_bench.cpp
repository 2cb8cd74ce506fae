#include <gtest/gtest.h>

#include <windows.h>
#include <commctrl.h>

#include "database/find_records.h"
#include "database/record_lists.h"
#include "doc/document_operations.h"
#include "kits/imaging/picture_file.h"
#include "print/sheet_drawer.h"
#include "print_jobs/record_printing.h"
#include "program.h"
#include "support/gdi.h"
#include "timing.h"
#include "ui/list_rows.h"

constexpr int records = 2000;

static TableRows addresses(const std::string& picture)
{
    TableRows table = {{"NAME", "STRASSE", "PLZ", "ORT", "EAN13", "BILD"}, {}};
    for (int i = 0; i < records; ++i)
        table.records.push_back({"Jürgen Müller-Lüdenscheidt " + std::to_string(i), "Königsallee " + std::to_string(i),
                                 std::to_string(10000 + i), "Garmisch-Partenkirchen", std::to_string(400123400000 + i),
                                 picture});
    return table;
}

// An address with the town behind its code, a barcode and a picture; 24 on a sheet
static Document address_label(const std::vector<std::string>& fields)
{
    SheetFormat format;
    format.code = "xx";
    format.sheet_width = 210, format.sheet_height = 297;
    format.columns = 3, format.rows = 8;
    format.label_width = format.pitch_x = 70, format.label_height = format.pitch_y = 36;
    Document label = doc_new_on_format(format, 1);
    for (const std::string& name : fields) {
        label.database.fields.push_back({name, 'C', 60, 0});
        ElementRecord field;
        field.kind = ElementKind::db_field, field.face_name = "Arial", field.font_height = -42;
        field.text = "|" + name, field.db_table = static_cast<int16_t>(label.elements().size());
        field.left = 10, field.top = static_cast<int16_t>(5 + 20 * field.db_table);
        label.elements().push_back(field);
    }
    ElementRecord &code = label.elements()[2], &town = label.elements()[3];
    code.pair_index = 1, code.partner = 3;
    town.pair_index = 2, town.partner = 2;
    return label;
}

// Each sheet is filled and composed when it is printed: that must not cost more than printing it.
TEST(RecordRun, FillingASheetCostsLessThanDrawingIt)
{
    const TestFolder folder;
    const std::string picture = folder / "Logo.png";
    ASSERT_EQ(save_picture_file(picture, DibDraft(300, 400, 24).finish(), PictureKind::png, 24), PictureError::none);
    const auto table = std::make_shared<const TableRows>(addresses(picture));
    const Document label = address_label(table->fields);
    std::vector<ChosenRecord> chosen(records);
    for (int i = 0; i < records; ++i)
        chosen[i].record = i + 1;
    const SheetPages pages = prt_run_pages(*prt_run_of_records(nullptr, {label, table, chosen}));

    std::vector<PaperSide> sheets;
    const double fill = fastest_ms("2000 records, filled and composed", 3, [&] {
        sheets.clear();
        for (int page = 0; page < pages.count; ++page)
            sheets.push_back(pages.compose(page));
    });
    const UniqueDc dc(CreateCompatibleDC(nullptr));
    const UniqueBitmap paper(CreateBitmap(2480, 3508, 1, 1, nullptr));
    const Selected selected(dc.get(), paper.get());
    SheetView place;
    place.px_per_mm = 300 / 25.4;
    const double draw = fastest_ms("...and drawn for a printer", 3, [&] {
        for (const PaperSide& sheet : sheets)
            prt_draw_page(dc.get(), sheet, place, {}, View::printer, [] { return true; });
    });
    EXPECT_LT(fill, draw);
}

// What the user has marked stays marked, wherever its row goes. The list of the system takes its time for each mark.
TEST(RecordList, SortingMarkedRowsCostsLittleMoreThanSortingAndMarking)
{
    constexpr int rows = 100000;
    InitCommonControls();
    const HWND dialog = CreateWindowA("#32770", "", WS_VISIBLE, 0, 0, 600, 300, nullptr, nullptr, nullptr, nullptr);
    RecordList list;
    dbs_set_up_record_list(list, CreateWindowA(WC_LISTVIEWA, "", WS_CHILD | WS_VISIBLE | LVS_REPORT | LVS_OWNERDATA, 0,
                                               0, 600, 300, dialog, nullptr, nullptr, nullptr));
    TableRows table = {{"NAME"}, {}};
    for (unsigned row = 0; row < rows; ++row)
        table.records.push_back({std::to_string(row * 2654435761u)});
    dbs_show_table(list, std::make_shared<const TableRows>(table), 0);
    dbs_show_records(list, dbs_all_records(table));
    const auto sort = [&] {
        NMLISTVIEW click = {};
        click.hdr = {list.window, 0, LVN_COLUMNCLICK};
        click.iSubItem = 1;
        dbs_answer_list(list, click.hdr);
    };
    const double plain = fastest_ms("100,000 records, sorted", 3, sort);
    const auto mark = [&](const std::vector<int>& marked) {
        SendMessageA(list.window, WM_SETREDRAW, FALSE, 0);
        ListView_SetItemState(list.window, -1, 0, LVIS_SELECTED);
        for (const int row : marked)
            ListView_SetItemState(list.window, row, LVIS_SELECTED, LVIS_SELECTED);
        SendMessageA(list.window, WM_SETREDRAW, TRUE, 0);
    };
    std::vector<int> every_other;
    for (int row = 0; row < rows; row += 2)
        every_other.push_back(row);
    mark(every_other);
    const double sorted = fastest_ms("...with every other one marked", 3, sort);
    const std::vector<int> marked = ui_selected_rows(list.window);
    EXPECT_EQ(marked.size(), every_other.size());
    EXPECT_LT(sorted, 1.5 * (plain + fastest_ms("...marking them alone", 3, [&] { mark(marked); })));
    DestroyWindow(dialog);
}
