#include "app/paste.h"

#include <string>
#include <vector>

#include "canvas/canvas_state.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "doc/live_change.h"
#include "geometry/element_size.h"
#include "geometry/new_element_fit.h"
#include "geometry/orientation.h"
#include "picture_dialogs/picture_insert.h"
#include "strings_main.h"
#include "support/clipboard.h"
#include "support/measure.h"
#include "support/message.h"
#include "text/new_text.h"

static std::vector<std::string> lines_of(const std::string& text)
{
    std::vector<std::string> lines(1);
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\r') {
            lines.back() += static_cast<unsigned char>(text[i]) < ' ' ? ' ' : text[i];
            continue;
        }
        lines.emplace_back();
        if (i + 1 < text.size() && text[i + 1] == '\n')
            ++i;
    }
    if (lines.back().empty())
        lines.pop_back();
    return lines;
}

// Below the one before. False: there is no room for it, the user was told, and the paste ends.
static bool add_line(const std::string& line, int& top_px)
{
    constexpr int free_px = 3;
    const Scene scene = g_open.scene();
    ElementRecord text = text_new_element(line);
    const int height = geo_get_element_height(scene, text);
    if (line.size() >= max_text_length || top_px + height > scene.view.shown_height_px() - free_px) {
        ui_message(g_canvas.canvas, txt::passt_nicht_komplett_auf_die_11500);
        return false;
    }
    if (!doc_has_room_for())
        return false;
    text.left = static_cast<int16_t>(cut(scene.view.zoom));
    text.top = static_cast<int16_t>(cut(top_px * scene.view.zoom));
    text.bottom = static_cast<int16_t>(text.top + cut(height * scene.view.zoom));
    geo_place_rotated(scene, text);
    if (!doc_fit_new_element(text))
        return false;
    Elements& elements = g_open.document.elements();
    elements.push_back(std::move(text));
    g_open.current_element = static_cast<int>(elements.size()) - 1;
    top_px += height;
    return true;
}

static void paste_lines(const std::string& text)
{
    LiveChange change;
    Selection added;
    int top_px = 1;
    for (const std::string& line : lines_of(text)) {
        if (!add_line(line, top_px))
            break;
        added.push_back(g_open.current_element);
    }
    change.keep();
    canvas_select(std::move(added));
}

void app_paste_clipboard(HWND owner, Paste what)
{
    const int wanted = static_cast<int>(what);
    const bool wants_text = wanted & static_cast<int>(Paste::text),
               wants_picture = wanted & static_cast<int>(Paste::picture);
    const std::string text = wants_text ? read_clipboard_text(owner) : "";
    if (!text.empty())
        paste_lines(text);
    const bool has_picture = wants_picture && pic_paste_clipboard_picture(owner);
    if (text.empty() && !has_picture)
        ui_message(g_canvas.canvas,
                   wants_text ? txt::kein_text_in_der_zwischenablage : txt::kein_bild_in_der_zwischenablage,
                   txt::bild_text_einfuegen);
}
