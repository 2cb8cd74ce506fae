#include "print/sheet_picker.h"

#include <algorithm>
#include <utility>

#include "doc/document_operations.h"
#include "formats/label_places.h"
#include "print/sheet_pages.h"
#include "render/sheet_picture.h"
#include "support/gdi.h"

static bool has_filled_part(const Document& document, auto belongs)
{
    for (size_t i = 0; i < document.parts.size(); ++i)
        if (!document.parts[i].empty() && belongs(ovl_label_of_part(document.format, static_cast<int>(i))))
            return true;
    return false;
}

SheetPicker::SheetPicker(const Document& document) : document_(document)
{
    pick_all(true);
    const int label = static_cast<int>(std::ranges::find(labels_, true) - labels_.begin());
    const bool is_alone = std::ranges::count(labels_, true) == 1 && prt_count_pages(document) == 1 &&
                          !has_filled_part(document, [=](int owner) { return owner >= 0 && owner != label; });
    if (labels_.size() == 1 || !is_alone)
        return;
    single_label_ = label;
    is_proposal_ = true;
    parts_go_along_ = has_filled_part(document, [=](int owner) { return owner == label; });
    follow_labels();
}

bool SheetPicker::can_pick(size_t label) const
{
    return single_label_ >= 0 || doc_is_printed(document_, static_cast<int>(label));
}

bool SheetPicker::can_pick_part(size_t part) const
{
    const int place = static_cast<int>(part), label = ovl_label_of_part(document_.format, place);
    if (!parts_go_along_ || label < 0 || std::ranges::count(labels_, true) == 0)
        return !document_.parts[part].empty();
    return labels_[label] && !document_.parts[ovl_part_like(document_.format, place, single_label_)].empty();
}

void SheetPicker::follow_labels()
{
    for (size_t i = 0; parts_go_along_ && i < parts_.size(); ++i)
        parts_[i] = can_pick_part(i);
}

void SheetPicker::pick_all(bool picked)
{
    is_proposal_ = false;
    picks_from_none_ = !picked;
    labels_.assign(document_.labels.size(), false);
    parts_.assign(document_.parts.size(), false);
    for (size_t i = 0; i < labels_.size(); ++i)
        labels_[i] = picked && can_pick(i);
    for (size_t i = 0; i < parts_.size(); ++i)
        parts_[i] = picked && can_pick_part(i);
}

bool SheetPicker::is_any_picked() const
{
    return std::ranges::count(labels_, true) + std::ranges::count(parts_, true) > 0;
}

bool SheetPicker::is_all_picked() const
{
    SheetPicker all = *this;
    all.pick_all(true);
    return labels_ == all.labels_ && parts_ == all.parts_;
}

bool SheetPicker::is_last_picked() const
{
    for (size_t label = labels_.size(); label-- > 0;)
        if (can_pick(label))
            return labels_[label];
    return false;
}

bool SheetPicker::begins_behind_used() const
{
    bool any_picked = false, has_gap = false;
    for (size_t label = 0; label < labels_.size(); ++label) {
        any_picked = any_picked || labels_[label];
        has_gap = has_gap || (any_picked && !labels_[label] && can_pick(label));
    }
    return any_picked && !has_gap && !picks_from_none_;
}

const SheetView& SheetPicker::fit_into(const RECT& area)
{
    view_ = ovl_fit_map(document_, area);
    return view_;
}

// ---- What the user sees and does

static std::vector<LabelMark> marks(const std::vector<bool>& picked, auto holds_elements)
{
    std::vector<LabelMark> marks;
    for (size_t i = 0; i < picked.size(); ++i)
        marks.push_back(picked[i] ? LabelMark::chosen : holds_elements(i) ? LabelMark::filled : LabelMark::none);
    return marks;
}

void SheetPicker::draw(HDC dc, bool cut_marks) const
{
    SheetPicture picture;
    picture.labels = marks(labels_, [&](size_t i) { return can_pick(i); });
    picture.parts = marks(parts_, [&](size_t i) { return can_pick_part(i); });
    picture.cut_marks = cut_marks;
    ovl_draw_map(dc, document_.format, view_, picture);
}

// The proposed place may be used already.
void SheetPicker::make_way(int label)
{
    if (std::exchange(is_proposal_, false) && label != single_label_)
        labels_[single_label_] = false;
}

bool SheetPicker::switch_labels(int first, int step, int count)
{
    make_way(first);
    bool all_picked = true, any = false;
    const auto for_each = [&](auto act) {
        for (int i = 0, label = first; i < count && label < static_cast<int>(labels_.size()); ++i, label += step)
            if (can_pick(label))
                act(label);
    };
    for_each([&](int label) { any = true, all_picked = all_picked && labels_[label]; });
    for_each([&](int label) { labels_[label] = !all_picked; });
    follow_labels();
    return any;
}

bool SheetPicker::click(POINT point)
{
    const SheetFormat& format = document_.format;
    if (const int part = ovl_part_at(view_, format, point); part >= 0 && part < static_cast<int>(parts_.size())) {
        parts_[part] = !parts_[part] && can_pick_part(part);
        return can_pick_part(part);
    }
    const int labels = static_cast<int>(labels_.size()), label = ovl_label_at(view_, format, point);
    if (label >= 0 && label < labels)
        return switch_labels(label, 1, 1);
    if (const auto line = ovl_line_at(format, view_, point))
        return switch_labels(line->first, line->step, line->count);
    return true;
}
