#include "support/servers.h"

#include <gtest/gtest.h>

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
