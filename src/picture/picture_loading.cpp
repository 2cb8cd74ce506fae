#include "picture/picture_loading.h"

#include <optional>
#include <utility>

#include "picture/picture_errors.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/paths.h"
#include "ui/long_work.h"
#include "ui/wait_cursor.h"

LoadedPicture pic_load_file(const std::string& path)
{
    const uint64_t started = clock_ms();
    std::optional<LongWork> work;  // only where it lasts: it takes the focus from windows
    int shown = 0;                 // the system reads a photo in thousands of small parts
    const auto before = std::exchange(picture_progress, [&](size_t done, size_t total) {
        constexpr uint64_t quiet_ms = 300, whole = 100;
        const int percent = static_cast<int>(done * whole / total);
        if (percent == shown || clock_ms() - started <= quiet_ms)
            return true;
        if (!work)
            work.emplace(GetActiveWindow(), fill_in(txt::lade_bild, {app_get_file_name(path)}));
        return work->go_on(shown = percent, whole);
    });
    LoadedPicture picture = load_picture_file(path);
    picture_progress = before;
    return picture;
}

Dib pic_load_file_dib(const std::string& path)
{
    const WaitCursor wait;
    LoadedPicture picture = pic_load_file(path);
    if (!picture && picture.error != PictureError::cancelled)
        pic_show_kit_error(GetActiveWindow(), picture.error, txt::hinweis,
                           ui_string(txt::fehler_beim_lesen_der_datei) + path);
    return std::move(picture.dib);
}
