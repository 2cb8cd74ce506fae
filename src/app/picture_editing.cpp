#include "app/picture_editing.h"

#include "app/command_steps.h"
#include "app/tool_windows.h"
#include "doc/live_change.h"
#include "paint/picture_editor.h"
#include "picture/picture_element.h"
#include "picture/picture_errors.h"
#include "picture/picture_insert.h"
#include "strings_main.h"

// Its file becomes one of our own, which label files take along.
static bool take_edited_picture(int index, const Dib& picture)
{
    const std::string file = pic_new_temp_file();
    const PictureError error = save_picture_file(file, picture, PictureKind::bmp, picture.bits_per_pixel());
    if (error != PictureError::none) {
        pic_show_kit_error(g_hwnd_paint_frame, error, txt::fehler, file);
        return false;
    }
    LiveChange change;
    pic_change_pixels(g_open.document.elements()[index], picture, file);
    change.keep();
    g_document_events.repaint();
    return true;
}

void app_edit_picture(int)
{
    g_document_events.leave_tool_mode();
    if (g_open.selection.size() != 1)
        return app_refuse(txt::bitte_markieren_sie_ein_element);
    const int index = g_open.selection[0];
    const ElementRecord& element = g_open.document.elements()[index];
    const bool has_file = element.kind == ElementKind::picture || element.kind == ElementKind::db_picture;
    if (!has_file || element.source.empty())
        return app_tell_unsuitable();
    app_open_picture_editor(element.source,
                            [index](const Dib& picture) { return take_edited_picture(index, picture); });
}
