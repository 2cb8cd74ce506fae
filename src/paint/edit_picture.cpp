#include "paint/edit_picture.h"

#include <algorithm>
#include <utility>

#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_transform.h"
#include "kits/imaging/effects.h"

Dib pic_with_room_for(const Dib& dib, COLORREF color)
{
    const auto is_wanted = [color](const RGBQUAD& entry) { return rgb_value(entry) == rgb_value(color); };
    const bool has_room = dib.bits_per_pixel() > 8 || std::ranges::any_of(dib.colors(), is_wanted);
    return has_room ? dib : pic_convert_dib(dib, 24);
}

void pic_take_change(EditedPicture& picture, const Dib& changed)
{
    constexpr size_t most_steps = 5;
    if (changed == picture.dib)
        return;
    if (picture.steps.size() == most_steps)
        picture.steps.erase(picture.steps.begin());
    picture.steps.push_back(std::exchange(picture.dib, changed));
}

bool pic_step_back(EditedPicture& picture)
{
    if (picture.steps.empty())
        return false;
    picture.dib = std::move(picture.steps.back());
    picture.steps.pop_back();
    pic_drop_selection(picture);
    return true;
}

static POINT corner_of(const Region& region)
{
    const RECT box = region.box();
    return {box.left, box.top};
}

// The picture as it was before the selection was moved.
static Dib without_selection(const EditedPicture& picture)
{
    return picture.covered
               ? pic_paste_region(picture.dib, picture.selection, picture.covered, corner_of(picture.selection))
               : picture.dib;
}

LiftedSelection pic_lift_selection(const EditedPicture& picture)
{
    return {without_selection(picture), pic_crop_dib(picture.dib, picture.selection.box()), picture.selection};
}

void pic_put_down(EditedPicture& picture, const LiftedSelection& lifted, POINT distance)
{
    const POINT corner = corner_of(lifted.shape);
    const Region moved = lifted.shape.moved(distance.x, distance.y).within(lifted.below);
    const Dib dib =
        pic_paste_region(lifted.below, moved, lifted.contents, {corner.x + distance.x, corner.y + distance.y});
    if (!dib)
        return;
    pic_take_change(picture, dib);
    picture.selection = moved;
    picture.covered = moved ? pic_crop_dib(lifted.below, moved.box()) : Dib();
}

void pic_drop_selection(EditedPicture& picture)
{
    picture.selection = {};
    picture.covered = {};
}

void pic_release_selection(EditedPicture& picture)
{
    if (const Dib below = without_selection(picture))
        pic_take_change(picture, below);
    pic_drop_selection(picture);
}

bool pic_cut_to_selection(EditedPicture& picture)
{
    const RECT box = picture.selection.box();
    const Dib dib = pic_with_room_for(picture.dib, RGB(255, 255, 255));
    DibDraft white = DibDraft::like(dib, width_of(box), height_of(box));
    if (!white)
        return false;
    const uint32_t paper = white.nearest(RGB(255, 255, 255));
    for (int y = 0; y < white.height(); y++)
        for (int x = 0; x < white.width(); x++)
            white.set(x, y, paper);
    const Region shape = picture.selection.moved(-box.left, -box.top);
    const Dib cut = pic_trim_dib(pic_paste_region(white.finish(), shape, pic_crop_dib(dib, box)));
    if (!cut)
        return false;
    pic_take_change(picture, cut);
    pic_drop_selection(picture);
    return true;
}
