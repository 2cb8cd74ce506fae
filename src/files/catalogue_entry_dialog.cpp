#include "files/catalogue_entry_dialog.h"

#include <algorithm>

#include "canvas/canvas_state.h"
#include "canvas/label_change.h"
#include "canvas/mouse.h"
#include "canvas/selecting.h"
#include "doc/document_operations.h"
#include "files/catalogue_fields.h"
#include "files/document_files.h"
#include "strings_main.h"
#include "support/files.h"
#include "support/paths.h"
#include "ui/controls/catalogue.h"
#include "ui/dialog_parts.h"
#include "ui/dialog_procedure.h"
#include "ui/main_window.h"
#include "ui/questions.h"

constexpr DialogLook look = {.title = txt::aufkleber_katalogisieren_32977,
                             .help_page = "Aufkleber_in_einem_Katalog_erfassen.htm",
                             .movie = "IM11001.SCM"};

static std::optional<CatalogueEntry> stored;  // as the catalogue has it; none = the label is new there
static CatalogueEntry shown;                  // before the user typed

// ---- The mark of a catalogued label

static ElementRecord* find_memo(Document& document)
{
    for (Elements* elements : doc_element_lists(document))
        for (ElementRecord& element : *elements)
            if (element.kind == ElementKind::memo)
                return &element;
    return nullptr;
}

static void keep_in_label(HWND owner, const std::string& entry_text)
{
    ElementRecord* memo = find_memo(g_open.document);
    if (memo ? memo->memo == entry_text : !doc_has_room_for())
        return;
    LabelChange change;
    if (!memo) {
        memo = &g_open.document.elements().emplace_back();
        memo->kind = ElementKind::memo;
        memo->set_state(state_locked, true);
    }
    memo->memo = entry_text;
    change.keep();
    if (file_may_be_written_again(owner, g_open.path))
        file_save_document(g_open.path);
}

// ---- A text dragged from the label

static HWND title_under_pointer()
{
    POINT pointer;
    GetCursorPos(&pointer);
    HWND there = WindowFromPoint(pointer);
    const bool is_title =
        there == GetDlgItem(g_modeless_dialog, id_title1) || there == GetDlgItem(g_modeless_dialog, id_title2);
    return is_title ? there : nullptr;
}

class DraggedTitle : public Gesture {
public:
    explicit DraggedTitle(std::string text) : text_(std::move(text)) {}

    void move(POINT) override {}
    void draw(HDC) const override {}
    const char* cursor() const override { return title_under_pointer() ? "DROP" : "NOTDROP"; }
    bool finish() override
    {
        if (HWND field = title_under_pointer()) {
            const int length = GetWindowTextLengthW(field);
            const bool is_added = GetDlgCtrlID(field) == id_title1 && length > 0;
            SetFocus(field);
            SendMessageA(field, EM_SETSEL, is_added ? length : 0, length);
            put_into_text_field(field, is_added ? " " + text_ : text_);
        }
        return true;
    }
    bool finish_over(ReleasedOver) override { return finish(); }

private:
    std::string text_;
};

static void begin_dragging_title(int element)
{
    canvas_begin_gesture(std::make_unique<DraggedTitle>(g_open.document.elements()[element].text));
}

// ---- The window

// The one given is that of the mark: its label may have got another name or folder since.
static void show_entry(HWND dialog, const std::string& path, CatalogueEntry entry)
{
    const Catalogue catalogue = cat_read_or_tell(dialog, path);
    const auto find = [&](const std::string& label) {
        return std::ranges::find_if(catalogue,
                                    [&](const CatalogueEntry& e) { return equal_ignoring_case(e.label_file, label); });
    };
    auto place = find(g_open.path);
    if (place == catalogue.end() && !entry.label_file.empty() && !file_exists(entry.label_file))
        place = find(entry.label_file);
    stored.reset();
    if (place != catalogue.end())
        stored = entry = *place;
    entry.label_file = g_open.path;
    entry.catalogue = path;
    cat_show_fields(dialog, entry, place - catalogue.begin());
    shown = cat_typed_entry(dialog);
}

static void set_up(HWND dialog)
{
    cat_set_up_fields(dialog);
    const ElementRecord* memo = find_memo(g_open.document);
    const CatalogueEntry entry = memo ? cat_parse_entry(memo->memo) : CatalogueEntry();
    const bool belongs_there = file_exists(entry.catalogue);
    ui_enable(dialog, id_browse, !belongs_there);
    show_entry(dialog, belongs_there ? entry.catalogue : cat_catalogue_in_use(), entry);
    ui_focus(dialog, id_title1);
}

static void choose_catalogue(HWND dialog)
{
    if (const auto path = cat_choose_catalogue_file(dialog, CatalogueFile::may_be_new))
        show_entry(dialog, *path, cat_typed_entry(dialog));
}

static void store(HWND dialog)
{
    const CatalogueEntry entry = cat_typed_entry(dialog);
    if (stored && !cat_may_store(dialog, entry.catalogue, *stored))
        return;
    const auto place = cat_store_entry(entry.catalogue, stored ? &*stored : nullptr, entry);
    if (!place) {
        ui_message(dialog, txt::kann_katalog_nicht_speichern);
        return;
    }
    keep_in_label(dialog, cat_entry_text(entry, *place));
    DestroyWindow(dialog);
}

static void close(HWND dialog)
{
    const bool has_typed = cat_typed_entry(dialog) != shown;
    const Answer answer =
        has_typed ? ui_ask_yes_no_cancel(dialog, txt::moechten_sie_abspeichern, txt::speichern_10800) : Answer::no;
    if (answer == Answer::yes)
        store(dialog);
    else if (answer == Answer::no)
        DestroyWindow(dialog);
}

static void go_to_next_field(HWND dialog)
{
    HWND next = GetNextDlgTabItem(dialog, GetFocus(), FALSE);
    ui_focus(dialog, GetDlgCtrlID(next));
    const int end = GetWindowTextLengthA(next);
    SendMessageA(next, EM_SETSEL, end, end);
}

static void on_command(HWND dialog, int control, int)
{
    switch (control) {
    case id_browse:
        return choose_catalogue(dialog);
    case id_catalogue_next_field:  // the Enter key
        return go_to_next_field(dialog);
    case IDOK:
        return store(dialog);
    case IDCANCEL:
        close(dialog);
    }
}

static INT_PTR CALLBACK cat_entry_dialog_proc(HWND dialog, UINT message, WPARAM wparam, LPARAM lparam)
{
    if (message == WM_DESTROY) {
        g_canvas.take_text = nullptr;
        g_canvas.commands_refused = false;
        doc_show_again();
        SetFocus(g_canvas.canvas);
    }
    return dialog_procedure<look, set_up, on_command>(dialog, message, wparam, lparam);
}

void cat_show_entry_dialog(HWND owner)
{
    if (!file_exists(g_open.path)) {
        ui_message(owner, txt::bitte_speichern_sie_den_aufkleber);
        return;
    }
    canvas_select({});
    g_canvas.commands_refused = true;
    g_canvas.take_text = begin_dragging_title;
    ui_open_modeless_dialog(owner, "MEMOFELD", cat_entry_dialog_proc, "KatalogDialog");
}
