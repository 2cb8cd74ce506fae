#include "database/series_manager.h"

#include "canvas/canvas_state.h"
#include "kits/table/table.h"
#include "open_label.h"

static std::string chosen(HWND wizard, int row) { return CKTBLGetText(GetDlgItem(shown_page(wizard), 101), row, 2); }

// What the step dialogs leave in the document is what the wizard shows. Enter goes on, and without a table it does not
// end.
TEST_F(OpenLabel, TheSeriesManagerShowsWhatIsChosenAndWantsATable)
{
    g_open.document.format.name = "Anschriften";
    g_open.document.background.kind = LabelBackground::colour;
    g_open.document.format.code = "bP", g_open.document.guide_variant = 4;  // the lines of a binder's spine
    UiScript script({[](HWND wizard) {
                         EXPECT_EQ(chosen(wizard, 1), "Anschriften");
                         return post_key(VK_RETURN), true;
                     },
                     [](HWND wizard) {
                         EXPECT_EQ(chosen(wizard, 2), "Farbe");
                         return post_key(VK_RETURN), true;
                     },
                     [](HWND wizard) {
                         EXPECT_EQ(chosen(wizard, 3), "Hilfslinien");
                         return post_key(VK_RETURN), true;
                     },
                     [](HWND) { return post_key(VK_RETURN), true; },  // the chooser is cancelled
                     [](HWND wizard) {
                         EXPECT_EQ(chosen(wizard, 4), "");
                         SendMessageA(wizard, PSM_PRESSBUTTON, PSBTN_CANCEL, 0);
                         return true;
                     }});
    EXPECT_FALSE(ser_show_series_manager(nullptr));
    EXPECT_TRUE(script.finished());
}
