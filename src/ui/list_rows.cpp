#include "ui/list_rows.h"

#include "support/text.h"

struct ListMessages {
    UINT clear, add, chosen, choose, find, text_length, text;
};

static const ListMessages& messages_of(HWND list)
{
    static constexpr ListMessages list_box = {LB_RESETCONTENT,    LB_ADDSTRING,  LB_GETCURSEL, LB_SETCURSEL,
                                              LB_FINDSTRINGEXACT, LB_GETTEXTLEN, LB_GETTEXT};
    static constexpr ListMessages drop_down = {CB_RESETCONTENT,    CB_ADDSTRING,    CB_GETCURSEL, CB_SETCURSEL,
                                               CB_FINDSTRINGEXACT, CB_GETLBTEXTLEN, CB_GETLBTEXT};
    char name[16];
    GetClassNameA(list, name, sizeof name);
    return equal_ignoring_case(name, "COMBOBOX") ? drop_down : list_box;
}

void ui_clear_rows(HWND list) { SendMessageA(list, messages_of(list).clear, 0, 0); }

void ui_add_row(HWND list, const std::string& text)
{
    SendMessageA(list, messages_of(list).add, 0, reinterpret_cast<LPARAM>(text.c_str()));
}

int ui_chosen_row(HWND list) { return static_cast<int>(SendMessageA(list, messages_of(list).chosen, 0, 0)); }

std::string ui_chosen_text(HWND list)
{
    const int row = ui_chosen_row(list);
    if (row < 0)
        return "";
    const ListMessages& messages = messages_of(list);
    std::string text(SendMessageA(list, messages.text_length, row, 0), '\0');
    SendMessageA(list, messages.text, row, reinterpret_cast<LPARAM>(text.data()));
    return text;
}

void ui_choose_row(HWND list, int row) { SendMessageA(list, messages_of(list).choose, row, 0); }

bool ui_choose_text(HWND list, const std::string& text)
{
    const LRESULT row =
        SendMessageA(list, messages_of(list).find, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(text.c_str()));
    ui_choose_row(list, static_cast<int>(row));
    return row >= 0;
}
