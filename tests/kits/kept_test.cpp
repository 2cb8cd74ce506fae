#include "kits/imaging/kept.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <utility>

#include "kits/imaging/dib_drawing.h"
#include "kits/imaging/picture_file.h"
#include "program.h"
#include "support/gdi.h"

TEST(KeptPictures, StayInMemoryUntilOthersNeedIt)
{
    const TestFolder folder;
    const std::string path = folder / "photo.bmp";
    save_picture_file(path, DibDraft(100, 100, 24).finish(), PictureKind::bmp, 24);
    std::filesystem::last_write_time(path, std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    const size_t before = std::exchange(most_kept_bytes, 100'000);
    const Dib photo = load_picture_file(path).dib, logo = DibDraft(100, 100, 24).finish();
    const WindowDc screen(nullptr);
    const MemoryDc canvas(screen, 100, 100);
    const auto draw_in_many_sizes = [&](int height, auto meanwhile) {
        for (int width = 40; width < 90; width++, meanwhile())  // each is worked out and kept
            draw_picture(canvas, logo, {0, 0, width, height});
    };
    draw_in_many_sizes(80, [&] { EXPECT_TRUE(load_picture_file(path).dib == photo); });
    draw_in_many_sizes(70, [] {});
    EXPECT_FALSE(load_picture_file(path).dib == photo);
    most_kept_bytes = before;
}
