#include "picture/picture_clipboard.h"

#include "kits/imaging/dib_conversion.h"
#include "support/handles.h"

Dib pic_clipboard_picture(HWND owner)
{
    if (!OpenClipboard(owner))
        return {};
    const HGLOBAL memory = GetClipboardData(CF_DIB);  // the system makes one of bitmaps too
    const Dib picture = memory ? dib_from_packed(LockedGlobal(memory).bytes()) : Dib();
    CloseClipboard();
    return picture;
}

bool pic_copy_to_clipboard(HWND owner, const Dib& picture)
{
    UniqueGlobal copy = global_copy(picture.packed());
    if (!copy || !OpenClipboard(owner))
        return false;
    EmptyClipboard();
    const bool is_done = SetClipboardData(CF_DIB, copy.get());
    if (is_done)
        (void)copy.release();  // it is the clipboard's now
    CloseClipboard();
    return is_done;
}
