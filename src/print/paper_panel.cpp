#include "print/paper_panel.h"

#include "formats/format_lookup.h"
#include "strings_main.h"
#include "support/settings.h"
#include "support/text.h"
#include "ui/controls/print.h"
#include "ui/dialog_look.h"
#include "ui/dialog_parts.h"
#include "ui/painted_control.h"

static bool must_be_turned(const SheetFormat& format)
{
    constexpr double widest_feed_mm = 250;
    return fmt_is_envelope(format) && format.sheet_width > widest_feed_mm;
}

// ---- What is kept: for envelopes in the settings, else until the program ends

static PrintOptions& kept_options()
{
    static PrintOptions options;
    return options;
}

static EnvelopeFeed kept_feed()
{
    const int position = ini_read_int("Drucken", "Position");
    return {position >= 0 && position <= 2 ? static_cast<SheetPlacement>(position) : SheetPlacement::left,
            ini_read_int("Drucken", "Ausrichtung") == 1};
}

static bool can_have_cut_marks(const SheetFormat& format)
{
    return !fmt_is_envelope(format) && format.left_offset > 0 && format.top_offset > 0 && ovl_lies_in_rows(format.code);
}

PrintOptions paper_panel_options(const SheetFormat& format)
{
    PrintOptions options = kept_options();
    if (fmt_is_envelope(format)) {
        options.envelope = kept_feed();
        options.envelope.turned |= must_be_turned(format);
    }
    options.sheet.cut_marks = options.sheet.cut_marks && can_have_cut_marks(format);
    return options;
}

void paper_panel_keep(const SheetFormat& format, const PrintOptions& options)
{
    kept_options().paper_from_printer = options.paper_from_printer;
    if (can_have_cut_marks(format))
        kept_options().sheet.cut_marks = options.sheet.cut_marks;
}

void paper_panel_keep_feed(const SheetFormat& format, const EnvelopeFeed& feed)
{
    if (!fmt_is_envelope(format))
        return;
    ini_write("Drucken", "Position", static_cast<int>(feed.placement));
    if (!must_be_turned(format))
        ini_write("Drucken", "Ausrichtung", feed.turned ? 1 : 0);
}

// ---- In the dialog

std::string paper_panel_need(int labels, int sheets, int copies)
{
    labels *= copies, sheets *= copies;
    return labels > 0 && sheets > 1
               ? fill_in(txt::aufkleber_auf_boegen, {std::to_string(labels), std::to_string(sheets)})
               : trimmed(ui_string(txt::aufkleber)) + ": " + std::to_string(labels);
}

static void show_feed(HWND dialog, const EnvelopeFeed& feed)
{
    const auto chosen = [&](SheetPlacement placement) { return feed.placement == placement; };
    dialog_set_picture(dialog, id_feed_turn, feed.turned ? "BT_PRT_V" : "BT_PRT_H");
    dialog_set_picture(dialog, id_feed_left, chosen(SheetPlacement::left) ? "BT_links1" : "BT_links");
    dialog_set_picture(dialog, id_feed_right, chosen(SheetPlacement::right) ? "BT_rechts1" : "BT_rechts");
    dialog_set_picture(dialog, id_feed_middle, chosen(SheetPlacement::centred) ? "BT_mittig1" : "BT_mittig");
    ui_repaint(dialog, id_feed_frame);
}

static void set_up(HWND dialog, const SheetFormat& format, const PrintOptions& options)
{
    ui_set_checked(dialog, id_paper_of_printer, options.paper_from_printer);
    ui_enable(dialog, id_cut_marks, can_have_cut_marks(format));
    if (!can_have_cut_marks(format))
        ui_add_tooltip(dialog, id_cut_marks, txt::schnittlinien_brauchen_rand);
    ui_set_checked(dialog, id_cut_marks, options.sheet.cut_marks);
    ui_enable(dialog, id_feed_turn, !must_be_turned(format));
    show_feed(dialog, options.envelope);
    if (HWND frame = GetDlgItem(dialog, id_feed_frame))
        ui_set_painter(frame, [&format, &feed = options.envelope](HDC dc, const RECT& area) {
            ovl_draw_preview_frame(dc, area, format, feed.turned, feed.placement);
        });
}

static bool change_feed(EnvelopeFeed& feed, int control)
{
    switch (control) {
    case id_feed_turn:
        feed.turned = !feed.turned;
        return true;
    case id_feed_left:
        feed.placement = SheetPlacement::left;
        return true;
    case id_feed_right:
        feed.placement = SheetPlacement::right;
        return true;
    case id_feed_middle:
        feed.placement = SheetPlacement::centred;
        return true;
    }
    return false;
}

static bool on_click(HWND dialog, PrintOptions& options, int control)
{
    switch (control) {
    case id_paper_of_printer:
        options.paper_from_printer = ui_is_checked(dialog, id_paper_of_printer);
        return true;
    case id_cut_marks:
        options.sheet.cut_marks = ui_is_checked(dialog, id_cut_marks);
        ui_repaint(dialog, id_sheet);
        return true;
    }
    if (!change_feed(options.envelope, control))
        return false;
    show_feed(dialog, options.envelope);
    ui_focus(dialog, IDOK);  // Enter prints and does not turn the envelope again
    return true;
}

bool paper_panel_message(HWND dialog, const SheetFormat& format, PrintOptions& options, UINT message, WPARAM wparam)
{
    if (message == WM_INITDIALOG)
        set_up(dialog, format, options);
    return message == WM_COMMAND && HIWORD(wparam) == BN_CLICKED && on_click(dialog, options, LOWORD(wparam));
}
