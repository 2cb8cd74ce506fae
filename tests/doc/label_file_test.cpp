#include "doc/label_file.h"

#include <gtest/gtest.h>

#include "program.h"
#include "sample_document.h"

static LabelFile read_back(const Document& document, const SaveOptions& options = {})
{
    return doc_parse_label_file(doc_build_label_file(document, options), "test.ds", {options.single_label});
}

// Where two documents differ, in words that help
static void expect_equal(const Document& read, const Document& written)
{
    ASSERT_EQ(read.labels.size(), written.labels.size());
    for (size_t label = 0; label < read.labels.size(); ++label) {
        ASSERT_EQ(read.labels[label].elements.size(), written.labels[label].elements.size()) << "label " << label;
        for (size_t i = 0; i < read.labels[label].elements.size(); ++i)
            EXPECT_TRUE(read.labels[label].elements[i] == written.labels[label].elements[i])
                << "kind " << static_cast<int>(written.labels[label].elements[i].kind);
    }
    EXPECT_TRUE(read.format == written.format);
    EXPECT_TRUE(read.description == written.description);
    EXPECT_TRUE(read.database == written.database);
    EXPECT_TRUE(read.background == written.background);
    EXPECT_TRUE(read == written);
}

TEST(LabelFile, KeepsEveryFieldOfEveryKind)
{
    const TestFolder folder;
    Document written = sample_document();
    const LabelFile read = read_back(written);
    ASSERT_TRUE(read);
    EXPECT_TRUE(read.whole);
    written.format.zoom_command = read.document.format.zoom_command;  // follows the display
    written.format.max_zoom = read.document.format.max_zoom;
    expect_equal(read.document, written);
}
