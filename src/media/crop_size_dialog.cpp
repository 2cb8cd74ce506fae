#include "media/crop_size_dialog.h"

#include "paint/sliders.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "ui/controls/media.h"
#include "ui/controls/ui.h"
#include "ui/dialog_procedure.h"
#include "ui/unit_choice.h"

constexpr DialogLook look = {.title = txt::groesse_1441,
                             .banner = txt::video_1680,
                             .help_page = "Videocapture_-_Größe.htm",
                             .movie = "ID402033.SCM"};

struct SizeDialog {
    CropView& view;
    MeasureFields fields = {};
};

// False: the frame would leave the picture, or an entry is no measure.
static bool take_size(HWND dialog)
{
    auto& [view, fields] = dialog_record<SizeDialog>(dialog);
    const auto width = fields.read(dialog, id_width, 1);
    const auto height = width ? fields.read(dialog, id_height, 1) : std::nullopt;
    if (!height)
        return false;
    const SIZE room = view.room(), size = {rounded(*width * dots_per_unit), rounded(*height * dots_per_unit)};
    RECT& frame = view.frame;
    if (frame.top + size.cy > room.cy || frame.left + size.cx > room.cx) {
        refuse_field(dialog, frame.top + size.cy > room.cy ? id_height : id_width);
        return false;
    }
    frame.right = frame.left + size.cx;
    frame.bottom = frame.top + size.cy;
    return true;
}

static void set_up(HWND dialog)
{
    auto& [view, fields] = dialog_record<SizeDialog>(dialog);
    fields.set_up(dialog);
    fields.show(dialog, id_width, width_of(view.frame) / dots_per_unit);  // as large as it will be on the label
    fields.show(dialog, id_height, height_of(view.frame) / dots_per_unit);
}

static void on_command(HWND dialog, int control, int notice)
{
    auto& [view, fields] = dialog_record<SizeDialog>(dialog);
    if (notice != BN_CLICKED || fields.choose_unit(dialog, control))
        return;
    if (control == id_crop_all)
        view.frame = {0, 0, view.room().cx, view.room().cy};
    if (control == id_crop_all || control == IDCANCEL || (control == IDOK && take_size(dialog)))
        EndDialog(dialog, control);
}

void vid_show_size_dialog(HWND owner, CropView& view)
{
    SizeDialog record = {view};
    run_dialog(owner, "VideoSizeDlg", dialog_procedure<look, set_up, on_command>, &record);
}
