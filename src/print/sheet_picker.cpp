#include "print/sheet_picker.h"

#include <algorithm>
#include <utility>

#include "doc/document_operations.h"
#include "formats/label_places.h"
#include "print/sheet_pages.h"
#include "render/sheet_picture.h"
#include "support/gdi.h"

constexpr int mark_px = 6, mark_distance_px = 2;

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

const SheetView& SheetPicker::fit_into(const RECT& area)
{
    constexpr int beside = mark_px + mark_distance_px;
    view_ = ovl_fit_sheet(document_.format, {area.left + beside, area.top + beside, area.right, area.bottom});
    view_.origin = {area.left + beside, area.top + beside};
    return view_;
}

// ---- Marks beside the rows and above the columns

static RECT mark_at(LONG x, LONG y) { return {x, y, x + mark_px, y + mark_px}; }

RECT SheetPicker::row_mark(int row) const
{
    const RECT label = ovl_get_label_rect(view_, document_.format, row * document_.format.columns);
    return mark_at(view_.origin.x - mark_px - mark_distance_px, (label.top + label.bottom - mark_px) / 2);
}

RECT SheetPicker::column_mark(int column) const
{
    const RECT label = ovl_get_label_rect(view_, document_.format, column);
    return mark_at((label.left + label.right - mark_px) / 2, view_.origin.y - mark_px - mark_distance_px);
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
    const SheetFormat& format = document_.format;
    SheetPicture picture;
    picture.labels = marks(labels_, [&](size_t i) { return can_pick(i); });
    picture.parts = marks(parts_, [&](size_t i) { return can_pick_part(i); });
    picture.cut_marks = cut_marks;
    ovl_draw_format_preview(dc, format, view_, picture);

    if (format.label_count() < 2)
        return;
    const UniqueBrush grey(CreateSolidBrush(RGB(128, 128, 128)));
    for (int row = 0; row < format.rows; ++row) {
        const RECT mark = row_mark(row);
        FillRect(dc, &mark, grey.get());
    }
    for (int column = 0; column < format.columns; ++column) {
        const RECT mark = column_mark(column);
        FillRect(dc, &mark, grey.get());
    }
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
    for (int row = 0; row < format.rows; ++row)
        if (const RECT mark = row_mark(row); PtInRect(&mark, point))
            return switch_labels(row * format.columns, 1, format.columns);
    for (int column = 0; column < format.columns; ++column)
        if (const RECT mark = column_mark(column); PtInRect(&mark, point))
            return switch_labels(column, format.columns, format.rows);
    return true;
}
