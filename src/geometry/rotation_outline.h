#pragma once
#include <windows.h>

#include <array>

#include "doc/document.h"
#include "doc/view.h"

// The point of an element that stays while it is turned with the mouse: where it starts, its middle, or the corner
// opposite its start.
enum class Pivot { start, middle, far_corner };

// Its corners on the work area when it is seen at that angle: start and end of its top side, then those below. Texts,
// pictures and text shapes can be turned freely.
std::array<POINT, 4> geo_get_rotation_outline(const Scene& scene, const ElementRecord& element, int angle, Pivot pivot);

// Draws them with the pen and mix mode of the device context.
void draw_rotation_outline(HDC dc, const Scene& scene, const ElementRecord& element, int angle, Pivot pivot);
