#include "support/instance_folder.h"

#include <gtest/gtest.h>

#include <optional>

#include "program.h"
#include "support/files.h"

TEST(InstanceFolder, OnlyWhatNobodyHoldsIsLeftBehind)
{
    const TestFolder folder;
    const std::string shared = folder / "gemeinsam\\";
    std::optional<InstanceFolder> first(shared), second(shared);
    ASSERT_NE(first->path(), second->path());
    write_file(first->path() + "0#tmpund.000", "x");
    EXPECT_TRUE(InstanceFolder::left_behind(shared).empty());

    // A crash leaves the folder and no lock.
    const std::string crashed = with_backslash(second->path().substr(0, second->path().size() - 1) + "9");
    create_folders(crashed);
    create_folders(shared + computer_name() + "-2-1a2b-0");  // of a computer with a longer name
    write_file(crashed + "0#tmpund.000", "gerettet");
    {
        const auto found = InstanceFolder::left_behind(shared);
        ASSERT_EQ(found.size(), 1u);
        EXPECT_EQ(found[0].path(), crashed);
        EXPECT_TRUE(InstanceFolder::left_behind(shared).empty());  // another start does not rescue it too
    }
    EXPECT_FALSE(folder_exists(crashed));

    first.reset();
    second.reset();
    EXPECT_EQ(list_folder(shared).size(), 1u);
}
