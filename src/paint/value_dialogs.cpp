#include "paint/value_dialogs.h"

#include <algorithm>

#include "paint/sliders.h"
#include "picture/picture_preview.h"
#include "strings_main.h"
#include "ui/controls/paint_dialogs.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/list_rows.h"
#include "ui/wait_cursor.h"

struct ValueQuestion {
    Effect effect;
    int title, label;
    int lowest, highest, page, start;  // page: how far a click beside the slider's thumb moves it
    const char* help_page;
};
constexpr ValueQuestion questions[] = {
    {Effect::contrast, txt::grafik_kontrast_einstellen, txt::wert, -100, 100, 10, 0, "Kontrast.htm"},
    {Effect::brightness, txt::grafik_helligkeit_einstellen, txt::wert, -100, 100, 10, 0, "Helligkeit.htm"},
    {Effect::histogram_contrast, txt::histogrammkontrast, txt::wert, -100, 100, 10, 0, "Effekte.htm"},
    {Effect::sharpen, txt::schaerfentiefe, txt::wert, -100, 100, 30, 0, "Effekte.htm"},
    {Effect::saturation, txt::farbsaettigung, txt::wert, -100, 100, 10, 0, "Effekte.htm"},
    {Effect::hue, txt::farbton_aendern, txt::grad, -360, 360, 30, 0, "Effekte.htm"},
    {Effect::gamma, txt::gamma, txt::wert, 1, 499, 50, 100, "Effekte.htm"},
    {Effect::solarize, txt::solarisieren, txt::wert, 0, 255, 10, 0, "Solarize.htm"},
    {Effect::mosaic, txt::mosaik, txt::mosaik, 2, 64, 10, 2, "Effekte.htm"},
    {Effect::posterize, txt::poster, txt::poster, 2, 64, 10, 64, "Effekte.htm"},
    {Effect::oil_paint, txt::oelfarben, txt::oelfarben, 3, 11, 3, 3, "Effekte.htm"},
    {Effect::median, txt::verwischen_nach_mittelwert, txt::verwischen_nach_mittelwert, 3, 11, 3, 3, "Effekte.htm"},
    {Effect::average, txt::verwischen_nach_durchschnittswert, txt::verwischen_nach_durchschnittswert, 3, 11, 3, 3,
     "Effekte.htm"},
    {Effect::halftone, txt::streuraster, txt::grad, -360, 360, 30, 0, "Effekte.htm"},
    {Effect::shear, txt::schraegstellen, txt::grad, -45, 45, 10, 0, "Schrägstellen.htm"},
};
constexpr ValueQuestion zoom_question = {{}, txt::bild_zoomen, txt::wert, 1, 800, 100, 100, "Zoom.htm"};

struct ValueDialog {
    const ValueQuestion& question;
    int value;
    Dib picture = {}, mask = {};  // for the preview; none while zooming
    int fitting_percent = 0;
    std::optional<int> shown = {};  // the value that the preview shows
};

static void set_up(HWND dialog)
{
    const ValueDialog& record = dialog_record<ValueDialog>(dialog);
    const ValueQuestion& question = record.question;
    ui_set_text(dialog, id_group, question.label);
    ui_set_text(dialog, id_lowest, std::to_string(question.lowest));
    ui_set_text(dialog, id_zero, question.lowest < 0 ? "0" : "");
    ui_set_text(dialog, id_highest, std::to_string(question.highest));
    set_up_slider(dialog, id_slider, {question.lowest, question.highest, 1, question.page});
    ui_attach_number(dialog, id_value_number, question.lowest, question.highest, record.value);
    pic_show_preview(GetDlgItem(dialog, id_value_preview), record.picture);
}

static void show_effect(ValueDialog& record, HWND dialog, int value)
{
    if (!record.picture || record.shown == value)
        return;
    const WaitCursor wait;
    pic_show_preview(GetDlgItem(dialog, id_value_preview),
                     pic_apply_effect(record.picture, record.question.effect, value, record.mask));
    record.shown = value;
}

// Slider and preview follow what is typed.
static void number_changed(HWND dialog)
{
    ValueDialog& record = dialog_record<ValueDialog>(dialog);
    const auto number = ui_typed_number(dialog, id_value_number);
    if (!number || *number < record.question.lowest || *number > record.question.highest)
        return;
    set_slider(dialog, id_slider, *number);
    if (GetFocus() == GetDlgItem(dialog, id_value_number))
        show_effect(record, dialog, *number);
}

static void slider_moved(HWND dialog, bool is_dragged)
{
    const int value = slider_position(dialog, id_slider);
    SetDlgItemInt(dialog, id_value_number, value, TRUE);
    if (!is_dragged)
        show_effect(dialog_record<ValueDialog>(dialog), dialog, value);
}

static bool read_value(HWND dialog)
{
    ValueDialog& record = dialog_record<ValueDialog>(dialog);
    const auto value = ui_read_number(dialog, id_value_number, record.question.lowest, record.question.highest);
    record.value = value.value_or(record.value);
    return value.has_value();
}

static INT_PTR CALLBACK ValueDialogProc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    const ValueDialog& record = dialog_record<ValueDialog>(dialog);
    const DialogLook look = {.title = record.question.title, .help_page = record.question.help_page};
    if (const auto result = dialog_look(dialog, look, message, wparam, lparam))
        return *result;
    switch (message) {
    case WM_INITDIALOG:
        return set_up(dialog), TRUE;
    case WM_HSCROLL:
        return slider_moved(dialog, LOWORD(wparam) == TB_THUMBTRACK), TRUE;
    case WM_COMMAND:
        if (LOWORD(wparam) == id_value_number && HIWORD(wparam) == EN_CHANGE)
            number_changed(dialog);
        else if (LOWORD(wparam) == id_fit && record.fitting_percent >= record.question.lowest)
            SetDlgItemInt(dialog, id_value_number, std::min(record.fitting_percent, record.question.highest), TRUE);
        else if (LOWORD(wparam) == IDCANCEL || (LOWORD(wparam) == IDOK && read_value(dialog)))
            EndDialog(dialog, LOWORD(wparam));
        return TRUE;
    }
    return FALSE;
}

struct FilterDialog {
    Dib picture, mask;
    int filter = LB_ERR;
};

static void choose_filter(HWND dialog)
{
    FilterDialog& record = dialog_record<FilterDialog>(dialog);
    record.filter = ui_chosen_row(GetDlgItem(dialog, id_filters));
    const WaitCursor wait;
    pic_show_preview(GetDlgItem(dialog, id_value_preview),
                     pic_apply_effect(record.picture, Effect::filter, record.filter, record.mask));
}

constexpr DialogLook filter_look = {.title = txt::filter, .help_page = "Filter.htm"};

static void set_up_filter(HWND dialog)
{
    const std::string names = ui_string(txt::filter_der_grafikbearbeitung);  // one behind the other
    for (size_t name = 0; name < names.size(); name += strlen(&names[name]) + 1)
        ui_add_row(GetDlgItem(dialog, id_filters), &names[name]);
    pic_show_preview(GetDlgItem(dialog, id_value_preview), dialog_record<FilterDialog>(dialog).picture);
}

static void on_filter_command(HWND dialog, int control, int notice)
{
    if (control == id_filters && notice == LBN_SELCHANGE)
        choose_filter(dialog);
    else if (control == IDOK || control == IDCANCEL)
        EndDialog(dialog, control);
}

static std::optional<int> ask_filter(HWND owner, const Dib& picture, const Dib& mask)
{
    FilterDialog record = {picture, mask};
    const bool chosen = run_dialog(owner, "PICTURE_FILTER",
                                   dialog_procedure<filter_look, set_up_filter, on_filter_command>, &record) == IDOK;
    return chosen && record.filter != LB_ERR ? std::optional(record.filter) : std::nullopt;
}

std::optional<int> pic_ask_effect_value(HWND owner, Effect effect, const Dib& picture, const Dib& mask)
{
    if (effect == Effect::filter)
        return ask_filter(owner, picture, mask);
    const ValueQuestion& question = *std::ranges::find(questions, effect, &ValueQuestion::effect);
    ValueDialog record = {question, question.start, picture, mask};
    const bool chosen = run_dialog(owner, "PICTURE_VALUE", ValueDialogProc, &record) == IDOK;
    const bool changes = record.value || effect == Effect::solarize || effect == Effect::halftone;
    return chosen && changes ? std::optional(record.value) : std::nullopt;
}

std::optional<int> pic_ask_zoom(HWND owner, int percent, SIZE picture, SIZE window)
{
    ValueDialog record = {zoom_question, percent};
    if (picture.cx > 1 && picture.cy > 1)
        record.fitting_percent = std::min(window.cx * 100 / picture.cx, window.cy * 100 / picture.cy);
    if (run_dialog(owner, "PICTURE_ZOOM", ValueDialogProc, &record) != IDOK)
        return std::nullopt;
    return record.value;
}
