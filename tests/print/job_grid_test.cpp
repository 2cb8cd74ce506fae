#include "print/job_grid.h"

#include <gtest/gtest.h>

#include "files/label_documents.h"

TEST(JobRows, SeriesGoOnAfterTheLastStoredLabel)
{
    ElementRecord number;
    number.kind = ElementKind::running_number;
    number.source = "9", number.text = "9", number.series_count = 3, number.series_step = 1;
    Document document = label_document({"Los", "", "", "", "", "Ende"});
    document.labels[5].elements.push_back(number);

    std::string rows;
    for (const JobRow& row : prt_job_rows(document)) {
        rows += row.position;
        for (const std::string& text : row.texts)
            rows += "," + text;
        rows += "|";
    }
    EXPECT_EQ(rows, " 1,Los| 6,Ende,9|+ 7,Los,10|+ 8,,11|");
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
