#include "support/copy_file.h"

#include <gtest/gtest.h>

TEST(CopyFile, UnpacksFilesOfOldSetUpMedia)
{
    const auto packed = [](std::string_view size_and_data) {
        const std::string file = std::string(
                                     "SZDD\x88\xF0\x27\x33"
                                     "A\0",
                                     10) +
                                 std::string(size_and_data);
        return Bytes(file.begin(), file.end());
    };
    // three characters, then nine that repeat them
    const Bytes file =
        packed(std::string_view("\x0C\0\0\0\x07"
                                "abc\xF0\xF6",
                                10));
    ASSERT_TRUE(is_packed_file(file));
    const auto unpacked = unpack_file(file);
    ASSERT_TRUE(unpacked);
    EXPECT_EQ(std::string(unpacked->begin(), unpacked->end()), "abcabcabcabc");
    EXPECT_FALSE(
        unpack_file(packed(std::string_view("\x0C\0\0\0\x07"
                                            "ab",
                                            7))));
    EXPECT_FALSE(
        unpack_file(packed(std::string_view("\xFF\xFF\xFF\x7F\x07"
                                            "abc",
                                            8))));
}
