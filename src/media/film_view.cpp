#include "media/film_view.h"

#include <cmath>

#include "kits/imaging/dib_drawing.h"
#include "support/clock.h"
#include "support/gdi.h"
#include "support/mouse.h"
#include "support/paint_at_once.h"
#include "support/scrolling.h"
#include "support/window_class.h"

constexpr int scroll_steps = 10000, line_px = 10;

static SIZE room(const FilmView& view)
{
    RECT area;
    GetClientRect(view.window, &area);
    return {area.right, area.bottom};
}

static void repaint(const FilmView& view) { InvalidateRect(view.window, nullptr, FALSE); }

// ---- The strips

struct ShownTrack {
    const PictureTrack& track;
    size_t index;
    int top, height;
    std::vector<StripCell> cells;
};

static std::vector<ShownTrack> shown_tracks(const FilmView& view)
{
    std::vector<ShownTrack> tracks;
    int top = -view.scrolled_px;
    for (const PictureTrack& track : view.film.pictures) {
        const double ms_per_px = strip_ms_per_px(view.film.pictures[0]);
        const int height = strip_height(track);
        tracks.push_back(
            {track, tracks.size(), top, height, strip_cells(track, view.time_ms, ms_per_px, room(view).cx, top)});
        top += height;
    }
    return tracks;
}

static void draw_border(HDC dc, const RECT& picture, bool is_marked)
{
    constexpr int side_px = 2;
    constexpr SIZE hole = {6, 4};
    const COLORREF marked = GetSysColor(GetSysColor(COLOR_HIGHLIGHT) ? COLOR_HIGHLIGHT : COLOR_ACTIVECAPTION);
    const UniqueBrush film(CreateSolidBrush(is_marked ? marked : RGB(0, 0, 0)));
    RECT border = picture;
    InflateRect(&border, side_px, strip_border_px);
    FillRect(dc, &border, film.get());
    const int inwards = width_of(picture) / 5;
    for (const int x : {static_cast<int>(picture.left) + inwards, static_cast<int>(picture.right) - inwards - 6})
        for (const int y : {static_cast<int>(picture.top) - 10, static_cast<int>(picture.bottom) + 6}) {
            const RECT place = {x, y, x + hole.cx, y + hole.cy};
            FillRect(dc, &place, static_cast<HBRUSH>(GetStockObject(WHITE_BRUSH)));
        }
}

static void draw_strips(FilmView& view, HDC dc)
{
    FilmView::ShownPictures shown;
    for (const auto& [track, index, top, height, cells] : shown_tracks(view)) {
        if (top >= room(view).cy || top + height <= 0)
            continue;
        for (const auto& [sample, place] : cells) {
            const std::pair key(&track, sample);
            const auto known = view.shown.find(key);
            const Dib picture = known == view.shown.end() ? track.picture_at(sample) : known->second;
            shown[key] = picture;
            draw_border(dc, place, view.marked[index].has(sample));
            if (!picture || !draw_dib_stretched(dc, picture, place))
                FillRect(dc, &place, static_cast<HBRUSH>(GetStockObject(DKGRAY_BRUSH)));
        }
    }
    view.shown = std::move(shown);
}

static void paint(FilmView& view)
{
    const PaintAtOnce dc(view.window);
    FillRect(dc, &dc.area(), static_cast<HBRUSH>(GetStockObject(LTGRAY_BRUSH)));
    draw_strips(view, dc);
}

// ---- Scrolling

static void set_bar(const FilmView& view, int bar, int last, int position, int page = 0)
{
    SCROLLINFO info = {sizeof info, SIF_RANGE | SIF_PAGE | SIF_POS, 0, last, static_cast<UINT>(page), position, 0};
    SetScrollInfo(view.window, bar, &info, TRUE);
}

static void show_bars(const FilmView& view)
{
    int height = 0;
    for (const PictureTrack& track : view.film.pictures)
        height += strip_height(track);
    set_bar(view, SB_VERT, height - 1, view.scrolled_px, room(view).cy);
    const int64_t start = view.film ? view.film.start_ms() : 0, last = view.film ? view.film.last_ms() : 0;
    const int position = last > start ? static_cast<int>((view.time_ms - start) * scroll_steps / (last - start)) : 0;
    set_bar(view, SB_HORZ, scroll_steps, position);
}

static void scroll_down(FilmView& view, int action)
{
    view.scrolled_px = scrolled_position(view.window, SB_VERT, action, line_px);
    show_bars(view);
    view.scrolled_px = GetScrollPos(view.window, SB_VERT);  // the system keeps it within the range
    repaint(view);
}

void vid_show_time(FilmView& view, int64_t time_ms)
{
    if (!view.film)
        return;
    view.time_ms = std::clamp(time_ms, view.film.start_ms(), view.film.last_ms());
    show_bars(view);
    repaint(view);
}

static double step_ms(const Film& film)
{
    return film.pictures.empty() ? film.sound->sample_ms() : film.pictures[0].sample_ms();
}

static void scroll_time(FilmView& view, int action)
{
    if (!view.film)
        return;
    const int64_t start = view.film.start_ms(), span = view.film.last_ms() - start;
    const int64_t line = std::max<int64_t>(std::llround(step_ms(view.film)), 1);
    SCROLLINFO thumb = {sizeof thumb, SIF_TRACKPOS, 0, 0, 0, 0, 0};
    switch (action) {
    case SB_LINELEFT:
        return vid_show_time(view, view.time_ms - line);
    case SB_LINERIGHT:
        return vid_show_time(view, view.time_ms + line);
    case SB_PAGELEFT:
        return vid_show_time(view, view.time_ms - span / 10);
    case SB_PAGERIGHT:
        return vid_show_time(view, view.time_ms + span / 10);
    case SB_LEFT:
        return vid_show_time(view, start);
    case SB_RIGHT:
        return vid_show_time(view, start + span);
    case SB_THUMBTRACK:
    case SB_THUMBPOSITION:
        GetScrollInfo(view.window, SB_HORZ, &thumb);
        return vid_show_time(view, start + thumb.nTrackPos * span / scroll_steps);
    }
}

static void on_key(FilmView& view, int key)
{
    static constexpr struct {
        int key, action;
    } keys[] = {{VK_LEFT, SB_LINELEFT},  {VK_RIGHT, SB_LINERIGHT}, {VK_PRIOR, SB_PAGELEFT},
                {VK_NEXT, SB_PAGERIGHT}, {VK_HOME, SB_LEFT},       {VK_END, SB_RIGHT}};
    for (const auto& [known, action] : keys)
        if (key == known)
            return scroll_time(view, action);
    if (key == VK_UP || key == VK_DOWN)
        scroll_down(view, key == VK_UP ? SB_LINEUP : SB_LINEDOWN);
}

// ---- Marking

static void drop_marks(FilmView& view)
{
    view.marked.assign(view.film.pictures.size(), {});
    repaint(view);
}

// A click on a picture marks it, one on the border above it the whole track. Shift adds to what is marked, Ctrl marks
// the same time in all tracks.
static void mark_at(FilmView& view, POINT mouse, bool adds, bool in_all)
{
    const std::vector<MarkedSamples> before = view.marked;
    drop_marks(view);
    for (const auto& [track, index, top, height, cells] : shown_tracks(view)) {
        if (mouse.y < top || mouse.y >= top + height)
            continue;
        const auto hit = std::ranges::find_if(
            cells, [&](const StripCell& cell) { return mouse.x >= cell.picture.left && mouse.x < cell.picture.right; });
        if (hit == cells.end())
            break;
        const bool is_border = mouse.y < hit->picture.top && mouse.y >= hit->picture.top - strip_border_px;
        const MarkedSamples marked =
            is_border ? MarkedSamples{track.start, track.length} : MarkedSamples{hit->sample, 1};
        for (size_t i = 0; i < view.film.pictures.size(); ++i) {
            const PictureTrack& other = view.film.pictures[i];
            if (i == index || in_all)
                view.marked[i] = strip_mark(other, i == index ? marked : strip_same_time(track, marked, other),
                                            adds ? before[i] : MarkedSamples());
            else if (adds)
                view.marked[i] = before[i];
        }
        return;
    }
    if (adds)
        view.marked = before;
}

Dib vid_marked_picture(const FilmView& view)
{
    for (size_t i = 0; i < view.marked.size(); ++i)
        if (view.marked[i].count)
            return view.film.pictures[i].picture_at(view.marked[i].first);
    return {};
}

// ---- Playing

constexpr UINT_PTR play_timer = 1;

void vid_stop(FilmView& view)
{
    KillTimer(view.window, play_timer);
    view.sound.stop();
    view.playing.reset();
}

void vid_play(FilmView& view)
{
    constexpr int tick_ms = 20;
    if (view.playing)
        return vid_stop(view);
    if (!view.film)
        return;
    if (view.time_ms >= view.film.last_ms())
        vid_show_time(view, view.film.start_ms());
    if (view.film.sound)
        view.sound.play(view.window, *view.film.sound, view.time_ms);
    view.playing = {clock_ms(), view.time_ms};
    SetTimer(view.window, play_timer, tick_ms, nullptr);
}

// The sound sets the time, else the clock.
static void go_on_playing(FilmView& view)
{
    if (!view.playing)
        return;
    const int64_t by_clock = view.playing->from_ms + static_cast<int64_t>(clock_ms() - view.playing->started_ms);
    const int64_t time = view.sound.time_ms().value_or(by_clock);
    vid_show_time(view, time);
    UpdateWindow(view.window);
    if (time >= view.film.last_ms())
        vid_stop(view);
}

void vid_show_film(FilmView& view, Film film)
{
    vid_stop(view);
    view.shown.clear();
    view.film = std::move(film);
    view.scrolled_px = 0;
    view.time_ms = view.film ? view.film.start_ms() : 0;
    drop_marks(view);
    show_bars(view);
}

// ---- The window

static LRESULT CALLBACK CaptureAviChildProc(HWND window, UINT message, WPARAM wparam, LPARAM lparam)
{
    auto* view = reinterpret_cast<FilmView*>(GetWindowLongPtrA(window, GWLP_USERDATA));
    if (!view)
        return DefWindowProcA(window, message, wparam, lparam);
    switch (message) {
    case WM_PAINT:
        return paint(*view), 0;
    case WM_ERASEBKGND:
        return TRUE;
    case WM_TIMER:
        return go_on_playing(*view), 0;
    case MM_WOM_DONE:
        return view->sound.buffer_done(), 0;
    case WM_HSCROLL:
        return scroll_time(*view, LOWORD(wparam)), 0;
    case WM_VSCROLL:
        return scroll_down(*view, LOWORD(wparam)), 0;
    case WM_GETDLGCODE:
        return DLGC_WANTARROWS;
    case WM_KEYDOWN:
        return on_key(*view, static_cast<int>(wparam)), 0;
    case WM_LBUTTONDOWN:
        SetFocus(window);
        mark_at(*view, mouse_point(lparam), wparam & MK_SHIFT, wparam & MK_CONTROL);
        return 0;
    case WM_RBUTTONDOWN:
        return drop_marks(*view), 0;
    case WM_DESTROY:
        vid_stop(*view);
        return 0;
    }
    return DefWindowProcA(window, message, wparam, lparam);
}

void vid_create_film_view(HWND parent, const RECT& place, FilmView& view)
{
    constexpr WindowClass viewer = {.name = "CaptureAVI:Child", .procedure = CaptureAviChildProc};
    register_window_class(viewer);
    view.window = CreateWindowExA(0, viewer.name, nullptr,
                                  WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP | WS_HSCROLL | WS_VSCROLL, place.left,
                                  place.top, width_of(place), height_of(place), parent, nullptr, nullptr, nullptr);
    SetWindowLongPtrA(view.window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(&view));
    show_bars(view);
}
