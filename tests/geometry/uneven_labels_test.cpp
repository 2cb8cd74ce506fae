#include "geometry/uneven_labels.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <iterator>
#include <sstream>

#include "geometry/sample_label.h"

static ElementRecord text(int top, const char* content)
{
    ElementRecord element = element_at(ElementKind::text, 10, top, 60, 12);
    element.text = content;
    return element;
}

static ElementRecord frame(const char* name)
{
    ElementRecord element = element_at(ElementKind::shape, 0, 0);
    element.set_ends({0, 0}, {100, 40});
    element.text = name;
    return element;
}

static ElementRecord number(int series, int label)
{
    ElementRecord element = text(200, "");
    element.kind = ElementKind::running_number, element.link_number = series;
    element.text = std::to_string(label + 1), element.series_count = 240 - label;
    return element;
}

// Labels of a series that have these texts besides, each at a height of its own: "Saal Saal+Einlass Saal", where >
// means a little lower. A Rahmen is drawn around them. With | begins another series.
static Document sheet_with(const std::string& contents)
{
    Document sheet;
    sheet.labels.clear();
    std::istringstream labels(contents);
    int series = 1;
    for (std::string label; labels >> label;) {
        if (label == "|") {
            ++series;
            continue;
        }
        LabelPosition position;
        std::istringstream texts(label);
        for (std::string one; std::getline(texts, one, '+');)
            if (one.starts_with("Rahmen"))
                position.elements.push_back(frame(one.c_str()));
            else if (one.starts_with('>'))
                position.elements.push_back(text(104, one.c_str() + 1));
            else if (one != "-")
                position.elements.push_back(text(one.starts_with("Einlass") ? 100 : 10, one.c_str()));
        position.elements.push_back(number(series, static_cast<int>(sheet.labels.size())));
        sheet.labels.push_back(std::move(position));
    }
    return sheet;
}

static std::string texts_of(const std::vector<Standing>& uneven)
{
    std::string texts;
    for (const auto& [element, labels] : uneven)
        texts += element.text + std::to_string(*labels.begin()) + " ";
    return texts;
}

TEST(UnevenLabels, AreThoseThatGotSomethingLaterThanTheOthers)
{
    const struct {
        const char *sheet, *missing, *on_some, *model_and_others, *made_even;
    } cases[] = {
        {"Saal+Einlass Saal Saal", "Einlass0 ", "", "", "Saal+Einlass Saal+Einlass Saal+Einlass"},
        {"Foyer Saal Saal", "", "", "Foyer0 Saal1 ", "Foyer Foyer Foyer"},
        {"Einlass Saal Saal", "", "", "Einlass0 Saal1 ", "Einlass Einlass Einlass"},
        {"Saal Saal+Einlass Saal+Einlass", "", "", "Einlass1 ", "Saal Saal Saal"},
        {"Foyer Saal", "", "", "Foyer0 Saal1 ", "Foyer Foyer"},  // the others are on further sheets
        {"Saal Saal Foyer", "", "", "Saal0 Foyer2 ", "Foyer Foyer Foyer"},
        {"Saal+Einlass Saal+Einlass Foyer+Einlass_20 Saal+Einlass", "", "", "Saal0 Einlass0 Foyer2 Einlass_202 ",
         "Foyer+Einlass_20 Foyer+Einlass_20 Foyer+Einlass_20 Foyer+Einlass_20"},
        {"Anna+Einlass Bert+Einlass Cora+Einlass_20", "", "Anna0 Bert1 Cora2 ", "Einlass0 Einlass_202 ",
         "Anna+Einlass_20 Bert+Einlass_20 Cora+Einlass_20"},
        {"Saal Foyer Keller Saal Saal", "", "Saal0 Foyer1 Keller2 ", "", "Saal Foyer Keller Saal Saal"},
        {"Saal Saal Foyer Foyer", "", "Saal0 Foyer2 ", "", "Saal Saal Foyer Foyer"},
        {"Saal+Einlass Saal Foyer Foyer Saal", "Einlass0 ", "Saal0 Foyer2 ", "",
         "Saal+Einlass Saal+Einlass Foyer+Einlass Foyer+Einlass Saal+Einlass"},
        {"Saal Saal - Saal", "Saal0 ", "", "", "Saal Saal Saal Saal"},
        {"Saal Saal Foyer Saal+Einlass", "Einlass3 ", "Saal0 Foyer2 ", "",
         "Saal+Einlass Saal+Einlass Foyer+Einlass Saal+Einlass"},
        {"Saal+Einlass Saal Foyer+Einlass Saal", "Einlass0 ", "Saal0 Foyer2 ", "",
         "Saal+Einlass Saal+Einlass Foyer+Einlass Saal+Einlass"},
        {"Anna Bert Cora", "", "Anna0 Bert1 Cora2 ", "", "Anna Bert Cora"},
        {"Foyer Saal Saal+Einlass Saal", "Einlass2 ", "", "Foyer0 Saal1 ", "Foyer Foyer Foyer+Einlass Foyer"},
        {"Foyer Saal Keller Saal", "", "", "Foyer0 Saal1 Keller2 ", "Foyer Foyer Foyer Foyer"},
        {"Foyer Keller Keller Saal Saal Saal - Saal", "Saal3 ", "", "Foyer0 Keller1 Saal3 ",
         "Foyer Foyer Foyer Foyer Foyer Foyer Foyer Foyer"},
        {"- Keller Saal Saal", "", "", "Keller1 Saal2 ", "- - - -"},
        {"Anna+Einlass_20 Bert+Einlass Cora+Einlass", "", "Anna0 Bert1 Cora2 ", "Einlass_200 Einlass1 ",
         "Anna+Einlass_20 Bert+Einlass_20 Cora+Einlass_20"},
        {"Saal+Einlass_20 Saal+Einlass Anna+Einlass Bert+Einlass", "", "Saal0 Anna2 Bert3 ", "Einlass_200 Einlass1 ",
         "Saal+Einlass_20 Saal+Einlass_20 Anna+Einlass_20 Bert+Einlass_20"},
        {"Anna+Rahmen_2 Bert+Rahmen Cora+Rahmen", "", "Anna0 Bert1 Cora2 ", "Rahmen_20 Rahmen1 ",
         "Anna+Rahmen_2 Bert+Rahmen_2 Cora+Rahmen_2"},
        {"Anna+Einlass Bert+Einlass Cora+>Einlass", "", "Anna0 Bert1 Cora2 ", "",
         "Anna+Einlass Bert+Einlass Cora+>Einlass"},
        {"Saal+Einlass Saal+Einlass Saal+>Einlass", "", "", "Einlass0 Einlass2 ",
         "Saal+>Einlass Saal+>Einlass Saal+>Einlass"},
        {"Anna+Einlass Bert Cora", "", "Anna0 Einlass0 Bert1 Cora2 ", "", "Anna+Einlass Bert Cora"},
        {"Foyer+Einlass_20 Saal+Einlass Keller+Einlass Saal+Einlass", "", "",
         "Foyer0 Einlass_200 Saal1 Einlass1 Keller2 ",
         "Foyer+Einlass_20 Foyer+Einlass_20 Foyer+Einlass_20 Foyer+Einlass_20"},
        {"10,- 12,- 8,- ___ ___ ___ ___", "", "10,-0 12,-1 8,-2 ", "", "10,- 12,- 8,- ___ ___ ___ ___"},
        {"10,-+Einlass_20 12,-+Einlass 8,-+Einlass ___+Einlass ___+Einlass ___+Einlass ___+Einlass", "",
         "10,-0 12,-1 8,-2 ", "Einlass_200 Einlass1 ",
         "10,-+Einlass_20 12,-+Einlass_20 8,-+Einlass_20 ___+Einlass_20 ___+Einlass_20 ___+Einlass_20 ___+Einlass_20"},
        {"- Keller Saal -", "", "Keller1 Saal2 ", "", "- Keller Saal -"},
        {"Saal+Einlass Saal+Einlass", "", "", "", "Saal+Einlass Saal+Einlass"},
        {"Rose Rose Rose | Ahorn Ahorn", "", "", "", "Rose Rose Rose | Ahorn Ahorn"},
        {"Rose Rose Rose | Ahorn -", "Ahorn3 ", "", "", "Rose Rose Rose | Ahorn Ahorn"},
        {"- - - | Rahmen Rahmen", "", "", "", "- - - | Rahmen Rahmen"},
        {"Rose - - | Ahorn -", "Rose0 Ahorn3 ", "", "", "Rose Rose Rose | Ahorn Ahorn"},
        {"Rose Rose Rose | Eiche Ahorn Ahorn", "", "", "Eiche3 Ahorn4 ", "Rose Rose Rose | Eiche Eiche Eiche"}};
    for (const auto& [contents, missing, on_some, model_and_others, made_even] : cases) {
        Document sheet = sheet_with(contents);
        UnevenLabels found;
        for (const UnevenLabels& uneven : geo_find_uneven(sheet)) {
            std::ranges::copy(uneven.missing_elsewhere, std::back_inserter(found.missing_elsewhere));
            std::ranges::copy(uneven.on_some, std::back_inserter(found.on_some));
            std::ranges::copy(uneven.model_and_others, std::back_inserter(found.model_and_others));
            geo_make_even(sheet, uneven);
        }
        EXPECT_EQ(texts_of(found.missing_elsewhere), missing) << contents;
        EXPECT_EQ(texts_of(found.on_some), on_some) << contents;
        EXPECT_EQ(texts_of(found.model_and_others), model_and_others) << contents;
        EXPECT_EQ(sheet.labels, sheet_with(made_even).labels) << contents;
    }
    EXPECT_EQ(geo_find_uneven(sheet_with("Saal - | - -")).size(), 1u) << "one lettering for all";
}

TEST(UnevenLabels, GetTheirNumbersWhereTheyHaveMadeRoomForWhatComes)
{
    Document sheet = sheet_with("Saal+Einlass Saal Saal");
    sheet.labels[0].elements.back().top += 12;
    for (const UnevenLabels& uneven : geo_find_uneven(sheet))
        geo_make_even(sheet, uneven);
    for (const LabelPosition& label : sheet.labels) {
        ASSERT_EQ(label.elements.size(), 3u);
        EXPECT_EQ(label.elements.back().top, 212);
    }
    EXPECT_EQ(sheet.labels[2].elements.back().text, "3");
}

// A price list that lies on the whole sheet gets a new price on one label only. Where it was copied there, so may a
// line that one label has more be meant for all.
TEST(UnevenLabels, WithoutASeriesOnlyASingleOneIsNoted)
{
    const struct {
        const char *sheet, *noted, *noted_of_copies, *copies_made_even;
    } cases[] = {{"Saal Saal Foyer Saal", "Saal0 Foyer2 ", "Saal0 Foyer2 ", "Foyer Foyer Foyer Foyer"},
                 {"Saal Foyer Saal", "Saal0 Foyer1 ", "Saal0 Foyer1 ", "Foyer Foyer Foyer"},
                 {"Foyer Saal", "", "", "Foyer Saal"},
                 {"Saal Saal Foyer Foyer", "", "", "Saal Saal Foyer Foyer"},
                 {"Saal Foyer Keller", "", "", "Saal Foyer Keller"},
                 {"Saal Saal+Einlass Saal", "", "Einlass1 ", "Saal+Einlass Saal+Einlass Saal+Einlass"},
                 {"Saal+Einlass+Rahmen Saal Saal", "", "Einlass0 Rahmen0 ",
                  "Saal+Einlass+Rahmen Saal+Einlass+Rahmen Saal+Einlass+Rahmen"},
                 {"Saal+Einlass Saal", "", "", "Saal+Einlass Saal"},
                 {"Saal+Einlass Saal+Einlass Saal Saal", "", "", "Saal+Einlass Saal+Einlass Saal Saal"},
                 {"Saal+Einlass_19 Saal+Einlass_20 Saal Saal", "", "", "Saal+Einlass_19 Saal+Einlass_20 Saal Saal"},
                 {"Saal Saal Saal", "", "", "Saal Saal Saal"}};
    const auto without_series = [](const char* contents) {
        Document sheet = sheet_with(contents);
        for (LabelPosition& label : sheet.labels)
            label.elements.pop_back();
        return sheet;
    };
    for (const bool are_copies : {false, true})
        for (const auto& [contents, noted, noted_of_copies, copies_made_even] : cases) {
            Document sheet = without_series(contents);
            for (LabelPosition& label : sheet.labels)
                label.elements[0].origin = are_copies;
            std::string found;
            for (const UnevenLabels& uneven : geo_find_uneven(sheet)) {
                found += texts_of(uneven.model_and_others);
                EXPECT_TRUE(uneven.missing_elsewhere.empty() && uneven.on_some.empty()) << contents;
                geo_make_even(sheet, uneven);
            }
            EXPECT_EQ(found, are_copies ? noted_of_copies : noted) << contents;
            EXPECT_EQ(sheet.labels, without_series(found.empty() ? contents : copies_made_even).labels) << contents;
        }
}

// Each label has a name, and ! follows one in bold, # one in large letters and - one in small ones.
TEST(UnevenLabels, OfNamesTheOnlyOneThatLooksDifferentIsNoted)
{
    const std::pair<const char*, const char*> cases[] = {{"Anna! Bert Cora Dora", "Anna as others, 0"},
                                                         {"Anna Bert Cora! Dora-", "Cora as others, 2"},
                                                         {"Anna Bert# Cora Dora-", "Bert as others, 1"},
                                                         {"Anna Bert Cora- Dora", ""},
                                                         {"Anna! Bert! Cora Dora", ""},
                                                         {"Anna! Bert Cora# Dora", ""},
                                                         {"Anna Bert Cora Dora", ""},
                                                         {"Anna! Bert Cora", ""}};
    for (const bool are_copies : {true, false})
        for (const auto& [names, noted] : cases) {
            Document sheet;
            sheet.labels.clear();
            std::istringstream words(names);
            for (std::string word; words >> word;) {
                ElementRecord name = text(100, word.substr(0, 4).c_str());
                name.origin = are_copies ? 2 : static_cast<int>(sheet.labels.size()) + 2;
                name.set_font_weight(word.ends_with('!') ? FW_BOLD : FW_NORMAL);
                name.set_letter_height(word.ends_with('#') ? -120 : word.ends_with('-') ? -60 : -100);
                sheet.labels.push_back({.elements = {text(10, "Geschenk von"), name}});
            }
            std::string found;
            for (const UnevenLabels& uneven : geo_find_uneven(sheet))
                for (const auto& [text, as_others] : uneven.looks)
                    found += text.text +
                             (as_others.font_weight() == FW_NORMAL && as_others.letter_height() == -100 ? " as others, "
                                                                                                        : " else, ") +
                             std::to_string(uneven.model);
            EXPECT_EQ(found, noted) << names;
        }
}

// Price tags: the article is typed on each, the heading was copied to all. Each case gives the headings, where >
// means that the label was typed farther down and ! that its heading was typed anew. Behind = follow the lines of cards
// of which there are several, below their phone; each * before it begins another person's.
TEST(UnevenLabels, BesideTextsOfTheirOwnTheCopyThatWasChangedIsNoted)
{
    const struct {
        const char *headings, *noted, *made_even;
    } cases[] = {
        {"Neu Neu Rabatt Neu", "Neu0 Rabatt2 ", "Rabatt Rabatt Rabatt Rabatt"},
        {"Rabatt Neu Neu >Neu Neu", "", "Rabatt Neu Neu >Neu Neu"},
        {"Neu Neu >Neu Neu", "", "Neu Neu >Neu Neu"},
        {"Neu Neu >Rabatt Neu", "Neu0 Rabatt2 ", "Rabatt Rabatt >Rabatt Rabatt"},
        {"Neu Neu !Rabatt Neu", "", "Neu Neu Rabatt Neu"},
        {"Neu Neu Rabatt", "", "Neu Neu Rabatt"},
        {"Neu Rabatt Neu Rabatt Neu", "", "Neu Rabatt Neu Rabatt Neu"},
        {"Neu Neu Neu Neu", "", "Neu Neu Neu Neu"},
        {"24,- Neu Neu Neu Neu Neu Neu 50,-", "24,-0 Neu1 Neu1 50,-7 ", "24,- 24,- 24,- 24,- 24,- 24,- 24,- 50,-"},
        {"24,- Neu Neu Neu Neu Neu Neu 24,-", "", "24,- Neu Neu Neu Neu Neu Neu 24,-"},
        {"-10=Petra+p@ *-14=Jens+j@ -12=Petra+p@ *-14=Jens+j@ -12=Petra+p@", "-100 -122 ",
         "-10=Petra+p@ *-14=Jens+j@ -10=Petra+p@ *-14=Jens+j@ -10=Petra+p@"},
        {"**-1=Kim+k@ -12=Petra+p@ *-14=Jens+j@ **-1=Kim+k@ -12=Petra+p@ *-14=Jens+j@ **-1=Kim+k@ -10=Petra+p@",
         "-121 -107 ",
         "**-1=Kim+k@ -10=Petra+p@ *-14=Jens+j@ **-1=Kim+k@ -10=Petra+p@ *-14=Jens+j@ **-1=Kim+k@ -10=Petra+p@"},
        {"2=pH 2=KH 1=pH 1=KH 1=pH 1=KH", "20 12 21 13 ", "2=pH 2=KH 2=pH 2=KH 2=pH 2=KH"},
        {"2=pH 2=KH 2=pH 1=KH 1=pH 1=KH 1=pH", "", "2=pH 2=KH 2=pH 1=KH 1=pH 1=KH 1=pH"},
        {"rot=Rose rot=Rose gelb=Rose blau=Iris blau=Iris", "", "rot=Rose rot=Rose gelb=Rose blau=Iris blau=Iris"},
        {"-12=Petra+p@ -12=Petra+p@ !-10=Petra+p@ *-14=Jens+j@ *-14=Jens+j@", "",
         "-12=Petra+p@ -12=Petra+p@ -10=Petra+p@ *-14=Jens+j@ *-14=Jens+j@"}};
    const auto tags = [](const std::string& headings) {
        Document sheet;
        sheet.labels.clear();
        std::istringstream words(headings);
        for (std::string word; words >> word;) {
            const auto person = static_cast<int>(std::ranges::count(word, '*'));
            word.erase(0, person);
            const bool is_moved = word.starts_with('>'), is_typed = word.starts_with('!');
            std::istringstream lines(word.substr(is_moved || is_typed));
            std::string line;
            std::getline(lines, line, '=');
            Elements tag = {text(10, line.c_str())};
            tag[0].origin = is_typed ? 9 : 1;
            if (lines.eof())
                lines = std::istringstream("Artikel " + std::to_string(sheet.labels.size()));
            while (std::getline(lines, line, '+')) {
                tag.push_back(text(90 * static_cast<int>(tag.size()) + 10, line.c_str()));
                tag.back().origin = static_cast<int>(tag.size());
            }
            for (ElementRecord& one : tag)
                one.top += is_moved ? 90 : 0, one.edition = person;
            sheet.labels.push_back({.elements = std::move(tag)});
        }
        return sheet;
    };
    const auto places_on = [](const Document& sheet) {
        std::string places;
        for (const LabelPosition& label : sheet.labels)
            for (const ElementRecord& line : label.elements)
                places += line.text + " at " + std::to_string(line.top) + ", ";
        return places;
    };
    for (const auto& [headings, noted, made_even] : cases) {
        Document sheet = tags(headings);
        std::string found;
        for (const UnevenLabels& uneven : geo_find_uneven(sheet)) {
            found += texts_of(uneven.model_and_others);
            geo_make_even(sheet, uneven);
        }
        EXPECT_EQ(found, noted) << headings;
        EXPECT_EQ(places_on(sheet), places_on(tags(made_even))) << headings;
    }
}

// The parts of a series are coloured each in its own way: R, G and B begin a line in red, green and blue. The second
// line is the number's.
TEST(UnevenLabels, ACorrectedWordIsMeantForCopiesInAllColors)
{
    const struct {
        const char *lines, *noted, *made_even;
    } cases[] = {{"RKaffee RKafee GKafee GKafee BKafee", "Kaffee0 Kafee1 ", "RKaffee RKaffee GKaffee GKaffee BKaffee"},
                 {"RKafee RKafee GKaffee GKafee BKafee", "Kafee0 Kaffee2 ", "RKaffee RKaffee GKaffee GKaffee BKaffee"},
                 {"RKafee RKafee GKafee GKafee BKafee", "", "RKafee RKafee GKafee GKafee BKafee"},
                 {"RTee RTee RTee GKafee GKafee GKafee", "", "RTee RTee RTee GKafee GKafee GKafee"}};
    const auto sheet_of = [](const char* lines, bool has_series) {
        Document sheet;
        sheet.labels.clear();
        std::istringstream words(lines);
        for (std::string word; words >> word;) {
            const auto color = static_cast<int>(std::string("RGB").find(word[0]));
            Elements label = {text(10, word.c_str() + 1)};
            if (has_series)
                label.push_back(number(color + 1, static_cast<int>(sheet.labels.size())));
            for (ElementRecord& line : label)
                line.color = 0xffu << 8 * color, line.origin = 1 + static_cast<int>(&line - label.data());
            sheet.labels.push_back({.elements = std::move(label)});
        }
        return sheet;
    };
    for (const bool has_series : {true, false})
        for (const auto& [lines, noted, made_even] : cases) {
            Document sheet = sheet_of(lines, has_series);
            std::string found;
            for (const UnevenLabels& uneven : geo_find_uneven(sheet)) {
                found += texts_of(uneven.model_and_others);
                geo_make_even(sheet, uneven);
            }
            EXPECT_EQ(found, noted) << lines;
            EXPECT_EQ(sheet.labels, sheet_of(made_even, has_series).labels) << lines;
        }
}
