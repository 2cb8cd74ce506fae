#include "print/job_grid.h"

#include <gtest/gtest.h>

#include "barcode/series.h"
#include "files/label_documents.h"

static std::string rows_of(const Document& document)
{
    std::string rows;
    for (const JobRow& row : prt_job_rows(document)) {
        rows += row.position;
        for (const std::string& text : row.texts)
            rows += "," + text;
        rows += "|";
    }
    return rows;
}

TEST(JobRows, SeriesGoOnBehindLabelsThatTheUserHasEmptied)
{
    ElementRecord number;
    number.kind = ElementKind::running_number;
    number.source = "1", number.text = "1", number.series_count = 8, number.series_step = 1;
    Document document = label_document({});
    document.labels[0].elements = {number};
    ser_spread_all(document);
    document.labels[1].elements.clear();
    document.labels[5].elements.clear();
    EXPECT_EQ(rows_of(document), " 1,1| 3,3| 4,4| 5,5|+ 6,6|+ 7,7|+ 8,8|");
}

// As on a sheet of which some labels were used before
TEST(JobRows, SeriesGoOnWithAllThatIsOnTheirLabels)
{
    ElementRecord number;
    number.kind = ElementKind::running_number;
    number.source = "1", number.text = "1", number.series_count = 8, number.series_step = 1;
    Document document = label_document({"", "", "Los", "Los", "Los", "Los"});
    document.labels[2].elements.push_back(number), document.current_label = 2;
    ser_spread_series(document, 1);
    document.labels[5].elements.clear();
    EXPECT_EQ(rows_of(document), " 3,Los,1| 4,Los,2| 5,Los,3|+ 6,Los,4|+ 7,Los,5|+ 8,Los,6|+ 9,Los,7|+10,Los,8|");
}

TEST(JobRows, ASeriesThatBeginsLaterStaysInItsColumn)
{
    ElementRecord number;
    number.kind = ElementKind::running_number;
    number.source = number.text = "1", number.series_count = 8, number.series_step = 1, number.link_number = 1;
    Document document = label_document({});
    document.labels[0].elements = {number};
    ser_spread_series(document, 0);
    number.source = number.text = "51", number.series_count = 3, number.link_number = 2;
    document.labels[5].elements.resize(2);  // with a line between them
    document.labels[5].elements.push_back(number);
    EXPECT_TRUE(rows_of(document).ends_with("|+ 7,7,,52|+ 8,8,,53|")) << rows_of(document);
}

// Hoses, then helmets: more helmets lie on the next sheet where hoses lay on the first.
TEST(JobRows, EachSeriesGoesOnWithItsOwnTexts)
{
    ElementRecord number;
    number.kind = ElementKind::running_number, number.series_step = 1;
    Document document = label_document({"Schlauch", "Schlauch", "Helm", "Helm", "Helm", "Helm"});
    for (const auto& [first, count] : {std::pair(0, 2), {2, 6}}) {
        number.source = number.text = std::to_string(first + 1);
        number.series_count = count, number.link_number = first + 1;
        document.labels[first].elements.push_back(number), document.current_label = first;
        ser_spread_series(document, 1);
    }
    EXPECT_TRUE(rows_of(document).ends_with("| 6,Helm,6|+ 7,Helm,7|+ 8,Helm,8|")) << rows_of(document);
}

TEST(JobRows, SeriesGoOnAfterTheLastStoredLabel)
{
    ElementRecord number;
    number.kind = ElementKind::running_number;
    number.source = "9", number.text = "9", number.series_count = 3, number.series_step = 1;
    Document document = label_document({"Titel", "", "", "", "", "Los"});
    document.labels[5].elements.push_back(number);
    EXPECT_EQ(rows_of(document), " 1,Titel| 6,Los,9|+ 7,Los,10|+ 8,Los,11|");
}

TEST(JobRows, ABackgroundAloneIsALabel)
{
    Document document = label_document({});
    EXPECT_TRUE(prt_job_rows(document).empty());
    document.background.kind = LabelBackground::gradient;
    ASSERT_EQ(prt_job_rows(document).size(), 1u);
    document.labels[2].elements.resize(1);
    ASSERT_EQ(prt_job_rows(document).size(), 1u);
    EXPECT_EQ(prt_job_rows(document)[0].position, " 3");
}
