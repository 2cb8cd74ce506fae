#include <algorithm>

#include "barcode/series.h"
#include "canvas/label_change.h"
#include "geometry/next_element.h"
#include "geometry/resizing.h"
#include "picture/color_fields.h"
#include "picture/color_sheet.h"
#include "picture_dialogs/gradient_fields.h"
#include "support/measure.h"
#include "support/settings.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "text_dialogs/text_pages.h"
#include "text_dialogs/text_sheet.h"
#include "ui/command_numbers.h"
#include "ui/controls/text.h"
#include "ui/controls/ui.h"
#include "ui/list_rows.h"
#include "ui/main_window.h"

// Buttons that run the commands of the menu "Ausrichten"
constexpr int alignment_commands[] = {command_align_top,         command_align_bottom,        command_align_left,
                                      command_align_right,       command_centre_down,         command_centre_across,
                                      command_centre_block_down, command_centre_block_across, command_spacing_between};

constexpr auto controls = std::to_array<DialogControl>({{id_color_button, 0, "BT_PALETTE"},
                                                        {id_to_button, 0, "BT_PALETTE"},
                                                        {id_font_back_color_button, 0, "BT_PALETTE"},
                                                        {id_first_alignment, 680, "BT_FUP"},
                                                        {id_align_bottom, 690, "BT_FDOWN"},
                                                        {id_align_left, 660, "BT_FLEFT"},
                                                        {id_align_right, 670, "BT_FRIGHT"},
                                                        {id_align_middle_down, 730, "BT_FUD"},
                                                        {id_align_middle_across, 720, "BT_FLR"},
                                                        {id_align_block_down, 750, "BT_FBUD"},
                                                        {id_align_block_across, 740, "BT_FBLR"},
                                                        {id_font_spacing, 269, "BT_ABS"},
                                                        {id_font_next, txt::hiermit_wechseln_sie_zum_naechsten}});
static constexpr DialogLook look = {
    .position_key = text_sheet_position,
    .title = txt::schriftart_waehlen,
    .banner = txt::schriftart_427,
    .help_page = "Text_Schriftart_ändern.htm",
    .movie = "IM0604.SCM",
    .controls = controls,
};

static void list_faces(HWND page) { ui_list_rows(GetDlgItem(page, id_face), text_listed_fonts()); }

static void list_sizes(HWND page)
{
    for (int points = smallest_points; points <= text_largest_points(); ++points)
        ui_add_row(GetDlgItem(page, id_font_size), std::to_string(points));
}

static void show_choice(HWND page, int box, const std::string& text)
{
    if (!ui_choose_text(GetDlgItem(page, box), text))
        ui_set_text(page, box, text);
}

// Which colour a swatch shows depends on the gradient's button.
static bool is_exchanged(const ElementRecord& text, int button)
{
    return runs_other_way(button) && text.has_style(style_gradient);
}
static ColorField text_color(const ElementRecord& text, int button)
{
    return gradient_from(is_exchanged(text, button));
}
static ColorField to_color(const ElementRecord& text, int button) { return gradient_to(is_exchanged(text, button)); }
static ColorField back_color(const ElementRecord&, int) { return ground_color_field; }

static bool allows_gradient(const ElementRecord& text)
{
    return text.has_trait(trait_gradient) && text.arc_amount == 0;
}

static bool allows_outline(const ElementRecord& text)
{
    const bool is_box = text.is_edit_box() || text.kind == ElementKind::text_box;
    return !is_box && text.arc_amount == 0;
}

static void show_colors(HWND page)
{
    const auto style = [](int flag) { return [flag](const ElementRecord& text) { return text.has_style(flag); }; };
    const int button = dialog_record<TextSheet>(page).direction_button;
    const auto color = text_common([=](const ElementRecord& text) { return text.*text_color(text, button); });
    const auto to = text_common([=](const ElementRecord& text) { return text.*to_color(text, button); });
    const auto direction = text_common([](const ElementRecord& text) { return int{text.gradient_dir}; });
    const auto is_opaque = text_common([](const ElementRecord& text) { return text.has_state(state_opaque_text); });
    const bool has_gradient = text_common(style(style_gradient)).value_or(true);
    const bool has_outline = text_common(style(style_outline)).value_or(false);

    color_show_swatch(page, id_font_color, color);
    color_show_swatch(page, id_font_back_color,
                      text_common([](const ElementRecord& text) { return text.ground_color(); }));
    text_show_check(page, id_gradient, style(style_gradient));
    text_show_check(page, id_font_transparent, style(style_transparent));
    text_show_check(page, id_outline, style(style_outline));
    ui_enable(page, id_gradient, text_common(allows_gradient).value_or(false) && !has_outline);
    const auto is_shape = text_common([](const ElementRecord& text) { return text.kind == ElementKind::text_shape; });
    ui_enable(page, id_font_transparent, is_shape.value_or(false) || (has_gradient && !has_outline));
    ui_enable(page, id_outline, text_common(allows_outline).value_or(false));
    gradient_show_fields(page, has_gradient && !has_outline, {color, to, direction, button});

    ui_set_checked(page, id_no_background, !is_opaque.value_or(false));
    ui_enable(page, id_no_background, !has_gradient);
    for (const int control : {int{id_font_back_color}, int{id_font_back_color_button}})
        ui_show(page, control, is_opaque.value_or(false) && !has_gradient);
}

static std::string common_face()
{
    return text_common([](const ElementRecord& text) { return text.face_name; }).value_or("");
}

static std::string common_points()
{
    const auto height = text_common([](const ElementRecord& text) { return text.letter_height(); });
    return height ? text_font_size(*height) : "";
}

static void show_font(HWND page)
{
    show_choice(page, id_face, common_face());
    show_choice(page, id_font_size, common_points());
}

// Half a name, or a size that is none, was not taken: the user is led back to it.
static bool has_taken_all(HWND page)
{
    const std::string typed_face = ui_get_text(page, id_face);
    const bool face = equal_ignoring_case(typed_face, common_face());
    const auto points = typed_decimal(ui_get_text(page, id_font_size));  // there are halves: 7,3 counts as 7
    if (face && (points ? text_font_size(text_font_height(*points)) : "") == common_points())
        return true;
    if (face || typed_face.empty() || text_font_exists(typed_face))
        MessageBeep(0);
    else
        text_tell_missing_font(page, typed_face);
    const int wrong = face ? id_font_size : id_face;
    if (!IsChild(GetDlgItem(page, wrong), GetFocus()))  // else what was typed stays to be mended
        ui_focus(page, wrong);
    return false;
}

static void text_load_font_page(HWND page)
{
    bool& loading = dialog_record<TextSheet>(page).loading;
    loading = true;
    show_font(page);
    text_show_check(page, id_bold, [](const ElementRecord& text) { return text.font_weight() > FW_NORMAL; });
    text_show_check(page, id_italic, [](const ElementRecord& text) { return text.is_italic(); });
    text_show_check(page, id_underlined, [](const ElementRecord& text) { return text.is_underlined(); });
    text_show_check(page, id_struck_out, [](const ElementRecord& text) { return text.is_struck_out(); });
    ui_set_checked(page, id_truetype_only, text_lists_only_truetype());

    const bool has_shape = std::ranges::any_of(
        text_targets(), [](const ElementRecord& text) { return text.kind == ElementKind::text_shape; });
    const bool has_outline =
        text_common([](const ElementRecord& text) { return text.has_style(style_outline); }) == true;
    for (const int control : {int{id_size_label}, int{id_font_size}})
        ui_enable(page, control, !has_shape);
    for (const int control : {int{id_underlined}, int{id_struck_out}})
        ui_enable(page, control, !has_shape && !has_outline);
    const int selected = static_cast<int>(g_open.selection.size());
    for (int button = id_first_alignment; button <= id_font_spacing; ++button)
        ui_enable(page, button, selected > (button < id_align_middle_down || button == id_font_spacing ? 1 : 0));
    text_enable_next(page, id_font_next);
    show_colors(page);
    loading = false;
}

static void change(HWND page, const TextChange& change)
{
    text_change_targets(page, change);
    text_load_font_page(page);  // also after a refusal: the page shows what is
}

static std::string chosen(HWND page, int box, int notice)
{
    const std::string row = notice == CBN_SELCHANGE ? ui_chosen_text(GetDlgItem(page, box)) : "";
    return row.empty() ? ui_get_text(page, box) : row;
}

static void text_on_face_change(HWND page, int notice)
{
    const std::string face = chosen(page, id_face, notice);
    const auto charset = text_find_font(face);
    if (!charset)  // not typed to its end yet
        return;
    text_change_targets(page, [&](ElementRecord& text) { text.set_face(face, *charset); });
}

static void text_on_size_change(HWND page, int notice)
{
    const double points = typed_decimal(chosen(page, id_font_size, notice)).value_or(0);
    if (points < smallest_points || points > text_largest_points()) {
        if (points > text_largest_points())
            MessageBeep(0);
        return;
    }
    if (notice == CBN_SELCHANGE)
        dialog_record<TextSheet>(page).before_typing.reset();
    const bool done = text_change_by_typing(page, [points](ElementRecord& text) {
        text.set_letter_height(text_font_height(points));
        geo_fit_edit_box_to_font(g_open.scene(), text);
    });
    if (!done)
        text_load_font_page(page);
}

static void change_style(HWND page, int control)
{
    const bool on = !ui_is_checked(page, control);  // what some have, all get
    const int button = dialog_record<TextSheet>(page).direction_button;
    change(page, [=](ElementRecord& text) {
        const bool was_exchanged = is_exchanged(text, button);
        switch (control) {
        case id_bold:
            text.set_font_weight(on ? FW_BOLD : FW_NORMAL);
            break;
        case id_italic:
            text.set_italic(on);
            break;
        case id_underlined:
            text.set_underlined(on);
            break;
        case id_struck_out:
            text.set_struck_out(on);
            break;
        case id_outline:
            text.set_style(style_outline, on);
            break;
        case id_gradient:
            text.set_style(style_gradient, on);
            if (text.kind != ElementKind::text_shape)  // what shone through between its letters still does
                text.set_style(style_transparent, on && !text.has_state(state_opaque_text));
            if (on)
                text.set_state(state_opaque_text, false);
            break;
        case id_font_transparent:
            text.set_style(style_transparent, on);
            break;
        case id_no_background:
            text.set_state(state_opaque_text, !on);
            break;
        }
        if (is_exchanged(text, button) != was_exchanged)
            std::swap(text.color, text.gradient_color);
        if (control == id_gradient && on)
            text.*to_color(text, button) =
                gradient_other_end(text.*text_color(text, button), text.*to_color(text, button));
    });
}

static void change_color(HWND page, ColorField (*color)(const ElementRecord&, int button))
{
    const int button = dialog_record<TextSheet>(page).direction_button;
    const auto before = text_common([=](const ElementRecord& text) { return text.*color(text, button); });
    const auto take = [=](COLORREF chosen) {
        text_change_targets(page, [=](ElementRecord& text) {
            text.*color(text, button) = chosen;
            if (color == text_color)
                text.char_colors.reset(), text.set_state(state_char_colors, false);
        });
    };
    LabelChange change;
    if (color_show_color_sheet(GetAncestor(page, GA_ROOT), before, take))
        change.keep();
}

static void change_direction(HWND page, int button)
{
    int& before = dialog_record<TextSheet>(page).direction_button;
    const bool turns_round = runs_other_way(button) != runs_other_way(before);
    before = button;
    change(page, [=](ElementRecord& text) {
        text.gradient_dir = gradient_direction(button);
        if (turns_round && text.has_style(style_gradient))
            std::swap(text.color, text.gradient_color);
    });
}

static void set_up(HWND page)
{
    dialog_record<TextSheet>(page).loading = true;
    list_faces(page);
    list_sizes(page);
    SendDlgItemMessageA(page, id_font_size, CB_LIMITTEXT, 5, 0);
    text_load_font_page(page);
}

static void on_command(HWND page, int control, int notice)
{
    if (control == id_face || control == id_font_size) {
        if (!dialog_record<TextSheet>(page).loading && (notice == CBN_SELCHANGE || notice == CBN_EDITCHANGE))
            control == id_face ? text_on_face_change(page, notice) : text_on_size_change(page, notice);
        if (notice == CBN_KILLFOCUS)
            dialog_record<TextSheet>(page).before_typing.reset();
        if (notice == CBN_KILLFOCUS && GetFocus() != GetDlgItem(page, IDOK))  // what was not taken does not stay
            show_font(page);
        return;
    }
    if (notice != BN_CLICKED)
        return;
    if (control >= id_first_alignment && control <= id_font_spacing)
        return ui_run_command(alignment_commands[control - id_first_alignment]);
    if (control >= id_first_direction && control < id_first_direction + direction_count)
        return change_direction(page, control - id_first_direction);
    switch (control) {
    case id_bold:
    case id_italic:
    case id_underlined:
    case id_struck_out:
    case id_outline:
    case id_gradient:
    case id_font_transparent:
    case id_no_background:
        return change_style(page, control);
    case id_truetype_only:
        ini_write("TRUETYPEFONTS", "ONLY", text_lists_only_truetype() ? 0 : 1);
        list_faces(page);
        return text_load_font_page(page);
    case id_color_button:
        change_color(page, text_color);
        return text_load_font_page(page);
    case id_to_button:
        change_color(page, to_color);
        return text_load_font_page(page);
    case id_font_back_color_button:
        change_color(page, back_color);
        return text_load_font_page(page);
    case id_font_next:
        dialog_record<TextSheet>(page).direction_button = 0;
        text_select_next(geo_next_text_like_element);
        return text_load_font_page(page);
    case IDOK:
    case IDCANCEL:
        if (!(GetWindowLongA(page, GWL_STYLE) & WS_CHILD) && (control == IDCANCEL || has_taken_all(page)))
            EndDialog(page, control);
    }
}

INT_PTR CALLBACK FontPageProc(HWND page, UINT message, WPARAM wparam, LPARAM lparam)
{
    return dialog_procedure<look, set_up, on_command, load_when_shown<text_load_font_page>>(page, message, wparam,
                                                                                            lparam);
}

void text_show_font_dialog(HWND owner)
{
    const ElementRecord new_texts = text_new_element("");
    LabelChange change;
    TextSheet record;
    if (run_dialog(owner, "FONTDLG", FontPageProc, &record) == IDOK)
        change.keep();
    else
        text_take_look_of(new_texts);
}
