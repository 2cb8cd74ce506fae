#pragma once
#include <windows.h>

#include <vector>

#include "doc/document.h"
#include "overlays/sheet_rules.h"

// A small picture of the sheet on which the user picks the labels and parts to print: a click on one, on the mark
// beside a row or above a column, or all at once. What would stay white cannot be picked; but the only label of a
// sheet can be printed on any place: the first click puts it there, further ones repeat it.
class SheetPicker {
public:
    explicit SheetPicker(const Document& document);  // everything is picked

    const SheetView& fit_into(const RECT& area);
    void draw(HDC dc, bool cut_marks) const;
    bool click(POINT point);  // false: the label, row or column stays white
    void pick_all(bool picked);
    void keep_single_label() { is_proposal_ = false; }  // on its place: the first click repeats it already

    int single_label() const { return single_label_; }  // the one that is printed wherever a place is picked; -1 = none
    bool is_any_picked() const;
    bool is_all_picked() const;
    bool is_last_picked() const;  // of the labels that can be
    // Only places before the others were taken away: they are used. Else the picked labels themselves are wanted, as
    // are those picked after none.
    bool begins_behind_used() const;
    const std::vector<bool>& labels() const { return labels_; }
    const std::vector<bool>& parts() const { return parts_; }

private:
    void make_way(int label);
    bool switch_labels(int first, int step, int count);
    bool can_pick(size_t label) const;
    bool can_pick_part(size_t part) const;
    void follow_labels();

    const Document& document_;
    int single_label_ = -1;
    bool parts_go_along_ = false;  // with the single label, to each place
    bool picks_from_none_ = false;
    bool is_proposal_ = false;  // the user has not yet said where the single label goes
    SheetView view_;
    std::vector<bool> labels_, parts_;  // by position; never set for what stays white
};
