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

// ---- Options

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
    ui_enable(dialog, id_feed_turn, !state.must_be_turned);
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

static bool change_option(HWND dialog, PrintDialog& state, int control)
{
    SheetChoice& sheet = state.options.sheet;
    switch (control) {
    case id_paper:
        state.options.paper_from_printer = ui_is_checked(dialog, id_paper);
        return true;
    case id_filled_in:
        sheet.filled_in_only = ui_is_checked(dialog, id_filled_in);
        return true;
    case id_cut_marks:
        sheet.cut_marks = ui_is_checked(dialog, id_cut_marks);
        repaint_sheet(dialog, state);
        return true;
    case id_guides:
        set_printed(state.document, state.guides, ui_is_checked(dialog, id_guides));
        return true;
    case id_all:
        state.picker.pick_all(!state.picker.is_all_picked());
        repaint_sheet(dialog, state);
        return true;
    }
    return false;
}

// ---- How an envelope goes in

static EnvelopeFeed usual_feed()
{
    const int position = ini_read_int("Drucken", "Position");
    return {position >= 0 && position <= 2 ? static_cast<SheetPlacement>(position) : SheetPlacement::left,
            ini_read_int("Drucken", "Ausrichtung") == 1};
}

static void show_feed(HWND dialog, const EnvelopeFeed& feed)
{
    const auto chosen = [&](SheetPlacement placement) { return feed.placement == placement; };
    dialog_set_picture(dialog, id_feed_turn, feed.turned ? "BT_PRT_V" : "BT_PRT_H");
    dialog_set_picture(dialog, id_feed_left, chosen(SheetPlacement::left) ? "BT_links1" : "BT_links");
    dialog_set_picture(dialog, id_feed_right, chosen(SheetPlacement::right) ? "BT_rechts1" : "BT_rechts");
    dialog_set_picture(dialog, id_feed_middle, chosen(SheetPlacement::centred) ? "BT_mittig1" : "BT_mittig");
    InvalidateRect(GetDlgItem(dialog, id_feed_frame), nullptr, FALSE);
}

static bool change_feed(HWND dialog, EnvelopeFeed& feed, int control)
{
    switch (control) {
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
        return false;
    }
    show_feed(dialog, feed);
    return true;
}

// ---- The dialog: for sheets with a picture to pick labels on, for envelopes with one of the feed

static bool draw(PrintDialog& state, const DRAWITEMSTRUCT& item)
{
    const PrintOptions& options = state.options;
    if (item.CtlID == id_sheet) {
        FillRect(item.hDC, &item.rcItem, GetSysColorBrush(COLOR_BTNFACE));
        state.picker.fit_into(item.rcItem);
        state.picker.draw(item.hDC, options.sheet.cut_marks);
    } else if (item.CtlID == id_feed_frame) {
        ovl_draw_preview_frame(item.hDC, item.rcItem, state.document.format, options.envelope.turned,
                               options.envelope.placement);
    }
    return item.CtlID == id_sheet || item.CtlID == id_feed_frame;
}

static void click_sheet(HWND dialog, PrintDialog& state, POINT point)
{
    MapWindowPoints(dialog, GetDlgItem(dialog, id_sheet), &point, 1);
    if (state.picker.click(point))
        repaint_sheet(dialog, state);
}

static UINT_PTR CALLBACK print_dialog_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    PrintDialog& state = dialog_record<PrintDialog>(dialog);
    if (auto done = dialog_look(dialog, look_for(state.document), message, wparam, lparam))
        return *done;
    if (printer_panel_message(dialog, state.document, message, wparam))
        return TRUE;

    const int control = LOWORD(wparam);
    switch (message) {
    case WM_INITDIALOG:
        set_up(dialog, state);
        show_feed(dialog, state.options.envelope);
        return FALSE;
    case WM_DRAWITEM:
        return draw(state, *reinterpret_cast<DRAWITEMSTRUCT*>(lparam));
    case WM_LBUTTONDOWN:
        click_sheet(dialog, state, {static_cast<short>(LOWORD(lparam)), static_cast<short>(HIWORD(lparam))});
        return FALSE;
    case WM_COMMAND:
        if (HIWORD(wparam) != BN_CLICKED)
            return FALSE;
        if (control == IDOK)
            return !accept(dialog, state);  // the system ends the dialog unless it is told that all is done
        if (control == id_info)
            return SendMessageA(dialog, WM_COMMAND, id_help, 0), TRUE;
        return change_option(dialog, state, control) || change_feed(dialog, state.options.envelope, control);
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
    const bool accepted = run_print_dialog(owner, envelope ? "#2002" : "#2000", print_dialog_proc, &state, *printer);
    kept_options().paper_from_printer = state.options.paper_from_printer;
    kept_options().sheet.cut_marks = state.options.sheet.cut_marks;
    if (!accepted)
        return;
    state.options.sheet.labels = state.picker.labels();
    state.options.sheet.parts = state.picker.parts();
    state.options.sheet.description = prt_description_line(document, file_name);
    prt_print_document(owner, document, *printer, state.options);
}
