#include "files/save_selection.h"

#include <algorithm>
#include <vector>

#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/open_document.h"
#include "files/label_folders.h"
#include "geometry/widest_appearance.h"
#include "render/sheet_contents.h"
#include "render/sheet_control.h"
#include "render/sheet_picture.h"
#include "strings_main.h"
#include "support/gdi.h"
#include "support/paths.h"
#include "ui/controls/files.h"
#include "ui/controls/ui.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/questions.h"

struct LabelSelection {
    std::string name;
    int label = 0;
    bool all = false;
};

static bool is_filled(int label) { return doc_is_printed(g_open.document, label); }

static SheetView preview_view(const RECT& area)
{
    RECT inner = area;
    InflateRect(&inner, -6, -6);
    return ovl_fit_sheet(g_open.document.format, inner, g_open.document.orientation);
}

static void file_paint_selection_preview(HDC dc, const SheetView& view, int chosen)
{
    const Document& document = g_open.document;
    const int count = static_cast<int>(document.labels.size());
    ovl_draw_format_preview(dc, document.format, view);
    for (int label = 0; label < count; ++label)
        if (is_filled(label))
            draw_label_contents(dc, document, label, view, View::preview);

    const UniquePen frame(CreatePen(PS_INSIDEFRAME, 3, chosen_label_color));
    const Selected pen(dc, frame.get()), no_brush(dc, GetStockObject(NULL_BRUSH));
    draw_label_outline(dc, document.format, view, chosen);
}

static void file_pick_selection_position(LabelSelection& selection, const SheetView& view, POINT place)
{
    const int label = ovl_label_at(view, g_open.document.format, place);
    if (label >= 0 && !is_filled(label))
        MessageBeep(MB_OK);
    else if (label >= 0)
        selection.label = label;
}

static bool take_selection(HWND dialog, LabelSelection& selection)
{
    selection.name = file_typed_name(dialog, id_selection_name, ".ds1");
    selection.all = ui_is_checked(dialog, id_all);
    return !selection.name.empty();
}

static constexpr DialogLook look = {
    .position_key = "VerwaltungDialog", .help_page = "Datei_speichern.htm", .movie = "ID010402.SCM"};

static void set_up(HWND dialog)
{
    auto& selection = dialog_record<LabelSelection>(dialog);
    ui_set_text(dialog, id_selection_name, selection.name);
    sheet_set_up_control(
        GetDlgItem(dialog, id_selection_preview),
        {g_open.document.format, preview_view,
         [&](HDC dc, const SheetView& view) { file_paint_selection_preview(dc, view, selection.label); },
         [&](const SheetView& view, POINT place) { file_pick_selection_position(selection, view, place); }});
    ui_focus(dialog, id_selection_name);
}

static void on_command(HWND dialog, int control, int)
{
    auto& selection = dialog_record<LabelSelection>(dialog);
    if (control == IDCANCEL || (control == IDOK && take_selection(dialog, selection)))
        EndDialog(dialog, control);
}

struct LabelToWrite {
    int label;
    std::string path;
};

// The numbers take as many places as the largest one, so that the files stand in the order of the sheet.
static std::vector<LabelToWrite> labels_to_write(const LabelSelection& selection, const std::string& folder)
{
    const std::string start = join_path(folder, selection.name);
    if (!selection.all)
        return {{selection.label, start + ".ds1"}};
    std::vector<LabelToWrite> labels;
    const int count = static_cast<int>(g_open.document.labels.size());
    const size_t places = std::to_string(count).size();
    for (int label = 0; label < count; ++label)
        if (is_filled(label)) {
            const std::string number = std::to_string(label + 1);
            labels.push_back({label, start + std::string(places - number.size(), ' ') + number + ".ds1"});
        }
    return labels;
}

static bool write_label(HWND owner, const LabelToWrite& label, bool has_all_others)
{
    Document document = g_open.document;  // the sheet and its name stay as they are
    document.current_part = -1;
    doc_enter_label(document, label.label);
    if (has_all_others)  // else its series would be printed over and over
        geo_end_series(document, document.elements());
    return doc_write_or_tell(owner, document, label.path, {.single_label = true});
}

bool file_save_selection(HWND owner, const std::string& folder, const std::string& suggested_name)
{
    LabelSelection selection = {suggested_name, g_open.document.current_label};
    if (run_dialog(owner, "VERW_DateiAuswHinzu", dialog_procedure<look, set_up, on_command>, &selection) != IDOK)
        return false;

    const std::vector<LabelToWrite> labels = labels_to_write(selection, folder);
    const bool some_exist =
        std::any_of(labels.begin(), labels.end(), [](const LabelToWrite& label) { return file_exists(label.path); });
    if (some_exist && !ui_may_be_lost(owner, txt::den_dateinamen_gibt_es_schon_moechten_32725, txt::hinweis))
        return false;
    for (const LabelToWrite& label : labels)
        if (!write_label(owner, label, selection.all))
            return false;
    if (!selection.all)
        doc_switch_label(selection.label);
    if (!labels.empty())  // they do not stand in the list of sheets
        ui_message(owner, labels.size() == 1
                              ? ui_string(txt::das_etikett_wurde_gespeichert)
                              : fill_in(txt::etiketten_wurden_gespeichert, {std::to_string(labels.size())}));
    return !labels.empty();
}
