#pragma once
#include <functional>
#include <string>
#include <vector>

#include "doc/open_document.h"

// Steps back and forward of the open document. Each is also kept as a file in the folder of this running program, and
// so is what came of the last change (doc/saved_state.h): after a crash the next start can bring it back.

constexpr int max_undo_steps = 20, max_redo_steps = 50;

// How a state was seen
struct StepView {
    bool sheet_view = g_open.sheet_view;  // comes back when a single label becomes a sheet, or a sheet one label

    // Comes back with another sheet, as it would not suit that one; else the view stays as the user has it.
    double zoom = g_open.view.zoom;
    DocumentEvents::ShowAsBefore show_as_before = g_document_events.keep_view();
    std::string path = g_open.path;  // comes back where the change has taken it away, so as not to replace that file
};

void undo_take_step(const Document& before, const StepView& view = {});  // for canvas/label_change.h alone
Document undo_state_of(const Document& document);  // as a step keeps it: without a text that has only been begun
void undo_step_back();
void undo_step_forward();  // what was there becomes a step back
void undo_clear_all();
int undo_newest_step();  // number of the step taken last, also when it is gone again
int undo_step_count();   // "Rückgängig" is possible
int redo_step_count();   // "Wiederherstellen" is possible
// At the states that "Rückgängig" can bring back, the latest first
void undo_look_back(const std::function<void(const Document& earlier)>& look);

// No steps are taken while one of these lives: dialogs try other documents in the place of the open one, or gather
// what is changed into one step (canvas/label_change.h).
class UndoPause {
public:
    UndoPause() { ++count_; }
    ~UndoPause() { --count_; }
    UndoPause(const UndoPause&) = delete;
    UndoPause& operator=(const UndoPause&) = delete;
    static bool is_on() { return count_ > 0; }

private:
    static inline int count_ = 0;
};

// At start: moves what each crashed run left below the shared temporary folder into one of its own below the backup
// folder. Gives the files with their newest states; "Wiederherstellen" offers one after the other, now and at each
// further start until it is taken.
std::vector<std::string> undo_recover_snapshots(const std::string& shared_temp_folder,
                                                const std::string& backup_folder);
constexpr const char* undo_offer_note = "0#tmpoff.txt";  // names such a file for the next start
void undo_offer_recovery(const std::vector<std::string>& snapshots, const std::string& shared_temp_folder);
