#include "print/banner_printing.h"

#include <gtest/gtest.h>

#include "doc/banner.h"
#include "doc/label_file.h"
#include "print_queue.h"
#include "program.h"
#include "sample_sheet.h"
#include "ui.h"

// Each sheet of paper holds its part of the banner in the middle.
TEST(BannerPrinting, PagesShowTheirPartOfTheBanner)
{
    const TestFolder folder;
    const Answers user;
    const std::string word = unique_word();
    struct {
        Banner banner;
        double part_width, part_height;
    } cases[] = {{{BannerDirection::across, 2, false}, 204, 294},
                 {{BannerDirection::down, 3, false}, 204, 294},
                 {{BannerDirection::across, 2, true}, 291, 417}};
    for (const auto& c : cases) {
        Document banner = fmt_make_banner(c.banner, {0, 0});
        const double page_mm = fmt_banner_page_mm(banner);
        const bool is_across = c.banner.direction == BannerDirection::across;
        const auto text = [&](double along, const std::string& name) {
            banner.labels[0].elements.push_back(is_across ? text_at(along, 20, word + name)
                                                          : text_at(20, along, word + name));
        };
        text(20, "a");
        text(page_mm + 20, "b");
        banner = doc_parse_label_file(doc_build_label_file(banner, {}), "", {}).document;
        UiScript script({press_button(IDOK)});
        prt_show_banner_dialog(nullptr, prt_document_pages(banner, ""));

        const auto pages = printed_pages(word);
        ASSERT_EQ(pages.size(), static_cast<size_t>(c.banner.pages));
        for (int page = 0; page < 2; ++page) {
            const PrintedWord* printed = pages[page].find(word + (page == 0 ? "a" : "b"));
            ASSERT_TRUE(printed);
            EXPECT_NEAR(printed->left, (pages[page].width - c.part_width) / 2 + 20, 1);
            EXPECT_NEAR(printed->top, (pages[page].height - c.part_height) / 2 + 20, 1.5);
        }
    }
}
