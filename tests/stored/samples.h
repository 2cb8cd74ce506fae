#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "support/files.h"
#include "test_files.h"

// Users keep their files for years. Reading and writing share one description of most records, so what is written and
// read back looks right even with two fields swapped. The files beside these tests are as users have them, each field
// with a value of its own: they are never written anew.

inline Bytes sample(const std::string& name) { return read_file(file_beside(__FILE__, name)).value(); }

inline void expect_same(const Bytes& written, const std::string& name)
{
    const Bytes stored = sample(name);
    const auto [now, before] = std::ranges::mismatch(written, stored);
    EXPECT_TRUE(now == written.end() && before == stored.end())
        << name << " differs from byte " << before - stored.begin();
}
