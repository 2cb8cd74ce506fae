#include "picture/picture_clipboard.h"

#include "kits/imaging/dib_conversion.h"
#include "kits/imaging/picture_file.h"
#include "support/clipboard.h"

Dib pic_clipboard_picture(HWND owner)
{
    const Dib picture = dib_from_packed(read_clipboard(owner, CF_DIB));  // the system makes one of bitmaps too
    return picture ? picture : parse_picture(read_clipboard(owner, CF_ENHMETAFILE), "drawing.emf").dib;
}

bool pic_copy_to_clipboard(HWND owner, const Dib& picture) { return write_clipboard(owner, CF_DIB, picture.packed()); }
