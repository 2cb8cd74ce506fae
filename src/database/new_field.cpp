#include "database/new_field.h"

#include <algorithm>

#include "barcode/special_fields.h"
#include "kits/dbase/dbase_table.h"
#include "strings_main.h"
#include "support/text.h"
#include "ui/controls/database.h"
#include "ui/dialog_parts.h"
#include "ui/list_rows.h"

constexpr int text_type = 0;
constexpr const char* usual_length = "40";

static int chosen_type(HWND dialog) { return ui_chosen_row(GetDlgItem(dialog, id_field_type)); }

std::string dbs_capitals(const std::string& name)
{
    std::string capitals = upper(name);
    for (size_t at = 0; (at = capitals.find('ß', at)) != std::string::npos;)
        capitals.replace(at, 1, "SS");
    return capitals;
}

void dbs_begin_new_field(HWND dialog)
{
    HWND types = GetDlgItem(dialog, id_field_type);
    ui_add_row(types, ui_string(txt::zeichen_c));
    for (const SpecialField& special : dbs_special_fields())
        ui_add_row(types, special.letter == picture_field.letter ? ui_string(txt::bild_b)
                                                                 : std::string(special.name) + " " + special.letter);
    SendDlgItemMessageA(dialog, id_field_name, EM_LIMITTEXT, longest_dbase_name, 0);
    SendDlgItemMessageA(dialog, id_field_length, EM_LIMITTEXT, 3, 0);
    dbs_clear_new_field(dialog);
}

void dbs_choose_field_type(HWND dialog)
{
    const int type = chosen_type(dialog);
    ui_enable(dialog, id_field_length, type == text_type);
    if (type <= text_type)
        return ui_set_text(dialog, id_field_length, "");
    const SpecialField& special = dbs_special_fields()[type - 1];
    ui_set_text(dialog, id_field_name, std::string(special.name));
    ui_set_text(dialog, id_field_length, std::to_string(special.length));
}

void dbs_show_new_field(HWND dialog, const NewField& field)
{
    const std::vector<SpecialField>& fields = dbs_special_fields();
    const auto special = std::ranges::find(fields, field.letter, &SpecialField::letter);
    const int type = special == fields.end() ? text_type : static_cast<int>(special - fields.begin()) + 1;
    ui_choose_row(GetDlgItem(dialog, id_field_type), type);
    ui_enable(dialog, id_field_length, type == text_type);
    ui_set_text(dialog, id_field_name, field.name);
    ui_set_text(dialog, id_field_length, field.length ? std::to_string(field.length) : "");
}

void dbs_clear_new_field(HWND dialog)
{
    dbs_show_new_field(dialog, {});
    ui_focus(dialog, id_field_name);
}

static std::optional<NewField> refuse_name(HWND dialog)
{
    MessageBeep(0);
    ui_focus(dialog, id_field_name);
    return std::nullopt;
}

std::optional<NewField> dbs_read_new_field(HWND dialog, const std::vector<std::string>& other_names)
{
    NewField field;
    field.name = dbs_capitals(ui_get_text(dialog, id_field_name));
    const auto is_allowed = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); };
    if (field.name.empty() || field.name.size() > longest_dbase_name || !std::ranges::all_of(field.name, is_allowed))
        return refuse_name(dialog);
    if (std::ranges::any_of(other_names, [&](const auto& name) { return equal_ignoring_case(name, field.name); })) {
        ui_error(dialog, txt::den_feldnamen_gibt_es_schon);
        return refuse_name(dialog);
    }

    if (const int type = chosen_type(dialog); type > text_type) {
        const SpecialField& special = dbs_special_fields()[type - 1];
        if (!field.name.starts_with(special.name)) {
            ui_error(dialog, fill_in(txt::der_name_dieses_feldes_muss, {std::string(special.name)}));
            return refuse_name(dialog);
        }
        field.letter = special.letter;
        field.length = special.length;
        return field;
    }
    if (ui_get_text(dialog, id_field_length).empty())
        ui_set_text(dialog, id_field_length, usual_length);
    const auto length = ui_read_number(dialog, id_field_length, 1, longest_dbase_text);
    field.length = length.value_or(0);
    return length ? std::optional(field) : std::nullopt;
}
