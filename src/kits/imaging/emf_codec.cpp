#include <memory>

#include "kits/imaging/codecs.h"
#include "kits/imaging/metafile_playing.h"

// Enhanced metafiles.

bool is_emf(FileBytes file)
{
    constexpr size_t signature_at = 40;
    return file.size() > sizeof(ENHMETAHEADER) && begins_with(file, {"\1\0\0\0", 4}) &&
           begins_with(file.subspan(signature_at), " EMF");
}

struct DeleteEnhMetafile {
    void operator()(HENHMETAFILE file) const { DeleteEnhMetaFile(file); }
};
using UniqueEnhMetafile = std::unique_ptr<std::remove_pointer_t<HENHMETAFILE>, DeleteEnhMetafile>;

// A list in a record: where its count stands, how long its items are, where they begin; and if these are points, the
// size of a number
namespace {
struct RecordList {
    DWORD type;
    uint8_t count_at, item_size, items_at, number_size = 0;
};
}  // namespace
constexpr RecordList record_lists[] = {
    {EMR_POLYBEZIER, 24, 8, 28, 4},     {EMR_POLYGON, 24, 8, 28, 4},           {EMR_POLYLINE, 24, 8, 28, 4},
    {EMR_POLYBEZIERTO, 24, 8, 28, 4},   {EMR_POLYLINETO, 24, 8, 28, 4},        {EMR_POLYDRAW, 24, 9, 28, 4},
    {EMR_POLYBEZIER16, 24, 4, 28, 2},   {EMR_POLYGON16, 24, 4, 28, 2},         {EMR_POLYLINE16, 24, 4, 28, 2},
    {EMR_POLYBEZIERTO16, 24, 4, 28, 2}, {EMR_POLYLINETO16, 24, 4, 28, 2},      {EMR_POLYDRAW16, 24, 5, 28, 2},
    {EMR_POLYPOLYLINE, 28, 8, 32, 4},   {EMR_POLYPOLYGON, 28, 8, 32, 4},       {EMR_POLYPOLYLINE16, 28, 4, 32, 2},
    {EMR_POLYPOLYGON16, 28, 4, 32, 2},  {EMR_EXTSELECTCLIPRGN, 24, 16, 48, 4}, {EMR_EXTCREATEPEN, 48, 4, 52},
    {EMR_EXTTEXTOUTA, 44, 1, 76},       {EMR_EXTTEXTOUTW, 44, 2, 76},          {EMR_GRADIENTFILL, 24, 16, 36, 4},
    {EMR_GRADIENTFILL, 28, 12, 36},
};

// Where the points of other records stand
struct RecordPoints {
    DWORD type;
    uint8_t at, count;
};
constexpr RecordPoints record_points[] = {
    {EMR_SETPIXELV, 8, 1},
    {EMR_MOVETOEX, 8, 1},
    {EMR_LINETO, 8, 1},
    {EMR_OFFSETCLIPRGN, 8, 1},
    {EMR_EXCLUDECLIPRECT, 8, 2},
    {EMR_INTERSECTCLIPRECT, 8, 2},
    {EMR_ELLIPSE, 8, 2},
    {EMR_RECTANGLE, 8, 2},
    {EMR_ROUNDRECT, 8, 3},
    {EMR_ARC, 8, 4},
    {EMR_ARCTO, 8, 4},
    {EMR_CHORD, 8, 4},
    {EMR_PIE, 8, 4},
    {EMR_EXTTEXTOUTA, 36, 1},
    {EMR_EXTTEXTOUTW, 36, 1},
    {EMR_BITBLT, 24, 2},
    {EMR_STRETCHBLT, 24, 2},
    {EMR_ALPHABLEND, 24, 2},
    {EMR_TRANSPARENTBLT, 24, 2},
    {EMR_STRETCHDIBITS, 24, 1},
    {EMR_STRETCHDIBITS, 72, 1},
    {EMR_SETDIBITSTODEVICE, 24, 1},
};

// Where a record tells of its bitmap (place and size of header and of rows) and of the part that it copies
struct RecordBitmap {
    DWORD type;
    uint8_t at, corner_at = 0, size_at = 0;
};
constexpr RecordBitmap record_bitmaps[] = {
    {EMR_BITBLT, 84, 44, 32},          {EMR_STRETCHBLT, 84, 44, 100},   {EMR_ALPHABLEND, 84, 44, 100},
    {EMR_TRANSPARENTBLT, 84, 44, 100}, {EMR_STRETCHDIBITS, 48, 32, 40}, {EMR_SETDIBITSTODEVICE, 48, 32, 40},
    {EMR_CREATEDIBPATTERNBRUSHPT, 16}, {EMR_CREATEMONOBRUSH, 16},       {EMR_EXTCREATEPEN, 12},
};

static bool is_drawn(DWORD type)  // palettes, comments, calls of drivers and the rarest records are left out
{
    const bool is_palette = type >= EMR_SELECTPALETTE && type <= EMR_REALIZEPALETTE;
    const bool is_rare = type > EMR_SELECTCLIPPATH && type < EMR_EXTSELECTCLIPRGN && type != EMR_ABORTPATH;
    const bool is_late =
        type > EMR_EXTCREATEPEN && type != EMR_ALPHABLEND && type != EMR_TRANSPARENTBLT && type != EMR_GRADIENTFILL;
    constexpr DWORD others[] = {EMR_ANGLEARC, EMR_EXTFLOODFILL, EMR_MASKBLT, EMR_PLGBLT};
    return !is_palette && !is_rare && !is_late && std::ranges::find(others, type) == std::end(others);
}

static uint32_t number_at(FileBytes record, size_t at)
{
    ByteReader from(record);
    from.skip(at);
    return from.u32();
}

static bool objects_fit(DWORD type, FileBytes record, uint32_t objects)
{
    constexpr DWORD with_object[] = {
        EMR_SELECTOBJECT,           EMR_CREATEPEN,       EMR_CREATEBRUSHINDIRECT,     EMR_DELETEOBJECT,
        EMR_EXTCREATEFONTINDIRECTW, EMR_CREATEMONOBRUSH, EMR_CREATEDIBPATTERNBRUSHPT, EMR_EXTCREATEPEN};
    const uint32_t object = number_at(record, 8);
    const bool is_stock = type == EMR_SELECTOBJECT && object & ENHMETA_STOCK_OBJECT;
    return std::ranges::find(with_object, type) == std::end(with_object) || is_stock || (object && object < objects);
}

static bool has_polygons(DWORD type)
{
    return type == EMR_POLYPOLYLINE || type == EMR_POLYPOLYGON || type == EMR_POLYPOLYLINE16 ||
           type == EMR_POLYPOLYGON16;
}

static bool lists_fit(DWORD type, FileBytes record)
{
    for (const RecordList& list : record_lists)
        if (list.type == type &&
            list.items_at + uint64_t{number_at(record, list.count_at)} * list.item_size > record.size())
            return false;
    if (!has_polygons(type))
        return true;
    const uint64_t polygons = number_at(record, 24), most = number_at(record, 28);
    const size_t point_size = type >= EMR_POLYPOLYLINE16 ? 4 : 8;
    uint64_t points = 0;
    for (uint64_t i = 0; i < polygons && points <= most; i++)
        points += number_at(record, 32 + i * 4);
    return points <= most && 32 + polygons * 4 + most * point_size <= record.size();
}

// Of a record whose lists fit
static bool lies_near(HDC dc, DWORD type, FileBytes record)
{
    const double farthest = farthest_pixel / pixels_of(dc, 1);
    const auto are_near = [&](size_t at, size_t points, size_t step, int number_size) {
        ByteReader from(record);
        for (size_t i = 0; i < points; i++) {
            from.seek(at + i * step);
            for (int axis = 0; axis < 2; axis++)
                if (std::abs(double{1} * (number_size == 4 ? from.i32() : from.i16())) > farthest)
                    return false;
        }
        return true;
    };
    for (const RecordPoints& points : record_points)
        if (points.type == type && !are_near(points.at, points.count, 8, 4))
            return false;
    for (const RecordList& list : record_lists) {
        if (list.type != type || !list.number_size)
            continue;
        const size_t begin = list.items_at + (has_polygons(type) ? number_at(record, 24) * size_t{4} : 0);
        const size_t step = type == EMR_GRADIENTFILL ? list.item_size : size_t{2} * list.number_size;
        const size_t points_in_item = list.item_size / step;
        if (!are_near(begin, number_at(record, list.count_at) * points_in_item, step, list.number_size))
            return false;
    }
    return true;
}

static bool text_fits(DWORD type, FileBytes record)
{
    if (type != EMR_EXTTEXTOUTA && type != EMR_EXTTEXTOUTW)
        return true;
    const uint64_t letters = number_at(record, 44), text_at = number_at(record, 48), steps_at = number_at(record, 72);
    const size_t letter_size = type == EMR_EXTTEXTOUTW ? 2 : 1, steps = number_at(record, 52) & ETO_PDY ? 2 : 1;
    return text_at + letters * letter_size <= record.size() && steps_at + letters * 4 * steps <= record.size();
}

static bool bitmap_fits(DWORD type, FileBytes record)
{
    const auto found = std::ranges::find(record_bitmaps, type, &RecordBitmap::type);
    if (found == std::end(record_bitmaps))
        return true;
    const auto part = [&](size_t at) -> FileBytes {
        const uint32_t begin = number_at(record, at), size = number_at(record, at + 4);
        return begin <= record.size() && size <= record.size() - begin ? record.subspan(begin, size) : FileBytes();
    };
    if (!number_at(record, found->at) && !number_at(record, found->at + 8))
        return true;  // fills without a bitmap
    const Dib dib = dib_from_packed(part(found->at), part(found->at + 8));
    const auto number = [record](size_t at) { return static_cast<int32_t>(number_at(record, at)); };
    const int corner = found->corner_at, size = found->size_at;
    return dib &&
           (!corner || CopiedPart{number(corner), number(corner + 4), number(size), number(size + 4)}.lies_in(dib));
}

// The corners of the frame of a curve, in pixels
static std::vector<POINT> curve_frame(HDC dc, DWORD type, FileBytes record)
{
    if (type != EMR_ELLIPSE && type != EMR_ARCTO && (type < EMR_ROUNDRECT || type > EMR_PIE))
        return {};
    const auto number = [record](size_t at) { return static_cast<LONG>(number_at(record, at)); };
    std::vector<POINT> corners = {{number(8), number(12)}, {number(16), number(20)}};
    LPtoDP(dc, corners.data(), 2);
    return corners;
}

static int CALLBACK play_emf_record(HDC dc, HANDLETABLE* objects, const ENHMETARECORD* record, int count, LPARAM states)
{
    auto& saved = *reinterpret_cast<SavedStates*>(states);
    const FileBytes bytes(reinterpret_cast<const uint8_t*>(record), record->nSize);
    const DWORD type = record->iType;
    if (type == EMR_SAVEDC)
        saved.save();
    if (type == EMR_RESTOREDC && !saved.may_restore(static_cast<int32_t>(number_at(bytes, 8))))
        return TRUE;
    if (is_drawn(type) && objects_fit(type, bytes, count) && lists_fit(type, bytes) && lies_near(dc, type, bytes) &&
        text_fits(type, bytes) && bitmap_fits(type, bytes)) {
        limit_tools(dc, curve_frame(dc, type, bytes));
        PlayEnhMetaFileRecord(dc, objects, reinterpret_cast<ENHMETARECORD*>(with_room(record, record->nSize).data()),
                              count);
    }
    return TRUE;
}

// The system stretches what is drawn by it: a million times too large, dashes and letters take for ever.
static bool is_resolution(double pixels, double mm) { return mm > 0 && pixels > mm / 10 && pixels < mm * 1000; }

// It also scales by the size of the frame.
static bool is_frame(const RECTL& frame)
{
    constexpr LONG farthest = 1'000'000;  // ten metres
    const auto is_side = [](LONG from, LONG to) { return -farthest <= from && from < to && to <= farthest; };
    return is_side(frame.left, frame.right) && is_side(frame.top, frame.bottom);
}

static Bytes sound_emf(FileBytes file)
{
    constexpr uint32_t shortest_header = 88;  // what is corrected below lies in it
    if (number_at(file, 4) < shortest_header)
        return {};
    ByteReader from(file);
    DWORD type = 0;
    while (type != EMR_EOF) {
        type = from.u32();
        const uint32_t size = from.u32();
        if (from.failed() || size < 8 || size % 4 || size - 8 > from.left())
            return {};
        from.skip(size - 8);
    }
    Bytes sound(file.begin(), file.begin() + from.position());
    auto* header = reinterpret_cast<ENHMETAHEADER*>(sound.data());
    header->nBytes = static_cast<DWORD>(sound.size());
    header->nDescription = header->nPalEntries = 0;
    header->nHandles = std::max<WORD>(header->nHandles, 1);
    return is_frame(header->rclFrame) && is_resolution(header->szlDevice.cx, header->szlMillimeters.cx) &&
                   is_resolution(header->szlDevice.cy, header->szlMillimeters.cy)
               ? sound
               : Bytes();
}

static Dib draw_emf(FileBytes file)
{
    const Bytes sound = sound_emf(file);
    const UniqueEnhMetafile metafile(sound.empty() ? nullptr
                                                   : SetEnhMetaFileBits(static_cast<UINT>(sound.size()), sound.data()));
    ENHMETAHEADER header = {};
    if (!metafile || !GetEnhMetaFileHeader(metafile.get(), sizeof header, &header))
        return {};
    constexpr double frame_units_per_inch = 2540;
    const RECTL& frame = header.rclFrame;
    return drawn(metafile_size((double{1} * frame.right - frame.left) / frame_units_per_inch,
                               (double{1} * frame.bottom - frame.top) / frame_units_per_inch),
                 [&](HDC dc, SIZE size) {
                     SavedStates saved;
                     const RECT all = {0, 0, size.cx, size.cy};
                     EnumEnhMetaFile(dc, metafile.get(), play_emf_record, &saved, &all);
                 });
}

DecodedPicture read_emf(FileBytes file) { return {draw_emf(file), 24, "Metafile"}; }
