#include "print/print_dialog.h"

#include <algorithm>

#include "overlays/register_division.h"
#include "print/print_run.h"
#include "print/printer_panel.h"
#include "print/sheet_picker.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/settings.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"

constexpr int id_help = 1038, id_info = 888, id_all = 1102, id_cut_marks = 333, id_guides = 334, id_filled_in = 335,
              id_paper = 336, id_sheet = 125;
constexpr int id_feed_frame = 124, id_feed_turn = 123, id_feed_left = 127, id_feed_right = 128, id_feed_middle = 129,
              id_feed_text = 223;

// Lines that belong to the design and are printed only on request
enum class Guides { none, register_division, spine_lines, help_lines };

struct PrintDialog {
    Document& document;
    PrintOptions options;
    SheetPicker picker{document};
    Guides guides = Guides::none;
    bool must_be_turned = false;  // an envelope too wide for printers
};

static PrintOptions& kept_options()  // until the program ends
{
    static PrintOptions options;
    return options;
}

// ---- Guides

static Guides guides_of(const Document& document)
{
    const SheetFormat& format = document.format;
    if (format.group == format_group_register && (document.division.tabs != -1 || ovl_has_register_layout(format.code)))
        return Guides::register_division;
    if (format.group != format_group_spine)
        return Guides::none;
    return document.guide_variant != -1     ? Guides::spine_lines
           : document.help_lines.size() > 0 ? Guides::help_lines
                                            : Guides::none;
}

static bool are_printed(const Document& document, Guides guides)
{
    switch (guides) {
    case Guides::register_division:
        return document.division.printed;
    case Guides::spine_lines:
        return document.guide_option;
    case Guides::help_lines:
        return std::ranges::any_of(document.help_lines, &HelpLine::printed);
    default:
        return false;
    }
}

static void set_printed(Document& document, Guides guides, bool printed)
{
    if (guides == Guides::register_division)
        document.division.printed = printed;
    else if (guides == Guides::spine_lines)
        document.guide_option = printed;
    else
        for (HelpLine& line : document.help_lines)
            line.printed = printed;
}

// ---- Both dialogs

static constexpr DialogControl controls[] = {
    {IDCANCEL, txt::schliessen},
    {id_all, txt::keine_13900},
    {id_cut_marks, txt::schnittlinien},
    {id_guides, txt::hilfslinien_drucken},
    {id_filled_in, txt::nur_masken_inhalte},
    {id_paper, txt::papierformat_vom_drucker},
    {1104, txt::drucker_justieren},
    {1103, txt::format_justieren},
    {1026, txt::kontrollblatt_drucken},
    {id_feed_text, txt::bitte_geben_sie_an_wie_ihr_kuvert_in},
    {id_info, 0, 0, "INFO_Button"},
};

static DialogLook look_for(const Document& document)
{
    constexpr int continuous = -1;
    DialogLook look = {.position_key = "DruckenDialog",
                       .title = txt::drucken_4100,
                       .help_page = "Dialogbox_drucken.htm",
                       .movie = document.format.paper_code == continuous ? "ID011321.SCM" : "IM011302.SCM",
                       .controls = controls};
    if (is_envelope(document.format))
        look.help_page = "Kuvert_Adressposition.htm", look.movie = "ID011322.SCM";
    return look;
}

static void set_up(HWND dialog, PrintDialog& state)
{
    const Document& document = state.document;
    ui_set_checked(dialog, id_paper, state.options.paper_from_printer);
    ui_enable(dialog, id_filled_in, std::ranges::any_of(document.labels, [](const LabelPosition& label) {
                  return std::ranges::any_of(label.elements, &ElementRecord::is_edit_box);
              }));
    ui_show(dialog, id_guides, state.guides != Guides::none);
    ui_set_checked(dialog, id_guides, are_printed(document, state.guides));

    const bool has_margins = document.format.left_offset > 0 && document.format.top_offset > 0;
    ui_enable(dialog, id_cut_marks, has_margins);
    state.options.sheet.cut_marks = state.options.sheet.cut_marks && has_margins;
    ui_set_checked(dialog, id_cut_marks, state.options.sheet.cut_marks);
    ui_show(dialog, id_all, document.format.label_count() + document.parts.size() > 1);
}

static bool accept(HWND dialog, PrintDialog& state)
{
    const auto copies = printer_panel_copies(dialog);
    if (!copies)
        return false;
    if (!state.picker.is_any_picked()) {  // a sheet would come out empty
        ui_message(dialog, txt::bitte_markieren_sie_einen_aufkleber);
        return false;
    }
    state.options.copies = *copies;
    return true;
}

static void repaint_sheet(HWND dialog, const PrintDialog& state)
{
    InvalidateRect(GetDlgItem(dialog, id_sheet), nullptr, FALSE);
    ui_set_text(dialog, id_all, state.picker.is_all_picked() ? txt::keine_13900 : txt::alle);
}

// What both dialogs do alike. TRUE: the system's part of the dialog does not see it.
static UINT_PTR common_command(HWND dialog, PrintDialog& state, int control)
{
    SheetChoice& sheet = state.options.sheet;
    switch (control) {
    case IDOK:
        return !accept(dialog, state);
    case id_paper:
        state.options.paper_from_printer = ui_is_checked(dialog, id_paper);
        return TRUE;
    case id_filled_in:
        sheet.filled_in_only = ui_is_checked(dialog, id_filled_in);
        return TRUE;
    case id_cut_marks:
        sheet.cut_marks = ui_is_checked(dialog, id_cut_marks);
        repaint_sheet(dialog, state);
        return TRUE;
    case id_guides:
        set_printed(state.document, state.guides, ui_is_checked(dialog, id_guides));
        return TRUE;
    case id_all:
        state.picker.pick_all(!state.picker.is_all_picked());
        repaint_sheet(dialog, state);
        return TRUE;
    case id_info:
        SendMessageA(dialog, WM_COMMAND, id_help, 0);
        return TRUE;
    }
    return FALSE;
}

// ---- Sheets of labels

static UINT_PTR CALLBACK print_sheet_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    PrintDialog& state = dialog_record<PrintDialog>(dialog);
    if (auto done = dialog_look(dialog, look_for(state.document), message, wparam, lparam))
        return *done;
    if (printer_panel_message(dialog, state.document, message, wparam))
        return TRUE;

    switch (message) {
    case WM_INITDIALOG:
        set_up(dialog, state);
        return FALSE;
    case WM_DRAWITEM: {
        const auto& item = *reinterpret_cast<DRAWITEMSTRUCT*>(lparam);
        if (item.CtlID != id_sheet)
            return FALSE;
        FillRect(item.hDC, &item.rcItem, GetSysColorBrush(COLOR_BTNFACE));
        state.picker.fit_into(item.rcItem);
        state.picker.draw(item.hDC, state.options.sheet.cut_marks);
        return TRUE;
    }
    case WM_LBUTTONDOWN: {
        POINT point = {static_cast<short>(LOWORD(lparam)), static_cast<short>(HIWORD(lparam))};
        MapWindowPoints(dialog, GetDlgItem(dialog, id_sheet), &point, 1);
        if (state.picker.click(point))
            repaint_sheet(dialog, state);
        return TRUE;
    }
    case WM_COMMAND:
        return HIWORD(wparam) == BN_CLICKED ? common_command(dialog, state, LOWORD(wparam)) : FALSE;
    }
    return FALSE;
}

// ---- Envelopes

static void show_feed(HWND dialog, const PrintDialog& state)
{
    const EnvelopeFeed& feed = state.options.envelope;
    const auto chosen = [&](SheetPlacement placement) { return feed.placement == placement; };
    dialog_set_picture(dialog, id_feed_turn, feed.turned ? "BT_PRT_V" : "BT_PRT_H");
    dialog_set_picture(dialog, id_feed_left, chosen(SheetPlacement::left) ? "BT_links1" : "BT_links");
    dialog_set_picture(dialog, id_feed_right, chosen(SheetPlacement::right) ? "BT_rechts1" : "BT_rechts");
    dialog_set_picture(dialog, id_feed_middle, chosen(SheetPlacement::centred) ? "BT_mittig1" : "BT_mittig");
    InvalidateRect(GetDlgItem(dialog, id_feed_frame), nullptr, FALSE);
}

static EnvelopeFeed usual_feed()
{
    const int position = ini_read_int("Drucken", "Position");
    return {position >= 0 && position <= 2 ? static_cast<SheetPlacement>(position) : SheetPlacement::left,
            ini_read_int("Drucken", "Ausrichtung") == 1};
}

static UINT_PTR CALLBACK print_envelope_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    PrintDialog& state = dialog_record<PrintDialog>(dialog);
    EnvelopeFeed& feed = state.options.envelope;
    if (auto done = dialog_look(dialog, look_for(state.document), message, wparam, lparam))
        return *done;
    if (printer_panel_message(dialog, state.document, message, wparam))
        return TRUE;

    switch (message) {
    case WM_INITDIALOG:
        set_up(dialog, state);
        ui_enable(dialog, id_feed_turn, !state.must_be_turned);
        show_feed(dialog, state);
        return FALSE;
    case WM_DRAWITEM: {
        const auto& item = *reinterpret_cast<DRAWITEMSTRUCT*>(lparam);
        if (item.CtlID != id_feed_frame)
            return FALSE;
        ovl_draw_preview_frame(item.hDC, item.rcItem, state.document.format, feed.turned, feed.placement);
        return TRUE;
    }
    case WM_COMMAND:
        if (HIWORD(wparam) != BN_CLICKED)
            return FALSE;
        switch (const int control = LOWORD(wparam)) {
        case id_feed_turn:
            feed.turned = !feed.turned;
            break;
        case id_feed_left:
            feed.placement = SheetPlacement::left;
            break;
        case id_feed_right:
            feed.placement = SheetPlacement::right;
            break;
        case id_feed_middle:
            feed.placement = SheetPlacement::centred;
            break;
        default:
            return common_command(dialog, state, control);
        }
        show_feed(dialog, state);
        return TRUE;
    }
    return FALSE;
}

void prt_show_print_dialog(HWND owner, Document& document, const std::string& file_name)
{
    auto printer = prt_current_printer(owner);
    if (!printer)
        return;
    constexpr double widest_feed_mm = 250;
    const bool envelope = is_envelope(document.format);
    PrintDialog state = {document, kept_options()};
    state.guides = guides_of(document);
    if (envelope) {
        state.must_be_turned = document.format.sheet_width > widest_feed_mm;
        state.options.envelope = usual_feed();
        state.options.envelope.turned |= state.must_be_turned;
    }
    const bool accepted = run_print_dialog(owner, envelope ? "#2002" : "#2000",
                                           envelope ? print_envelope_proc : print_sheet_proc, &state, *printer);
    kept_options().paper_from_printer = state.options.paper_from_printer;
    kept_options().sheet.cut_marks = state.options.sheet.cut_marks;
    if (!accepted)
        return;
    state.options.sheet.labels = state.picker.labels();
    state.options.sheet.parts = state.picker.parts();
    state.options.sheet.description = prt_description_line(document, file_name);
    prt_print_document(owner, document, *printer, state.options);
}
