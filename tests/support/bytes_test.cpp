#include "support/bytes.h"

#include <gtest/gtest.h>

TEST(Bytes, WhatIsWrittenIsReadBack)
{
    ByteWriter writer;
    writer.u8(200);
    writer.i16(-2);
    writer.u32(4000000000u);
    writer.f32(1.5f);
    writer.f64(-0.25);
    writer.counted_text("Höhe");
    writer.fixed_text("zu lang für das Feld", 8);
    writer.fixed_text("kurz", 8);

    ByteReader reader(writer.result());
    EXPECT_EQ(reader.u8(), 200);
    EXPECT_EQ(reader.i16(), -2);
    EXPECT_EQ(reader.u32(), 4000000000u);
    EXPECT_EQ(reader.f32(), 1.5f);
    EXPECT_EQ(reader.f64(), -0.25);
    EXPECT_EQ(reader.counted_text(), "Höhe");
    EXPECT_EQ(reader.fixed_text(8), "zu lang");
    EXPECT_EQ(reader.fixed_text(8), "kurz");
    EXPECT_EQ(reader.left(), 0u);
    EXPECT_FALSE(reader.failed());
}

TEST(Bytes, ReadingPastTheEndGivesNothingAndStaysAFailure)
{
    const Bytes file = {5, 0, 'a', 'b'};  // says five characters, has two
    ByteReader reader(file);
    EXPECT_EQ(reader.counted_text(), "");
    EXPECT_TRUE(reader.failed());
    reader.seek(0);
    EXPECT_EQ(reader.u8(), 0);
    EXPECT_TRUE(reader.failed());
}

TEST(Bytes, CountsThatCannotBeRightAreRefused)
{
    const Bytes file(100);
    struct {
        size_t count, record, most, accepted;
    } const cases[] = {{10, 10, 50, 10}, {11, 10, 50, 0}, {10, 10, 9, 0}, {SIZE_MAX / 2, 4, SIZE_MAX, 0}};
    for (const auto& c : cases) {
        ByteReader reader(file);
        EXPECT_EQ(reader.checked_count(c.count, c.record, c.most), c.accepted);
        EXPECT_EQ(reader.failed(), c.accepted == 0);
    }
}
