#pragma once
#include <string>
#include <vector>

// Steps back and forward of the open document. Each is also kept as a file in the folder of this running program, so
// that after a crash the next start can bring back all but the last change.

constexpr int max_undo_steps = 20, max_redo_steps = 50;

struct Document;
void undo_push_before_change();                    // call it before each change
Document undo_state_of(const Document& document);  // as a step keeps it: without a text that has only been begun
void undo_push_after_change(const Document& before);
void undo_step_back();
void undo_step_forward();  // what was there becomes a step back
void undo_clear_all();
int undo_newest_step();  // number of the step taken last, also when it is gone again
int undo_step_count();   // "Rückgängig" is possible
int redo_step_count();   // "Wiederherstellen" is possible

// No steps are taken while one of these lives: dialogs try other documents in the place of the open one, or gather
// what is changed into one step (LiveChange).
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
// folder. Gives the files with their newest states; "Wiederherstellen" offers one after the other.
std::vector<std::string> undo_recover_snapshots(const std::string& shared_temp_folder,
                                                const std::string& backup_folder);
void undo_offer_recovery(std::vector<std::string> snapshots);
