#include "barcode/series_fields.h"

#include <cstdint>
#include <cstdlib>

#include "barcode/check_characters.h"
#include "ui/dialog_parts.h"

static constexpr int id_first = 100, id_step = 101, id_count = 102, id_last = 103;
static constexpr int largest_word = INT16_MAX;

static int64_t number_in(HWND dialog, int control)
{
    return std::strtoll(ui_get_text(dialog, control).c_str(), nullptr, 10);
}

static void complain(HWND dialog, int control)
{
    MessageBeep(0);
    ui_focus(dialog, control);
}

void ser_show_fields(HWND dialog, const SeriesFields& fields)
{
    ui_set_text(dialog, id_first, fields.first);
    ui_set_text(dialog, id_step, std::to_string(fields.step));
    ui_set_text(dialog, id_count, std::to_string(fields.count));
    ser_on_field_left(dialog, id_first);
}

static void show_last(HWND dialog)
{
    const int64_t first = number_in(dialog, id_first), step = number_in(dialog, id_step);
    const int64_t count = number_in(dialog, id_count);
    const bool known = !ui_get_text(dialog, id_first).empty() && step != 0 && count > 0;
    ui_set_text(dialog, id_last, known ? std::to_string(first + (count - 1) * step) : std::string());
}

static void show_count(HWND dialog)
{
    const int64_t first = number_in(dialog, id_first), last = number_in(dialog, id_last);
    const int64_t step = number_in(dialog, id_step);
    if (ui_get_text(dialog, id_last).empty() || ui_get_text(dialog, id_first).empty())
        return;
    if (step == 0 || (last - first) % step != 0 || (last - first) / step < 0)
        return complain(dialog, id_step);
    ui_set_text(dialog, id_count, std::to_string((last - first) / step + 1));
}

void ser_on_field_left(HWND dialog, int control)
{
    if (control == id_last)
        show_count(dialog);
    else
        show_last(dialog);
}

std::optional<SeriesFields> ser_read_fields(HWND dialog)
{
    const std::string first = ui_get_text(dialog, id_first);
    const int64_t step = number_in(dialog, id_step), count = number_in(dialog, id_count);
    const bool good_step = step != 0 && std::abs(step) <= largest_word;
    const bool good_count = count > 0 && count <= largest_word;
    if (!bc_is_digits(first) || number_in(dialog, id_first) == 0)
        complain(dialog, id_first);
    else if (!good_step)
        complain(dialog, id_step);
    else if (!good_count)
        complain(dialog, id_count);
    else
        return SeriesFields{first, static_cast<int>(step), static_cast<int>(count)};
    return std::nullopt;
}
