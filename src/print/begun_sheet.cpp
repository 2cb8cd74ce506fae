#include "print/begun_sheet.h"

#include <algorithm>

#include "formats/label_places.h"

struct BegunSheet {
    SheetFormat format;
    int places;
};
static std::vector<BegunSheet> g_begun;

static auto find_begun(const SheetFormat& format)
{
    return std::ranges::find_if(g_begun,
                                [&](const BegunSheet& sheet) { return ovl_is_same_sheet(sheet.format, format); });
}

int prt_begun_places(const SheetFormat& format)
{
    const auto sheet = find_begun(format);
    return sheet == g_begun.end() ? 0 : sheet->places;
}

void prt_note_begun_sheet(const SheetFormat& format, int places)
{
    if (const auto sheet = find_begun(format); sheet != g_begun.end())
        sheet->places = places;
    else
        g_begun.push_back({format, places});
}

int prt_begun_places_after(const PaperSide& page, const SheetChoice& choice, int places)
{
    const int all = page.sheets.front().format.label_count();
    int first = all, end = 0;
    for (const Document& sheet : page.sheets)
        for (int label = 0; label < std::min<int>(all, sheet.labels.size()); ++label)
            if (choice.prints(sheet, label))
                first = std::min(first, label), end = std::max(end, label + 1);
    const bool is_other_sheet = first < places;  // the begun one has no room there
    return end == 0 || (is_other_sheet && end == all) ? places : end % all;
}
