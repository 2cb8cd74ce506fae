#include "support/files.h"

#include <gtest/gtest.h>

#include <thread>

#include "program.h"
#include "support/settings.h"
#include "support/shared_file.h"

static std::string text_of(const std::string& path)
{
    const auto bytes = read_file(path);
    return bytes ? std::string(bytes->begin(), bytes->end()) : "(none)";
}

static bool fail_late(HANDLE file, const void* bytes, size_t size)
{
    DWORD written;
    WriteFile(file, bytes, static_cast<DWORD>(size / 2), &written, nullptr);
    return false;
}

TEST(Files, AFailedWriteLeavesTheOldFileAndNothingBesideIt)
{
    const TestFolder folder;
    const std::string path = folder / "Ordner\\Wein.ds";
    ASSERT_TRUE(write_file(path, "alt"));

    const auto before = std::exchange(file_write, fail_late);
    EXPECT_FALSE(write_file(path, "neuer Inhalt"));
    file_write = before;
    EXPECT_EQ(text_of(path), "alt");
    EXPECT_EQ(list_folder(folder / "Ordner").size(), 1u);

    SetFileAttributesA(path.c_str(), FILE_ATTRIBUTE_READONLY);
    EXPECT_FALSE(write_file(path, "neuer Inhalt"));
    EXPECT_EQ(text_of(path), "alt");
    SetFileAttributesA(path.c_str(), FILE_ATTRIBUTE_NORMAL);

    const std::string prefix = folder / "Ordner\\";
    EXPECT_FALSE(write_file(prefix + std::string(MAX_PATH - prefix.size(), 'k'), "x")) << "could not be opened again";

    EXPECT_TRUE(write_file(path, "neuer Inhalt"));
    EXPECT_EQ(text_of(path), "neuer Inhalt");
    EXPECT_EQ(list_folder(folder / "Ordner").size(), 1u);
}

// A power cut while they are written leaves the old ones.
TEST(Files, SettingsAreReplacedAsAWhole)
{
    const TestFolder folder;
    static std::string path, seen;
    path = ini_path(program_ini);
    ASSERT_TRUE(ini_write("Path", "Load", "C:\\Karten") && ini_write("Größe", "x", "1") &&
                ini_write("Path", "Save", "D:"));
    const std::string before_change = text_of(path);
    const auto write = std::exchange(file_write, [](HANDLE file, const void* bytes, size_t size) {
        DWORD written;
        seen = text_of(path);
        return WriteFile(file, bytes, static_cast<DWORD>(size), &written, nullptr) != FALSE;
    });
    EXPECT_TRUE(ini_write("Path", "Load", "C:\\andere"));
    EXPECT_EQ(seen, before_change);
    file_write = fail_late;
    EXPECT_FALSE(ini_write("Path", "Load", "C:\\dritte"));
    EXPECT_TRUE(ini_write("Path", "Load", "C:\\andere")) << "nothing to write";
    file_write = write;
    EXPECT_EQ(ini_read("Path", "Load") + ini_read("größe", "X") + ini_read("Path", "Save"), "C:\\andere1D:");
}

TEST(Files, WhatAKilledProgramLeftBesideThemGoesAtTheNextStart)
{
    const TestFolder folder;
    std::string half;
    {
        FileReplacement file(folder / "Ordner\\Wein.ds");
        half = folder / "Ordner\\" + list_folder(folder / "Ordner", "~*").at(0).name;
    }
    for (const std::string& path : {half, folder / "Ordner\\~1-0.neu", folder / "Ordner\\Wein.ds"})
        ASSERT_TRUE(CloseHandle(CreateFileA(path.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_NEW, 0, nullptr)));
    delete_unfinished_files_of(folders.temp);
    EXPECT_FALSE(file_exists(half));
    EXPECT_EQ(list_folder(folder / "Ordner").size(), 2u) << "a colleague is saving";
}

TEST(Files, AFileInUseIsNotReplaced)
{
    const TestFolder folder;
    const std::string path = folder / "Ordner\\a.ds";
    ASSERT_TRUE(write_file(path, "alt"));
    UniqueHandle in_use(CreateFileA(path.c_str(), GENERIC_READ, FILE_SHARE_READ, nullptr, OPEN_EXISTING, 0, nullptr));
    EXPECT_FALSE(write_file(path, "neu"));
    in_use.reset();
    EXPECT_EQ(text_of(path), "alt");
    EXPECT_EQ(list_folder(folder / "Ordner").size(), 1u);
}

TEST(Files, ReadingStopsAtTheLimit)
{
    const TestFolder folder;
    ASSERT_TRUE(write_file(folder / "a", "12345"));
    EXPECT_TRUE(read_file(folder / "a", 5));
    EXPECT_FALSE(read_file(folder / "a", 4));
    EXPECT_FALSE(read_file(folder / "missing"));
}

TEST(SharedFiles, ReadersAndWritersOnlyDelayEachOther)
{
    const TestFolder folder;
    const std::string path = folder / "a.kds";
    ASSERT_TRUE(write_file(path, "alt"));
    const auto open_for_a_moment = [&](DWORD others_may) {
        UniqueHandle file(CreateFileA(path.c_str(), GENERIC_READ, others_may, nullptr, OPEN_EXISTING, 0, nullptr));
        return std::jthread([file = std::move(file)]() mutable { Sleep(100), file.reset(); });
    };
    const std::jthread reader = open_for_a_moment(FILE_SHARE_READ);
    EXPECT_TRUE(write_file(path, "neu"));
    const std::jthread writer = open_for_a_moment(0);
    EXPECT_EQ(text_of(path), "neu");
}

TEST(SharedFiles, NobodysChangeIsLost)
{
    const TestFolder folder;
    const std::string path = folder / "a.kds";
    constexpr int changes = 40;
    const auto change = [&] {
        for (int i = 0; i < changes; ++i) {
            const FileTurn turn(path);
            Bytes file = read_shared_file(path).value_or(Bytes());
            file.push_back('x');
            EXPECT_TRUE(write_file(path, file));
        }
    };
    {
        const std::jthread one(change), other(change);
    }
    EXPECT_EQ(read_file(path)->size(), 2u * changes);
    EXPECT_EQ(list_folder(folder / "", "a.kds*").size(), 1u);  // no lock stays
}

TEST(SharedFiles, ALockThatACrashLeftHoldsNobodyUp)
{
    const TestFolder folder;
    const std::string path = folder / "a.kds";
    ASSERT_TRUE(write_file(path + ".lock", ""));
    EXPECT_TRUE(FileTurn(path));
    EXPECT_TRUE(list_folder(folder / "", "a.kds*").empty());
}

TEST(SharedFiles, WhatCannotBeReadIsNotTakenForNew)
{
    const TestFolder folder;
    const std::string path = folder / "a.kds";
    EXPECT_EQ(read_shared_file(path), Bytes());
    ASSERT_TRUE(write_file(path, "alt"));
    const UniqueHandle locked(CreateFileA(path.c_str(), GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr));
    EXPECT_FALSE(read_shared_file(path));
    EXPECT_FALSE(read_shared_file("X:\\Kataloge\\a.kds")) << "its disk is not plugged in";
}
