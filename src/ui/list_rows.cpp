#include "ui/list_rows.h"

#include <commctrl.h>

#include <algorithm>

#include "support/window_class.h"

struct ListMessages {
    UINT clear, add, chosen, choose, find, text_length, text, set_number, number;
};

static const ListMessages& messages_of(HWND list)
{
    static constexpr ListMessages list_box = {LB_RESETCONTENT, LB_ADDSTRING,       LB_GETCURSEL,
                                              LB_SETCURSEL,    LB_FINDSTRINGEXACT, LB_GETTEXTLEN,
                                              LB_GETTEXT,      LB_SETITEMDATA,     LB_GETITEMDATA};
    static constexpr ListMessages drop_down = {CB_RESETCONTENT, CB_ADDSTRING,       CB_GETCURSEL,
                                               CB_SETCURSEL,    CB_FINDSTRINGEXACT, CB_GETLBTEXTLEN,
                                               CB_GETLBTEXT,    CB_SETITEMDATA,     CB_GETITEMDATA};
    return is_of_class(list, "COMBOBOX") ? drop_down : list_box;
}

void ui_clear_rows(HWND list) { SendMessageA(list, messages_of(list).clear, 0, 0); }

int ui_add_row(HWND list, const std::string& text, int number)
{
    const ListMessages& messages = messages_of(list);
    const LRESULT row = SendMessageA(list, messages.add, 0, reinterpret_cast<LPARAM>(text.c_str()));
    if (number)
        SendMessageA(list, messages.set_number, row, number);
    return static_cast<int>(row);
}

std::string ui_row_text(HWND list, int row)
{
    const ListMessages& messages = messages_of(list);
    const LRESULT length = row < 0 ? 0 : SendMessageA(list, messages.text_length, row, 0);
    std::string text(std::max<LRESULT>(length, 0), '\0');
    if (length > 0)
        SendMessageA(list, messages.text, row, reinterpret_cast<LPARAM>(text.data()));
    return text;
}

int ui_chosen_row(HWND list) { return static_cast<int>(SendMessageA(list, messages_of(list).chosen, 0, 0)); }
std::string ui_chosen_text(HWND list) { return ui_row_text(list, ui_chosen_row(list)); }

std::optional<int> ui_chosen_number(HWND list)
{
    const int row = ui_chosen_row(list);
    return row < 0 ? std::nullopt
                   : std::optional(static_cast<int>(SendMessageA(list, messages_of(list).number, row, 0)));
}

void ui_choose_row(HWND list, int row) { SendMessageA(list, messages_of(list).choose, row, 0); }

bool ui_choose_text(HWND list, const std::string& text)
{
    const LRESULT row =
        SendMessageA(list, messages_of(list).find, static_cast<WPARAM>(-1), reinterpret_cast<LPARAM>(text.c_str()));
    ui_choose_row(list, static_cast<int>(row));
    return row >= 0;
}

std::vector<int> ui_selected_rows(HWND list)
{
    std::vector<int> rows;
    if (is_of_class(list, WC_LISTVIEWA)) {
        for (int row = -1; (row = ListView_GetNextItem(list, row, LVNI_SELECTED)) >= 0;)
            rows.push_back(row);
        return rows;
    }
    rows.resize(std::max<LRESULT>(SendMessageA(list, LB_GETSELCOUNT, 0, 0), 0));
    SendMessageA(list, LB_GETSELITEMS, rows.size(), reinterpret_cast<LPARAM>(rows.data()));
    return rows;
}
