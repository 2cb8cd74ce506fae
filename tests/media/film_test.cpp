#include "media/film.h"

#include <gtest/gtest.h>

#include "media/film_strip.h"
#include "media/sound_ring.h"
#include "media/test_film.h"
#include "program.h"
#include "support/files.h"

class Films : public testing::Test {
protected:
    OpenedFilm made(const TestFilm& film)
    {
        EXPECT_TRUE(write_film(folder / "film.avi", film));
        return vid_open_film(folder / "film.avi");
    }
    TestFolder folder;
};

TEST_F(Films, GiveTheirPicturesInAnyOrder)
{
    const OpenedFilm opened = made({.pictures = 10, .sound_ms = 3000});
    EXPECT_EQ(opened.fault, "");
    ASSERT_EQ(opened.film.pictures.size(), 1u);
    const PictureTrack& track = opened.film.pictures[0];
    EXPECT_EQ(track.picture.cx, 64);
    EXPECT_EQ(track.picture.cy, 48);
    for (const int number : {7, 0, 9, 3}) {
        const BYTE grey = grey_of_picture(number);
        ASSERT_TRUE(track.picture_at(number)) << number;
        EXPECT_EQ(track.picture_at(number).color(5, 5), RGB(grey, grey, grey)) << number;
    }
    EXPECT_FALSE(track.picture_at(-1));
    EXPECT_FALSE(track.picture_at(10));
    EXPECT_EQ(track.last_ms(), 900);
    ASSERT_TRUE(opened.film.sound);
    EXPECT_NEAR(static_cast<double>(opened.film.last_ms()), 3000, 1);
}

TEST_F(Films, SayWhatCannotBeShown)
{
    EXPECT_NE(vid_open_film(folder / "none.avi").fault, "");
    write_file(folder / "text.avi", std::string_view("Das ist kein Film, sondern ein längerer Text."));
    const OpenedFilm text = vid_open_film(folder / "text.avi");
    EXPECT_FALSE(text.film);
    EXPECT_NE(text.fault, "");

    const OpenedFilm unknown = made({.codec = mmioFOURCC('Q', 'X', 'Y', 'Z')});
    EXPECT_FALSE(unknown.film);
    EXPECT_NE(unknown.fault.find("\"QXYZ\""), std::string::npos) << unknown.fault;
}

TEST_F(Films, CompressedPicturesNeedThoseBeforeThem)
{
    const OpenedFilm opened = made({.pictures = 8, .codec = BI_RLE8});
    ASSERT_EQ(opened.film.pictures.size(), 1u) << opened.fault;
    for (const int number : {5, 2, 7, 0, 7})
        for (const int row : {0, 1, 4}) {  // row n was last changed by picture n
            const BYTE grey = grey_of_picture(std::min(number, row));
            EXPECT_EQ(opened.film.pictures[0].picture_at(number).color(5, row), RGB(grey, grey, grey)) << number;
        }
}

TEST_F(Films, ThatWereCutOffShowWhatIsThere)
{
    write_film(folder / "film.avi", {.pictures = 10});
    Bytes film = *read_file(folder / "film.avi");
    film.resize(film.size() / 2);
    write_file(folder / "film.avi", film);
    const OpenedFilm opened = vid_open_film(folder / "film.avi");
    ASSERT_EQ(opened.film.pictures.size(), 1u) << opened.fault;
    EXPECT_EQ(opened.film.pictures[0].length, 4);
    EXPECT_TRUE(opened.film.pictures[0].picture_at(3));
}

// Cameras begin a new part after each gigabyte, and index only the first.
TEST_F(Films, GoOnInFurtherParts)
{
    write_film(folder / "film.avi", {.pictures = 3, .width = 4, .height = 1});
    const Bytes first_part = *read_file(folder / "film.avi");
    ByteReader head(first_part);
    head.skip(4);
    ByteWriter film;
    film.bytes(std::span(first_part).first(8 + head.u32()));  // what follows is of no use
    film.text("RIFF"), film.u32(36), film.text("AVIX");
    film.text("LIST"), film.u32(24), film.text("movi");
    film.text("00db"), film.u32(12);
    film.bytes(Bytes(12, 77));
    write_file(folder / "film.avi", film.result());
    const OpenedFilm opened = vid_open_film(folder / "film.avi");
    ASSERT_EQ(opened.film.pictures.size(), 1u) << opened.fault;
    ASSERT_EQ(opened.film.pictures[0].length, 4);
    const BYTE first = grey_of_picture(0);
    EXPECT_EQ(opened.film.pictures[0].picture_at(0).color(0, 0), RGB(first, first, first));
    EXPECT_EQ(opened.film.pictures[0].picture_at(3).color(0, 0), RGB(77, 77, 77));
}

// Numbers of the file that cannot be right must neither crash nor hang, wherever they stand.
TEST_F(Films, SurviveWrongNumbers)
{
    write_film(folder / "film.avi", {.pictures = 3, .width = 8, .height = 8, .sound_ms = 10});
    const Bytes whole = *read_file(folder / "film.avi");
    const std::string path = folder / "damaged.avi";
    int shown = 0;
    for (size_t place = 0; place + 4 <= whole.size(); place += 4) {
        if (std::all_of(&whole[place], &whole[place] + 4, [&](uint8_t byte) { return byte == whole[place]; }))
            continue;  // padding, sound and pictures
        for (const uint32_t value : {0u, 105u, 0x7FFFFFFFu, 0xFFFFFFF0u}) {
            Bytes damaged = whole;
            memcpy(&damaged[place], &value, sizeof value);
            std::ofstream(path, std::ios::binary).write(reinterpret_cast<char*>(damaged.data()), damaged.size());
            const OpenedFilm opened = vid_open_film(path);
            for (const PictureTrack& pictures : opened.film.pictures)
                shown += static_cast<bool>(pictures.picture_at(pictures.end() - 1));
            if (opened.film.sound)
                opened.film.sound->samples(opened.film.sound->end() - 1, 1000);
            EXPECT_TRUE(!opened.film || opened.film.start_ms() <= opened.film.last_ms());
        }
    }
    EXPECT_GT(shown, 0);
}

TEST(FilmTrack, CountsLongFilmsRightly)
{
    const FilmTrack track = {.scale = 1001, .rate = 30000, .length = 2'000'000'000};
    EXPECT_EQ(track.ms_of(1'800'000'000), 60'060'000'000);
    EXPECT_EQ(track.sample_at(60'060'000'000), 1'800'000'000);
    EXPECT_EQ(track.sample_at(track.ms_of(12345)), 12345);
}

TEST(FilmStrip, ShowsThePictureOfTheTimeInTheMiddle)
{
    const FilmTrack track = {.scale = 1, .rate = 25, .length = 100, .picture = {64, 48}};
    const auto cells = strip_cells(track, 400, strip_ms_per_px(track), 200, 0);
    ASSERT_EQ(cells.size(), 7u);
    for (int i = 0; i < 7; ++i) {
        EXPECT_EQ(cells[i].sample, 10 + i - 3);
        EXPECT_EQ(cells[i].picture.left, 100 - 16 + (i - 3) * 36);
    }

    // A slower track on the same scale of time shows each of its pictures several times.
    const FilmTrack slow = {.scale = 1, .rate = 5, .length = 20, .picture = {64, 48}};
    const auto slow_cells = strip_cells(slow, 400, strip_ms_per_px(track), 200, 0);
    EXPECT_EQ(slow_cells[3].sample, 2);
    EXPECT_EQ(slow_cells[5].sample, 2);
    EXPECT_EQ(slow_cells[6].sample, 3);
}

TEST(FilmStrip, MarksGrowAndStayInTheTrack)
{
    const FilmTrack track = {.scale = 1, .rate = 25, .start = 2, .length = 50};
    const auto expect = [](MarkedSamples marked, int64_t first, int64_t count) {
        EXPECT_EQ(marked.first, first);
        EXPECT_EQ(marked.count, count);
    };
    expect(strip_mark(track, {10, 1}), 10, 1);
    expect(strip_mark(track, {10, 1}, {20, 2}), 10, 12);
    expect(strip_mark(track, {0, 100}), 2, 50);
    expect(strip_mark(track, {60, 1}), 0, 0);
    const FilmTrack slow = {.scale = 1, .rate = 5, .length = 20};
    expect(strip_same_time(track, {10, 1}, slow), 2, 1);
    expect(strip_same_time(slow, {2, 1}, track), 10, 5);
}

TEST(SoundRing, SendsAllSamplesThroughItsBuffersInTurn)
{
    SoundRing ring(3, 100, 50, 620);
    std::string sent;
    int64_t next = 50;
    for (int came_back = 0; !ring.is_over(); ++came_back) {
        while (const auto portion = ring.next()) {
            EXPECT_EQ(portion->first, next);
            const int given = next == 150 ? 40 : portion->count;  // the film may give less than asked for
            ring.sent(given);
            next += given;
            sent += std::to_string(portion->buffer);
        }
        ring.came_back();
        ASSERT_LT(came_back, 20);
    }
    EXPECT_EQ(next, 620);
    EXPECT_EQ(sent, "0120120");
}
