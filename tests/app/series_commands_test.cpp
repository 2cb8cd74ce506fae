// Each command that changes the label, run on a sheet of series as by a user who tries everything and agrees to it.
#include <algorithm>
#include <set>

#include "app/commands.h"
#include "barcode/series_type.h"
#include "barcode_dialogs/series_maker.h"
#include "canvas/selecting.h"
#include "doc/linked_elements.h"
#include "main_window.h"
#include "ui/controls/barcode.h"

struct CommandGroup {
    const char* name;
    std::span<const Command> commands;
};

class SeriesCommand : public MainWindow, public testing::WithParamInterface<std::tuple<CommandGroup, Selection>> {
protected:
    // On ten labels a number, a barcode and months, grouped otherwise on the second one
    SeriesCommand()
    {
        ser_make_number_series(g_hwnd_main, {.type = series_text, .first = "100", .count = 30});
        ser_make_number_series(g_hwnd_main, {.type = series_code128, .first = "100", .count = 30});
        ser_make_text_series(g_hwnd_main, ElementKind::month_series, 0, series_left);
        int top = 10;
        for (int i = 0; i < 3; ++i, top += 45)
            for (LabelPosition& label : g_open.document.labels)
                label.elements[i].move_to({40, top});
        for (ElementRecord& element : g_open.document.labels[1].elements)
            element.set_state(state_grouped, true), element.group_number = 4;
        sheet_ = g_open.document;
    }

    // What all elements of a series have in common
    static std::vector<StoredElement> shared_parts(const LabelPosition& label)
    {
        std::vector<StoredElement> parts;
        for (StoredElement element : label.elements) {
            if (element.link_number == 0)
                continue;
            element.text = element.source = "";
            element.series_count = 0;
            element.state_flags &= ~state_grouped;
            element.group_number = element.group_dx = element.group_dy = element.group_ref = 0;
            parts.push_back(element);
        }
        const auto series = [](const StoredElement& part) { return std::pair(part.kind, part.link_number); };
        std::ranges::sort(parts, {}, series);
        return parts;
    }

    static void tick_everything(HWND dialog)
    {
        for (HWND control = nullptr; (control = FindWindowExA(shown_page(dialog), control, "BUTTON", nullptr));) {
            const LONG kind = GetWindowLongA(control, GWL_STYLE) & BS_TYPEMASK;
            if ((kind == BS_AUTOCHECKBOX || kind == BS_AUTO3STATE) && IsWindowEnabled(control) &&
                IsWindowVisible(control))
                SendMessageA(control, BM_CLICK, 0, 0);
        }
        HWND lists = GetDlgItem(shown_page(dialog), id_series_list);
        constexpr int twelve_registers = 4;  // the first ones end before the last label
        if (SendMessageA(lists, CB_GETCOUNT, 0, 0) > twelve_registers)
            SendMessageA(lists, CB_SETCURSEL, twelve_registers, 0);
    }

    void run(int command)
    {
        std::set<HWND> agreed;
        const UiScript user({[&](HWND dialog) {
            const bool is_new = agreed.insert(dialog).second;
            if (is_new)
                tick_everything(dialog);
            press(dialog, is_new ? IDOK : IDCANCEL);
            return false;
        }});
        app_run_command(command);
        handle_messages();
        g_document_events.leave_tool_mode();
    }

    Document sheet_;
};
static std::string run_name(const testing::TestParamInfo<SeriesCommand::ParamType>& info)
{
    const auto& [group, selection] = info.param;
    return std::string(group.name) + "With" + std::to_string(selection.size()) + "From" + std::to_string(selection[0]);
}
INSTANTIATE_TEST_SUITE_P(
    , SeriesCommand,
    testing::Combine(testing::Values(CommandGroup{"Insert", insert_commands}, CommandGroup{"Change", change_commands},
                                     CommandGroup{"Align", align_commands}, CommandGroup{"Object", object_commands},
                                     CommandGroup{"Text", text_commands}, CommandGroup{"Surface", surface_commands}),
                     testing::Values(Selection{0}, Selection{1}, Selection{0, 1}, Selection{1, 2})),
    run_name);

TEST_P(SeriesCommand, ShowsOnEveryLabelAndIsOneStep)
{
    const auto& [group, selection] = GetParam();
    for (const Command& command : group.commands) {
        if (!command.run)
            continue;
        SCOPED_TRACE(command.number);
        doc_open(sheet_, "");
        UpdateWindow(g_canvas.canvas);
        const Document opened = g_open.document;
        canvas_select(selection);
        run(command.number);
        const Document changed = g_open.document;
        for (const LabelPosition& label : changed.labels)
            EXPECT_EQ(shared_parts(changed.labels[0]), shared_parts(label)) << &label - &changed.labels[0];
        EXPECT_EQ(changed == opened ? 0 : 1, undo_step_count());
        EXPECT_EQ(changed != opened, g_open.modified);
        undo_step_back();
        EXPECT_TRUE(opened == g_open.document);
    }
}
