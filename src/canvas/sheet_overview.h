#pragma once
#include <windows.h>

#include <string>

// The map of the whole sheet in the panel beside the desk.

void view_draw_sheet_overview(HDC panel, POINT origin);

// The label position or part of a multi-part label at a point of the panel becomes the one being edited. It beeps where
// there is none, or when the one that is shown cannot be left now.
void view_choose_label_at(POINT origin, POINT point);
void view_choose_next_label(int step);  // 1 or -1; parts come behind the labels

// How the others get texts of their own while what is written stands for all places of the sheet, and how they get the
// same while it stands for one. Empty: nothing is written yet, or there are no others.
std::string view_way_to_other_labels();

// True when all labels of the sheet are worked on, not one for all places. If not yet, the user is asked.
bool view_work_on_sheet();
