#include "canvas/copies_on_labels.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "barcode/barcode_request.h"
#include "barcode/barcode_size.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/linked_elements.h"
#include "doc/undo.h"
#include "formats/format_lookup.h"
#include "formats/format_record.h"
#include "geometry/element_box.h"
#include "geometry/element_size.h"
#include "geometry/groups.h"
#include "geometry/overhang.h"
#include "geometry/resizing.h"
#include "geometry/sample_label.h"
#include "geometry/turning.h"
#include "geometry/uneven_labels.h"
#include "picture/shapes.h"
#include "program_folder.h"
#include "text/arc_text.h"

static Elements grouped_pair()
{
    ElementRecord element;
    element.kind = ElementKind::text;
    element.set_state(state_grouped, true);
    element.group_number = 1;
    return {element, element};
}

TEST(CopiesOnLabels, FillsWhatHasRoomAndTellsOfTheRest)
{
    Document d;
    d.labels.resize(2);
    d.labels[1].elements = grouped_pair();
    for (ElementRecord& element : d.labels[1].elements)
        element.text = "da", element.move_to({0, 50});
    d.parts = {Elements(max_part_elements - 2), Elements(max_part_elements - 1)};
    EXPECT_TRUE(doc_copy_to_labels(d, grouped_pair(), {{false, true}, {true, false}}));
    EXPECT_TRUE(d.labels[0].elements.empty());
    EXPECT_EQ(d.parts[0].size(), max_part_elements);

    const Elements& filled = d.labels[1].elements;
    ASSERT_EQ(filled.size(), 4u);
    EXPECT_EQ(filled[2].group_number, filled[3].group_number);
    EXPECT_NE(filled[1].group_number, filled[2].group_number);

    EXPECT_FALSE(doc_copy_to_labels(d, grouped_pair(), {{true, false}, {false, true}}));
    EXPECT_EQ(d.labels[0].elements.size(), 2u);
    EXPECT_EQ(d.parts[1].size(), max_part_elements - 1);
    doc_clear_labels(d, {{false, true}, {true, false}});
    EXPECT_TRUE(d.labels[1].elements.empty() && d.parts[0].empty() && !d.labels[0].elements.empty());
}

TEST(CopiesOnLabels, WhatIsCopiedAgainTakesThePlaceOfItsOlderCopy)
{
    const auto at = [](ElementKind kind, int top, const char* text) {
        ElementRecord element;
        element.kind = kind, element.text = text;
        element.move_to({10, top});
        return element;
    };
    const ElementRecord frame = at(ElementKind::shape, 10, ""), name = at(ElementKind::text, 10, "Archiv");
    const ElementRecord year = at(ElementKind::year, 50, "2026"), next_year = at(ElementKind::year, 50, "2027");
    Document d;
    d.labels.resize(2);
    EXPECT_TRUE(doc_copy_to_labels(d, {frame, name, year}, {{false, true}, {}}));
    EXPECT_TRUE(doc_copy_to_labels(d, {frame, next_year}, {{false, true}, {}}));
    EXPECT_EQ(d.labels[1].elements, (Elements{frame, name, next_year}));

    ElementRecord inner = at(ElementKind::text, 10, "innen"), outer = at(ElementKind::text, 10, "außen");
    inner.arc_amount = 90, inner.arc_radius = 50, outer.arc_amount = 90, outer.arc_radius = 80;
    d.labels[1].elements = {inner};
    EXPECT_TRUE(doc_copy_to_labels(d, {outer}, {{false, true}, {}}));
    EXPECT_EQ(d.labels[1].elements, (Elements{inner, outer})) << "round one middle";

    ElementRecord bow = at(ElementKind::text, 40, "Danke, Anna!");
    bow.arc_radius = 100, bow.arc_amount = text_arc_amount(bow, false);
    ElementRecord longer = bow;
    longer.text = "Danke, liebe Beate!";
    text_keep_arc_middle(bow, longer);
    d.labels[1].elements = {bow};
    EXPECT_TRUE(doc_copy_to_labels(d, {longer}, {{false, true}, {}}));
    EXPECT_EQ(d.labels[1].elements, Elements{longer});
}

// The name is longer and stands in the middle, so the lines below it have moved. A shadow is no older copy, nor is what
// a label says in the place of another line.
TEST(CopiesOnLabels, NothingIsLeftOfTextsThatHaveMovedSinceTheyWereCopied)
{
    const auto line = [](const char* text, int left, int top) {
        ElementRecord element = element_at(ElementKind::text, left, top);
        element.text = text;
        return element;
    };
    const ElementRecord shadow = line("Ulm", 62, 142), own = line("Lager", 200, 10);
    const Elements copies = {line("Annemarie", 40, 10), line("Lager", 70, 60), line("Ulm", 60, 140)};
    Document d;
    d.labels.resize(2);
    d.labels[0].elements = copies;
    d.labels[0].elements.insert(d.labels[0].elements.end(), {shadow, line("Einkauf", 200, 10)});
    d.labels[1].elements = {line("Eva", 80, 10), line("Lager", 70, 45), line("Ulm", 60, 90), shadow, own};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, {{false, true}, {}}));
    std::string texts;
    for (const ElementRecord& element : d.labels[1].elements)
        texts += element.text + " ";
    EXPECT_EQ(texts, "Annemarie Lager Ulm Ulm Lager ");
}

static ElementRecord line_at(const char* text, int top)
{
    ElementRecord element = element_at(ElementKind::text, 10, 0);
    element.text = text;
    geo_move_element(element, 0, top);
    return element;
}

// What the open label has been is known, also by the origins of its elements.
static void begin_change(Document& document)
{
    doc_set_origins(document.elements());
    undo_clear_all();
    undo_take_step(document);
}

// Only the name is copied. The date has made room for it, and the place for the date.
TEST(CopiesOnLabels, LinesBelowOneThatHasGrownMakeRoomForItOnAllLabels)
{
    ElementRecord name = line_at("Anna", 10);
    Document d;
    d.labels.resize(2);
    d.labels[1].elements = {line_at("Fisch", 200), name, line_at("12. Juni", 42), line_at("Ulm", 74)};
    name.set_letter_height(-170);
    d.labels[0].elements = {line_at("Fisch", 200), name, line_at("12. Juni", 64), line_at("Ulm", 96)};
    EXPECT_TRUE(doc_copy_to_labels(d, {name}, {{false, true}, {}}));
    EXPECT_EQ(d.labels[1].elements, d.labels[0].elements);
}

// Their labels have more lines than the open one, where the title has grown or a new line has come below it.
TEST(CopiesOnLabels, WhatLabelsHaveOfTheirOwnMakesRoomWithTheLinesAboveIt)
{
    ElementRecord title = line_at("Fest", 10);
    Elements older = {title, line_at("12. Juni", 42), line_at("Lena", 74), line_at("Leitung", 106)};
    doc_set_origins(older);
    title.set_letter_height(-170);
    for (const ElementRecord& copy : {title, line_at("in Ulm", 42)}) {
        Document d;
        d.format.label_width = 100, d.format.label_height = 60;
        d.labels.resize(2);
        Elements& open = d.labels[0].elements = {copy, older[1], older[2]};
        open[1].top = 74, open[2].top = 106, open[2].text = "Paul";
        if (copy.text != "Fest")
            open.insert(open.begin(), older[0]);
        d.labels[1].elements = older;
        EXPECT_TRUE(doc_copy_to_labels(d, {copy}, {{false, true}, {}}));
        std::string texts;
        for (const ElementRecord& element : d.labels[1].elements)
            texts += element.text + " " + std::to_string(element.top) + " ";
        EXPECT_NE(texts.find("12. Juni 74 Lena 106 Leitung 138 "), std::string::npos) << texts;
        EXPECT_NE(texts.find("Fest 10 "), std::string::npos) << texts;
        EXPECT_NE(texts.find(copy.text), std::string::npos) << texts;
    }
}

// Each label has got a text of its own since they were copied, here below the others or between them.
TEST(CopiesOnLabels, ANewTextLeavesWhatOtherLabelsHaveElsewhere)
{
    for (const auto& [top, angle] : {std::pair(42, 0), {150, 0}, {42, 90}}) {
        const auto line = [angle = angle](const char* text, int place) {
            ElementRecord element = line_at(text, place);
            if (element.angle = angle; angle == 90)
                element.move_to({place, 200});
            return element;
        };
        const Elements alike = {line("Angebot", 10), line("Ulm", 42)};
        Document d;
        d.format.label_width = 100, d.format.label_height = 60;
        d.labels.resize(3);
        const ElementRecord greeting = line("Frohe Ostern", top);
        d.labels[0].elements = {alike[0], line("Ulm", top == 42 ? 74 : 42), greeting};
        d.labels[1].elements = d.labels[2].elements = {alike[0], alike[1], line("10% Rabatt", 74)};
        EXPECT_TRUE(doc_copy_to_labels(d, {greeting}, {{false, true, true}, {}}));
        std::string texts;
        for (const ElementRecord& element : d.labels[1].elements)
            texts += element.text + " ";
        EXPECT_EQ(texts, "Angebot Ulm 10% Rabatt Frohe Ostern ");
    }
}

// The title has grown, and the lines below it have gone down.
TEST(CopiesOnLabels, ALargerTitleLeavesTheNamesOfTheOthers)
{
    const auto line = [](const char* text, int left, int top, int size) {
        ElementRecord element = element_at(ElementKind::text, left, top);
        element.text = text, element.font_height = -size;
        return element;
    };
    for (const int left : {40, 20}) {  // begun there, or in the middle
        Document d;
        d.labels.resize(2);
        d.labels[0].elements = {line("Gut", left, 10, 250), line("Paul", 40, 90, 100), line("B", 40, 123, 100)};
        d.labels[1].elements = {line("Gut", 40, 10, 100), line("Lena", 40, 43, 100), line("BE", 40, 76, 100)};
        const ChosenLabels others = {{false, true}, {}};
        const Elements title = {d.labels[0].elements[0]};
        EXPECT_TRUE(doc_find_own(d, title, others).empty()) << "nothing to ask";
        EXPECT_TRUE(doc_copy_to_labels(d, title, others));
        std::string texts;
        for (const ElementRecord& element : d.labels[1].elements)
            texts += element.text + " " + std::to_string(element.left) + "," + std::to_string(element.top) + " ";
        EXPECT_EQ(texts, "Gut " + std::to_string(left) + ",10 Lena 40,90 BE 40,123 ");
        EXPECT_TRUE(doc_copy_to_labels(d, d.labels[0].elements, others));
        EXPECT_EQ(d.labels[1].elements, d.labels[0].elements);

        d.labels[1].elements = {line("Lena", 40, 100, 100), line("BE", 40, 133, 100), line("Gut", 40, 10, 100)};
        EXPECT_TRUE(doc_find_own(d, title, others).empty());
        EXPECT_TRUE(doc_copy_to_labels(d, title, others));
        EXPECT_EQ(d.labels[1].elements[0].text, "Lena") << "which had its title last";
        EXPECT_EQ(d.labels[1].elements.size(), 3u);
    }
}

// Letters do not fill their box, so close lines lap over each other a little.
TEST(CopiesOnLabels, ACloseLineStaysBesideTheCopyThatTakesThePlaceOfAnother)
{
    for (const int angle : {0, 90, 180, 270}) {
        const auto line = [&](const char* text, int way) {
            ElementRecord element = element_at(ElementKind::text, 150, 100);
            element.text = text, element.angle = angle;
            element.move_to(angle % 180 == 0 ? LabelPoint{150, 100 + way} : LabelPoint{150 + way, 100});
            return element;
        };
        const Elements copies = {line("Eva", 0)};
        const ElementRecord town = line("Bonn", 28);
        Document d;
        d.labels.resize(2);
        d.labels[0].elements = copies;
        d.labels[1].elements = {line("Max", 0), town};
        EXPECT_TRUE(doc_copy_to_labels(d, copies, {{false, true}, {}}));
        EXPECT_EQ(d.labels[1].elements, (Elements{copies[0], town})) << angle;
    }
}

// Which was put there first or last, and says nothing about the title and the names
TEST(CopiesOnLabels, ALabelWithALogoOfItsOwnKeepsItsNamesAndGetsTheCorrectedTitle)
{
    const auto line = [](const char* text, int top, int size) {
        ElementRecord element = line_at(text, top);
        element.font_height = -size;
        return element;
    };
    ElementRecord logo = element_at(ElementKind::picture, 200, 150, 30, 30);
    logo.set_picture_file("Logo.png");
    for (const bool is_first : {false, true}) {
        Document d;
        d.labels.resize(3);
        d.labels[0].elements = {line("Gut!", 10, 250), line("Paul", 90, 100), line("Hof", 123, 100)};
        const Elements before = {line("Gut", 10, 100), line("Lena", 43, 100), line("Hof", 76, 100)};
        d.labels[1].elements = d.labels[2].elements = before;
        d.labels[2].elements[1].text = "Eva";
        Elements& label = d.labels[1].elements;
        label.insert(is_first ? label.begin() : label.end(), logo);
        EXPECT_TRUE(doc_copy_to_labels(d, {d.labels[0].elements[0]}, {{false, true, true}, {}}));
        Elements wanted = d.labels[0].elements;
        wanted[1].text = "Eva";
        EXPECT_EQ(d.labels[2].elements, wanted);
        wanted[1].text = "Lena";
        wanted.insert(is_first ? wanted.begin() : wanted.end(), logo);
        EXPECT_EQ(label, wanted);
    }
}

TEST(CopiesOnLabels, ANewLineDoesNotReplaceAnotherThatTheOthersHaveBelowTheirs)
{
    const auto line = [](const char* text, int top) {
        ElementRecord element = element_at(ElementKind::text, 40, top);
        element.text = text;
        return element;
    };
    Document d;
    d.labels.resize(3);
    d.labels[0].elements = {line("Gut", 10), line("250 g", 150)};
    d.labels[1].elements = d.labels[2].elements = {line("Gut", 10), line("Bio", 80)};
    const ChosenLabels others = {{false, true, true}, {}};
    EXPECT_TRUE(doc_find_own(d, d.labels[0].elements, others).empty()) << "both have room";
    EXPECT_TRUE(doc_copy_to_labels(d, d.labels[0].elements, others));
    EXPECT_EQ(d.labels[2].elements, (Elements{line("Gut", 10), line("Bio", 80), line("250 g", 150)}));
}

// A photo of another season, cropped, moved and enlarged, a frame made larger and a logo put elsewhere
TEST(CopiesOnLabels, NothingIsLeftOfPicturesAndFramesThatHaveChangedSinceTheyWereCopied)
{
    const auto picture = [](const char* file, int left, int top, int width, int height) {
        ElementRecord element = element_at(ElementKind::picture, left, top, width, height);
        element.set_picture_file(file);
        return element;
    };
    const auto frame = [](int size) {
        ElementRecord element = element_at(ElementKind::shape, 5, 5, size, size);
        element.set_ends({5, 5}, {5 + size, 5 + size});
        return element;
    };
    const ElementRecord own = picture("Vegan.png", 100, 100, 20, 20), logo = picture("Logo.png", 150, 10, 30, 30);
    ElementRecord autumn = picture("Herbst.jpg", 20, 20, 130, 110);
    autumn.kind = ElementKind::cut_picture;
    Document d;
    d.labels.resize(2);
    const Elements copies = d.labels[0].elements = {frame(200), autumn, logo};
    d.labels[1].elements = {frame(180), picture("Ostern.jpg", 40, 30, 313, 313), picture("Logo.png", 10, 170, 30, 30),
                            own};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, {{false, true}, {}}));
    EXPECT_EQ(d.labels[1].elements, (Elements{frame(200), autumn, logo, own}));
}

TEST(CopiesOnLabels, CopiesCanBeSeenOnPartsThatAreSmallerThanTheirLabel)
{
    Document d;
    d.format.code = "(4";  // discs with round labels of 40 mm, that is 151 units
    d.labels.resize(1), d.parts.resize(2);
    for (const int width : {60, 80}) {  // what has become longer takes the place of its older copy
        const auto at = [=](int left, int top) { return element_at(ElementKind::barcode, left, top, width, 20); };
        const Elements copies = {at(190, 60), at(120, 90), at(20, 400)};
        EXPECT_TRUE(doc_copy_to_labels(d, copies, {{true}, {true, false}}));
        EXPECT_EQ(d.labels[0].elements, copies);
        std::string places;
        for (const ElementRecord& copy : d.parts[0])
            places += std::to_string(copy.left) + "," + std::to_string(copy.top) + " ";
        EXPECT_EQ(places, "0,60 120,90 20,0 ");
    }
}

// A ground coloured anew must not cover the numbers of the other labels, and a new one belongs below them, too.
TEST(CopiesOnLabels, CopiesLieBelowWhatLiesAboveThemOnTheirOwnLabel)
{
    ElementRecord ground = element_at(ElementKind::shape, 5, 5, 50, 50),
                  number = element_at(ElementKind::text, 20, 20, 9, 9);
    number.kind = ElementKind::running_number, number.link_number = 1, number.series_count = 2, number.text = "1";
    ElementRecord next_number = number;
    next_number.text = "2", next_number.series_count = 1;
    Document d;
    d.labels.resize(2);
    d.labels[1].elements = {ground, next_number};
    ground.color = RGB(200, 0, 0);
    EXPECT_TRUE(doc_copy_to_labels(d, {ground}, {{false, true}, {}}));
    EXPECT_EQ(d.labels[1].elements, (Elements{ground, next_number}));
    const ElementRecord frame = element_at(ElementKind::shape, 1, 1, 70, 70);
    EXPECT_TRUE(doc_copy_to_labels(d, {frame, ground, number}, {{false, true}, {}}));
    EXPECT_EQ(d.labels[1].elements, (Elements{frame, ground, next_number})) << "the series is there already";

    const ElementRecord name = line_at("Anna", 20), other_name = line_at("Eva", 20);
    d.labels[0].elements = {ground, name}, d.labels[1].elements = {other_name};
    doc_set_origins(d.labels[0].elements);
    EXPECT_TRUE(doc_copy_to_labels(d, {d.labels[0].elements[0]}, {{false, true}, {}}));
    EXPECT_EQ(d.labels[1].elements, (Elements{ground, other_name})) << "copied alone";
}

// The crest was copied before, and now a stripe comes behind the names.
TEST(CopiesOnLabels, AStripeBehindTheNameOfTheOpenLabelLiesBehindTheOthersToo)
{
    SampleLabel sample;
    Document& d = sample.document;
    const ElementRecord crest = element_at(ElementKind::shape, 200, 5, 30, 30);
    d.labels.assign(2, {});
    d.labels[0].elements = {line_at("Anna", 20), crest};
    doc_set_origins(d.elements());
    d.labels[1].elements = d.elements();
    d.labels[1].elements[0].text = "Eva";
    d.elements().insert(d.elements().begin(), element_at(ElementKind::shape, 5, 10, 100, 50));
    begin_change(d);
    const Elements copies = d.elements();
    const ChosenLabels others = {{false, true}, {}, true};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    undo_clear_all();
    ASSERT_EQ(d.labels[1].elements.size(), 3u);
    EXPECT_EQ(d.labels[1].elements[0], copies[0]);
    EXPECT_EQ(d.labels[1].elements[1].text, "Eva");
}

// "1" is large and "Anna Bauer" below it small. On the next label both were typed in small letters.
TEST(CopiesOnLabels, LinesOfLabelsThatSayNothingAlikeCorrespondInTheirOrder)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto locker = [](const char* number, const char* name, int height) {
        Elements lines = {line_at(number, 10), line_at(name, 10 + height)};
        lines[0].set_letter_height(-2 * height), lines[1].set_letter_height(-40);
        return lines;
    };
    d.labels.assign(2, {});
    d.labels[0].elements = locker("1", "Anna Bauer", 100), d.labels[1].elements = locker("2", "Lena Schulz", 20);
    begin_change(d);
    const Elements copies = d.elements();
    const ChosenLabels others = {{false, true}, {}, true};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    undo_clear_all();
    std::string lines;
    for (const ElementRecord& line : d.labels[1].elements)
        lines += line.text + " " + std::to_string(line.letter_height()) + ", ";
    EXPECT_EQ(lines, "2 -200, Lena Schulz -40, ");
}

// Those in the middle stay there. A new colour may have been saved yesterday, so no undo tells of it. A name
// that was made green on purpose keeps its colour.
TEST(CopiesOnLabels, NamesThatLabelsKeepTakeOnTheLookThatMostHadInCommon)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto in_middle = [&](ElementRecord text) {
        const RECT box = geo_get_element_box(sample.scene(), text);
        geo_move_element(text, (300 - box.left - box.right) / 2, 0);
        return text;
    };
    const auto change = [&](ElementRecord text, COLORREF color) {
        text.color = color, text.set_face("Courier New", 0), text.set_font_weight(700);
        return in_middle(text);
    };
    const char* names[] = {"Anna", "Maximilian", "Eva", "Jo", "Ida"};
    for (const COLORREF color_of_eva : {RGB(0, 0, 0), RGB(0, 128, 0)}) {
        d.labels.assign(5, {});
        for (int i = 0; i < 5; ++i)
            d.labels[i].elements = {in_middle(line_at("Fest", 10)), in_middle(line_at(names[i], 60))};
        d.labels[2].elements[1].color = color_of_eva;
        const Document before = d;
        const bool is_green = color_of_eva != 0;

        ElementRecord& changed = d.labels[0].elements[1];
        changed = change(changed, RGB(200, 0, 0));
        const ChosenLabels others = {{false, true, true, true, false}, {}};
        const Elements copies = d.labels[0].elements;
        const OwnContents own = doc_find_own(d, copies, others);
        ASSERT_FALSE(own.empty());
        EXPECT_TRUE(doc_copy_to_labels(d, copies, others, own));
        for (const int i : {1, 2, 3}) {
            const ElementRecord& name = before.labels[i].elements[1];
            EXPECT_EQ(d.labels[i].elements[1], change(name, is_green && i == 2 ? name.color : RGB(200, 0, 0))) << i;
        }
        EXPECT_EQ(d.labels[4].elements, before.labels[4].elements) << "not chosen";
    }
}

// Two families behind one door: the second name stayed in the old font. A floor in small letters was never like them,
// and a house number that is not copied keeps its font as on the open label.
TEST(CopiesOnLabels, FurtherNamesOnALabelGoOnLookingLikeTheFirst)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto in_new_font = [](ElementRecord text) {
        text.set_face("Courier New", 0), text.color = RGB(200, 0, 0);
        return text;
    };
    ElementRecord floor = line_at("2. Stock", 130);
    floor.set_letter_height(-50);
    const ElementRecord house = line_at("Haus 7", 10), mueller = line_at("Müller", 50),
                        schmidt = line_at("Schmidt", 50), petersen = line_at("Petersen", 90);
    for (const bool copies_house : {false, true}) {
        d.labels.assign(4, {});
        d.labels[0].elements = {house, in_new_font(mueller)};
        d.labels[1].elements = {house, schmidt, petersen, floor};
        d.labels[2].elements = {house, mueller, petersen};
        d.labels[3].elements = {house, line_at("Otto", 50)};
        Elements copies = d.labels[0].elements;
        if (!copies_house)
            copies.erase(copies.begin());
        const ChosenLabels others = {{false, true, true, true}, {}};
        EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
        EXPECT_EQ(d.labels[1].elements, (Elements{house, in_new_font(schmidt), in_new_font(petersen), floor}));
        EXPECT_EQ(d.labels[2].elements, (Elements{house, in_new_font(mueller), in_new_font(petersen)}));
    }
}

TEST(CopiesOnLabels, NamesThatLabelsKeepMoveWithTheLinesOfTheOpenLabel)
{
    SampleLabel sample;
    Document& d = sample.document;
    const char* const places[] = {"Erster", "Zweiter", "Dritter", "Erster", "Erster"};
    const char* const classes[] = {"Herren", "Herren", "Herren", "Damen", "Jugend"};
    const auto medal = [&](int i, int top) { return Elements{line_at(places[i], top), line_at(classes[i], top + 32)}; };
    d.labels.assign(5, {});
    for (int i = 1; i < 5; ++i)
        d.labels[i].elements = medal(i, 10);
    const Elements copies = d.labels[0].elements = medal(0, 90);
    const auto copy_to = [&](const ChosenLabels& chosen) {
        EXPECT_TRUE(doc_copy_to_labels(d, copies, chosen, doc_find_own(d, copies, chosen)));
    };
    copy_to({{false, true, true, true, true}, {}});
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(d.labels[i].elements, medal(i, 90)) << i;

    const Elements put_higher = d.labels[2].elements = {line_at("Dritter", 50), line_at("Herren", 122)};
    for (const bool to_all : {true, false}) {
        copy_to({{false, to_all, true, to_all, to_all}, {}});
        EXPECT_EQ(d.labels[2].elements, put_higher) << to_all;
    }
}

// Some begin at the same place by chance, as their words are equally long.
TEST(CopiesOnLabels, TextsInTheMiddleOfTheirLabelsStandWhereTheCopiedOneDoes)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto tray = [&](const char* time) {
        ElementRecord line = line_at(time, 32);
        const RECT box = geo_get_element_box(sample.scene(), line);
        geo_move_element(line, (300 - box.left - box.right) / 2, 0);
        return Elements{line, line_at("Hoffmann", 100)};
    };
    const char* const times[] = {"morgens", "mittags", "mittags", "abends", "nachts"};
    for (const int moved : {0, 40}) {
        d.labels.assign(5, {});
        for (int i = 0; i < 5; ++i)
            d.labels[i].elements = tray(times[i]);
        geo_move_element(d.elements()[0], moved, moved / 4);
        const Elements copies = d.elements();
        const ChosenLabels others = {{false, true, true, true, true}, {}};
        EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
        for (int i = 0; i < 5; ++i) {
            EXPECT_EQ(d.labels[i].elements[0].text, times[i]);
            EXPECT_NEAR(d.labels[i].elements[0].left, tray(times[i])[0].left + moved, 1) << times[i];
            EXPECT_EQ(d.labels[i].elements[0].top, 32 + moved / 4) << times[i];
        }
    }
}

// In larger letters long names had to move back from the edge. One short name stands elsewhere on purpose, and one has
// no room at all.
TEST(CopiesOnLabels, LongNamesBeginWhereAllDoOnceSmallerLettersHaveRoomThere)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto name = [&](const char* text, int left, int height) {
        ElementRecord line = line_at(text, 50);
        line.left = left;
        line.set_letter_height(-height);
        geo_bring_onto_label(sample.scene(), line);
        return line;
    };
    const std::pair<const char*, int> names[] = {{"Freitag", 40},
                                                 {"Montag", 40},
                                                 {"Donnerstag, Nordost", 40},
                                                 {"Donnerstag, Nordwest", 40},
                                                 {"Samstag", 70},
                                                 {"Donnerstag, Schleswig-Holstein", 40}};
    d.labels.assign(6, {});
    for (int i = 0; i < 6; ++i)
        d.labels[i].elements = {name(names[i].first, names[i].second, 93)};
    begin_change(d);
    d.elements()[0].set_letter_height(-85);
    const Elements copies = d.elements();
    const ChosenLabels others = {{false, true, true, true, true, true}, {}, true};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    undo_clear_all();
    for (int i = 0; i < 6; ++i) {
        const ElementRecord &line = d.labels[i].elements[0], expected = name(names[i].first, names[i].second, 85);
        EXPECT_EQ(std::tuple(line.text, line.left, line.letter_height()),
                  std::tuple(expected.text, expected.left, expected.letter_height()));
    }
}

// All labels were copied from the first before it got its last line.
TEST(CopiesOnLabels, ANewLineComesToOneRowAfterTheOtherWithoutAQuestion)
{
    SampleLabel sample;
    Document& d = sample.document;
    for (const bool is_alone : {true, false}) {
        Elements lines = {line_at("Titel", 10), line_at("Neu", 42)};
        doc_set_origins(lines);
        d.labels.assign(6, {});
        for (LabelPosition& label : d.labels)
            label.elements = {lines[0]};
        begin_change(d);
        d.elements() = lines;
        const Elements copies = is_alone ? Elements{lines[1]} : lines;
        for (const std::vector<bool>& row : {std::vector<bool>{false, true, true},
                                             {false, false, false, true, true},
                                             {false, true, true, true, true, true}}) {
            ChosenLabels chosen = {row, {}, !is_alone};
            chosen.labels.resize(d.labels.size());
            const OwnContents own = doc_find_own(d, copies, chosen);
            EXPECT_FALSE(own.is_asked);
            undo_take_step(d);
            EXPECT_TRUE(doc_copy_to_labels(d, copies, chosen, own));
        }
        for (const LabelPosition& label : d.labels)
            EXPECT_EQ(label.elements.size(), 2u);
        undo_clear_all();
    }
}

// One begins where the others do, one was put elsewhere.
TEST(CopiesOnLabels, WhatALabelHasMoreMovesWithTheLinesItIsFlushWith)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto lines = [](int right, int down) {
        Elements all = {line_at("Titel", 10), line_at("Zeile", 42), line_at("Extra", 74), line_at("Rand", 106)};
        for (int i = 0; i < 3; ++i)
            geo_move_element(all[i], right, down);
        geo_move_element(all[3], 47, 0);
        return all;
    };
    for (const auto& [right, down] : {std::pair(20, 0), {20, 3}, {0, -5}}) {
        const Elements before = lines(0, 0), after = lines(right, down);
        d.labels.assign(2, {});
        d.labels[0].elements = {before[0], before[1]}, d.labels[1].elements = before;
        doc_set_origins(d.elements());
        begin_change(d);
        for (ElementRecord& line : d.elements())
            geo_move_element(line, right, down);
        const Elements copies = d.elements();
        const ChosenLabels others = {{false, true}, {}, true};
        EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
        undo_clear_all();
        for (int i = 0; i < 4; ++i) {
            const ElementRecord& line = d.labels[1].elements[i];
            EXPECT_EQ(std::tuple(line.text, line.left, line.top),
                      std::tuple(after[i].text, after[i].left, after[i].top));
        }
    }
}

// Typed by hand, they begin at different places. Now the first is put into the middle.
TEST(CopiesOnLabels, WhatIsMovedOnTheOpenLabelMovesAllThatOthersKeep)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto middle = [&](const ElementRecord& line) {
        const RECT box = geo_get_element_box(sample.scene(), line);
        return (box.left + box.right) / 2;
    };
    const char* const names[] = {"Nr. 101", "KR-AK 3", "Nr. 9", "Škoda"};
    d.labels.assign(4, {});
    for (int i = 0; i < 4; ++i) {
        d.labels[i].elements = {line_at(names[i], 10 + 2 * i)};
        geo_move_element(d.labels[i].elements[0], 3 * i, 0);
    }
    begin_change(d);
    geo_move_element(d.elements()[0], 150 - middle(d.elements()[0]), 70);
    const Elements copies = d.elements();
    const ChosenLabels others = {{false, true, true, true}, {}, true};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    undo_clear_all();
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(d.labels[i].elements[0].text, names[i]);
        EXPECT_NEAR(middle(d.labels[i].elements[0]), 150, 1) << names[i];
        EXPECT_EQ(d.labels[i].elements[0].top, 80) << names[i];
    }
}

// Two door signs: nothing else tells whether words begin, end or have their middle at one place.
TEST(CopiesOnLabels, TheOnlyOtherWordGoesWhereTheCopiedOneIsPut)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto box_of = [&](int label) { return geo_get_element_box(sample.scene(), d.labels[label].elements[0]); };
    const auto left = [](const RECT& box) { return box.left; };
    const auto middle = [](const RECT& box) { return (box.left + box.right) / 2; };
    const auto right = [](const RECT& box) { return box.right; };
    const struct {
        LONG (*stands_by)(const RECT& box);
        int apart;               // when they were typed
        bool is_from_yesterday;  // and no step of undo tells of it
    } cases[] = {{left, 0, false}, {left, 60, false}, {left, 60, true}, {middle, 3, false}, {right, 0, false}};
    for (const auto& [stands_by, apart, is_from_yesterday] : cases) {
        d.labels = {{.elements = {line_at("Bad", 50)}}, {.elements = {line_at("Abstellraum", 70)}}};
        geo_move_element(d.elements()[0], 140 - stands_by(box_of(0)), 0);
        geo_move_element(d.labels[1].elements[0], 140 + apart - stands_by(box_of(1)), 0);
        begin_change(d);
        geo_move_element(d.elements()[0], 10, -40);
        if (is_from_yesterday)
            undo_clear_all();
        const Elements copies = d.elements();
        const ChosenLabels others = {{false, true}, {}, true};
        EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
        undo_clear_all();
        EXPECT_EQ(d.labels[1].elements[0].text, "Abstellraum");
        EXPECT_EQ(box_of(1).top, box_of(0).top);
        EXPECT_NEAR(stands_by(box_of(1)), stands_by(box_of(0)), 1) << apart;
    }
}

TEST(CopiesOnLabels, OwnPatchesAndPhotosGetTheSizeThatTheCopiedOnesWereGiven)
{
    const auto tag = [](COLORREF color, const char* photo, int width) {
        Elements elements = {element_at(ElementKind::shape, 10, 10),
                             element_at(ElementKind::picture, 150, 10, width, width)};
        elements[0].set_ends({10, 10}, {10 + width, 60}), elements[0].color = color;
        elements[1].set_picture_file(photo);
        return elements;
    };
    SampleLabel sample;
    Document& d = sample.document;
    const std::pair<COLORREF, const char*> wools[] = {{1, "Ozean.jpg"}, {2, "Kirsche.jpg"}, {3, "Sonne.jpg"}};
    d.labels.assign(3, {});
    for (int i = 0; i < 3; ++i)
        d.labels[i].elements = tag(wools[i].first, wools[i].second, 120);
    begin_change(d);
    const Elements smaller = tag(wools[0].first, wools[0].second, 60);
    d.elements()[0].set_ends(smaller[0].first_end(), smaller[0].second_end());
    d.elements()[1].box_width = d.elements()[1].box_height = 60;
    const Elements copies = d.elements();
    const ChosenLabels others = {{false, true, true}, {}, true};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    undo_clear_all();
    for (int i = 0; i < 3; ++i) {
        const Elements& label = d.labels[i].elements;
        EXPECT_EQ(label[0].color, wools[i].first);
        EXPECT_EQ(label[0].second_end(), (LabelPoint{70, 60})) << i;
        EXPECT_EQ(label[1].picture_file(), wools[i].second);
        EXPECT_EQ(label[1].box_width, 60) << i;
    }
}

// The copied word is short and begins far to the right.
TEST(CopiesOnLabels, LongWordsStayWholeWhenTheyGetLargerLetters)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto sign = [](const char* word) {
        ElementRecord line = line_at(word, 10);
        geo_move_element(line, 90, 0);
        return Elements{line};
    };
    d.labels = {{.elements = sign("Romane")}, {.elements = sign("Kinderbücher")}, {.elements = sign("Reise")}};
    d.elements()[0].set_letter_height(-150);
    const Elements copies = d.elements();
    const ChosenLabels others = {{false, true, true}, {}};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    for (const int i : {1, 2}) {
        EXPECT_EQ(d.labels[i].elements[0].letter_height(), -150);
        EXPECT_TRUE(geo_lies_on_label(sample.scene(), d.labels[i].elements[0])) << i;
    }
}

// Each car is drawn in its own colour, but all have the same ground.
TEST(CopiesOnLabels, ShapesKeepTheirOwnColoursAsTextsKeepTheirWords)
{
    const auto tag = [](const char* plate, COLORREF car, COLORREF ground) {
        Elements elements = {element_at(ElementKind::shape, 5, 5, 280, 180), line_at(plate, 10),
                             element_at(ElementKind::shape, 100, 100, 50, 30)};
        elements[0].set_ends({5, 5}, {285, 185}), elements[0].color = ground;
        elements[2].set_ends({100, 100}, {150, 130}), elements[2].color = car;
        return elements;
    };
    const std::pair<const char*, COLORREF> cars[] = {{"V-FK 101", 1}, {"V-FK 102", 2}, {"V-FK 103", 3}};
    SampleLabel sample;
    Document& d = sample.document;
    d.labels.assign(3, {});
    for (int i = 0; i < 3; ++i)
        d.labels[i].elements = tag(cars[i].first, cars[i].second, 0xF0F0F0);
    begin_change(d);
    d.elements()[0].color = 0xFFFF00;
    const Elements copies = d.elements();
    const ChosenLabels others = {{false, true, true}, {}, true};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    undo_clear_all();
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(d.labels[i].elements, tag(cars[i].first, cars[i].second, 0xFFFF00)) << i;
}

// Coloured by hand on some labels. The others follow the open one when it gets another colour. Frames are as wide as
// their labels need it.
TEST(CopiesOnLabels, TextsAndFramesOfOtherColoursTakeOnWhatElseWasChanged)
{
    constexpr COLORREF black = 0, red = RGB(255, 0, 0), blue = RGB(0, 0, 255), green = RGB(0, 128, 0);
    const auto sign = [](COLORREF color, int right, int pen, const char* text, int height) {
        Elements elements = {element_at(ElementKind::shape, 0, 0), line_at(text, 50)};
        elements[0].set_ends({10, 10}, {right, 150}), elements[0].set_pen_width(pen);
        elements[0].set_pen_color(color == green ? black : color), shape_update_line_bounds(elements[0]);
        if (pen > 1)
            ShapeCode{form_rounded_rectangle, fill_color}.put_into(elements[0]), elements[0].color = RGB(255, 255, 0);
        elements[1].color = color, elements[1].set_letter_height(-height);
        return elements;
    };
    const std::pair<COLORREF, int> signs[] = {{black, 250}, {red, 270}, {blue, 230}, {black, 250}};
    const ChosenLabels others = {{false, true, true, true}, {}};
    for (const COLORREF color : {black, green})
        for (const bool is_alone : {false, true}) {
            SampleLabel sample;
            Document& d = sample.document;
            d.labels.assign(4, {});
            for (int i = 0; i < 4; ++i)
                d.labels[i].elements = sign(signs[i].first, signs[i].second, 1, "Hinweis", 60);
            begin_change(d);
            const int pen = is_alone ? 1 : 7;
            Elements changed = sign(color, 250, pen, "Hinweise", 80);
            for (const int i : {0, 1})
                changed[i].origin = d.elements()[i].origin;
            d.elements() = changed;
            Elements copies = d.elements();
            if (is_alone)
                copies.erase(copies.begin());
            const OwnContents own = doc_find_own(d, copies, others);
            EXPECT_FALSE(own.empty()) << "does not ask";
            EXPECT_TRUE(doc_copy_to_labels(d, copies, others, own));
            undo_clear_all();
            for (int i = 0; i < 4; ++i)
                EXPECT_EQ(d.labels[i].elements,
                          sign(signs[i].first == black ? color : signs[i].first, signs[i].second, pen, "Hinweise", 80))
                    << i << (is_alone ? " text alone" : "");
        }
}

TEST(CopiesOnLabels, ArrowsGoOnPointingWhereTheyDoWhenALabelIsCopied)
{
    const auto sign = [](bool is_right, int weight) {
        Elements elements = {line_at("Wahlraum", 10), element_at(ElementKind::polygon, 100, 100, 50, 30)};
        elements[0].set_font_weight(weight), elements[1].set_style(style_mirrored, is_right);
        return elements;
    };
    SampleLabel sample;
    Document& d = sample.document;
    d.labels.assign(3, {});
    for (int i = 0; i < 3; ++i)
        d.labels[i].elements = sign(i == 1, 400);
    begin_change(d);
    d.elements()[0].set_font_weight(700);
    const Elements copies = d.elements();
    const ChosenLabels others = {{false, true, true}, {}, true};
    const OwnContents own = doc_find_own(d, copies, others);
    EXPECT_EQ(doc_name_copies(d, copies, others, own).own, std::vector<std::string>{"Polygon (andere Richtung)"});
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, own));
    undo_clear_all();
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(d.labels[i].elements, sign(i == 1, 700)) << i;
}

// The old price is struck through and gets smaller letters, and only that is copied.
TEST(CopiesOnLabels, TextsThatLabelsKeepTakeOnAllThatWasChangedOnTheOneThatIsCopiedAlone)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto price = [&](const char* text, int height) {
        ElementRecord line = line_at(text, 10);
        line.set_letter_height(-height);
        return line;
    };
    d.labels.assign(4, {});
    const std::pair<const char*, int> prices[] = {{"7,95 €", 60}, {"9,90 €", 60}, {"12,00 €", 50}, {"4,00 €", 40}};
    for (int i = 0; i < 4; ++i)
        d.labels[i].elements = {price(prices[i].first, prices[i].second)};
    begin_change(d);
    ElementRecord& changed = d.elements()[0];
    const auto change = [](ElementRecord& line) {
        line.set_letter_height(-30), line.set_struck_out(true), line.set_spacing(9);
        line.set_state(state_opaque_text, true), line.set_ground_color(RGB(255, 255, 0));
        line.set_style(style_gradient, true), line.gradient_color = RGB(255, 0, 0), line.gradient_dir = 90;
    };
    change(changed);
    const ChosenLabels others = {{false, true, true, true}, {}};
    const Elements copies = d.elements();
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    undo_clear_all();
    for (int i = 0; i < 4; ++i) {
        ElementRecord expected = price(prices[i].first, 60);
        change(expected);
        expected.move_to({d.labels[i].elements[0].left, d.labels[i].elements[0].top});
        EXPECT_EQ(d.labels[i].elements[0], expected) << i;
    }
}

TEST(CopiesOnLabels, ACopiedLineLeavesTheNamesAboveItWhereTheyStand)
{
    SampleLabel sample;
    Document& d = sample.document;
    d.labels.assign(3, {});
    const char* const names[] = {"Anna", "Eva", "Jo"};
    const char* const tables[] = {"Tisch 1", "Tisch 2", "Tisch 3"};
    for (int i = 0; i < 3; ++i)
        d.labels[i].elements = {line_at(names[i], i == 0 ? 25 : 10), line_at(tables[i], i == 0 ? 100 : 90)};
    const Elements copies = {d.labels[0].elements[1]};
    const ChosenLabels others = {{false, true, true}, {}};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    for (const int i : {1, 2})
        EXPECT_EQ(d.labels[i].elements, (Elements{line_at(names[i], 10), line_at(tables[i], 100)})) << i;
}

// A text was deleted there, so those behind it come earlier in the list than on the open label.
TEST(CopiesOnLabels, ACorrectedLineReplacesItsOlderCopyWhereAnotherTextIsGone)
{
    const auto line = [](const char* text, int left, int top) {
        ElementRecord element = element_at(ElementKind::text, left, top);
        element.text = text;
        return element;
    };
    const ElementRecord sign = line("!", 270, 10), date = line("Verfall 2028", 10, 74),
                        number = line("Charge 12b", 10, 106);
    SampleLabel sample;
    Document& d = sample.document;
    d.labels.assign(2, {});
    d.labels[0].elements = {line("Salz", 10, 10), line("0,1 mol/l", 10, 42), date, line("2", 200, 10), sign, number};
    const Elements older = {line("Base", 10, 10), line("98 %", 10, 42), line("Verfall 2027", 10, 74), sign,
                            line("Charge 12", 10, 106)};
    for (const int copied : {2, 5}) {
        Elements wanted = d.labels[1].elements = older;
        wanted[copied == 2 ? 2 : 4] = d.labels[0].elements[copied];
        EXPECT_TRUE(doc_copy_to_labels(d, {d.labels[0].elements[copied]}, {{false, true}, {}}));
        EXPECT_EQ(d.labels[1].elements, wanted) << copied;
    }
}

// Each label has an address of its own, and all shall be easier to read. A single long name in smaller letters is no
// reason to change the others.
TEST(CopiesOnLabels, TextsThatLabelsKeepGetTheSizeThatAllLinesHaveNow)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto address = [](const char* name, int height, int height_of_name, int pitch) {
        Elements lines = {line_at("Familie", 10), line_at(name, 10 + pitch)};
        lines[0].set_letter_height(-height), lines[1].set_letter_height(-height_of_name);
        return lines;
    };
    const ChosenLabels others = {{false, true, true}, {}};
    for (const auto& [height, height_of_name, pitch] : {std::tuple(80, 80, 30), {50, 40, 20}}) {
        d.labels.assign(3, {});
        d.labels[1].elements = address("Ott", 50, 50, 20), d.labels[2].elements = address("Weber", 50, 50, 20);
        const char* const name = height == height_of_name ? "Müller" : "Müller-Lüdenscheidt, Charlotte und Maximilian";
        const Elements copies = d.labels[0].elements = address(name, height, height_of_name, pitch);
        EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
        EXPECT_EQ(d.labels[1].elements, address("Ott", height, height, pitch));
        EXPECT_EQ(d.labels[2].elements, address("Weber", height, height, pitch));
    }
}

// Typed by hand, they stand a little elsewhere on each label, and on one a whole line lower.
TEST(CopiesOnLabels, ACorrectedLineReplacesWhatItSaidBeforeWhereverThatStands)
{
    SampleLabel sample;
    Document& d = sample.document;
    const std::pair<const char*, int> pupils[] = {{"Anna", 10}, {"Ben", 14}, {"Fritz", 48}};
    d.labels.assign(3, {});
    for (int i = 0; i < 3; ++i)
        d.labels[i].elements = {line_at(pupils[i].first, pupils[i].second),
                                line_at("Herr Brandt", pupils[i].second + 33)};
    begin_change(d);
    d.labels[0].elements[1].text = "Frau Sommer";
    const Elements copies = {d.labels[0].elements[1]};
    const ChosenLabels others = {{false, true, true}, {}};
    EXPECT_TRUE(doc_find_own(d, copies, others).empty()) << "asks whether the names shall go";
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others));
    undo_clear_all();
    for (int i = 0; i < 3; ++i) {
        const Elements& label = d.labels[i].elements;
        ASSERT_EQ(label.size(), 2u);
        EXPECT_EQ(label[0].text + ", " + label[1].text, pupils[i].first + std::string(", Frau Sommer"));
    }
}

// A text that was deleted or added since leaves the others in other places of the list.
TEST(CopiesOnLabels, ALineReplacesNoOtherAfterOneBeforeItWasDeleted)
{
    const Elements older = {line_at("Salz", 10), line_at("98 %", 45), line_at("Lager 7", 80)};
    const std::pair<ElementRecord, Elements> cases[] = {
        {line_at("Verfall 2027", 115), {older[0], older[1], older[2], line_at("Verfall 2027", 115)}},
        {line_at("Zucker", 10), {line_at("Zucker", 10), older[1], older[2]}},
    };
    for (const auto& [line, wanted] : cases) {
        SampleLabel sample;
        Document& d = sample.document;
        d.labels.assign(2, {older});
        begin_change(d);
        d.labels[0].elements.erase(d.labels[0].elements.begin());
        undo_take_step(d);
        d.labels[0].elements.push_back(line);
        EXPECT_TRUE(doc_copy_to_labels(d, {line}, {{false, true}, {}}));
        undo_clear_all();
        EXPECT_EQ(d.labels[1].elements, wanted) << line.text;
    }
}

TEST(CopiesOnLabels, ATurnedTextReplacesItsLevelCopy)
{
    SampleLabel sample;
    Document& d = sample.document;
    d.labels.assign(2, {{line_at("Salz", 10), line_at("Lager 7", 80)}});
    ElementRecord& turned = d.labels[0].elements[1];
    turned.angle = 90;
    EXPECT_TRUE(doc_copy_to_labels(d, {turned}, {{false, true}, {}}));
    EXPECT_EQ(d.labels[1].elements, d.labels[0].elements);
}

// Quarters of a year: "1952" is the same on all labels, the months are not. They begin at one place or have their
// middle there.
TEST(CopiesOnLabels, WordsThatLabelsKeepAreTurnedWithTheCopiedOne)
{
    SampleLabel sample;
    Document& d = sample.document;
    const char* const months[] = {"Jan.-März", "Apr.-Juni", "Juli-Sept.", "Okt.-Dez."};
    const auto place_on = [&](int label, int corner) {
        const auto corners = geo_get_text_outline(sample.scene(), d.labels[label].elements[1]);
        return POINT{(corners[0].x + corners[corner].x) / 2, (corners[0].y + corners[corner].y) / 2};
    };
    constexpr int start = 0, middle = 2;  // between the first corner and that one
    const std::tuple<int, int, POINT> turns[] = {{0, 90, {70, 100}}, {0, 270, {70, 100}}, {0, 180, {70, 100}},
                                                 {0, 30, {70, 100}}, {90, 0, {150, 180}}, {270, 180, {150, 20}}};
    for (const int stands_by : {start, middle})
        for (const int labels : {2, 4})
            for (const auto& [from, to, start_at] : turns) {
                d.labels.assign(labels, {});
                for (int i = 0; i < labels; ++i) {
                    d.labels[i].elements = {line_at("1952", 60), line_at(months[i], 90)};
                    d.labels[i].elements[1].angle = from;
                    const POINT place = place_on(i, stands_by),
                                to_come = stands_by == start ? start_at : POINT{150, 100};
                    geo_move_element(d.labels[i].elements[1], to_come.x - place.x, to_come.y - place.y);
                }
                begin_change(d);
                for (ElementRecord& line : d.elements())
                    ASSERT_TRUE(geo_turn_element(sample.scene(), line, to, Pivot::middle));
                const Elements copies = d.elements();
                const ChosenLabels others = {{false, true, true, true}, {}, true};
                EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
                undo_clear_all();
                const POINT copy = place_on(0, stands_by);
                for (int i = 1; i < labels; ++i) {
                    const Elements& label = d.labels[i].elements;
                    const POINT place = place_on(i, stands_by);
                    EXPECT_EQ(label[0], copies[0]);
                    EXPECT_EQ(std::tuple(label[1].text, label[1].angle), std::tuple(months[i], to));
                    EXPECT_LE(std::abs(place.x - copy.x) + std::abs(place.y - copy.y), 3)
                        << months[i] << " from " << from << " to " << to << ", by " << stands_by;
                }
            }
}

TEST(CopiesOnLabels, BarcodesThatLabelsKeepGetTheDirectionAndSizeOfTheCopiedOne)
{
    SampleLabel sample;
    Document& d = sample.document;
    const char* const numbers[] = {"11111111", "22222222", "33333333"};
    d.labels.assign(3, {});
    for (int i = 0; i < 3; ++i) {
        ElementRecord code = bc_build_element(bc_request_for_code(Symbology::code128, numbers[i])).value();
        bc_size_element(code, {120, 40});
        code.move_to({20, 20});
        d.labels[i].elements = {code};
    }
    begin_change(d);
    ElementRecord& changed = d.elements()[0];
    const RECT box = geo_get_element_box(sample.scene(), changed);
    geo_resize_element(sample.scene(), changed, box, {box.left, box.top, box.right + 20, box.bottom + 30}, {1, 1});
    ASSERT_TRUE(geo_turn_element(sample.scene(), changed, 90, Pivot::middle));
    const Elements copies = d.elements();
    const ChosenLabels others = {{false, true, true}, {}, true};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    undo_clear_all();
    for (int i = 1; i < 3; ++i) {
        const ElementRecord& code = d.labels[i].elements[0];
        const RECT one = geo_get_element_box(sample.scene(), copies[0]),
                   other = geo_get_element_box(sample.scene(), code);
        EXPECT_NE(code.barcode_data(), copies[0].barcode_data());
        EXPECT_EQ(std::tuple(code.angle, other.left, other.top, other.right, other.bottom),
                  std::tuple(90, one.left, one.top, one.right, one.bottom));
    }
}

// Each drawer has another tea and another place. One name is too long for larger letters.
TEST(CopiesOnLabels, LinesBelowNamesThatGetLargerMakeRoomOnTheOtherLabels)
{
    SampleLabel sample;
    Document& d = sample.document;
    const auto drawer = [](const std::string& tea, const char* place) {
        Elements lines = {line_at(tea.c_str(), 10), line_at(place, 32)};
        for (ElementRecord& line : lines)
            line.set_letter_height(-60);
        return lines;
    };
    const Elements long_name = drawer(std::string(28, 'W'), "Regal C");
    d.labels.assign(3, {});
    d.labels[0].elements = drawer("Kamille", "Regal A");
    d.labels[1].elements = drawer("Salbei", "Regal B"), d.labels[2].elements = long_name;
    d.labels[0].elements[0].set_letter_height(-110);
    const Elements copies = {d.labels[0].elements[0]};
    const ChosenLabels others = {{false, true, true}, {}};
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, doc_find_own(d, copies, others)));
    const Elements& salbei = d.labels[1].elements;
    EXPECT_EQ(salbei[0].letter_height(), -110);
    EXPECT_GE(salbei[1].top, 10 + geo_get_element_size(sample.scene(), salbei[0]).cy);
    EXPECT_EQ(d.labels[2].elements, long_name);
}

// One box is kept longer than the others.
TEST(CopiesOnLabels, ACorrectedCommonLineLeavesASingleExceptionAlone)
{
    SampleLabel sample;
    Document& d = sample.document;
    d.labels.assign(5, {});
    for (LabelPosition& label : d.labels)
        label.elements = {line_at("Bauakten", 10), line_at("Vernichten ab 2037", 60)};
    d.labels[2].elements[1].text = "Vernichten ab 2040";
    undo_clear_all();
    undo_take_step(d);
    d.labels[0].elements[1].text = "Vernichten ab 2038";
    const Elements copies = {d.labels[0].elements[1]};
    const ChosenLabels others = {{false, true, true, true, true}, {}};
    const OwnContents own = doc_find_own(d, copies, others);
    undo_clear_all();
    EXPECT_FALSE(own.empty());
    EXPECT_TRUE(doc_copy_to_labels(d, copies, others, own));
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(d.labels[i].elements.back().text, i == 2 ? "Vernichten ab 2040" : "Vernichten ab 2038") << i;
}

// The lettering of one kind of soap gets a bow, then all bows another font.
TEST(CopiesOnLabels, NamesStayWhereOneIsPutOnABowAndTakeOnTheFontOfOtherBows)
{
    SampleLabel sample;
    Document& d = sample.document;
    const char* soaps[] = {"Lavendeltraum", "Gold", "Minze & Meer"};
    const ChosenLabels others = {{false, true, true}, {}};
    const auto copy_first = [&] {
        const Elements copies = d.labels[0].elements;
        const OwnContents own = doc_find_own(d, copies, others);
        EXPECT_FALSE(own.empty());
        EXPECT_TRUE(doc_copy_to_labels(d, copies, others, own));
    };
    d.labels.assign(3, {});
    for (int i = 0; i < 3; ++i)
        d.labels[i].elements = {line_at(soaps[i], 40)};
    const Document straight = d;
    ElementRecord& bow = d.labels[0].elements[0];
    bow.arc_radius = 100, bow.arc_amount = text_arc_amount(bow, false), bow.top = 90;
    copy_first();
    for (const int i : {1, 2})
        EXPECT_EQ(d.labels[i].elements, straight.labels[i].elements);

    for (const int i : {1, 2}) {
        ElementRecord other = bow;
        other.text = soaps[i];
        text_keep_arc_middle(bow, other);
        d.labels[i].elements = {other};
    }
    bow.set_face("Courier New", 0);
    copy_first();
    for (const int i : {1, 2}) {
        ASSERT_EQ(d.labels[i].elements.size(), 1u);
        EXPECT_EQ(d.labels[i].elements[0].text, soaps[i]);
        EXPECT_EQ(d.labels[i].elements[0].face_name, "Courier New");
    }
    begin_change(d);
    const double middle = text_arc_middle(d.labels[1].elements[0]);
    const ElementRecord smaller = bow;
    bow.arc_radius = 130, bow.left -= 30;  // round the same centre
    text_keep_arc_middle(smaller, bow);
    copy_first();
    undo_clear_all();
    for (const int i : {1, 2}) {
        const ElementRecord& other = d.labels[i].elements[0];
        EXPECT_EQ(std::pair(other.arc_radius, other.left), std::pair(130, bow.left));
        EXPECT_NEAR(other.top, bow.top, 1);
        EXPECT_NEAR(text_arc_middle(other), middle, 1);
    }
}

// Cards of one person lie beside those of another, who has some lines of his own. One card is corrected later, with the
// file opened again: that concerns its own person's alone.
TEST(CopiesOnLabels, OfTwoPersonsAreToldApartWhenOneIsCorrected)
{
    ASSERT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib"));
    const struct {
        int own_lines, corrected_lines, card;
        std::set<int> concerned;
    } cases[] = {{1, 1, 2, {0, 1, 2, 3, 4}}, {1, 1, 7, {5, 6, 7, 8, 9}}, {2, 1, 2, {0, 1, 2, 3, 4}},
                 {2, 1, 9, {5, 6, 7, 8, 9}}, {4, 1, 0, {0, 1, 2, 3, 4}}, {2, 2, 4, {}}};  // a third person's
    for (const auto& [own_lines, corrected_lines, card, concerned] : cases) {
        Document d = doc_new_on_format(fmt_select_by_code("iv", 1).value().format, 1);
        for (const char* line : {"0351 12", "Petra", "p@firma", "Verkauf", "Firma", "Ulm"})
            d.elements().push_back(line_at(line, 10 + 32 * static_cast<int>(d.elements().size())));
        const auto copy_to = [&](int first, int last) {
            ChosenLabels chosen = {std::vector<bool>(d.labels.size()), {}};
            std::fill(chosen.labels.begin() + first, chosen.labels.begin() + last + 1, true);
            doc_set_origins(d.elements());
            EXPECT_TRUE(doc_copy_to_labels(d, d.elements(), chosen));
        };
        const auto change = [&](int label, int lines, const char* end) {
            d.current_label = label;
            for (int line = 0; line < lines; ++line)
                d.elements()[line].text += end;
        };
        copy_to(1, 5);
        change(5, own_lines, "4");
        copy_to(6, 9);
        d = doc_parse_label_file(doc_build_label_file(d, {}), "", {}).document;
        change(card, corrected_lines, "0");
        std::vector<std::set<int>> asked;
        for (const UnevenLabels& uneven : geo_find_uneven(d)) {
            asked.push_back(uneven.labels);
            EXPECT_EQ(uneven.model, card);
        }
        EXPECT_EQ(asked, concerned.empty() ? std::vector<std::set<int>>() : std::vector{concerned})
            << own_lines << " lines, card " << card;
    }
}
