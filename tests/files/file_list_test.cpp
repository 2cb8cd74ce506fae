#include "files/file_list.h"

#include <gtest/gtest.h>

#include "files/copy_files.h"
#include "files/result_list.h"
#include "formats/format_applier.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "label_documents.h"
#include "program.h"
#include "support/files.h"

class FileList : public testing::Test {
protected:
    std::string found(const FileFilter& filter, const char* extension = ".ds1")
    {
        std::string names;
        for (const FileListEntry& entry : file_walk_folder(folders.data, extension, filter))
            names += entry.name + "|";
        return names;
    }
    std::string in_data_folder(const std::string& name) { return join_path(folders.data, name); }

    TestFolder folder_;
};

TEST_F(FileList, FindsTextsOnLabelsAndLeavesOutWhatIsNoLabelFile)
{
    write_label_file(in_data_folder("Müller & Co. v1.2.ds1"), label_document({"aaab GRÜSSE"}));
    Document second = label_document({"Honig"}, "Gläser klein");
    second.database.path = "C:\\Archiv\\Waren.dbf";
    ElementRecord& picture = second.labels[0].elements.emplace_back();
    picture.kind = ElementKind::picture;
    picture.set_picture_file("C:\\Archiv\\Wappen.bmp");
    write_label_file(in_data_folder("Zwei.ds1"), second);
    write_label_file(in_data_folder("Bogen.ds"), label_document({"", "Honig"}));
    write_file(in_data_folder("Kaputt.ds1"), std::string_view("\x12\0\1\0\0\0\6\0\xFF\xFF", 10));
    write_file(in_data_folder("Leer.ds1"), std::string_view());

    const SheetFormat glasses = label_document({}).format, small_glasses = label_document({}, "Gläser klein").format;
    const struct {
        FileFilter filter;
        const char *extension, *names;
    } cases[] = {
        {{}, ".ds1", "Müller & Co. v1.2.ds1|Zwei.ds1|"},
        {{}, ".ds", "Bogen.ds|"},
        {{.text = "aab grü"}, ".ds1", "Müller & Co. v1.2.ds1|"},
        {{.text = "aab grü", .match_case = true}, ".ds1", ""},
        {{.text = "Gläser"}, ".ds1", ""},  // the name of the sheet does not stand on its labels
        {{.text = "Archiv"}, ".ds1", ""},  // nor do those of folders
        {{.text = "wappen"}, ".ds1", ""},
        {{.text = "wappen", .with_names = true}, ".ds1", "Zwei.ds1|"},
        {{.text = "müller", .with_names = true}, ".ds1", "Müller & Co. v1.2.ds1|"},
        {{.text = "Archiv", .with_names = true}, ".ds1", ""},
        {{.format = &glasses}, ".ds1", "Müller & Co. v1.2.ds1|Zwei.ds1|"},
        {{.format = &small_glasses}, ".ds1", "Zwei.ds1|"},
        {{.category = category_own}, ".ds", "Bogen.ds|"},
        {{.category = category_banner}, ".ds", ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(found(c.filter, c.extension), c.names) << c.filter.text;
}

TEST_F(FileList, FindsLabelsOfAnOwnSheetThatWasCorrected)
{
    SheetFormat sheet = label_document({}).format;
    sheet.brand = "Rheinpapier", sheet.description = "Gläser";
    for (const int height : {30, 35}) {  // two sheets that differ in their measures alone
        sheet.label_height = height;
        ASSERT_TRUE(fmt_add_own_format(sheet));
        Document label = label_document({"Gelee"});
        label.format = fmt_apply_record(own_formats().front(), format_group_own);
        write_label_file(in_data_folder(std::to_string(height) + ".ds1"), label);
    }
    const FormatRecord made = own_formats().front();
    sheet.label_height = 35.5;
    ASSERT_TRUE(fmt_replace_own_format(made, sheet));
    const SheetFormat corrected = fmt_apply_record(own_formats().front(), format_group_own);
    EXPECT_EQ(found({.format = &corrected}), "35.ds1|");
}

// Who carries over all labels of one sheet must not get those of another into his hands.
TEST_F(FileList, LabelsOfACorrectedSheetGoWithItAlone)
{
    const std::pair<const char*, const char*> sheets[] = {
        {"Regal", "R 1"}, {"Regal", "R 2"}, {"Regal hoch", "R 1"}, {"Regal hoch", "R 3"}};
    for (const auto& [description, article_number] : sheets) {
        SheetFormat sheet = label_document({}).format;
        sheet.brand = "Rheinpapier", sheet.description = description, sheet.article_number = article_number;
        ASSERT_TRUE(fmt_add_own_format(sheet));
        const FormatRecord made = own_formats().front();
        const std::string file = std::string(description) + " " + article_number + ".ds1";
        write_label_file(in_data_folder(file), label_document({"Fach 1"}, made.name));
        sheet.label_height = 50;
        ASSERT_TRUE(fmt_replace_own_format(made, sheet));
    }
    for (const FormatRecord& record : OwnFormats(own_formats())) {
        const SheetFormat sheet = fmt_apply_record(record, format_group_own);
        EXPECT_EQ(found({.format = &sheet}), record.description + " " + record.article_number + ".ds1|");
    }
}

TEST_F(FileList, TellsSizeAndCategory)
{
    Document with_margins = label_document({"A"});
    with_margins.format.surface_margin_x = with_margins.format.surface_margin_y = 11;
    write_label_file(in_data_folder("a.ds"), with_margins);
    write_label_file(in_data_folder("b.ds"), label_document({"A"}));

    auto files = file_names_in_folder(folders.data, ".ds");
    ASSERT_EQ(files.size(), 2u);
    for (FileListEntry& file : files)
        file_read_details(file, true);
    EXPECT_EQ(files[0].category, category_label);  // an enlarged work surface hides the sheet's own
    EXPECT_EQ(files[1].category, category_own);
    EXPECT_EQ(files[1].bytes, read_file(files[1].path())->size());
}

TEST(ResultList, IsSortedByWhatTheColumnShows)
{
    ResultList list = {nullptr, {{"b", "C:\\x", 1, 30}, {"C", "C:\\Y", 0, 4}, {"a", "C:\\z", 2, 200}}};
    const auto sorted_by = [&](int column) {
        file_sort_results(list, column);
        std::string names;
        for (const FileListEntry& entry : list.entries)
            names += entry.name;
        return names;
    };
    constexpr int name = 0, folder = 1, bytes = 2;
    EXPECT_EQ(sorted_by(name), "abC");
    EXPECT_EQ(sorted_by(folder), "bCa");
    EXPECT_EQ(sorted_by(bytes), "Cba");
}

class CopyFiles : public testing::Test {
protected:
    static ElementRecord picture(const std::string& path)
    {
        ElementRecord e;
        e.kind = ElementKind::picture;
        e.source = path;
        return e;
    }
    TestFolder folder;
    Answers answers;
};

TEST_F(CopyFiles, KeepApartPicturesThatShareAName)
{
    const std::string target = folder / "Größe 1.5";
    create_folders(target);
    create_folders(folder / "bilder\\alt");
    write_file(folder / "bilder\\Süß.bmp", std::string_view("neu"));
    write_file(folder / "bilder\\alt\\Süß.bmp", std::string_view("alt"));
    Document document = label_document({"A"});
    document.labels[0].elements = {picture(folder / "bilder\\Süß.bmp"), picture(folder / "bilder\\alt\\Süß.bmp"),
                                   picture(folder / "bilder\\fehlt.bmp")};
    document.labels[3].elements = {picture(folder / "bilder\\SÜSS.BMP"), picture(folder / "bilder\\Süß.bmp")};

    EXPECT_EQ(file_sum_required_space(document, CopyScope::sheet, ""), 6u);
    const auto failed = file_copy_referenced_files(document, CopyScope::sheet, target);
    EXPECT_EQ(failed, (std::vector<std::string>{folder / "bilder\\fehlt.bmp", folder / "bilder\\SÜSS.BMP"}));
    const Elements& first = document.labels[0].elements;
    EXPECT_EQ(first[0].source, target + "\\Süß.bmp");
    EXPECT_EQ(first[1].source, target + "\\Süß-2.bmp");
    EXPECT_EQ(first[2].source, folder / "bilder\\fehlt.bmp");
    EXPECT_EQ(document.labels[3].elements[1].source, first[0].source);
    EXPECT_EQ(read_file(first[1].source), read_file(folder / "bilder\\alt\\Süß.bmp"));

    EXPECT_TRUE(file_copy_referenced_files(document, CopyScope::label, target).size() == 1);
    EXPECT_EQ(list_folder(target).size(), 2u);  // those that lie there already stay as they are
}
