#include "kits/fonts/font_files.h"

#include <gtest/gtest.h>
#include <shlwapi.h>

#include "program.h"
#include "support/files.h"

static bool is_known(const std::string& face)
{
    bool known = false;
    HDC dc = GetDC(nullptr);
    EnumFontFamiliesA(
        dc, face.c_str(),
        [](const LOGFONTA*, const TEXTMETRICA*, DWORD, LPARAM found) CALLBACK -> int {
            *reinterpret_cast<bool*>(found) = true;
            return 0;
        },
        reinterpret_cast<LPARAM>(&known));
    ReleaseDC(nullptr, dc);
    return known;
}

// An installed font under another name.
static Bytes unknown_font(bool bold = false)
{
    Bytes font = *read_file(files_of_font(bold ? "Liberation Sans Bold" : "Liberation Sans").at(0));
    const std::string before("L\0i\0b\0e\0r\0a", 11), after("Z\0e\0t\0t\0e\0l", 11);
    for (auto place = font.begin();
         (place = std::search(place, font.end(), before.begin(), before.end())) != font.end();)
        place = std::copy(after.begin(), after.end(), place);
    return font;
}

TEST(FontFiles, FindTheFileOfAFaceAndTheFaceOfAFile)
{
    const std::string path = files_of_font("liberation sans").at(0);
    EXPECT_EQ(lower(app_get_file_name(path)), "liberationsans-regular.ttf");
    EXPECT_EQ(GetFontNameFromTTFile(path), "Liberation Sans");
    EXPECT_TRUE(files_of_font("Diese Schrift gibt es nicht").empty());
    EXPECT_EQ(files_of_font("Liberation Sans").size(), 4u) << "not those of Liberation Sans Narrow";
}

TEST(FontFiles, CutFilesHaveNoFace)
{
    const TestFolder folder;
    const Bytes font = unknown_font();
    for (const size_t size : {0, 3, 12, 40, 200, 400}) {
        ASSERT_TRUE(write_file(folder / "kurz.ttf", std::span(font).first(size)));
        EXPECT_EQ(GetFontNameFromTTFile(folder / "kurz.ttf"), "") << size;
    }
    EXPECT_FALSE(InstallFontToSystem(folder / "kurz.ttf"));
}

TEST(FontFiles, InstalledFontsCanBeUsedAtOnce)
{
    const TestFolder folder;
    ASSERT_FALSE(is_known("Zetteltion Sans"));
    write_file(folder / "zettel.ttf", unknown_font());
    ASSERT_TRUE(InstallFontToSystem(folder / "zettel.ttf"));
    EXPECT_TRUE(is_known("Zetteltion Sans"));
    const std::string installed = files_of_font("Zetteltion Sans").at(0);
    EXPECT_EQ(read_file(installed), read_file(folder / "zettel.ttf"));
    write_file(folder / "fett.ttf", unknown_font(true));
    ASSERT_TRUE(InstallFontToSystem(folder / "fett.ttf"));
    EXPECT_EQ(files_of_font("Zetteltion Sans").at(0), installed) << "the bold letters have taken its place";
    const std::vector<std::string> files = files_of_font("Zetteltion Sans");
    EXPECT_EQ(files.size(), 2u);

    for (const std::string& file : files) {
        RemoveFontResourceA(file.c_str());
        DeleteFileA(file.c_str());
    }
    for (const char* name : {"Zetteltion Sans (TrueType)", "Zetteltion Sans Bold (TrueType)"})
        SHDeleteValueA(HKEY_LOCAL_MACHINE, "Software\\Microsoft\\Windows NT\\CurrentVersion\\Fonts", name);
}
