#include "barcode_dialogs/series_fields.h"

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <cstdlib>
#include <regex>
#include <string_view>

#include "barcode/check_characters.h"
#include "barcode/series_number.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/message.h"
#include "support/text.h"
#include "ui/controls/barcode.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/questions.h"

static constexpr int largest_word = INT16_MAX;

static std::optional<int64_t> whole_number(HWND dialog, int control)  // nothing for "1,5" and "2a"
{
    const std::string text = trimmed(ui_get_text(dialog, control));
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

static int64_t number_in(HWND dialog, int control) { return whole_number(dialog, control).value_or(0); }

bool ser_is_button_clicked() { return SendMessageA(GetFocus(), WM_GETDLGCODE, 0, 0) & DLGC_BUTTON; }

static void complain(HWND dialog, int control)
{
    MessageBeep(0);
    if (!ser_is_button_clicked())
        ui_focus(dialog, control);
}

void ser_show_fields(HWND dialog, const SeriesFields& fields)
{
    ui_set_text(dialog, id_first, fields.first);
    ui_set_text(dialog, id_step, std::to_string(fields.step));
    ui_set_text(dialog, id_count, std::to_string(fields.count));
    ser_on_field_left(dialog, id_first);
}

// The field may just have got the focus: then its text is marked, and stays so. What the user typed is still known as
// typed when it is right.
static void show_number(HWND dialog, int control, const std::string& number)
{
    if (ui_get_text(dialog, control) != number)
        ui_set_text(dialog, control, number);
    SendDlgItemMessageA(dialog, control, EM_SETSEL, 0, -1);
}

static void show_last(HWND dialog)
{
    const int64_t step = number_in(dialog, id_step), count = number_in(dialog, id_count);
    const std::string first = ui_get_text(dialog, id_first);
    const bool known = !first.empty() && step != 0 && count > 0;
    show_number(dialog, id_last, known ? ser_count_on(first, (count - 1) * step, false) : std::string());
}

static bool show_count(HWND dialog)  // false: no number of steps leads to the last number
{
    const auto last = whole_number(dialog, id_last);
    const int64_t first = number_in(dialog, id_first), step = number_in(dialog, id_step);
    if (ui_get_text(dialog, id_last).empty() || ui_get_text(dialog, id_first).empty())
        return true;
    if (!last || step == 0 || (*last - first) % step != 0)
        return false;
    const int64_t steps = (*last - first) / step;
    if (steps < 0)  // from 20 to 1 counts down
        show_number(dialog, id_step, std::to_string(-step));
    show_number(dialog, id_count, std::to_string(std::abs(steps) + 1));
    return true;
}

struct TypedNumber {
    std::string before, number, behind;
};

static TypedNumber last_number(const std::string& typed, size_t before = std::string::npos)
{
    static constexpr char digits[] = "0123456789";
    const size_t end = typed.find_last_of(digits, before) + 1;
    size_t begin = end ? typed.find_last_not_of(digits, end - 1) + 1 : 0;
    if (end - begin > longest_series_number)
        begin = end - longest_series_number;
    return {typed.substr(0, begin), typed.substr(begin, end - begin), typed.substr(end)};
}

// The last number counts, or the one before a year or before how many there are: 012/2027, 301/27, 1 von 12. Two digits
// are a year when it is about now, but a number in 2027/27, and where the series has the same before it: 5/1 to 5/27.
static TypedNumber take_apart(HWND dialog, int control)
{
    const std::string typed = ui_get_text(dialog, control);
    const TypedNumber last = last_number(typed);
    if (lower(ui_get_text(dialog, id_prefix)).ends_with(lower(last.before)))
        return last;
    const auto year = [now = local_time().wYear](int by) { return std::to_string(now + by).substr(2); };
    const std::regex number_before_another(
        "(^|[^0-9])(?!20[0-9][0-9][-/][0-9][0-9]$)[0-9]+"
        "(/20[0-9][0-9]$|[-/](20)?(" +
        year(-1) + "|" + year(0) + "|" + year(1) + ")$| von [0-9])");
    std::smatch found;
    return std::regex_search(typed, found, number_before_another) ? last_number(typed, found.position(2)) : last;
}

static std::string text_typed_in(HWND dialog, int control)
{
    return SendDlgItemMessageA(dialog, control, EM_GETMODIFY, 0, 0) ? ui_get_text(dialog, control) : std::string();
}

static constexpr std::string_view of_all = " von ";

void ser_take_texts_off(HWND dialog)
{
    if (!IsWindowEnabled(GetDlgItem(dialog, id_prefix)))
        return;
    const TypedNumber first = take_apart(dialog, id_first);
    if (!first.number.empty() && !(first.before + first.behind).empty()) {
        const std::string before = text_typed_in(dialog, id_prefix), behind = text_typed_in(dialog, id_series_suffix);
        if (!first.before.empty())
            ui_set_text(dialog, id_prefix, first.before.starts_with(before) ? first.before : before + first.before);
        if (!first.behind.empty())
            ui_set_text(dialog, id_series_suffix,
                        first.behind.ends_with(behind) ? first.behind : first.behind + behind);
        const LRESULT is_typed = SendDlgItemMessageA(dialog, id_first, EM_GETMODIFY, 0, 0);
        ui_set_text(dialog, id_first, first.number);
        SendDlgItemMessageA(dialog, id_first, EM_SETMODIFY, is_typed, 0);
        if (first.behind.starts_with(of_all)) {  // 1 von 12: up to the twelfth
            ui_set_text(dialog, id_last, std::to_string(std::atoi(first.behind.c_str() + of_all.size())));
            show_count(dialog);
        }
    }
    // From A-01 to D-24 is no single series.
    const TypedNumber last = take_apart(dialog, id_last);
    const bool has_same_texts = lower(ui_get_text(dialog, id_prefix)).ends_with(lower(last.before)) &&
                                lower(ui_get_text(dialog, id_series_suffix)).starts_with(lower(last.behind));
    if (!last.number.empty() && !whole_number(dialog, id_last) && has_same_texts)
        ui_set_text(dialog, id_last, last.number);
}

// 1 von 12 becomes 1 von 20 when there are more. When there are fewer, the others may come on the next sheet.
static void count_all_anew(HWND dialog)
{
    const std::string behind = ui_get_text(dialog, id_series_suffix);
    const bool is_new_count = !(text_typed_in(dialog, id_count) + text_typed_in(dialog, id_last)).empty();
    if (!behind.starts_with(of_all) || !is_new_count || !text_typed_in(dialog, id_series_suffix).empty())
        return;
    const size_t end = std::min(behind.find_first_not_of("0123456789", of_all.size()), behind.size());
    if (end > of_all.size() && number_in(dialog, id_last) > std::atoi(behind.c_str() + of_all.size()))
        ui_set_text(dialog, id_series_suffix, std::string(of_all) + ui_get_text(dialog, id_last) + behind.substr(end));
}

void ser_on_field_left(HWND dialog, int control)
{
    if (control != id_last)
        show_last(dialog);
    else if (!show_count(dialog))
        complain(dialog, whole_number(dialog, id_last) ? id_step : id_last);
}

// Of +0,25 only 25 counts, and of 1.500 only 500.
static bool counts_behind(HWND dialog, char sign)
{
    const std::string before = ui_get_text(dialog, id_prefix);
    return before.ends_with(sign) && before.size() > 1 && bc_is_digits(before.substr(before.size() - 2, 1));
}

static bool counts_thousands(HWND dialog, const std::string& first)
{
    return first.size() == 3 && counts_behind(dialog, '.');
}

// 3,10 is right behind shelf 3,9, but +0,100 is not behind +0,75, and 1.1000 is not behind 1.500.
static bool may_grow_longer(HWND dialog, const std::string& first, const std::string& last)
{
    const int question = counts_behind(dialog, ',')        ? txt::nummer_zaehlt_hinter_dem_komma
                         : counts_thousands(dialog, first) ? txt::nummer_zaehlt_hinter_dem_punkt
                                                           : 0;
    return first.size() == last.size() || !question ||
           ui_ask_yes_no(dialog, fill_in(question, {ui_get_text(dialog, id_prefix) + last}), txt::serien);
}

// The last number may be typed with letters, or one that no step reaches: then that before it is meant.
static std::string advice_for_last(HWND dialog)
{
    const std::string first = ui_get_text(dialog, id_first), typed = take_apart(dialog, id_last).number;
    const int64_t step = number_in(dialog, id_step);
    const int64_t steps = (std::atoll(typed.c_str()) - number_in(dialog, id_first)) / step;
    constexpr int64_t usual_steps = 9;
    return fill_in(txt::endwert_zum_beispiel,
                   {ser_count_on(first, step * (typed.empty() || steps == 0 ? usual_steps : steps), false)});
}

std::optional<SeriesFields> ser_read_fields(HWND dialog)
{
    // With the Enter key the field just typed in has not been left yet.
    const int typed_in = GetDlgCtrlID(GetFocus());
    const bool last_follows = typed_in == id_first || typed_in == id_step || typed_in == id_count;
    if (last_follows)
        show_last(dialog);
    const bool good_last = last_follows || show_count(dialog);

    const std::string first = ui_get_text(dialog, id_first);
    const int64_t step = number_in(dialog, id_step), count = number_in(dialog, id_count);
    int wrong = 0;
    if (!bc_is_digits(first) || number_in(dialog, id_first) == 0)
        wrong = id_first;
    else if (step == 0 || std::abs(step) > largest_word)
        wrong = id_step;
    else if (!good_last)
        wrong = id_last;
    else if (count <= 0 || count > largest_word)
        wrong = id_count;
    if (wrong) {
        const bool has_comma = ui_get_text(dialog, wrong).find(',') != std::string::npos ||
                               (wrong != id_count && counts_behind(dialog, ','));
        const bool has_point = ui_get_text(dialog, wrong).find('.') != std::string::npos ||
                               (wrong == id_first && counts_thousands(dialog, first));
        const bool has_letters = wrong == id_first && !first.empty() && !bc_is_digits(first);
        ui_error(dialog, has_comma          ? txt::nummern_sind_ganze_zahlen
                         : has_point        ? txt::nummern_zaehlen_ohne_punkt
                         : has_letters      ? txt::nummer_zaehlt_mit_ziffern
                         : wrong == id_last ? UiText(advice_for_last(dialog))
                                            : txt::tragen_sie_einen_gueltigen_wert_ein);
        ui_focus(dialog, wrong);
        return std::nullopt;
    }
    if (!may_grow_longer(dialog, first, ser_count_on(first, (count - 1) * step, false))) {
        ui_focus(dialog, id_first);
        return std::nullopt;
    }
    count_all_anew(dialog);
    return SeriesFields{first, static_cast<int>(step), static_cast<int>(count)};
}
