#include "format_dialogs/banner_dialog.h"

#include "doc/banner.h"
#include "doc/open_document.h"
#include "strings_main.h"
#include "ui/controls/formats.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"

static constexpr DialogLook look = {.position_key = "BannerDialog",
                                    .title = txt::banner_32748,
                                    .banner = txt::banner_32748,
                                    .help_page = "Banner.htm",
                                    .movie = "IM010102.SCM"};

static void show_direction(HWND dialog)
{
    dialog_set_picture(dialog, id_picture, ui_is_checked(dialog, id_lying) ? "QUERBANNER" : "HOCHBANNER");
}

static void set_up(HWND dialog)
{
    const Banner banner = fmt_banner_of(g_open.document);
    ui_attach_number(dialog, id_pages, fewest_banner_pages, most_banner_pages, banner.pages);
    const bool is_lying = banner.direction == BannerDirection::down;
    CheckRadioButton(dialog, id_banner_upright, id_lying, is_lying ? id_lying : id_banner_upright);
    CheckRadioButton(dialog, id_a4, id_a3, banner.a3 ? id_a3 : id_a4);
    show_direction(dialog);
}

static void on_command(HWND dialog, int control, int)
{
    switch (control) {
    case id_banner_upright:
    case id_lying:
        return show_direction(dialog);
    case IDOK: {
        Banner banner;
        banner.direction = ui_is_checked(dialog, id_lying) ? BannerDirection::down : BannerDirection::across;
        banner.a3 = ui_is_checked(dialog, id_a3);
        const auto pages = ui_read_number(dialog, id_pages, fewest_banner_pages, fmt_most_banner_pages(banner));
        if (!pages)
            return;
        banner.pages = *pages;
        if (fmt_set_banner_format(dialog, banner))
            EndDialog(dialog, IDOK);
        return;
    }
    case IDCANCEL:
        EndDialog(dialog, IDCANCEL);
    }
}

bool fmt_show_banner_dialog(HWND owner)
{
    return run_dialog(owner, "BANNERdlg", dialog_procedure<look, set_up, on_command>) == IDOK;
}
