#pragma once

// Where a place on the unturned label is seen when the work surface is turned clockwise by that angle, in any unit.
// With the rest of a whole turn, and the size as it is seen, it leads back.
template <class Place, class Length>
Place turned_place(Place place, Length width, Length height, int angle)
{
    switch (angle) {
    case 90:
        return {height - place.y, place.x};
    case 180:
        return {width - place.x, height - place.y};
    case 270:
        return {place.y, width - place.x};
    }
    return place;
}
