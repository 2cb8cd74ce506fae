#include "geometry/uneven_labels.h"

#include <gtest/gtest.h>

#include <sstream>

#include "geometry/sample_label.h"

static ElementRecord text(int top, const char* content)
{
    ElementRecord element = element_at(ElementKind::text, 10, top, 60, 12);
    element.text = content;
    return element;
}

static ElementRecord number(int label)
{
    ElementRecord element = text(50, "");
    element.kind = ElementKind::running_number, element.link_number = 1;
    element.text = std::to_string(label + 1), element.series_count = 240 - label;
    return element;
}

// Labels of a series that have these texts besides, each at a height of its own: "Saal Saal+Einlass Saal"
static Document sheet_with(const std::string& contents)
{
    Document sheet;
    sheet.labels.clear();
    std::istringstream labels(contents);
    for (std::string label; labels >> label;) {
        LabelPosition position;
        std::istringstream texts(label);
        for (std::string one; std::getline(texts, one, '+');)
            if (one != "-")
                position.elements.push_back(text(one == "Einlass" ? 30 : 10, one.c_str()));
        position.elements.push_back(number(static_cast<int>(sheet.labels.size())));
        sheet.labels.push_back(std::move(position));
    }
    return sheet;
}

static std::string texts_of(const std::vector<UnevenElement>& uneven)
{
    std::string texts;
    for (const auto& [label, element] : uneven)
        texts += element.text + std::to_string(label) + " ";
    return texts;
}

TEST(UnevenLabels, AreThoseThatGotSomethingLaterThanTheOthers)
{
    const struct {
        const char *sheet, *missing, *changed, *first_and_others, *made_even;
    } cases[] = {{"Saal+Einlass Saal Saal", "Einlass0 ", "", "", "Saal+Einlass Saal+Einlass Saal+Einlass"},
                 {"Foyer Saal Saal", "", "", "Foyer0 Saal1 ", "Foyer Foyer Foyer"},
                 {"Einlass Saal Saal", "", "", "Einlass0 Saal1 ", "Einlass Einlass Einlass"},
                 {"Saal Saal+Einlass Saal+Einlass", "", "", "Einlass1 ", "Saal Saal Saal"},
                 {"Foyer Saal", "", "", "Foyer0 Saal1 ", "Foyer Foyer"},  // the others are on further sheets
                 {"Saal Saal - Saal", "Saal0 ", "", "", "Saal Saal Saal Saal"},
                 {"Saal Saal Foyer Saal+Einlass", "Einlass3 ", "Foyer2 ", "",
                  "Saal+Einlass Saal+Einlass Foyer+Einlass Saal+Einlass"},
                 {"Anna Bert Cora", "", "", "", "Anna Bert Cora"},
                 {"Foyer Saal Saal+Einlass Saal", "Einlass2 ", "", "Foyer0 Saal1 ", "Foyer Foyer Foyer+Einlass Foyer"},
                 {"Foyer Saal Keller Saal", "", "Keller2 ", "Foyer0 Saal1 ", "Foyer Foyer Keller Foyer"},
                 {"- Keller Saal -", "", "Keller1 Saal2 ", "", "- Keller Saal -"},
                 {"Saal+Einlass Saal+Einlass", "", "", "", "Saal+Einlass Saal+Einlass"}};
    for (const auto& [contents, missing, changed, first_and_others, made_even] : cases) {
        Document sheet = sheet_with(contents);
        const UnevenLabels uneven = geo_find_uneven(sheet);
        EXPECT_EQ(texts_of(uneven.missing_elsewhere), missing) << contents;
        EXPECT_EQ(texts_of(uneven.changed), changed) << contents;
        EXPECT_EQ(texts_of(uneven.first_and_others), first_and_others) << contents;
        geo_make_even(sheet, uneven);
        EXPECT_EQ(sheet.labels, sheet_with(made_even).labels) << contents;
    }
}
