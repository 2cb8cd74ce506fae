#include "text_dialogs/textbox_dialog.h"

#include "canvas/new_element.h"
#include "doc/open_document.h"
#include "geometry/orientation.h"
#include "geometry/text_box_layout.h"
#include "picture/color_fields.h"
#include "picture/color_sheet.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/foreign_text.h"
#include "support/measure.h"
#include "text/new_text.h"
#include "text/text_metrics.h"
#include "text_dialogs/charset_dialog.h"
#include "ui/choosers.h"
#include "ui/controls/text.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/file_errors.h"
#include "ui/name_dialog.h"
#include "ui/questions.h"

constexpr int vertical_bits[] = {0, box_middle, box_bottom}, any_vertical = box_middle | box_bottom;
constexpr int horizontal_bits[] = {0, box_centre, box_right, box_justified},
              any_horizontal = box_centre | box_right | box_justified;

static constexpr DialogControl controls[] = {
    {IDOK, txt::hiermit_uebernehmen_sie_die_32447},
    {id_color_button, 0, "BT_PALETTE"},
    {id_textbox_back_color_button, 0, "BT_PALETTE"},
    {id_text_back_color_button, 0, "BT_PALETTE"},
};
static constexpr DialogLook look = {
    .position_key = "TextBoxDialog",
    .banner = txt::textbox,
    .help_page = "Textbox.htm",
    .movie = "IM040105.SCM",
    .controls = controls,
};

static int last_alignment;  // the next new box begins with it

static void show_alignment(HWND dialog, int layout)
{
    for (int i = 0; i < 3; ++i)
        ui_set_checked(dialog, id_first_vertical + i, (layout & any_vertical) == vertical_bits[i]);
    const int across = layout & box_justified ? box_justified : layout & any_horizontal;
    for (int i = 0; i < 4; ++i)
        ui_set_checked(dialog, id_first_horizontal + i, across == horizontal_bits[i]);
}

static void show_colors(HWND dialog, const ElementRecord& box)
{
    color_show_swatch(dialog, id_color, box.color);
    color_show_swatch(dialog, id_textbox_back_color, box.box_color);
    color_show_swatch(dialog, id_text_back_color, box.ground_color());
    const bool has_back = box.has_state(state_box_background), has_text_back = box.has_state(state_opaque_text);
    ui_set_checked(dialog, id_no_back_color, !has_back);
    ui_set_checked(dialog, id_no_text_back_color, !has_text_back);
    ui_show(dialog, id_textbox_back_color, has_back);
    ui_show(dialog, id_textbox_back_color_button, has_back);
    ui_show(dialog, id_text_back_color, has_text_back);
    ui_show(dialog, id_text_back_color_button, has_text_back);
}

static void set_alignment(HWND dialog, ElementRecord& box, int remove, int add)
{
    box.set_box_layout((box.box_layout() & ~remove) | add);
    show_alignment(dialog, box.box_layout());
}

static void choose_color(HWND dialog, ElementRecord& box, COLORREF StoredElement::*color)
{
    if (const auto chosen = color_show_color_sheet(dialog, box.*color))
        box.*color = *chosen;
    show_colors(dialog, box);
}

static void text_load_text_file(HWND dialog)
{
    FileChoice choice;
    choice.title = "Öffnen";
    choice.filter = "*.txt|*.txt|";
    choice.folder = folders.data, choice.last_folder = "TXTLoad";
    const auto path = ui_choose_open_file(dialog, choice);
    if (!path)
        return;
    constexpr size_t largest_file = 1u << 20;  // far more than a text box takes
    const auto file = read_file(*path, largest_file);
    if (!file) {
        ui_tell_load_error(dialog, *path);
        return;
    }
    if (file->empty())
        return;
    const TextIntake intake(dialog);
    SendDlgItemMessageA(dialog, id_text, EM_SETSEL, 0, -1);
    put_into_text_field(GetDlgItem(dialog, id_text),
                        take_text_file({reinterpret_cast<const char*>(file->data()), file->size()}));
}

// The whole text takes the font that the character was chosen from, as texts on the label do.
static void insert_character(HWND dialog, ElementRecord& box)
{
    const auto character = text_choose_character(dialog, box.face_name);
    if (!character)
        return;
    box.set_face(character->face, text_find_font(character->face).value_or(ANSI_CHARSET));
    SendDlgItemMessageA(dialog, id_text, EM_REPLACESEL, TRUE,
                        reinterpret_cast<LPARAM>(std::string(1, character->code).c_str()));
}

static void take_over(HWND dialog, ElementRecord& box)
{
    const auto text = ui_read_text(dialog, id_text);
    if (!text)
        return;
    box.set_box_text(text->substr(0, most_box_letters));
    if (const std::string missing = textbox_missing_words(box); !missing.empty())
        ui_message(dialog, fill_in(txt::der_text_ist_laenger_als, {missing}), txt::textbox);
    EndDialog(dialog, IDOK);
}

static void close(HWND dialog, ElementRecord& box)
{
    const bool has_typed = ui_get_text(dialog, id_text) != box.box_text();
    switch (has_typed ? ui_ask_yes_no_cancel(dialog, txt::moechten_sie_den_text_uebernehmen, txt::textbox)
                      : Answer::no) {
    case Answer::yes:
        return take_over(dialog, box);
    case Answer::no:
        EndDialog(dialog, IDCANCEL);
        return;
    case Answer::cancel:
        return;
    }
}

static void on_command(HWND dialog, int control, int notice)
{
    if (notice != BN_CLICKED)
        return;
    auto& box = dialog_record<ElementRecord>(dialog);
    if (control >= id_first_vertical && control < id_first_horizontal)
        return set_alignment(dialog, box, any_vertical, vertical_bits[control - id_first_vertical]);
    if (control >= id_first_horizontal && control <= id_justified)
        return set_alignment(dialog, box, any_horizontal, horizontal_bits[control - id_first_horizontal]);
    switch (control) {
    case id_no_back_color:
        box.set_state(state_box_background, !box.has_state(state_box_background));
        return show_colors(dialog, box);
    case id_no_text_back_color:
        box.set_state(state_opaque_text, !box.has_state(state_opaque_text));
        return show_colors(dialog, box);
    case id_color_button:
        return choose_color(dialog, box, &StoredElement::color);
    case id_textbox_back_color_button:
        return choose_color(dialog, box, &StoredElement::box_color);
    case id_text_back_color_button:
        return choose_color(dialog, box, ground_color_field);
    case id_textbox_from_file:
        return text_load_text_file(dialog);
    case id_special_characters:
        insert_character(dialog, box);
        SetFocus(GetDlgItem(dialog, id_text));  // behind the character, nothing marked
        return;
    case IDOK:
        return take_over(dialog, box);
    case IDCANCEL:
        return close(dialog, box);
    }
}

static void set_up(HWND dialog)
{
    const auto& box = dialog_record<ElementRecord>(dialog);
    SendDlgItemMessageA(dialog, id_text, EM_LIMITTEXT, most_box_letters, 0);
    ui_set_text(dialog, id_text, box.box_text());
    show_alignment(dialog, box.box_layout());
    show_colors(dialog, box);
    SetFocus(GetDlgItem(dialog, id_text));
}

ElementRecord text_new_box()
{
    ElementRecord box = text_new_element("");
    box.kind = ElementKind::text_box;
    box.set_box_layout(box_wraps | last_alignment);
    box.box_color = RGB(255, 255, 255);
    box.set_ground_color(box.box_color);
    box.set_state(state_opaque_text, false);
    box.style_flags = 0;
    box.size_kept = 1;
    return box;
}

static ElementRecord box_in(const RECT& frame)
{
    const double zoom = g_open.view.zoom;
    ElementRecord box = text_new_box();
    box.left = cut(frame.left * zoom), box.top = cut(frame.top * zoom);
    box.box_width = cut((frame.right - frame.left) * zoom);
    box.box_height = cut((frame.bottom - frame.top) * zoom);
    return box;
}

void text_show_textbox_dialog(HWND owner, const RECT* frame)
{
    if (!frame && g_open.selection.size() != 1)
        return;
    const int index = frame ? -1 : g_open.selection[0];
    ElementRecord box = frame ? box_in(*frame) : g_open.document.elements()[index];
    if (box.kind != ElementKind::text_box) {
        ui_message(owner, txt::bitte_markieren_sie_eine_textbox);
        return;
    }
    if (run_dialog(owner, "TEXTBOXDLG", dialog_procedure<look, set_up, on_command>, &box) != IDOK)
        return;
    last_alignment = box.box_layout() & (any_vertical | any_horizontal);
    g_text_color = box.color;
    if (!frame)
        return canvas_change_element(index, std::move(box));
    geo_place_rotated(g_open.scene(), box);
    canvas_insert_element(std::move(box));
}
