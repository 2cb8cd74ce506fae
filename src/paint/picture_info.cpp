#include "paint/picture_info.h"

#include "strings_main.h"
#include "ui/controls/paint.h"
#include "ui/dialog_parts.h"

static INT_PTR CALLBACK info_panel_proc(HWND panel, UINT message, WPARAM, LPARAM)
{
    if (message != WM_PAINT)
        return FALSE;
    const PaintDc dc(panel);
    RECT area;
    GetClientRect(panel, &area);
    InflateRect(&area, 1, 0);  // lines above and below only
    FrameRect(dc, &area, static_cast<HBRUSH>(GetStockObject(BLACK_BRUSH)));
    return TRUE;
}

HWND pic_create_info_panel(HWND frame)
{
    return g_pic_info_panel =
               CreateDialogParamA(GetModuleHandleA(nullptr), MAKEINTRESOURCEA(113), frame, info_panel_proc, 0);
}

void pic_info_set_picture(const PictureWindow* window)
{
    const auto show = [window](int control, const std::string& pattern, std::initializer_list<std::string> values) {
        const std::string text = window ? fill_in(pattern, values) : "";
        if (text != ui_get_text(g_pic_info_panel, control))  // painting it again would flicker
            ui_set_text(g_pic_info_panel, control, text);
    };
    const Dib dib = window ? window->picture.dib : Dib();
    show(id_picture_info_name, "%s", {window ? pic_window_title(*window) : ""});
    show(id_picture_info_size, "%s x %s", {std::to_string(dib.width()), std::to_string(dib.height())});
    show(id_depth, ui_string(txt::prozent_s_bit), {std::to_string(dib.bits_per_pixel())});
    show(id_picture_info_zoom, "%s %%", {std::to_string(window ? window->view.zoom : 0)});
    show(id_picture_info_memory, ui_string(txt::prozent_s_kb_im_speicher),
         {std::to_string((dib_row_size(dib.width(), dib.bits_per_pixel()) * dib.height() + 1023) / 1024)});
}
