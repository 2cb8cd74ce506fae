#include "formats/format_list.h"

#include <gtest/gtest.h>

#include <array>

#include "formats/own_formats.h"
#include "formats/recent_formats.h"
#include "program.h"
#include "program_folder.h"
#include "strings_main.h"

static FormatRecord record(const char* brand, const char* article, const char* width = "70.0",
                           const char* height = "40.0")
{
    FormatRecord r;
    r.code = "xx";
    r.brand = brand, r.article_number = article, r.width_text = width, r.height_text = height;
    r.columns = 3, r.rows = 8;
    return r;
}

TEST(FormatList, PaperIsNamedByItsCodeOrSize)
{
    const struct {
        int code;
        double width, height;
        const char* text;
    } cases[] = {{1, 216, 279, "Letter"},      {9, 210, 199.9, "DIN A5"},   {9, 210, 200, "DIN A4"},
                 {11, 148, 210, "DIN A5"},     {-1, 100, 300, "Endlos"},    {256, 297, 420, "DIN A3"},
                 {256, 420, 297, "Unbekannt"}, {256, 220, 110, "DIN-lang"}, {8, 841, 1189, "DIN A0"}};
    for (const auto& c : cases)
        EXPECT_EQ(fmt_paper_text(c.code, c.width, c.height), c.text) << c.code << " " << c.width;
}

TEST(FormatList, TemplatesLieInAFolderNamedLikeTheFormat)
{
    const struct {
        const char *brand, *text, *folder;
    } cases[] = {{"Avery", "L 71", "\\Avery\\L_71"},
                 {"3M.", "", "\\3M\\NA"},
                 {"", "  ", "\\NN\\NA"},
                 {"May+Spies ", "70x42,3", "\\May_Spies\\70x42,3"},
                 {"Zwei Worte", "a/b", "\\Zwei Worte\\a_b"}};
    for (const auto& c : cases)
        EXPECT_EQ(fmt_make_template_subfolder(c.brand, c.text), c.folder);
    EXPECT_EQ(fmt_make_template_subfolder("Avery", std::string(100, 'x')).size(), 70);
}

TEST(FormatList, SearchesEachColumnInItsWay)
{
    const FormatListItem item = fmt_make_list_item(record("Zweckform", "AL71"), 1);
    const struct {
        int column;
        const char* term;
        bool found;
    } cases[] = {
        {column_label_count, "24x", true}, {column_label_count, "2", false}, {column_label_count, "x24", false},
        {column_width, "70", true},        {column_width, "0", false},       {column_width, "70,0", true},
        {column_type, "", true},           {column_type, "aufkl", true},     {column_paper, "din", false}};
    for (const auto& c : cases)
        EXPECT_EQ(fmt_searches(c.column, c.term).at(0)(item), c.found) << c.column << " " << c.term;
}

TEST(FormatList, SortsNumbersByTheirValueAndTextsAsGermansDo)
{
    std::vector<FormatListItem> items;
    for (const auto& [brand, width, height] : std::vector<std::array<const char*, 3>>{
             {"Zorn", "100.0", "9.0"}, {"Ärger", "12.9", "9.0"}, {"berta", "12.5", "30.0"}, {"Cäsar", "12.5", "8.0"}})
        items.push_back(fmt_make_list_item(record(brand, "", width, height), 1));
    const auto sorted = [&](int column, bool descending) {
        std::vector<int> rows = {0, 1, 2, 3};
        fmt_sort_rows(rows, items, column, descending);
        return rows;
    };
    EXPECT_EQ(sorted(column_brand, false), (std::vector{1, 2, 3, 0}));
    EXPECT_EQ(sorted(column_width, false), (std::vector{3, 2, 1, 0}));  // equal ones by their height
    EXPECT_EQ(sorted(column_width, true), (std::vector{0, 1, 2, 3}));
    EXPECT_EQ(sorted(column_height, false), (std::vector{3, 1, 0, 2}));  // equal ones by their width
    EXPECT_EQ(sorted(column_number, true), (std::vector{0, 1, 2, 3}));
}

class WholeFormatList : public testing::Test {
protected:
    WholeFormatList() { EXPECT_TRUE(fmt_load_database(built_program_folder() + "Quorvantel_Server.lib")); }

    static int count(const FormatFilter& filter)
    {
        const auto items = fmt_list_all_formats();
        return static_cast<int>(std::count_if(items.begin(), items.end(), filter));
    }
    TestFolder folder;
};

TEST_F(WholeFormatList, EveryFormatIsThereAndUnderItsBrand)
{
    const auto items = fmt_list_all_formats();
    EXPECT_GT(items.size(), 1200u);
    const auto brands = format_brands();
    for (const FormatListItem& item : items)
        EXPECT_TRUE(
            item.list_group == own_list_group ||
            std::any_of(brands.begin(), brands.end(), [&](const char* brand) { return fmt_brand_filter(brand)(item); }))
            << item.record.name;
    for (const FormatType& type : format_types())
        EXPECT_GT(count([&](const FormatListItem& item) { return type.holds(item.record); }), 0)
            << ui_string(type.text);
}

TEST_F(WholeFormatList, RecentFormatsAreThoseChosenLast)
{
    EXPECT_EQ(count(fmt_recent_filter()), 0);
    fmt_add_recent_format("iv");
    fmt_add_recent_format("@@Flaschen 2");
    EXPECT_EQ(count(fmt_recent_filter()), 1);
    FormatRecord own = record("", "");
    own.code = own_format_code, own.name = "Flaschen 2 ";
    EXPECT_TRUE(fmt_recent_filter()(fmt_make_list_item(own, own_list_group)));
    own.name = "Flaschen";
    EXPECT_FALSE(fmt_recent_filter()(fmt_make_list_item(own, own_list_group)));
}

TEST_F(WholeFormatList, SheetsAreFoundByWhatTheirPacketSays)
{
    const auto found = [items = fmt_list_all_formats()](const char* typed) {
        std::vector<std::string> articles;
        for (const FormatFilter& matches : fmt_searches(column_article_number, typed)) {
            for (const FormatListItem& item : items)
                if (matches(item))
                    articles.push_back(item.record.article_number.substr(0, 8));
            if (!articles.empty())
                break;
        }
        return articles;
    };
    const struct {
        const char *typed, *article;
    } cases[] = {{"4761", "4761/476"},        {"Zweckform 4761", "4761/476"}, {"Avery Zweckform L4761-100", "4761/476"},
                 {"L7651-25", "L7651"},       {"L7412-10", "L7412-10"},       {"HERMA Nr. 4360", "4360"},
                 {"99.1x67.7 L7765", "L7765"}};
    for (const auto& c : cases)
        EXPECT_EQ(found(c.typed), std::vector<std::string>{c.article}) << c.typed;
    EXPECT_EQ(found("61x192mm").back(), found("192 x 61 mm").back());
    EXPECT_GT(found("Ordnerrücken schmal").size(), 5u);
    EXPECT_GT(found("CD").size(), 20u);  // and not only the article that is called so
    EXPECT_FALSE(found("25x10").empty());
    EXPECT_EQ(found("A4 quer"), found("A4"));
    EXPECT_GT(found("A4").size(), 5u);
    EXPECT_TRUE(found("61 x 198").empty());

    const auto finds = [&](const char* typed, const char* article) {
        const auto articles = found(typed);
        return std::find(articles.begin(), articles.end(), article) != articles.end();
    };
    // In everyday words
    for (const char* typed :
         {"Hängemappe", "Hängemappen", "Hängeregister", "hängeregisteretiketten", "Hängemappenaufkleber 45,7 x 16,9"})
        EXPECT_TRUE(finds(typed, "4201")) << typed;
    for (const char* typed :
         {"Aufkleber", "Aktenordner", "Ordneretiketten", "Adressaufkleber", "Absender", "Paketaufkleber", "Preisschild",
          "Preisetikett", "Flaschenetikett", "Inventaraufkleber", "Platzkarte", "Kuvert", "Besucherausweis"})
        EXPECT_FALSE(found(typed).empty()) << typed;

    // By a ruler: labels of 38,1 x 21,2 mm and those of 38 x 21,2 mm, which are called so
    for (const char* typed : {"38x21", "38 x 21", "38,1x21,2", "38.1 X 21.2 mm", "38*21", "38×21", "21 mm x 38 mm"})
        for (const char* article : {"L7651", "4270", "3666", "3821"})
            EXPECT_TRUE(finds(typed, article)) << typed << " " << article;
    EXPECT_EQ(found("100x68"), found("99,1x67,7"));
    EXPECT_TRUE(finds("70x36", "3490"));
    EXPECT_FALSE(finds("70x37", "3490"));
}
