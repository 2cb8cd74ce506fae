#pragma once
// A label of 100 x 60 mm lies open; a user answers.
#include <windows.h>
#include <commctrl.h>

#include <gtest/gtest.h>

#include "canvas/canvas_state.h"
#include "doc/document_operations.h"
#include "doc/undo.h"
#include "geometry/orientation.h"
#include "kits/imaging/picture_file.h"
#include "picture/shapes.h"
#include "program.h"
#include "ui.h"

class OpenLabel : public testing::Test {
protected:
    OpenLabel()
    {
        InitCommonControls();
        SheetFormat format;
        format.code = "xx";
        format.label_width = 100, format.label_height = 60;
        format.columns = format.rows = 2;
        g_open = {};
        g_canvas = {};
        g_open.document = doc_new_on_format(format, 1);
        geo_apply_label_size(g_open.document, g_open.view);
    }
    ~OpenLabel()
    {
        undo_clear_all();
        g_open = {};
    }

    static Elements& elements() { return g_open.document.elements(); }
    static ElementRecord& select(ElementRecord element)
    {
        elements().push_back(std::move(element));
        g_open.selection.push_back(static_cast<int>(elements().size()) - 1);
        return elements().back();
    }

    // A file with a picture in one colour
    std::string picture_file(const std::string& name, int width, int height, COLORREF color = RGB(255, 0, 0))
    {
        DibDraft draft(width, height, 24);
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                draft.set(x, y, rgb_value(color));
        save_picture_file(folder / name, draft.finish(), PictureKind::png, 24);
        return folder / name;
    }

    TestFolder folder;
    Answers user;
};

inline void click(HWND dialog, int control) { SendDlgItemMessageA(shown_page(dialog), control, BM_CLICK, 0, 0); }

inline void choose(HWND dialog, int combo, int row)
{
    HWND page = shown_page(dialog);
    SendDlgItemMessageA(page, combo, CB_SETCURSEL, row, 0);
    SendMessageA(page, WM_COMMAND, MAKEWPARAM(combo, CBN_SELCHANGE), reinterpret_cast<LPARAM>(GetDlgItem(page, combo)));
}
