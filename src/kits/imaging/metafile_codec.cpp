#include <algorithm>
#include <array>
#include <cstring>
#include <memory>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"
#include "support/gdi.h"

// Metafiles are lists of drawing calls. They are played into a picture at 300 pixels an inch, as sharp as pictures are
// printed. The system trusts what stands in them, so each record is looked at before it is played.

constexpr int pixels_per_inch = 300, usual_inches = 3, most_pixels = 4000;

constexpr std::string_view placeable_signature = "\xD7\xCD\xC6\x9A";
constexpr size_t placeable_header = 22, wmf_header = 18, emf_signature_at = 40;

static bool is_emf(FileBytes file)
{
    return file.size() > 88 && begins_with(file, {"\1\0\0\0", 4}) &&
           begins_with(file.subspan(emf_signature_at), " EMF");
}

static bool is_plain_wmf(FileBytes file)
{
    return begins_with(file, {"\1\0\11\0\0\3", 6}) || begins_with(file, {"\1\0\11\0\0\1", 6}) ||
           begins_with(file, {"\2\0\11\0\0\3", 6});
}

bool is_metafile(FileBytes file)
{
    return begins_with(file, placeable_signature) || is_plain_wmf(file) || is_emf(file);
}

struct DeleteMetafile {
    void operator()(HMETAFILE file) const { DeleteMetaFile(file); }
};
using UniqueMetafile = std::unique_ptr<std::remove_pointer_t<HMETAFILE>, DeleteMetafile>;
struct DeleteEnhMetafile {
    void operator()(HENHMETAFILE file) const { DeleteEnhMetaFile(file); }
};
using UniqueEnhMetafile = std::unique_ptr<std::remove_pointer_t<HENHMETAFILE>, DeleteEnhMetafile>;

// The size in pixels of a picture of so many inches, smaller when it would be huge.
static SIZE pixel_size(double wide, double high)
{
    if (!(wide > 0) || !(high > 0))
        wide = high = usual_inches;
    const double scale = std::min<double>(pixels_per_inch, most_pixels / std::max(wide, high));
    const auto pixels = [scale](double inches) {
        return std::clamp(static_cast<LONG>(inches * scale + 0.5), 1L, LONG{most_pixels});
    };
    return {pixels(wide), pixels(high)};
}

// What is drawn on white paper of that size
template <class Draw>
static Dib drawn(SIZE size, Draw draw)
{
    const PixelBitmap paper(size.cx, size.cy);
    if (!paper.pixels)
        return {};
    {
        const WindowDc screen(nullptr);
        const MemoryDc dc(screen, paper.bitmap.get());
        PatBlt(dc, 0, 0, size.cx, size.cy, WHITENESS);
        draw(dc, size);
    }
    return dib_from_bitmap(paper.bitmap.get());
}

// Records are played from a copy with room behind it: a short one then reads zeros, not what lies there.
constexpr size_t room_behind = 512;

template <class Record>
static std::vector<uint32_t> with_room(const Record* record, size_t size)
{
    std::vector<uint32_t> copy((size + room_behind) / 4 + 1);
    memcpy(copy.data(), record, size);
    return copy;
}

// ---- WMF
// -------------------------------------------------------------------------------------------------------------

// Where the bitmap of a record begins, in words behind its function; 0 = it has none
static size_t bitmap_at(int function)
{
    switch (function) {
    case META_STRETCHDIB:
        return 11;
    case META_DIBSTRETCHBLT:
        return 10;
    case META_DIBBITBLT:
        return 8;
    case META_SETDIBTODEV:
        return 9;
    case META_DIBCREATEPATTERNBRUSH:
        return 2;
    }
    return 0;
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

static bool selects_object(int function)
{
    constexpr int functions[] = {META_SELECTOBJECT, META_DELETEOBJECT, META_SELECTPALETTE, META_SELECTCLIPREGION,
                                 META_PAINTREGION,  META_INVERTREGION, META_FILLREGION,    META_FRAMEREGION};
    return std::ranges::find(functions, function) != std::end(functions);
}

static bool may_play(int function, FileBytes params, int objects)
{
    if (function == META_ESCAPE || function == META_CREATEREGION)
        return false;  // calls of printer drivers; regions with counts of their own
    if (listed_words(function, ByteReader(params)) * 2 > params.size())
        return false;
    if (selects_object(function))
        return ByteReader(params).u16() < objects;
    const size_t bitmap = bitmap_at(function) * 2;
    return !bitmap || (bitmap < params.size() && dib_from_packed(params.subspan(bitmap)));
}

static int CALLBACK play_wmf_record(HDC dc, HANDLETABLE* objects, METARECORD* record, int count, LPARAM)
{
    constexpr size_t before_params = 6;
    const size_t size = record->rdSize * size_t{2};
    const FileBytes params(reinterpret_cast<const uint8_t*>(record) + before_params, size - before_params);
    if (may_play(record->rdFunction, params, count))
        PlayMetaFileRecord(dc, objects, reinterpret_cast<METARECORD*>(with_room(record, size).data()), count);
    return TRUE;
}

// The records must follow each other to the end mark; then what the file says of its length is made true.
static Bytes sound_wmf(FileBytes file, SIZE& window)
{
    ByteReader from(file);
    from.skip(wmf_header);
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

static Dib read_wmf(FileBytes file)
{
    SIZE window = {};
    double units_per_inch = 96;
    if (begins_with(file, placeable_signature)) {
        ByteReader header(file);
        header.skip(6);
        const int left = header.i16(), top = header.i16(), right = header.i16(), bottom = header.i16();
        window = {std::abs(right - left), std::abs(bottom - top)};
        units_per_inch = std::max<int>(header.u16(), 1);
        file = file.subspan(std::min(placeable_header, file.size()));
    }
    const Bytes sound = sound_wmf(file, window);
    const UniqueMetafile metafile(sound.empty() ? nullptr
                                                : SetMetaFileBitsEx(static_cast<UINT>(sound.size()), sound.data()));
    if (!metafile)
        return {};
    return drawn(pixel_size(window.cx / units_per_inch, window.cy / units_per_inch), [&](HDC dc, SIZE size) {
        SetMapMode(dc, MM_ANISOTROPIC);
        SetWindowExtEx(dc, window.cx ? window.cx : size.cx, window.cy ? window.cy : size.cy, nullptr);
        SetViewportExtEx(dc, size.cx, size.cy, nullptr);
        EnumMetaFile(dc, metafile.get(), play_wmf_record, 0);
    });
}

// ---- EMF
// -------------------------------------------------------------------------------------------------------------

// A list in a record: where its count stands, how long its items are, where they begin
struct RecordList {
    DWORD type;
    uint8_t count_at, item_size, items_at;
};
constexpr RecordList record_lists[] = {
    {EMR_POLYBEZIER, 24, 8, 28},     {EMR_POLYGON, 24, 8, 28},           {EMR_POLYLINE, 24, 8, 28},
    {EMR_POLYBEZIERTO, 24, 8, 28},   {EMR_POLYLINETO, 24, 8, 28},        {EMR_POLYDRAW, 24, 9, 28},
    {EMR_POLYBEZIER16, 24, 4, 28},   {EMR_POLYGON16, 24, 4, 28},         {EMR_POLYLINE16, 24, 4, 28},
    {EMR_POLYBEZIERTO16, 24, 4, 28}, {EMR_POLYLINETO16, 24, 4, 28},      {EMR_POLYDRAW16, 24, 5, 28},
    {EMR_POLYPOLYLINE, 28, 8, 32},   {EMR_POLYPOLYGON, 28, 8, 32},       {EMR_POLYPOLYLINE16, 28, 4, 32},
    {EMR_POLYPOLYGON16, 28, 4, 32},  {EMR_EXTSELECTCLIPRGN, 24, 16, 48}, {EMR_EXTCREATEPEN, 48, 4, 52},
    {EMR_EXTTEXTOUTA, 44, 1, 76},    {EMR_EXTTEXTOUTW, 44, 2, 76},       {EMR_GRADIENTFILL, 24, 16, 36},
    {EMR_GRADIENTFILL, 28, 12, 36},
};

// Where a record tells of its bitmap: place and size of header and of rows
struct RecordBitmap {
    DWORD type;
    uint8_t at;
};
constexpr RecordBitmap record_bitmaps[] = {
    {EMR_BITBLT, 84},
    {EMR_STRETCHBLT, 84},
    {EMR_ALPHABLEND, 84},
    {EMR_TRANSPARENTBLT, 84},
    {EMR_STRETCHDIBITS, 48},
    {EMR_SETDIBITSTODEVICE, 48},
    {EMR_CREATEDIBPATTERNBRUSHPT, 16},
    {EMR_CREATEMONOBRUSH, 16},
    {EMR_EXTCREATEPEN, 12},
};

static bool is_drawn(DWORD type)  // palettes, comments, calls of drivers and the rarest records are left out
{
    const bool is_palette = type >= EMR_SELECTPALETTE && type <= EMR_REALIZEPALETTE;
    const bool is_rare = type > EMR_SELECTCLIPPATH && type < EMR_EXTSELECTCLIPRGN && type != EMR_ABORTPATH;
    const bool is_late =
        type > EMR_EXTCREATEPEN && type != EMR_ALPHABLEND && type != EMR_TRANSPARENTBLT && type != EMR_GRADIENTFILL;
    return !is_palette && !is_rare && !is_late && type != EMR_MASKBLT && type != EMR_PLGBLT;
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

static bool lists_fit(DWORD type, FileBytes record)
{
    for (const RecordList& list : record_lists)
        if (list.type == type &&
            list.items_at + uint64_t{number_at(record, list.count_at)} * list.item_size > record.size())
            return false;
    const bool has_polygons =
        type == EMR_POLYPOLYLINE || type == EMR_POLYPOLYGON || type == EMR_POLYPOLYLINE16 || type == EMR_POLYPOLYGON16;
    if (!has_polygons)
        return true;
    const uint64_t polygons = number_at(record, 24), most = number_at(record, 28);
    const size_t point_size = type >= EMR_POLYPOLYLINE16 ? 4 : 8;
    uint64_t points = 0;
    for (uint64_t i = 0; i < polygons && points <= most; i++)
        points += number_at(record, 32 + i * 4);
    return points <= most && 32 + polygons * 4 + most * point_size <= record.size();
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
    const FileBytes header = part(found->at), rows = part(found->at + 8);
    return (!number_at(record, found->at) && !number_at(record, found->at + 8)) || dib_from_packed(header, rows);
}

static int CALLBACK play_emf_record(HDC dc, HANDLETABLE* objects, const ENHMETARECORD* record, int count, LPARAM)
{
    const FileBytes bytes(reinterpret_cast<const uint8_t*>(record), record->nSize);
    const DWORD type = record->iType;
    if (is_drawn(type) && objects_fit(type, bytes, count) && lists_fit(type, bytes) && text_fits(type, bytes) &&
        bitmap_fits(type, bytes))
        PlayEnhMetaFileRecord(dc, objects, reinterpret_cast<ENHMETARECORD*>(with_room(record, record->nSize).data()),
                              count);
    return TRUE;
}

static Bytes sound_emf(FileBytes file)
{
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
    return sound;
}

static Dib read_emf(FileBytes file)
{
    const Bytes sound = sound_emf(file);
    const UniqueEnhMetafile metafile(sound.empty() ? nullptr
                                                   : SetEnhMetaFileBits(static_cast<UINT>(sound.size()), sound.data()));
    ENHMETAHEADER header = {};
    if (!metafile || !GetEnhMetaFileHeader(metafile.get(), sizeof header, &header))
        return {};
    constexpr double frame_units_per_inch = 2540;
    const RECTL& frame = header.rclFrame;
    return drawn(pixel_size((double{1} * frame.right - frame.left) / frame_units_per_inch,
                            (double{1} * frame.bottom - frame.top) / frame_units_per_inch),
                 [&](HDC dc, SIZE size) {
                     const RECT all = {0, 0, size.cx, size.cy};
                     EnumEnhMetaFile(dc, metafile.get(), play_emf_record, nullptr, &all);
                 });
}

DecodedPicture read_metafile(FileBytes file)
{
    return {is_emf(file) ? read_emf(file) : read_wmf(file), 24, "Metafile"};
}

// ---- Writing
// ---------------------------------------------------------------------------------------------------------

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
    for (int value : {0, 0, 0, dib.width(), dib.height(), pixels_per_inch, 0, 0})
        file.u16(static_cast<uint16_t>(value));
    uint16_t checksum = 0;
    for (ByteReader words(file.result()); words.left();)
        checksum ^= words.u16();
    file.u16(checksum);
    file.bytes(records);
    return file.take();
}
