#pragma once
#include <windows.h>

#include <functional>
#include <string>
#include <vector>

#include "doc/document.h"
#include "doc/view.h"
#include "overlays/sheet_rules.h"
#include "print/sheet_pages.h"

// What of a sheet is printed
struct SheetChoice {
    std::vector<bool> labels = {}, parts = {};  // by position; those beyond the end are printed
    bool cut_marks = false;
    bool filled_in_only = false;  // of a form: only what its edit boxes hold

    static bool holds(const std::vector<bool>& chosen, int position)
    {
        return position >= static_cast<int>(chosen.size()) || chosen[position];
    }
    bool prints(const Document& sheet, int label) const;  // false also where nothing stands
    // Labels and parts are chosen on the sheet that is there, which may have been used before. The next ones are new.
    SheetChoice on_page(int page) const
    {
        SheetChoice choice = *this;
        if (page > 0)
            choice.labels.clear(), choice.parts.clear();
        return choice;
    }
};

// Draw on paper and in previews alike. `go_on` is asked after each label; false ends the drawing.
bool prt_draw_sheet(HDC dc, const Document& sheet, const SheetView& paper, const SheetChoice& choice,
                    View::Target target, const std::function<bool()>& go_on = {});
bool prt_draw_page(HDC dc, const PaperSide& page, const SheetView& paper, SheetChoice choice, View::Target target,
                   const std::function<bool()>& go_on = {});

// The description line that the document asks for; empty when it asks for none or the sheet has no room for it.
std::string prt_description_line(const Document& document, const std::string& file_name);
void prt_print_description_line(HDC dc, const Document& sheet, const SheetView& paper, const std::string& line);
