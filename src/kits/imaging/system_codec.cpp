#include <windows.h>

#include <ole2.h>

#include <gdiplus.h>
#include <wincodec.h>

#include <algorithm>

#include "kits/imaging/codecs.h"
#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/dib_transform.h"
#include "support/com.h"
#include "support/handles.h"

// PNG, GIF, JPEG and TIFF are read, and all but JPEG written, by GDI+. It gets only files whose picture fits in memory.

using Gdiplus::Bitmap;

static void start_gdiplus()
{
    static const bool started = [] {
        ULONG_PTR token;  // for as long as the program runs
        const Gdiplus::GdiplusStartupInput input;
        return Gdiplus::GdiplusStartup(&token, &input, nullptr) == Gdiplus::Ok;
    }();
    (void)started;
}

using UniqueStream = Com<IStream>;

// A stream over bytes that stays inside them wherever the codecs look. Old versions of the system know it by its
// number.
static UniqueStream reading_stream(FileBytes content)
{
    using Create = IStream*(WINAPI*)(const BYTE*, UINT);
    constexpr WORD create_memory_stream = 12;
    static const HMODULE library = LoadLibraryA("shlwapi.dll");
    const auto create = reinterpret_cast<Create>(GetProcAddress(library, MAKEINTRESOURCEA(create_memory_stream)));
    return UniqueStream(create ? create(content.data(), static_cast<UINT>(content.size())) : nullptr);
}

// Shows how much of it the codecs have read. They give up when a stream fails.
class WatchedStream final : public IStream {
public:
    WatchedStream(UniqueStream bytes, size_t size) : bytes_(std::move(bytes)), size_(size) {}
    bool cancelled() const { return cancelled_; }

    HRESULT STDMETHODCALLTYPE Read(void* to, ULONG size, ULONG* read) override
    {
        LARGE_INTEGER here = {};
        ULARGE_INTEGER place = {};
        bytes_->Seek(here, STREAM_SEEK_CUR, &place);
        cancelled_ = cancelled_ || (picture_progress && !picture_progress(static_cast<size_t>(place.QuadPart), size_));
        return cancelled_ ? E_ABORT : bytes_->Read(to, size, read);
    }
    HRESULT STDMETHODCALLTYPE Seek(LARGE_INTEGER by, DWORD from, ULARGE_INTEGER* place) override
    {
        return bytes_->Seek(by, from, place);
    }
    HRESULT STDMETHODCALLTYPE Stat(STATSTG* about, DWORD flags) override { return bytes_->Stat(about, flags); }

    // It lives as long as the function that reads the picture.
    ULONG STDMETHODCALLTYPE AddRef() override { return 2; }
    ULONG STDMETHODCALLTYPE Release() override { return 1; }
    HRESULT STDMETHODCALLTYPE QueryInterface(REFIID id, void** object) override
    {
        const bool is_known = id == IID_IUnknown || id == IID_ISequentialStream || id == IID_IStream;
        *object = is_known ? this : nullptr;
        return is_known ? S_OK : E_NOINTERFACE;
    }

    HRESULT STDMETHODCALLTYPE Write(const void*, ULONG, ULONG*) override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE SetSize(ULARGE_INTEGER) override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE CopyTo(IStream*, ULARGE_INTEGER, ULARGE_INTEGER*, ULARGE_INTEGER*) override
    {
        return E_NOTIMPL;
    }
    HRESULT STDMETHODCALLTYPE Commit(DWORD) override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE Revert() override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE LockRegion(ULARGE_INTEGER, ULARGE_INTEGER, DWORD) override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE UnlockRegion(ULARGE_INTEGER, ULARGE_INTEGER, DWORD) override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE Clone(IStream**) override { return E_NOTIMPL; }

private:
    const UniqueStream bytes_;
    const size_t size_;
    bool cancelled_ = false;
};

// The pixels of a picture in one of GDI+'s forms while they are needed.
class LockedPixels {
public:
    LockedPixels(Bitmap& bitmap, Gdiplus::PixelFormat format) : bitmap_(bitmap)
    {
        const Gdiplus::Rect all(0, 0, bitmap.GetWidth(), bitmap.GetHeight());
        locked_ = bitmap.LockBits(&all, Gdiplus::ImageLockModeRead, format, &data_) == Gdiplus::Ok;
    }
    ~LockedPixels()
    {
        if (locked_)
            bitmap_.UnlockBits(&data_);
    }
    LockedPixels(const LockedPixels&) = delete;
    LockedPixels& operator=(const LockedPixels&) = delete;
    explicit operator bool() const { return locked_; }
    const uint8_t* row(int y) const { return static_cast<const uint8_t*>(data_.Scan0) + ptrdiff_t{data_.Stride} * y; }

private:
    Bitmap& bitmap_;
    Gdiplus::BitmapData data_ = {};
    bool locked_ = false;
};

static Dib read_colored(Bitmap& bitmap, bool has_alpha, const ScreenColors& colors)
{
    DibDraft draft(bitmap.GetWidth(), bitmap.GetHeight(), has_alpha ? 32 : 24);
    const LockedPixels pixels(bitmap, has_alpha ? PixelFormat32bppARGB : PixelFormat24bppRGB);
    if (!draft || !pixels)
        return {};
    for (int y = 0; y < draft.height(); y++) {
        std::copy_n(pixels.row(y), size_t{bitmap.GetWidth()} * (has_alpha ? 4 : 3), draft.row(y));
        colors.show(draft.row(y), draft.width(), has_alpha);
    }
    lay_on_white(draft);
    return draft.finish();
}

static Dib read_indexed(Bitmap& bitmap, int bits, const ScreenColors& screen)
{
    std::vector<uint8_t> memory(std::max<int>(bitmap.GetPaletteSize(), sizeof(Gdiplus::ColorPalette)));
    auto* palette = reinterpret_cast<Gdiplus::ColorPalette*>(memory.data());
    if (bitmap.GetPalette(palette, static_cast<INT>(memory.size())) != Gdiplus::Ok)
        return {};
    const std::span entries(palette->Entries, palette->Count);
    if (std::ranges::any_of(entries, [](Gdiplus::ARGB color) { return color >> 24 < 255; }))
        return read_colored(bitmap, true, screen);
    screen.show(reinterpret_cast<uint8_t*>(entries.data()), static_cast<int>(entries.size()), true);
    std::vector<RGBQUAD> colors;
    std::ranges::transform(entries, std::back_inserter(colors), rgb_quad);
    DibDraft draft(bitmap.GetWidth(), bitmap.GetHeight(), bits, colors);
    const LockedPixels pixels(bitmap, bitmap.GetPixelFormat());
    if (!draft || !pixels)
        return {};
    for (int y = 0; y < draft.height(); y++)
        std::copy_n(pixels.row(y), (size_t{bitmap.GetWidth()} * bits + 7) / 8, draft.row(y));
    return draft.finish();
}

// Cameras store pictures as the sensor lay and tell in a tag how they are to be seen.
static Dib upright(const Dib& dib, int orientation)
{
    struct View {
        bool mirrored;
        int angle;
    };
    constexpr View views[] = {{false, 0}, {false, 0},   {true, 0},   {false, 180}, {true, 180},
                              {true, 90}, {false, 270}, {true, 270}, {false, 90}};
    if (orientation < 0 || orientation >= static_cast<int>(std::size(views)))
        return dib;
    const View view = views[orientation];
    return pic_rotate_dib(view.mirrored ? pic_mirror_dib(dib) : dib, view.angle);
}

template <class Interface, class Make>
static Com<Interface> made(Make make)
{
    Interface* object = nullptr;
    return Com<Interface>(SUCCEEDED(make(&object)) ? object : nullptr);
}

// Of JPEG files from print shops GDI+ only tells a rough guess how their inks look.
static Dib read_inks(FileBytes file, FileBytes profile)
{
    const ComUse com;
    WatchedStream stream(reading_stream(file), file.size());
    const auto factory = made<IWICImagingFactory>([](IWICImagingFactory** to) {
        return CoCreateInstance(CLSID_WICImagingFactory, nullptr, CLSCTX_INPROC_SERVER, IID_IWICImagingFactory,
                                reinterpret_cast<void**>(to));
    });
    const auto decoder = made<IWICBitmapDecoder>([&](IWICBitmapDecoder** to) {
        return factory ? factory->CreateDecoderFromStream(&stream, nullptr, WICDecodeMetadataCacheOnDemand, to)
                       : E_FAIL;
    });
    const auto picture = made<IWICBitmapFrameDecode>(
        [&](IWICBitmapFrameDecode** to) { return decoder ? decoder->GetFrame(0, to) : E_FAIL; });
    WICPixelFormatGUID form = {};
    UINT width = 0, height = 0;
    if (!picture || FAILED(picture->GetPixelFormat(&form)) || form != GUID_WICPixelFormat32bppCMYK ||
        FAILED(picture->GetSize(&width, &height)))
        return {};
    DibDraft draft(width, height, 32);
    if (!draft)
        return {};
    for (int y = 0; y < draft.height(); y++) {
        const WICRect row = {0, y, draft.width(), 1};
        uint8_t* pixel = draft.row(y);
        if (FAILED(picture->CopyPixels(&row, 4 * width, 4 * width, pixel)))
            return {};
        for (UINT x = 0; x < width; x++, pixel += 4) {
            std::swap(pixel[0], pixel[2]);
            std::transform(pixel, pixel + 4, pixel, [](uint8_t ink) { return 255 - ink; });
        }
    }
    lay_on_black(draft, profile);
    lay_on_white(draft);
    return draft.finish();
}

static DecodedPicture decode(FileBytes file, const char* compression)
{
    const Bytes profile = color_profile_of(file);
    const ScreenColors colors(profile);
    if (Dib dib = colors.are_inks() ? read_inks(file, profile) : Dib())
        return {std::move(dib), 32, compression};
    start_gdiplus();
    UniqueStream bytes = reading_stream(file);
    if (!bytes)
        return {};
    WatchedStream stream(std::move(bytes), file.size());
    Bitmap bitmap(&stream);
    if (bitmap.GetLastStatus() != Gdiplus::Ok)
        return {.error = stream.cancelled() ? PictureError::cancelled : PictureError::damaged};
    const Gdiplus::PixelFormat format = bitmap.GetPixelFormat();
    const int bits = Gdiplus::GetPixelFormatSize(format);
    Dib dib = Gdiplus::IsIndexedPixelFormat(format) ? read_indexed(bitmap, bits, colors)
                                                    : read_colored(bitmap, Gdiplus::IsAlphaPixelFormat(format), colors);
    if (stream.cancelled())  // what was read until then is no whole picture
        return {.error = PictureError::cancelled};
    return {std::move(dib), bits, compression};
}

DecodedPicture read_system_picture(FileBytes file)
{
    DecodedPicture picture = look_at_system_picture(file);
    if (picture.error != PictureError::none)
        return picture;
    picture = is_tiff_of_parts(file) ? read_tiff_parts(file) : decode(file, picture.compression);
    picture.dib = upright(picture.dib, orientation_of(file));
    return picture;
}

static const wchar_t* mime_type(PictureKind kind)
{
    switch (kind) {
    case PictureKind::png:
        return L"image/png";
    case PictureKind::gif:
        return L"image/gif";
    default:
        return L"image/tiff";
    }
}

static bool find_encoder(PictureKind kind, CLSID& encoder)
{
    UINT count = 0, size = 0;
    Gdiplus::GetImageEncodersSize(&count, &size);
    std::vector<uint8_t> memory(size);
    auto* codecs = reinterpret_cast<Gdiplus::ImageCodecInfo*>(memory.data());
    if (!size || Gdiplus::GetImageEncoders(count, size, codecs) != Gdiplus::Ok)
        return false;
    const auto end = codecs + count, found = std::find_if(codecs, end, [kind](const Gdiplus::ImageCodecInfo&codec) {
                                         return std::wstring_view(codec.MimeType) == mime_type(kind);
                                     });
    if (found != end)
        encoder = found->Clsid;
    return found != end;
}

static Bytes content_of(IStream* stream)
{
    HGLOBAL memory = nullptr;
    STATSTG state = {};
    if (GetHGlobalFromStream(stream, &memory) != S_OK || stream->Stat(&state, STATFLAG_NONAME) != S_OK)
        return {};
    const LockedGlobal block(memory);
    const size_t size = std::min<size_t>(block.bytes().size(), state.cbSize.QuadPart);
    return {block.bytes().begin(), block.bytes().begin() + size};
}

Bytes write_system_picture(const Dib& dib, PictureKind kind)
{
    start_gdiplus();
    CLSID encoder;
    IStream* created = nullptr;
    const UniqueStream stream(CreateStreamOnHGlobal(nullptr, TRUE, &created) == S_OK ? created : nullptr);
    if (!stream || !find_encoder(kind, encoder))
        return {};
    const auto save = [&](Bitmap&& bitmap) {
        return bitmap.Save(stream.get(), &encoder, nullptr) == Gdiplus::Ok ? content_of(stream.get()) : Bytes();
    };
    if (dib.bits_per_pixel() != 32)
        return save(Bitmap(dib.info(), const_cast<uint8_t*>(dib.rows())));
    DibDraft straight(dib);
    if (!straight)
        return {};
    lift_from_white(straight);
    return save(Bitmap(dib.width(), dib.height(), -4 * dib.width(), PixelFormat32bppARGB, straight.row(0)));
}
