#pragma once
#include <optional>
#include <string>

#include "doc/element_record.h"

bool pic_is_image(const ElementRecord& element);  // no code: its modules need their size and ground

// Gives an element another picture. It keeps its place and box, but is no longer mirrored, cropped or transparent.
void pic_take_picture(ElementRecord& element, Dib picture, const std::string& file,
                      std::optional<COLORREF> transparent = {});

// The same for one that shows a part of its picture: that part of the next one
void pic_take_next_picture(ElementRecord& part, Dib picture, const std::string& file,
                           std::optional<COLORREF> transparent);

// The size that a picture had before it was turned, as its box tells it; dots
SIZE pic_size_in_box(const ElementRecord& picture);

// The size before it was turned, which the box tells after quarter turns; after others it stays as it is known.
void pic_take_size_from_box(ElementRecord& picture);

// The same picture after it was edited: how the element shows it stays.
void pic_change_pixels(ElementRecord& element, Dib picture, const std::string& file);

// An element with a picture of its own size, a pixel a dot, or smaller so that it lies in a room of label units.
ElementRecord pic_make_element(Dib picture, const std::string& file, SIZE room,
                               std::optional<COLORREF> transparent = {});
