#include "support/libraries.h"

#include <gtest/gtest.h>

#include "program.h"
#include "support/handles.h"

TEST(Libraries, DoNotComeFromTheCurrentFolder)
{
    const TestFolder folder;
    char program[MAX_PATH], folder_before[MAX_PATH];
    GetModuleFileNameA(nullptr, program, sizeof program);
    GetCurrentDirectoryA(sizeof folder_before, folder_before);
    ASSERT_TRUE(
        CopyFileA((app_get_folder(program) + "\\Postvane.dll").c_str(), (folder / "stranger.dll").c_str(), TRUE));
    SetCurrentDirectoryA((folder / "").c_str());
    const auto can_load = [](const char* name) { return static_cast<bool>(UniqueLibrary(LoadLibraryA(name))); };

    EXPECT_TRUE(can_load("stranger.dll")) << "the system has become careful by itself: this is not needed any more";
    load_only_trusted_libraries();
    EXPECT_FALSE(can_load("stranger.dll"));
    EXPECT_TRUE(can_load("version.dll"));
    SetCurrentDirectoryA(folder_before);
}
