#include "picture/picture_loading.h"

#include <gtest/gtest.h>

#include <utility>

#include "program.h"
#include "support/clock.h"
#include "ui.h"

TEST(PictureLoading, OfALargePhotoCanBeCancelled)
{
    const TestFolder folder;
    DibDraft photo(400, 300, 24);
    for (int i = 0; i < 400 * 300; ++i)
        photo.set(i % 400, i / 400, i * 2654435761u >> 8);
    const std::string path = folder / "photo.jpg";
    ASSERT_EQ(save_picture_file(path, photo.finish(), PictureKind::jpeg, 24), PictureError::none);
    const auto real_clock = std::exchange(clock_ms, [] {
        static uint64_t now = 0;
        if (HWND window = FindWindowA("#32770", "Bitte warten!"))
            press(window, IDCANCEL);
        return now += 500;
    });
    const LoadedPicture cancelled = pic_load_file(path);
    clock_ms = real_clock;
    EXPECT_EQ(cancelled.error, PictureError::cancelled);
    EXPECT_EQ(pic_load_file(path).dib.width(), 400);
}
