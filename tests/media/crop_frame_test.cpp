#include "media/crop_frame.h"

#include <gtest/gtest.h>

constexpr RECT frame = {60, 10, 240, 210};
constexpr SIZE room = {320, 240};

static std::string name_of(std::optional<CropGrip> grip)
{
    if (!grip)
        return "none";
    return std::to_string(grip->x) + " " + std::to_string(grip->y);
}

TEST(CropFrame, IsTakenAtItsEdgesCornersAndInside)
{
    constexpr struct {
        POINT mouse;
        const char* grip;
    } cases[] = {{{241, 100}, "1 0"}, {{58, 100}, "-1 0"}, {{150, 12}, "0 -1"},  {{150, 208}, "0 1"},
                 {{240, 202}, "1 1"}, {{66, 9}, "-1 -1"},  {{232, 10}, "1 -1"},  {{60, 205}, "-1 1"},
                 {{150, 100}, "0 0"}, {{57, 100}, "none"}, {{150, 213}, "none"}, {{300, 10}, "none"}};
    for (const auto& [mouse, grip] : cases)
        EXPECT_EQ(name_of(crop_grip_at(frame, mouse)), grip) << mouse.x << "," << mouse.y;
}

TEST(CropFrame, StaysInThePictureWhileItIsDragged)
{
    struct {
        CropGrip grip;
        SIZE way;
        RECT result;
    } const cases[] = {{{1, 0}, {30, 99}, {60, 10, 270, 210}},   {{1, 0}, {500, 0}, {60, 10, 320, 210}},
                       {{1, 0}, {-500, 0}, {60, 10, 70, 210}},   {{-1, -1}, {-70, 20}, {0, 30, 240, 210}},
                       {{0, 1}, {0, -500}, {60, 10, 240, 20}},   {{0, 0}, {-100, 5}, {0, 15, 180, 215}},
                       {{0, 0}, {500, 500}, {140, 40, 320, 240}}};
    for (const auto& [grip, way, result] : cases) {
        const RECT dragged = crop_dragged(frame, grip, way, room);
        EXPECT_TRUE(EqualRect(&dragged, &result))
            << name_of(grip) << " by " << way.cx << "," << way.cy << ": " << dragged.left << " " << dragged.top << " "
            << dragged.right << " " << dragged.bottom;
    }
}

TEST(CropFrame, FitsIntoSmallPictures)
{
    const RECT fitted = crop_fitted(frame, {160, 120}), whole = crop_fitted(frame, {100, 300});
    EXPECT_TRUE(EqualRect(&fitted, std::initializer_list<RECT>({{60, 10, 100, 110}}).begin()));
    EXPECT_TRUE(EqualRect(&whole, std::initializer_list<RECT>({{0, 10, 100, 210}}).begin()));
}
