#pragma once
#include <windows.h>

#include "canvas/canvas_state.h"
#include "canvas/mouse.h"
#include "canvas/work_windows.h"
#include "doc/undo.h"
#include "geometry/element_box.h"
#include "geometry/orientation.h"
#include "program.h"
#include "text/new_text.h"
#include "ui/main_window.h"

// The real windows of the work surface with a label of 100 x 60 mm, and a user with a mouse. Messages go straight to
// the windows, so that no pointer is needed.
class WorkSurface {
public:
    explicit WorkSurface(int orientation = 0, double zoom = 1)
    {
        static const bool registered = [] {
            canvas_register_classes();
            return true;
        }();
        (void)registered;
        g_open = {};
        g_canvas = {};
        Document& document = g_open.document;
        document.format.label_width = 100, document.format.label_height = 60;
        document.format.columns = 2, document.format.rows = 2;
        document.labels.resize(4);
        document.orientation = g_open.view.orientation = orientation;
        g_open.view.zoom = zoom;
        text_take_default_look("", 1);
        frame_ = CreateWindowExA(0, "STATIC", "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 900, 700, nullptr, nullptr,
                                 nullptr, nullptr);
        canvas_create_windows(frame_);
        canvas_frame_resized(880, 660);
    }
    ~WorkSurface()
    {
        DestroyWindow(frame_);
        undo_clear_all();
        g_canvas = {};
        g_open = {};
    }
    WorkSurface(const WorkSurface&) = delete;
    WorkSurface& operator=(const WorkSurface&) = delete;

    Elements& elements() { return g_open.document.elements(); }
    // Where it is seen, whatever way the work area is turned
    ElementRecord& add(ElementRecord element)
    {
        geo_place_rotated(g_open.scene(), element);
        return elements().emplace_back(std::move(element));
    }
    RECT box(int element) { return geo_get_element_view_box(g_open.scene(), elements()[element]); }
    POINT middle(int element)
    {
        const RECT place = box(element);
        return {(place.left + place.right) / 2, (place.top + place.bottom) / 2};
    }

    void press(POINT at) { send(WM_LBUTTONDOWN, at, MK_LBUTTON); }
    void move(POINT to) { send(WM_MOUSEMOVE, to, MK_LBUTTON); }
    void release(POINT at) { send(WM_LBUTTONUP, at, 0); }
    void click(POINT at)
    {
        send(WM_MOUSEMOVE, at, 0);
        press(at);
        release(at);
    }
    void right_click(POINT at)
    {
        send(WM_MOUSEMOVE, at, 0);
        send(WM_RBUTTONDOWN, at, MK_RBUTTON);
        send(WM_RBUTTONUP, at, 0);
    }
    void drag(POINT from, POINT to)
    {
        send(WM_MOUSEMOVE, from, 0);
        press(from);
        move({(from.x + to.x) / 2, (from.y + to.y) / 2});
        move(to);
        release(to);
    }
    void hold(POINT at)  // slowly enough to be meant
    {
        send(WM_MOUSEMOVE, at, 0);
        press(at);
        Sleep(320);
    }

    void send(UINT message, POINT at, WPARAM buttons)
    {
        SendMessageA(g_canvas.canvas, message, buttons, MAKELPARAM(at.x, at.y));
    }

private:
    TestFolder folder_;
    HWND frame_;
};
