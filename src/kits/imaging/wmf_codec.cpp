#include <memory>

#include "kits/imaging/codecs.h"
#include "kits/imaging/metafile_playing.h"

// Windows metafiles, plain or with the header that tells their size.

constexpr std::string_view placeable_signature = "\xD7\xCD\xC6\x9A";
constexpr size_t placeable_header = 22, plain_header = 18;

bool is_wmf(FileBytes file)
{
    return begins_with(file, placeable_signature) || begins_with(file, {"\1\0\11\0\0\3", 6}) ||
           begins_with(file, {"\1\0\11\0\0\1", 6}) || begins_with(file, {"\2\0\11\0\0\3", 6});
}

struct DeleteMetafile {
    void operator()(HMETAFILE file) const { DeleteMetaFile(file); }
};
using UniqueMetafile = std::unique_ptr<std::remove_pointer_t<HMETAFILE>, DeleteMetafile>;

// Where the bitmap of a record begins, and the height and upper edge of the part that is copied, each followed by the
// like across; in words behind the function.
struct WmfBitmap {
    int function, bitmap_at, height_at, top_at;
};
constexpr WmfBitmap wmf_bitmaps[] = {
    {META_STRETCHDIB, 11, 3, 5}, {META_DIBSTRETCHBLT, 10, 2, 4},        {META_DIBBITBLT, 8, 4, 2},
    {META_SETDIBTODEV, 9, 5, 3}, {META_DIBCREATEPATTERNBRUSH, 2, 0, 0},
};

static bool bitmap_fits(int function, FileBytes params)
{
    const auto found = std::ranges::find(wmf_bitmaps, function, &WmfBitmap::function);
    if (found == std::end(wmf_bitmaps))
        return true;
    if (params.size() <= found->bitmap_at * size_t{2})
        return false;
    const Dib dib = dib_from_packed(params.subspan(found->bitmap_at * 2));
    const auto number = [params](int at) {
        ByteReader from(params.subspan(at * 2));
        return from.i16();
    };
    if (!dib || !found->height_at)
        return static_cast<bool>(dib);
    const int height_at = found->height_at, top_at = found->top_at;
    return CopiedPart{number(top_at + 1), number(top_at), number(height_at + 1), number(height_at)}.lies_in(dib);
}

// How many words the lists of a record fill by their own counts
static size_t listed_words(int function, ByteReader params)
{
    switch (function) {
    case META_POLYGON:
    case META_POLYLINE:
        return 1 + params.u16() * 2;
    case META_POLYPOLYGON: {
        const size_t count = params.u16();
        size_t points = 0;
        for (size_t i = 0; i < count && !params.failed(); i++)
            points += params.u16();
        return 1 + count + points * 2;
    }
    case META_TEXTOUT:
        return 3 + (params.u16() + 1) / 2;
    case META_EXTTEXTOUT: {
        params.skip(4);
        const size_t letters = params.u16(), options = params.u16();
        return 4 + (options & (ETO_CLIPPED | ETO_OPAQUE) ? 4 : 0) + (letters + 1) / 2;
    }
    case META_CREATEPALETTE:
    case META_SETPALENTRIES:
    case META_ANIMATEPALETTE:
        params.skip(2);
        return 2 + params.u16() * 2;
    }
    return 0;
}

static bool is_curve(int function)
{
    return function == META_ELLIPSE || function == META_ROUNDRECT || function == META_ARC || function == META_CHORD ||
           function == META_PIE;
}

// The corners of a polygon, or of the frame in which another shape lies, in pixels
static std::vector<POINT> corners_of(HDC dc, int function, FileBytes params)
{
    ByteReader from(params);
    const bool is_polygon = function == META_POLYGON || function == META_POLYLINE || function == META_POLYPOLYGON;
    if (is_polygon)
        from.skip(function == META_POLYPOLYGON ? from.u16() * size_t{2} : 2);
    else if (is_curve(function) || function == META_RECTANGLE)
        from.skip(params.size() < 8 ? 0 : params.size() - 8);
    else if (function != META_LINETO)
        return {};
    std::vector<POINT> corners(is_curve(function) ? 2 : from.left() / 4);
    for (POINT& corner : corners) {
        corner.x = from.i16(), corner.y = from.i16();
        if (!is_polygon)
            std::swap(corner.x, corner.y);
    }
    LPtoDP(dc, corners.data(), static_cast<int>(corners.size()));
    return corners;
}

static bool may_play(int function, FileBytes params, int objects)
{
    constexpr int left_out[] = {// calls of printer drivers, palettes, and regions, which have counts of their own
                                META_ESCAPE, META_SELECTPALETTE, META_REALIZEPALETTE, META_SETPALENTRIES,
                                META_ANIMATEPALETTE, META_RESIZEPALETTE, META_SELECTCLIPREGION, META_PAINTREGION,
                                META_INVERTREGION, META_FILLREGION, META_FRAMEREGION,
                                // floods, which seep through the dots of a printer
                                META_FLOODFILL, META_EXTFLOODFILL};
    if (std::ranges::find(left_out, function) != std::end(left_out))
        return false;
    if (listed_words(function, ByteReader(params)) * 2 > params.size())
        return false;
    if (function == META_SELECTOBJECT || function == META_DELETEOBJECT)
        return ByteReader(params).u16() < objects;
    return bitmap_fits(function, params);
}

// Objects are named by their order: one that is not made leaves something else in its place.
static void keep_place_of_object(HANDLETABLE* objects, int count)
{
    HGDIOBJ* const end = objects->objectHandle + count;
    if (HGDIOBJ* const free = std::find(objects->objectHandle, end, nullptr); free != end)
        *free = CreateSolidBrush(0);
}

static int CALLBACK play_wmf_record(HDC dc, HANDLETABLE* objects, METARECORD* record, int count, LPARAM states)
{
    auto& saved = *reinterpret_cast<SavedStates*>(states);
    constexpr size_t before_params = 6;
    const auto* bytes = reinterpret_cast<const uint8_t*>(record);  // at any even address
    ByteReader head({bytes, before_params});
    const size_t size = head.u32() * size_t{2};
    const int function = head.u16();
    const FileBytes params = {bytes + before_params, size - before_params};
    if (function == META_SAVEDC)
        saved.save();
    if (function == META_RESTOREDC && !saved.may_restore(ByteReader(params).i16()))
        return TRUE;
    if (function == META_CREATEREGION)
        return keep_place_of_object(objects, count), TRUE;
    const std::vector<POINT> corners = corners_of(dc, function, params);
    const auto is_near = [](const POINT& corner) {
        return std::max(std::abs(double{1} * corner.x), std::abs(double{1} * corner.y)) <= farthest_pixel;
    };
    if (pixels_of(dc, INT16_MAX) <= 8 * farthest_pixel && std::ranges::all_of(corners, is_near) &&
        may_play(function, params, count)) {
        limit_tools(dc, is_curve(function) ? corners : std::vector<POINT>());
        PlayMetaFileRecord(dc, objects, reinterpret_cast<METARECORD*>(with_room(record, size).data()), count);
    }
    return TRUE;
}

// The records must follow each other to the end mark; then what the file says of its length is made true.
static Bytes sound_wmf(FileBytes file, SIZE& window)
{
    ByteReader from(file);
    from.skip(plain_header);
    for (;;) {
        const uint32_t words = from.u32();
        const int function = from.u16();
        if (from.failed() || words < 3 || words - 3 > from.left() / 2)
            return {};
        ByteReader params(from.bytes((words - 3) * size_t{2}));
        if (function == META_SETWINDOWEXT && !window.cx) {
            window.cy = std::abs(params.i16());
            window.cx = std::abs(params.i16());
        }
        if (function == 0)
            break;
    }
    Bytes sound(file.begin(), file.begin() + from.position());
    const uint32_t words = static_cast<uint32_t>(sound.size() / 2);
    memcpy(&sound[6], &words, sizeof words);
    return sound;
}

static Dib draw_wmf(FileBytes file)
{
    SIZE window = {};
    POINT corner = {};
    double units_per_inch = 96;
    if (begins_with(file, placeable_signature)) {
        ByteReader header(file);
        header.skip(6);
        const int left = header.i16(), top = header.i16(), right = header.i16(), bottom = header.i16();
        window = {std::abs(right - left), std::abs(bottom - top)};
        corner = {std::min(left, right), std::min(top, bottom)};
        units_per_inch = std::max<int>(header.u16(), 1);
        file = file.subspan(std::min(placeable_header, file.size()));
    }
    const Bytes sound = sound_wmf(file, window);
    const UniqueMetafile metafile(sound.empty() ? nullptr
                                                : SetMetaFileBitsEx(static_cast<UINT>(sound.size()), sound.data()));
    if (!metafile)
        return {};
    return drawn(metafile_size(window.cx / units_per_inch, window.cy / units_per_inch), [&](HDC dc, SIZE size) {
        SavedStates saved;
        SetMapMode(dc, MM_ANISOTROPIC);
        SetWindowOrgEx(dc, corner.x, corner.y, nullptr);
        SetWindowExtEx(dc, window.cx ? window.cx : size.cx, window.cy ? window.cy : size.cy, nullptr);
        SetViewportExtEx(dc, size.cx, size.cy, nullptr);
        EnumMetaFile(dc, metafile.get(), play_wmf_record, reinterpret_cast<LPARAM>(&saved));
    });
}

DecodedPicture read_wmf(FileBytes file) { return {draw_wmf(file), 24, "Metafile"}; }

Bytes write_wmf(const Dib& dib)
{
    const HDC recorder = CreateMetaFileA(nullptr);
    SetMapMode(recorder, MM_ANISOTROPIC);
    SetWindowExtEx(recorder, dib.width(), dib.height(), nullptr);
    StretchDIBits(recorder, 0, 0, dib.width(), dib.height(), 0, 0, dib.width(), dib.height(), dib.rows(), dib.info(),
                  DIB_RGB_COLORS, SRCCOPY);
    const UniqueMetafile metafile(CloseMetaFile(recorder));
    Bytes records(GetMetaFileBitsEx(metafile.get(), 0, nullptr));
    if (records.empty() || !GetMetaFileBitsEx(metafile.get(), static_cast<UINT>(records.size()), records.data()))
        return {};

    ByteWriter file;  // with the header that tells the size, without which many programs refuse it
    file.text(placeable_signature);
    for (int value : {0, 0, 0, dib.width(), dib.height(), metafile_pixels_per_inch, 0, 0})
        file.u16(static_cast<uint16_t>(value));
    uint16_t checksum = 0;
    for (ByteReader words(file.result()); words.left();)
        checksum ^= words.u16();
    file.u16(checksum);
    file.bytes(records);
    return file.take();
}
