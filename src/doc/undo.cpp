#include "doc/undo.h"

#include <algorithm>
#include <cstdio>
#include <optional>
#include <ranges>
#include <utility>
#include <vector>

#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "doc/replace_document.h"
#include "doc/saved_state.h"
#include "strings_main.h"
#include "support/clock.h"
#include "support/files.h"
#include "support/folders.h"
#include "support/instance_folder.h"
#include "support/paths.h"
#include "support/text.h"
#include "ui/file_errors.h"

// Steps are documents in memory, so that going back is exact and needs no picture to be loaded again. The files beside
// them are only read after a crash.
struct KeptStep {
    Document document;
    std::string file;
    StepView view = {};
    std::optional<std::string> path = {};  // it comes back with, where the step has another one behind it
    bool is_other_document = false;        // what was rescued and another one replace each other
};
static std::vector<KeptStep> steps_back, steps_forward;  // the newest last
static int newest_step;

// The newest state of a crashed run. A folder like those of running programs has a note of it, so that the next start
// offers it again, however this run ends and whoever sits here now. Only taking it ends that.
struct Offer {
    std::string file, folder_of_note;
    InstanceFolder lock;
};
static std::vector<Offer> offered;
static std::optional<uint64_t> redone_at;  // unless something has been changed since

// Does not wait for the disk, for each letter that is typed comes here.
static bool write_at_once(const std::string& path, const Bytes& bytes)
{
    const UniqueHandle file(
        CreateFileA(path.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr));
    return file && file_write(file.get(), bytes.data(), bytes.size());
}

static std::string write_snapshot(const Document& document, bool sheet_view)
{
    static unsigned number = 0;
    if (folders.temp.empty())
        return "";
    char name[32];  // sorted by name they are sorted by age; the extension tells what its labels may not
    snprintf(name, sizeof name, "0#tmpund.%08u%s", ++number,
             sheet_view || !doc_is_single_label(document) ? ".ds" : ".ds1");
    doc_note_name_for_rescue();
    const std::string path = folders.temp + name;
    return write_at_once(path, doc_build_label_file(document, {})) ? path : "";
}

static std::string present;  // file with the open document as its last change has left it

static void replace_present(const std::string& file)
{
    if (const std::string before = std::exchange(present, file); !before.empty())
        DeleteFileA(before.c_str());
}

static void delete_file(const KeptStep& step)
{
    if (!step.file.empty())
        DeleteFileA(step.file.c_str());
}

void doc_keep_last_change()
{
    if (UndoPause::is_on())
        return;
    replace_present(g_open.modified ? write_snapshot(undo_state_of(g_open.document), g_open.sheet_view) : "");
    if (!g_open.modified)  // what need not be saved is in a file of its own, and older states would only confuse
        std::ranges::for_each(steps_back, delete_file);
}

static void drop_oldest(std::vector<KeptStep>& steps, size_t count)
{
    std::for_each(steps.begin(), steps.begin() + count, delete_file);
    steps.erase(steps.begin(), steps.begin() + count);
}

static KeptStep take_newest(std::vector<KeptStep>& steps)
{
    KeptStep step = std::move(steps.back());
    steps.pop_back();
    delete_file(step);
    return step;
}

static void push(std::vector<KeptStep>& steps, size_t most, KeptStep step)
{
    steps.push_back(std::move(step));
    if (steps.size() > most)
        drop_oldest(steps, steps.size() - most);
}

static bool is_other_sheet(const SheetFormat& a, const SheetFormat& b)
{
    return a.code != b.code || a.number != b.number || a.label_count() != b.label_count();
}

// The one that the user sees, unless the step has changed another one alone: words would come or go there unseen.
static int label_to_show(const Document& state, const Document& open)
{
    std::vector<int> changed;
    for (int label = 0; label < static_cast<int>(std::min(state.labels.size(), open.labels.size())); ++label)
        if (state.labels[label].elements != open.labels[label].elements)
            changed.push_back(label);
    return changed.size() == 1 && open.current_part < 0 ? changed[0] : open.current_label;
}

// Shows another state of the open document where the user is working.
static void show(KeptStep step)
{
    Document &open = g_open.document, &state = step.document;
    g_open.path = step.path.value_or(g_open.path);
    doc_complete_lost(state);
    const bool other_sheet = is_other_sheet(state.format, open.format);
    const bool takes_view = other_sheet || (!doc_is_sheet_by_name(g_open.path).value_or(false) &&
                                            doc_is_single_label(state) != doc_is_single_label(open));
    const bool sheet_view = takes_view ? step.view.sheet_view : g_open.sheet_view;
    const int last_label = static_cast<int>(state.labels.size()) - 1;
    const int label = other_sheet ? state.current_label : label_to_show(state, open);
    doc_enter_label(state, takes_view && !sheet_view ? 0 : std::min(label, last_label));
    state.current_part = std::min(open.current_part, static_cast<int>(state.parts.size()) - 1);
    if (!step.is_other_document && !doc_has_table_values(state))  // the user may have opened a table since then
        state.database = open.database;
    const bool new_layout =
        sheet_view != g_open.sheet_view || state.format != open.format || state.orientation != open.orientation;
    g_document_events.leave_tool_mode();
    g_open.sheet_view = sheet_view;
    if (other_sheet)
        g_open.view.zoom = step.view.zoom;
    else
        state.zoom_percent = open.zoom_percent;
    step.view.show_as_before(other_sheet);
    std::vector<int> selection;
    for (const int selected : g_open.selection)
        if (const int again = doc_find_origin(open.elements()[selected].origin, state.elements()); again >= 0)
            selection.push_back(again);
    open = std::move(state);
    g_open.view.orientation = open.orientation;
    doc_set_modified(!doc_is_as_saved());
    g_open.selection = std::move(selection);
    g_open.current_element = g_open.selection.size() == 1 ? g_open.selection.front()
                                                          : std::max(static_cast<int>(open.elements().size()) - 1, 0);
    if (new_layout)
        g_document_events.layout();
    doc_keep_last_change();
    doc_show_again();
}

Document undo_state_of(const Document& document)
{
    Document state = document;
    Elements& elements = state.elements();
    if (!elements.empty() && elements.back().has_only_begun())
        elements.pop_back();
    return state;
}

static Document saved;  // shares what has not been changed

void doc_note_saved()
{
    if (!UndoPause::is_on())  // else it is only tried in the place of the open one, or is part of a change
        saved = undo_state_of(g_open.document);
    doc_set_modified(false);
}

bool doc_is_as_saved()
{
    Document now = undo_state_of(g_open.document);
    now.current_label = saved.current_label, now.current_part = saved.current_part;
    now.zoom_percent = saved.zoom_percent;
    return now == saved;
}

static void push_step(const Document& document, const StepView& view = {})
{
    if (UndoPause::is_on())
        return;
    const Document state = undo_state_of(document);
    const std::string file = present.empty() ? write_snapshot(state, view.sheet_view) : std::exchange(present, "");
    const bool loses_name = view.path != g_open.path;
    push(steps_back, max_undo_steps, {state, file, view, loses_name ? std::optional(view.path) : std::nullopt});
    ++newest_step;
}

void undo_take_step(const Document& before, const StepView& view)
{
    if (!UndoPause::is_on())
        steps_forward.clear(), redone_at.reset();
    push_step(before, view);
}

// Where it leads to another document, nobody would see any more that the open one has not been saved.
static bool may_take(const std::vector<KeptStep>& steps)
{
    return !steps.empty() && (!steps.back().is_other_document || doc_may_be_replaced(""));
}

void undo_step_back()
{
    if (!may_take(steps_back))
        return;
    KeptStep step = take_newest(steps_back);
    const auto path = step.path ? std::optional(g_open.path) : std::nullopt;
    push(steps_forward, max_redo_steps, {undo_state_of(g_open.document), "", {}, path, step.is_other_document});
    show(std::move(step));
}

static void keep_present_state()
{
    if (steps_back.empty() || steps_back.back().document != g_open.document)  // unless the caller has kept it already
        push_step(g_open.document);
}

static void keep_with_name(bool is_other_document)
{
    keep_present_state();
    if (!steps_back.empty())
        steps_back.back().path = g_open.path, steps_back.back().is_other_document = is_other_document;
}

static bool show_rescued(const std::string& path)
{
    LabelFile file = doc_read_label_file(path, {});
    if (!doc_any_elements(file.document)) {
        if (!file)
            ui_tell_load_error(GetFocus(), path);
        doc_show_again();
        return false;
    }
    doc_complete_file(file, path);
    keep_with_name(true);
    doc_show(std::move(file.document), doc_name_of_rescued(path), !doc_is_single_label_file(path));
    doc_set_modified(true);
    doc_keep_last_change();
    doc_show_again();
    return true;
}

// Whoever holds the key wants the last of his own steps, not what another run has left.
static bool is_key_held()
{
    constexpr uint64_t pause_ms = 1000;
    const uint64_t now = clock_ms();
    if (!redone_at || now - *redone_at > pause_ms)
        return false;
    redone_at = now;
    return true;
}

void undo_step_forward()
{
    if (steps_forward.empty()) {
        if (offered.empty() || is_key_held() || !doc_may_be_replaced(ui_string(txt::wiederherstellen_oeffnet_altes)))
            return;
        const Offer offer = std::move(offered.back());
        offered.pop_back();
        if (show_rescued(offer.file))  // else a later start may be able to
            delete_folder(offer.folder_of_note);
        return;
    }
    if (!may_take(steps_forward))
        return;
    const KeptStep& next = steps_forward.back();
    next.path ? keep_with_name(next.is_other_document) : keep_present_state();
    show(take_newest(steps_forward));
    redone_at = clock_ms();
}

void undo_clear_all()
{
    if (UndoPause::is_on())
        return;
    replace_present("");
    drop_oldest(steps_back, steps_back.size());
    steps_forward.clear();
    doc_show_again();
}

void undo_look_back(const std::function<void(const Document&)>& look)
{
    for (const KeptStep& step : steps_back | std::views::reverse)
        look(step.document);
}

int undo_newest_step() { return newest_step; }
int undo_step_count() { return static_cast<int>(steps_back.size()); }
int redo_step_count() { return static_cast<int>(steps_forward.size() + offered.size()); }

void undo_offer_recovery(const std::vector<std::string>& snapshots, const std::string& shared_temp_folder)
{
    offered.clear();
    redone_at.reset();
    for (const std::string& path : snapshots) {
        InstanceFolder folder(shared_temp_folder);
        const std::string folder_of_note = folder.path();
        if (!folder_of_note.empty())
            write_file(folder_of_note + undo_offer_note, path);
        folder.leave();
        offered.push_back({path, folder_of_note, std::move(folder)});
    }
    doc_show_again();
}
