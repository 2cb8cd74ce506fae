#include "app/commands.h"

#include <algorithm>

#include "app/command_steps.h"
#include "app/paste.h"
#include "barcode/special_fields.h"
#include "barcode_dialogs/barcode_picker.h"
#include "barcode_dialogs/circular_dialogs.h"
#include "barcode_dialogs/date_elements.h"
#include "barcode_dialogs/scan_dialog.h"
#include "barcode_dialogs/series_sheet.h"
#include "canvas/canvas_state.h"
#include "canvas/mouse.h"
#include "canvas/new_element.h"
#include "canvas/selecting.h"
#include "canvas/text_input.h"
#include "doc/document_operations.h"
#include "files/element_library.h"
#include "files/file_name_tool.h"
#include "files/label_file_dialogs.h"
#include "media/camera_dialog.h"
#include "media/film_dialog.h"
#include "media/record_dialog.h"
#include "picture_dialogs/background_sheet.h"
#include "picture_dialogs/picture_insert.h"
#include "picture_dialogs/scan_dialog.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/message.h"
#include "ui/command_numbers.h"
#include "ui/main_window.h"

// The user then draws the box into which they go, or clicks where they begin.
static void import_elements(int)
{
    const bool has_elements = [] {
        const CommandDialog dialog;
        return doc_import_from_file(g_hwnd_main);
    }();
    if (!has_elements)
        return;
    canvas_select({});
    canvas_set_tool(ToolMode::place_import);
}

static void take_file_names(int)
{
    if (ui_back_to_modeless_dialog() || !doc_has_room_for())
        return;
    g_document_events.leave_tool_mode();
    file_show_file_name_tool(g_hwnd_main);
}

static bool becomes_pdf417(const ElementRecord& element)  // which can say what several texts do
{
    return element.has_trait(trait_becomes_barcode) || element.kind == ElementKind::text;
}

static void make_barcode(int command)
{
    if (!app_can_insert())
        return;
    const CommandDialog dialog(CommandDialog::typing);
    bc_show_type_picker(g_hwnd_main, command);
}

static void make_series(int command)
{
    const SeriesPage page = command == command_number_series    ? SeriesPage::number
                            : command == command_barcode_series ? SeriesPage::barcode
                            : command == command_month_series   ? SeriesPage::month
                                                                : SeriesPage::registers;
    if (g_open.selection.size() > 1)
        return app_tell_unsuitable();
    const CommandDialog dialog(CommandDialog::typing);
    ser_show_series_sheet(g_hwnd_main, page);
}

static void insert_year(int)
{
    if (g_open.selection.size() > 1)
        return app_tell_unsuitable();
    const CommandDialog dialog(CommandDialog::typing);
    ser_show_year_dialog(g_hwnd_main);
}

static void insert_time(int)
{
    const SYSTEMTIME now = local_time();
    char text[16];
    snprintf(text, sizeof text, "%02d:%02d:%02d", now.wHour, now.wMinute, now.wSecond);
    if (!g_canvas.filling_in && doc_has_room_for())
        ser_insert_text_element(text);
    SetFocus(g_canvas.canvas);
}

static void insert_euro(int)
{
    if (g_canvas.filling_in || canvas_typed_text())
        return canvas_type_character('€');
    g_document_events.leave_tool_mode();
    SetFocus(g_canvas.canvas);
    pic_insert_euro_symbol();
}

static bool form_takes_pictures()
{
    const Document& form = g_open.document;
    const bool has_one = std::ranges::any_of(form.elements(), [&](const ElementRecord& element) {
        return element.kind == ElementKind::db_edit_box &&
               dbs_is_picture_field(form.database.field_name(element.db_table));
    });
    if (!has_one)
        ui_error(g_canvas.canvas, txt::fuer_diese_funktion_brauchen_sie_ein);
    return has_one;
}

static bool can_take_picture() { return doc_has_room_for() && (!g_canvas.filling_in || form_takes_pictures()); }

static void scan_picture(int)
{
    if (!can_take_picture())
        return;
    const CommandDialog dialog;
    twain_show_scan_dialog(g_hwnd_main, ScanFor::label);
}

static void take_photo(int)
{
    if (!can_take_picture())
        return;
    const CommandDialog dialog(CommandDialog::typing);
    vid_show_capture_dialog(g_hwnd_main, PhotoFor::label);
}

static void choose_background(int command)
{
    const CommandDialog dialog;
    pic_show_background_sheet(g_hwnd_main,
                              command == command_background_color ? BackgroundPage::color : BackgroundPage::picture);
}

static void paste(int command)
{
    app_paste_clipboard(g_canvas.canvas, command == command_paste_text      ? Paste::text
                                         : command == command_paste_picture ? Paste::picture
                                                                            : Paste::all);
    app_finish_command();
}

template <SeriesPage page>
static bool becomes_series(const ElementRecord& element)
{
    return element.has_trait(trait_becomes_series) &&
           (element.kind != ElementKind::text || ser_can_count(element.text, page));
}
static bool is_year(const ElementRecord& element) { return element.kind == ElementKind::year; }

static constexpr Needed always_new = {0, 0, INT_MAX, [](const ElementRecord&) { return false; }, true, true},
                        years_if_any = {0, 0, INT_MAX, is_year, true, true},
                        numbers_if_any = {0, 0, INT_MAX, becomes_series<SeriesPage::number>, true, true},
                        bars_if_any = {0, 0, INT_MAX, becomes_series<SeriesPage::barcode>, true, true},
                        barcodes_if_any = {0, 0, INT_MAX, has_trait<trait_becomes_barcode>, true, true},
                        pdf417_if_any = {0, 0, INT_MAX, becomes_pdf417, true, true},
                        kept_in_library = {0, 0, INT_MAX, cat_can_be_kept};

static constexpr Command commands[] = {
    {command_euro, "Das_Eurozeichen.htm", "IM040104.SCM", insert_euro},
    {command_background_picture, "Grafik_als_Hintergrund.htm", "IM040201.SCM", choose_background},
    {command_picture_from_file, "Grafik_aus_Datei.htm", "IM040202.SCM",
     opens_to_insert<pic_open_picture_file, CommandDialog::typing>},
    {command_camera, "Grafik_von_der_Kamera.htm", "IM040203.SCM", take_photo},
    {command_scanner, "Grafik_vom_Scanner.htm", "IM040204.SCM", scan_picture},
    {command_picture_of_film, "Grafik_aus_Videodatei_laden.htm", "IM040203.SCM", opens<vid_show_avi_frame_dialog>},
    {command_record_film, "AVI_Videodatei_speichern.htm", "IM040204.SCM", opens<vid_show_record_dialog>},
    {command_year, "Jahrgang.htm", "IM0405.SCM", insert_year, &years_if_any},
    {command_number_series, "Laufende_Nummer_genrieren.htm", "IM040601.SCM", make_series, &numbers_if_any,
     not_for_parts},
    {command_barcode_series, "Barcodeserie.htm", "IM040602.SCM", make_series, &bars_if_any, not_for_parts},
    {command_month_series, "Monatsserien.htm", "IM040603.SCM", make_series, &always_new, not_for_parts},
    {command_register_series, "Registerserien.htm", "IM040604.SCM", make_series, &always_new, not_for_parts},
    {command_codabar, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &barcodes_if_any},
    {command_code25, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &barcodes_if_any},
    {command_code39, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &barcodes_if_any},
    {command_code93, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &barcodes_if_any},
    {command_code128, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &barcodes_if_any},
    {command_code25_arc, "Code25arc.htm", "IM040801.SCM", opens_to_insert<bc_show_code25_arc_dialog>},
    {command_code25_for_cd, "Code25arcCD.htm", "IM040801.SCM", opens_to_insert<bc_show_code25_arc_mixed_dialog>,
     &always_new},
    {command_ean13, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &barcodes_if_any},
    {command_ean8, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &barcodes_if_any},
    {command_pdf417, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &pdf417_if_any},
    {command_upc_a, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &barcodes_if_any},
    {command_upc_e, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &barcodes_if_any},
    {command_file_names, "Dateinamen_holen.htm", "IM040901.SCM", take_file_names, &always_new},
    {command_date, "Datum_holen.htm", "IM040902.SCM", opens<ser_insert_date_text, CommandDialog::typing>},
    {command_time, "Zeit_holen.htm", "IM040903.SCM", insert_time},
    {command_import_elements, "aus_Datei_importieren.htm", "IM041001.SCM", import_elements},
    {command_library, "Text_aus_Bibliothek.htm", "IM041003.SCM", opens<cat_open_element_library>, &kept_in_library},
    {command_paste, "Text_aus_Zwischenablage.htm", "IM041002.SCM", paste},
    {command_paste_text, "Text_aus_Zwischenablage.htm", "IM041002.SCM", paste},
    {command_paste_picture, "Grafik_aus_Zwischenablage.htm", "IM041002.SCM", paste},
    {command_barcode, "Menüpunkt_Barcode.htm", "IM0408.SCM", make_barcode, &barcodes_if_any},
    {command_scan_barcode, "Barcode_scannen.htm", "IT1101.SCM", opens<scan_show_scan_dialog>},
    {command_background_color, "Grafik_als_Hintergrund.htm", "IM011204.SCM", choose_background},
    {command_text_to_library, "Text_in_die_Bibliothek_kopieren.htm", "IM041003.SCM"},
    {command_picture_to_library, "Text_in_die_Bibliothek_kopieren.htm", "IM041003.SCM"},
    {command_shape_to_library, "Text_in_die_Bibliothek_kopieren.htm", "IM041003.SCM"},
    {command_barcode_to_library, "Text_in_die_Bibliothek_kopieren.htm", "IM041003.SCM"},
};
const std::span<const Command> insert_commands = commands;
