#include "ui/date_picker.h"

#include <commctrl.h>

#include <algorithm>
#include <cstring>

#include "strings_main.h"
#include "support/clock.h"
#include "support/german.h"
#include "ui/controls/kits.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"

static constexpr DialogLook look = {
    .position_key = "DatumZeitDialog",
    .title = txt::datum_zeit_einfuegen,
    .banner = txt::datum_zeit_einfuegen,
    .help_page = "Datum_holen.htm",
    .movie = "IM040902.SCM",
};

std::vector<std::string> date_texts(const SYSTEMTIME& moment)
{
    const auto date = [&](const char* pattern) {
        char text[80] = "";
        GetDateFormatA(german, 0, &moment, pattern, text, sizeof text);
        return std::string(text);
    };
    char time[16] = "";
    GetTimeFormatA(german, 0, &moment, "HH':'mm", time, sizeof time);
    const std::string day = date("dd'.'MM'.'yyyy");
    return {day,
            date("dd'.'MM'.'yy"),
            date("d'. 'MMMM yyyy"),
            date("dddd', 'd'. 'MMMM yyyy"),
            date("MMMM yyyy"),
            date("MM'/'yyyy"),
            time,
            time + std::string(" Uhr"),
            day + " " + time,
            day + ", " + time + " Uhr"};
}

// Gives the place of the name in its list, from 1 on; 0 when the text has none.
static int replace_name(std::string& text, LCTYPE first, LCTYPE last, char sign)
{
    int found = 0;
    for (LCTYPE type = first; type <= last; ++type) {
        char name[32] = "";
        GetLocaleInfoA(german, type, name, sizeof name);
        if (const size_t place = text.find(name); place != std::string::npos) {
            text.replace(place, strlen(name), 1, sign);
            found = static_cast<int>(type - first) + 1;
        }
    }
    return found;
}

// What dates written in the same way have in common: one digit, day or month is like another.
static std::string pattern_of(std::string text)
{
    replace_name(text, LOCALE_SDAYNAME1, LOCALE_SDAYNAME7, 'D');
    replace_name(text, LOCALE_SMONTHNAME1, LOCALE_SMONTHNAME12, 'M');
    std::ranges::replace_if(
        text, [](char letter) { return letter >= '0' && letter <= '9'; }, '0');
    return text;
}

std::optional<int> date_way(const std::string& text)
{
    const std::string pattern = pattern_of(text);
    for (const WORD day : {1, 31}) {
        const std::vector<std::string> texts = date_texts({2026, 1, 0, day, 0, 0, 0, 0});
        for (size_t way = 0; way < texts.size(); ++way)
            if (pattern_of(texts[way]) == pattern && texts[way].find("26") != std::string::npos)
                return static_cast<int>(way);  // a time alone may be anything
    }
    return std::nullopt;
}

// Of a month its first day
static std::optional<SYSTEMTIME> day_of(std::string text)
{
    if (!date_way(text))
        return std::nullopt;
    std::vector<int> numbers;
    const int month = replace_name(text, LOCALE_SMONTHNAME1, LOCALE_SMONTHNAME12, ' ');
    for (size_t at = 0; (at = text.find_first_of("0123456789", at)) != std::string::npos;
         at = std::min(text.find_first_not_of("0123456789", at), text.size()))
        numbers.push_back(atoi(text.c_str() + at));
    if (month > 0)
        numbers.insert(numbers.end() - 1, month);
    if (numbers.size() == 2)
        numbers.insert(numbers.begin(), 1);
    SYSTEMTIME day = {};
    day.wDay = static_cast<WORD>(numbers[0]), day.wMonth = static_cast<WORD>(numbers[1]);
    day.wYear = static_cast<WORD>(numbers[2] < 100 ? numbers[2] + 2000 : numbers[2]);
    return day;
}

std::string_view date_at(std::string_view text, size_t place)
{
    constexpr size_t longest = 40;  // "Donnerstag, 30. September 2026"
    const auto is_in_word = [&](size_t at) { return at < text.size() && IsCharAlphaNumericA(text[at]); };
    for (size_t begin = place - std::min(place, longest); begin <= place; ++begin)
        for (size_t end = std::min(begin + longest, text.size()); end >= place && end > begin; --end)
            if (is_in_word(begin) && !is_in_word(begin - 1) && is_in_word(end - 1) && !is_in_word(end) &&
                date_way(std::string(text.substr(begin, end - begin))))
                return text.substr(begin, end - begin);
    return {};
}

static void show_texts(HWND dialog)
{
    SYSTEMTIME day{}, time{};
    SendDlgItemMessageA(dialog, id_day, MCM_GETCURSEL, 0, reinterpret_cast<LPARAM>(&day));
    SendDlgItemMessageA(dialog, id_time, DTM_GETSYSTEMTIME, 0, reinterpret_cast<LPARAM>(&time));
    day.wHour = time.wHour;
    day.wMinute = time.wMinute;
    day.wSecond = day.wMilliseconds = 0;

    HWND list = GetDlgItem(dialog, id_texts);
    const int chosen = ui_chosen_row(list);
    SendMessageA(list, WM_SETREDRAW, FALSE, 0);
    ui_list_rows(list, date_texts(day));
    ui_choose_row(list, std::max(chosen, 0));
    SendMessageA(list, WM_SETREDRAW, TRUE, 0);
    InvalidateRect(list, nullptr, TRUE);
}

static void set_up(HWND dialog)
{
    const auto& replaced = dialog_record<std::string>(dialog);
    const SYSTEMTIME now = local_time(), day = day_of(replaced).value_or(now);
    for (const SYSTEMTIME& shown : {now, day})  // it does not take a 31st of April
        SendDlgItemMessageA(dialog, id_day, MCM_SETCURSEL, 0, reinterpret_cast<LPARAM>(&shown));
    SendDlgItemMessageA(dialog, id_time, DTM_SETFORMATA, 0, reinterpret_cast<LPARAM>("HH':'mm"));
    SendDlgItemMessageA(dialog, id_time, DTM_SETSYSTEMTIME, GDT_VALID, reinterpret_cast<LPARAM>(&now));
    show_texts(dialog);
    ui_choose_row(GetDlgItem(dialog, id_texts), date_way(replaced).value_or(0));
}

static void on_command(HWND dialog, int control, int notice)
{
    if (control == IDOK || (control == id_texts && notice == LBN_DBLCLK)) {
        dialog_record<std::string>(dialog) = ui_chosen_text(GetDlgItem(dialog, id_texts));
        EndDialog(dialog, IDOK);
    } else if (control == IDCANCEL) {
        EndDialog(dialog, IDCANCEL);
    }
}

static bool on_notice(HWND dialog, NMHDR& notice)
{
    if (notice.code == MCN_SELCHANGE || notice.code == DTN_DATETIMECHANGE)
        show_texts(dialog);
    return false;
}

std::optional<std::string> QuelmidBrowseDialog(HWND owner, std::string text)
{
    const INITCOMMONCONTROLSEX classes{sizeof classes, ICC_DATE_CLASSES};
    InitCommonControlsEx(&classes);
    return run_dialog(owner, "DATUMZEIT", dialog_procedure<look, set_up, on_command, on_notice>, &text) == IDOK
               ? std::optional(text)
               : std::nullopt;
}
