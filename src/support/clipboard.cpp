#include "support/clipboard.h"

#include "support/foreign_text.h"
#include "support/handles.h"
#include "support/text.h"

// Other programs look at what was copied and hold the clipboard for a moment.
static bool open_clipboard(HWND owner)
{
    constexpr int most_attempts = 10, pause_ms = 20;
    for (int attempt = 1; !OpenClipboard(owner); ++attempt) {
        if (attempt == most_attempts)
            return false;
        Sleep(pause_ms);
    }
    return true;
}

static Bytes content_of(HANDLE data, UINT format)
{
    if (format == CF_ENHMETAFILE) {  // no memory but an object of the system
        const auto metafile = static_cast<HENHMETAFILE>(data);
        Bytes file(GetEnhMetaFileBits(metafile, 0, nullptr));
        GetEnhMetaFileBits(metafile, static_cast<UINT>(file.size()), file.data());
        return file;
    }
    const LockedGlobal block(data);
    return {block.bytes().begin(), block.bytes().end()};
}

Bytes read_clipboard(HWND owner, UINT format)
{
    if (!IsClipboardFormatAvailable(format) || !open_clipboard(owner))
        return {};
    Bytes bytes;
    if (const HANDLE data = GetClipboardData(format))
        bytes = content_of(data, format);
    CloseClipboard();
    return bytes;
}

std::string read_clipboard_text(HWND owner)
{
    const Bytes bytes = read_clipboard(owner, CF_UNICODETEXT);
    const std::wstring_view text(reinterpret_cast<const wchar_t*>(bytes.data()), bytes.size() / sizeof(wchar_t));
    return take_lines(text.substr(0, text.find(L'\0')));
}

static bool write(HWND owner, UINT format, std::span<const uint8_t> bytes, bool beside_others)
{
    UniqueGlobal copy = global_copy(bytes);
    if (!copy || !open_clipboard(owner))
        return false;
    if (!beside_others)
        EmptyClipboard();
    const bool is_done = SetClipboardData(format, copy.get());
    if (is_done)
        (void)copy.release();  // it is the clipboard's now
    CloseClipboard();
    return is_done;
}

bool write_clipboard(HWND owner, UINT format, std::span<const uint8_t> bytes)
{
    return write(owner, format, bytes, false);
}

bool add_to_clipboard(HWND owner, UINT format, std::span<const uint8_t> bytes)
{
    return write(owner, format, bytes, true);
}

bool write_clipboard_text(HWND owner, const std::string& text)
{
    const std::wstring wide = to_wide(text);
    return write_clipboard(owner, CF_UNICODETEXT,
                           {reinterpret_cast<const uint8_t*>(wide.c_str()), (wide.size() + 1) * sizeof(wchar_t)});
}
