#include "ui/angle_picker.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "strings_main.h"
#include "support/gdi.h"
#include "support/mouse.h"
#include "ui/controls/kits.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

static constexpr DialogLook look = {
    .position_key = "DrehwinkelDialog",
    .title = txt::drehen,
    .banner = txt::drehen,
    .help_page = "Die_Gradzahl_bestimmen.htm",
    .movie = "IM0702.SCM",
};

struct AngleChoice {
    int angle;
    bool quarter_turns_only;
    bool dragging = false;
};

int dial_angle(int right_px, int down_px, bool quarter_turns_only)
{
    const int step = quarter_turns_only ? 90 : 5;  // single degrees are typed
    const double degrees = std::atan2(-down_px, right_px) * 180 / std::numbers::pi;
    return (static_cast<int>(std::lround(degrees / step)) * step + 360) % 360;
}

// ---- Dial

static POINT on_circle(POINT centre, double radius, int angle)
{
    const double radians = angle * std::numbers::pi / 180;
    return {centre.x + std::lround(radius * std::cos(radians)), centre.y - std::lround(radius * std::sin(radians))};
}

static void draw_line(HDC dc, POINT from, POINT to)
{
    MoveToEx(dc, from.x, from.y, nullptr);
    LineTo(dc, to.x, to.y);
}

// A ring of marks, the handle on it, and in the middle a text as it will stand.
static void paint_dial(HDC dc, int side, int angle)
{
    const SavedDc saved(dc);
    const RECT all{0, 0, side, side};
    const POINT centre{side / 2, side / 2};
    const double radius = side * 0.42;
    FillRect(dc, &all, GetSysColorBrush(COLOR_BTNFACE));

    const UniquePen thin(CreatePen(PS_SOLID, side / 150 + 1, GetSysColor(COLOR_BTNSHADOW)));
    SelectObject(dc, thin.get());
    SelectObject(dc, GetSysColorBrush(COLOR_WINDOW));
    Ellipse(dc, centre.x - std::lround(radius), centre.y - std::lround(radius), centre.x + std::lround(radius),
            centre.y + std::lround(radius));
    for (int mark = 0; mark < 360; mark += 15)
        draw_line(dc, on_circle(centre, radius * (mark % 90 ? 0.93 : 0.86), mark), on_circle(centre, radius, mark));

    const UniqueFont font(CreateFontA(-side / 7, 0, angle * 10, angle * 10, FW_NORMAL, FALSE, FALSE, FALSE,
                                      ANSI_CHARSET, OUT_TT_PRECIS, CLIP_DEFAULT_PRECIS, PROOF_QUALITY, DEFAULT_PITCH,
                                      "Arial"));
    SelectObject(dc, font.get());
    SetBkMode(dc, TRANSPARENT);
    SetTextColor(dc, GetSysColor(COLOR_WINDOWTEXT));
    SIZE text;
    GetTextExtentPoint32A(dc, "Text", 4, &text);
    const POINT left_middle = on_circle(centre, text.cx / 2.0, angle + 180);
    const POINT corner = on_circle(left_middle, text.cy / 2.0, angle + 90);
    TextOutA(dc, corner.x, corner.y, "Text", 4);

    SelectObject(dc, GetStockObject(NULL_PEN));
    const UniqueBrush accent(CreateSolidBrush(GetSysColor(COLOR_HIGHLIGHT)));
    SelectObject(dc, accent.get());
    const POINT handle = on_circle(centre, radius, angle);
    const int size = side / 20;
    Ellipse(dc, handle.x - size, handle.y - size, handle.x + size, handle.y + size);
}

static void draw_dial(const DRAWITEMSTRUCT& item, int angle)
{
    constexpr int finer = 4;  // drawn larger, then reduced: smooth edges
    const int side = std::min(width_of(item.rcItem), height_of(item.rcItem));
    const MemoryDc picture(item.hDC, side * finer, side * finer);
    paint_dial(picture, side * finer, angle);
    SetStretchBltMode(item.hDC, HALFTONE);
    SetBrushOrgEx(item.hDC, 0, 0, nullptr);
    StretchBlt(item.hDC, 0, 0, side, side, picture, 0, 0, side * finer, side * finer, SRCCOPY);
}

// ---- Dialog

static void show_angle(HWND dialog, int angle)
{
    dialog_record<AngleChoice>(dialog).angle = angle;
    ui_repaint(dialog, id_dial);
}

static void set_angle(HWND dialog, int angle)
{
    if (angle != dialog_record<AngleChoice>(dialog).angle)
        SetDlgItemInt(dialog, id_picker_angle, angle, FALSE);  // its notice shows it on the dial
}

static void turn_dial(HWND dialog, LPARAM mouse)
{
    RECT dial;
    GetWindowRect(GetDlgItem(dialog, id_dial), &dial);
    POINT point = mouse_point(mouse);
    ClientToScreen(dialog, &point);
    AngleChoice& choice = dialog_record<AngleChoice>(dialog);
    if (!choice.dragging && !PtInRect(&dial, point))
        return;
    if (!choice.dragging)
        SetCapture(dialog);
    choice.dragging = true;
    const int side = std::min(width_of(dial), height_of(dial));
    set_angle(dialog,
              dial_angle(point.x - dial.left - side / 2, point.y - dial.top - side / 2, choice.quarter_turns_only));
}

static INT_PTR CALLBACK angle_dialog_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (auto done = dialog_look(dialog, look, message, wparam, lparam))
        return *done;

    switch (message) {
    case WM_INITDIALOG: {
        const AngleChoice& choice = dialog_record<AngleChoice>(dialog);
        ui_attach_number(dialog, id_picker_angle, -359, 359, choice.angle);
        ui_enable(dialog, id_picker_angle, !choice.quarter_turns_only);
        return TRUE;
    }
    case WM_DRAWITEM:
        draw_dial(*reinterpret_cast<const DRAWITEMSTRUCT*>(lparam), dialog_record<AngleChoice>(dialog).angle);
        return TRUE;
    case WM_LBUTTONDOWN:
        turn_dial(dialog, lparam);
        return TRUE;
    case WM_MOUSEMOVE:
        if (dialog_record<AngleChoice>(dialog).dragging)
            turn_dial(dialog, lparam);
        return TRUE;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
        if (std::exchange(dialog_record<AngleChoice>(dialog).dragging, false))
            ReleaseCapture();
        return TRUE;
    case WM_COMMAND: {
        const int id = LOWORD(wparam);
        if (id == id_picker_angle && HIWORD(wparam) == EN_CHANGE)
            show_angle(dialog, (ui_typed_number(dialog, id_picker_angle).value_or(0) % 360 + 360) % 360);
        else if (id >= id_first_quarter && id < id_first_quarter + 4)
            set_angle(dialog, 90 * (id - id_first_quarter));
        else if (id == IDOK && ui_read_number(dialog, id_picker_angle, -359, 359))
            EndDialog(dialog, IDOK);
        else if (id == IDCANCEL)
            EndDialog(dialog, IDCANCEL);
        return TRUE;
    }
    }
    return FALSE;
}

std::optional<int> PavrikBrowseDialog(HWND owner, int angle, bool quarter_turns_only)
{
    const int whole_turn = (angle % 360 + 360) % 360;
    AngleChoice choice{quarter_turns_only ? (whole_turn + 45) / 90 * 90 % 360 : whole_turn, quarter_turns_only};
    return run_dialog(owner, "DREHWINKEL", angle_dialog_proc, &choice) == IDOK ? std::optional(choice.angle)
                                                                               : std::nullopt;
}
