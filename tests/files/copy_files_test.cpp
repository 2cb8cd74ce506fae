#include "files/copy_files.h"

#include <gtest/gtest.h>

#include "database/document_link.h"
#include "label_documents.h"
#include "program.h"
#include "support/files.h"

static ElementRecord picture(const std::string& path, const std::string& bytes)
{
    create_folders(app_get_folder(path));
    write_file(path, bytes);
    ElementRecord e;
    e.kind = ElementKind::picture;
    e.source = path;
    return e;
}

TEST(CopyLabelFile, TakesPicturesAlongThoughTheyShareAName)
{
    const TestFolder folder;
    const Answers answers;
    Document d = label_document({"Wein"});
    d.labels[0].elements.push_back(picture(folder / "a\\Träger.png", "eins"));
    d.labels[1].elements.push_back(picture(folder / "b\\Träger.png", "zwei"));
    const std::string path = folder / "Gläser.ds";
    write_label_file(path, d);

    const std::string target = folder / "Stick";
    ASSERT_TRUE(create_folders(target));
    EXPECT_TRUE(file_copy_label_file(nullptr, path, target).empty());
    const Document copy = doc_read_label_file(join_path(target, "Gläser.ds")).document;
    const std::string first = copy.labels[0].elements.at(1).source, second = copy.labels[1].elements.at(0).source;
    EXPECT_EQ(target, app_get_folder(first));
    EXPECT_EQ(read_file(folder / "a\\Träger.png"), read_file(first));
    EXPECT_EQ(read_file(folder / "b\\Träger.png"), read_file(second));
}

TEST(CopyLabelFile, NamesWhatIsMissing)
{
    const TestFolder folder;
    Document d = label_document({"Wein"});
    d.labels[0].elements.push_back(picture(folder / "a\\Logo.png", "eins"));
    const std::string path = folder / "Wein.ds1", lost = folder / "a\\Logo.png";
    write_label_file(path, d);
    DeleteFileA(lost.c_str());
    ASSERT_TRUE(create_folders(folder / "Stick"));
    EXPECT_EQ(std::vector({lost}), file_copy_label_file(nullptr, path, folder / "Stick"));
    EXPECT_TRUE(file_exists(folder / "Stick\\Wein.ds1"));
    EXPECT_EQ(std::vector({lost}), file_copy_label_file(nullptr, lost, folder / "Stick"));
}

// The fields of a strip or a disc are filled as well.
TEST(CopyLabelFile, KnowsTheDatabaseOfParts)
{
    Document d = label_document({"Wein"});
    d.database.path = "C:\\Kunden.dbf";
    EXPECT_FALSE(file_uses_database(d, CopyScope::label));
    ElementRecord field;
    field.kind = ElementKind::db_field;
    field.source = d.database.path;
    d.parts = {{}, {field}};
    EXPECT_TRUE(file_uses_database(d, CopyScope::label));
    dbs_move_link(d, "D:\\Kunden.dbf");
    EXPECT_EQ(d.parts[1][0].source, "D:\\Kunden.dbf");
}
