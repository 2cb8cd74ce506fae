#include "support/servers.h"

#include <windows.h>
#include <gtest/gtest.h>

#include "program.h"
#include "support/settings.h"
#include "support/shared_file.h"

TEST(Servers, AreKnownHoweverAPathSpellsThem)
{
    const struct {
        const char *path, *server;
    } cases[] = {{"\\\\fremd\\a\\Logo.bmp", "FREMD"},
                 {"//fremd/a/Logo.bmp", "FREMD"},
                 {"\\\\?\\UNC\\fremd\\a\\Logo.bmp", "FREMD"},
                 {"\\??\\UNC\\fremd\\a", "FREMD"},
                 {"\\\\?\\C:\\Logo.bmp", ""},
                 {"C:\\Logo.bmp", ""},
                 {"Logo.bmp", ""},
                 {"\\\\?\\", "?"},
                 {"\\\\.\\", "."},
                 {"\\\\?\\UNC\\", ""},
                 {"\\\\", ""},
                 {"", ""}};
    for (const auto& [path, server] : cases)
        EXPECT_EQ(server_of(path), server) << path;
}

// A catalogue that seems empty would be written with its new entry alone.
TEST(Servers, ThatOnlyALabelNamesHaveLostNoFile)
{
    const TestFolder folder;
    const std::string catalogue = "\\\\amt\\Kataloge\\katalog.kds";
    meet_server("\\\\amt\\Logos\\Wappen.bmp");
    EXPECT_EQ(read_shared_file(catalogue), std::nullopt);
    WritePrivateProfileStringA("Katalog", "Name", catalogue.c_str(), ini_path(program_ini).c_str());  // long ago
    EXPECT_TRUE(is_unknown_server(catalogue));
    ini_read("Katalog", "Name");
    EXPECT_FALSE(is_unknown_server(catalogue)) << "the user has chosen it once";
}
