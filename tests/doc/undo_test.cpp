#include "doc/undo.h"

#include <gtest/gtest.h>

#include <optional>
#include <utility>

#include "doc/complete_elements.h"
#include "doc/document_operations.h"
#include "doc/label_file.h"
#include "doc/named_files.h"
#include "doc/replace_document.h"
#include "doc/saved_state.h"
#include "element_engines.h"
#include "kits/imaging/picture_file.h"
#include "program.h"
#include "sample_document.h"
#include "support/clock.h"
#include "support/files.h"
#include "support/instance_folder.h"

class Undo : public testing::Test {
protected:
    Undo()
    {
        local_time = [] { return SYSTEMTIME{2024, 12, 2, 24, 18, 5, 0, 0}; };
        Document d = sample_document();
        d.labels[0].elements = {sample_element(ElementKind::text)};
        doc_open(std::move(d), "");
    }
    ~Undo() override
    {
        local_time = real_time_;
        doc_open({}, "");
    }

    void edit(int left)
    {
        undo_take_step(g_open.document);
        g_open.document.elements()[0].left = static_cast<int16_t>(left);
    }
    int left() const { return g_open.document.elements()[0].left; }
    size_t snapshots() const { return list_folder(folders.temp, "0#tmpund.*").size(); }

    TestFolder folder;

private:
    SYSTEMTIME (*real_time_)() = local_time;
};

TEST_F(Undo, GoesBackTwentyStepsAndForwardAgain)
{
    for (int i = 1; i <= 25; ++i)
        edit(i);
    EXPECT_EQ(undo_step_count(), 20);
    EXPECT_EQ(snapshots(), 20u);
    for (int i = 0; i < 30; ++i)
        undo_step_back();
    EXPECT_EQ(left(), 5);
    EXPECT_EQ(snapshots(), 1u) << "of what is open";
    EXPECT_EQ(redo_step_count(), 20);
    for (int i = 0; i < 7; ++i)
        undo_step_forward();
    EXPECT_EQ(left(), 12);
    edit(99);
    EXPECT_EQ(redo_step_count(), 0);
    undo_step_back();
    EXPECT_EQ(left(), 12);
}

TEST_F(Undo, StaysOnTheLabelBeingEdited)
{
    doc_switch_label(4);
    edit(1);
    g_open.selection = {0};
    undo_step_back();
    EXPECT_EQ(g_open.document.current_label, 4);
    EXPECT_EQ(left(), 11);
    EXPECT_EQ(g_open.selection, std::vector<int>{0});
}

// Its folder may have been away when the label was opened.
TEST_F(Undo, KeepsAPictureThatWasFoundMeanwhile)
{
    const KeptEngines engines;
    g_element_engines.load_picture = [](const std::string& path) { return load_picture_file(path).dib; };
    g_open.document.elements() = {sample_element(ElementKind::picture)};
    ElementRecord& picture = g_open.document.elements()[0];
    picture.source = folder / "Hund.bmp", picture.bitmap = {};
    edit(1);
    save_picture_file(folder / "Hund.bmp", DibDraft(2, 2, 24).finish(), PictureKind::bmp, 24);
    doc_note_found_file(folder / "Hund.bmp");
    doc_complete_lost(g_open.document);
    EXPECT_TRUE(g_open.document.elements()[0].bitmap);
    undo_step_back();
    EXPECT_TRUE(g_open.document.elements()[0].bitmap);
}

TEST_F(Undo, ShowsTheLabelThatAStepChangesWithItsOwnWorkArea)
{
    edit(1);
    for (void (*step)() : {undo_step_back, undo_step_forward}) {
        doc_switch_label(4);
        ASSERT_TRUE(g_open.document.work_area());
        step();
        EXPECT_EQ(g_open.document.current_label, 0);
        EXPECT_FALSE(g_open.document.work_area());
    }
    doc_switch_label(4);
    EXPECT_TRUE(g_open.document.work_area());

    undo_take_step(g_open.document);
    for (const int copied_to : {1, 2, 3})
        g_open.document.labels[copied_to].elements = {sample_element(ElementKind::text)};
    undo_step_back();
    EXPECT_EQ(g_open.document.current_label, 4) << "the user goes on where he is";
}

TEST_F(Undo, ShowsASheetAgainAsItWasBeforeAnotherTookItsPlace)
{
    g_open.sheet_view = true;
    g_open.view.zoom = 1;
    doc_switch_label(4);
    undo_take_step(g_open.document);
    Document single = g_open.document;
    SheetFormat format = single.format;
    format.columns = format.rows = 1;
    doc_set_format(single, format);
    doc_show(std::move(single), "", false);
    g_open.view.zoom = 0.25;
    undo_step_back();
    EXPECT_TRUE(g_open.sheet_view) << "or its other labels could not be reached";
    EXPECT_EQ(1, g_open.view.zoom);
    EXPECT_EQ(4, g_open.document.current_label);
    undo_step_forward();
    EXPECT_FALSE(g_open.sheet_view);
    EXPECT_EQ(0.25, g_open.view.zoom);
}

TEST_F(Undo, HundredStepsLeaveNoHandle)
{
    const auto handles = [] {
        DWORD count = 0;
        GetProcessHandleCount(GetCurrentProcess(), &count);
        return count + GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS);
    };
    edit(1);
    undo_step_back();
    const DWORD before = handles();
    for (int i = 0; i < 100; ++i) {
        edit(i);
        undo_step_back();
        undo_step_forward();
    }
    EXPECT_EQ(handles(), before);
}

// Only the first label of the sheet is filled: the file alone would not tell.
TEST_F(Undo, ACrashLosesNothing)
{
    const std::string shared = folder / "0#tmps";
    for (const bool sheet_view : {true, false}) {
        std::optional<InstanceFolder> crashed(shared);
        folders.temp = crashed->path();
        Document label = sample_document();
        label.parts.clear();
        label.labels.assign(6, {});
        label.labels[0].elements = {sample_element(ElementKind::text)};
        doc_open(std::move(label), "");
        g_open.sheet_view = sheet_view;
        for (const int place : {1, 2}) {
            edit(place);
            doc_set_modified(true);
            doc_keep_last_change();
        }
        EXPECT_EQ(snapshots(), 3u) << "one for each state";
        ASSERT_TRUE(write_file(folders.temp + "0#tmpund.99999999.ds", std::string_view("cut off with the power")));
        crashed->leave();
        crashed.reset();
        folders.temp = folder / "";
        undo_offer_recovery(undo_recover_snapshots(shared, folders.backup), shared);
        undo_step_forward();
        EXPECT_EQ(left(), 2);
        EXPECT_EQ(g_open.sheet_view, sheet_view);
    }
}

TEST_F(Undo, ACrashAfterSavingLeavesNothingToOffer)
{
    for (const int place : {1, 2}) {
        edit(place);
        doc_set_modified(true);
        doc_keep_last_change();
    }
    doc_note_saved();
    EXPECT_GT(snapshots(), 0u) << "another document may only have been shown in its place";
    doc_keep_last_change();  // as saving does
    EXPECT_EQ(snapshots(), 0u);
    undo_step_back();
    EXPECT_EQ(left(), 1);
    EXPECT_GT(snapshots(), 0u) << "this has not been saved";
}

TEST_F(Undo, TakingAllBackAfterAPreviewLeavesNothingToSave)
{
    edit(1);
    doc_set_modified(true);
    const KeptDocument before;
    doc_show(Document(), "", false);
    doc_put_back(before);
    EXPECT_TRUE(g_open.modified);
    undo_step_back();
    EXPECT_FALSE(g_open.modified);
}

TEST_F(Undo, TheNextStartRescuesEachCrashedRun)
{
    const std::string shared = folders.temp;
    const InstanceFolder running(shared);
    std::optional<InstanceFolder> crashed(shared), other(shared);
    folders.temp = running.path();
    edit(77);
    folders.temp = other->path();
    edit(88), edit(89);
    folders.temp = crashed->path();
    Sleep(50);  // so that the files' times differ
    edit(1), edit(2), edit(3);
    ASSERT_TRUE(write_file(crashed->path() + "0#tmpb01.bmp", std::string_view("Pixel")));
    for (auto* left : {&crashed, &other})
        (*left)->leave(), left->reset();

    create_folders(folder / "BackUp\\241220241805");  // of another start in the same minute
    const std::string rescued = folder / "BackUp\\241220241805-2\\";
    EXPECT_EQ(undo_recover_snapshots(shared, folders.backup),
              std::vector<std::string>({folder / "BackUp\\241220241805-3\\000.ds", rescued + "000.ds"}))
        << "offered from the end: first what was worked on last";
    EXPECT_TRUE(undo_recover_snapshots(shared, folders.backup).empty());
    EXPECT_EQ(list_folder(running.path(), "0#tmpund.*").size(), 1u);
    EXPECT_TRUE(file_exists(rescued + "002.ds"));
    EXPECT_TRUE(file_exists(rescued + "0#tmpb01.bmp"));
    EXPECT_EQ(doc_read_label_file(rescued + "000.ds").document.labels[0].elements[0].left, 2);
}

TEST_F(Undo, NoEmptyLabelIsOfferedAfterACrash)
{
    std::optional<InstanceFolder> crashed(folder / "0#tmps");
    folders.temp = crashed->path();
    edit(1), edit(2);
    for (Elements* elements : doc_element_lists(g_open.document))
        elements->clear();
    undo_take_step(g_open.document);
    crashed->leave();
    crashed.reset();
    const auto rescued = undo_recover_snapshots(folder / "0#tmps", folders.backup);
    ASSERT_EQ(rescued.size(), 1u);
    EXPECT_EQ(doc_read_label_file(rescued[0]).document.labels[0].elements.at(0).left, 1);
}

TEST_F(Undo, OffersWhatWasRescuedAsAStepForward)
{
    std::optional<InstanceFolder> crashed(folder / "0#tmps");
    folders.temp = crashed->path();
    edit(1), edit(2);
    crashed->leave();
    crashed.reset();
    std::vector<std::string> rescued = undo_recover_snapshots(folder / "0#tmps", folders.backup);
    ASSERT_EQ(rescued.size(), 1u);
    rescued.insert(rescued.begin(), folder / "von einem zweiten Programm.ds");
    ASSERT_TRUE(write_file(rescued.front(), doc_build_label_file(sample_document(), {})));
    doc_open(sample_document(), folder / "andere.ds");
    EXPECT_EQ(redo_step_count(), 0);

    undo_offer_recovery(rescued, folder / "0#tmps");
    EXPECT_EQ(redo_step_count(), 2);
    g_open.sheet_view = false;
    static bool laid_out_as_sheet = false;
    g_document_events.layout = [] { laid_out_as_sheet = g_open.sheet_view; };
    undo_step_forward();
    g_document_events.layout = [] {};
    EXPECT_TRUE(laid_out_as_sheet);
    EXPECT_EQ(left(), 1);
    EXPECT_EQ(g_open.path, "");  // must not be saved over the other document
    EXPECT_TRUE(g_open.modified);
    undo_step_back();
    EXPECT_EQ(g_open.path, folder / "andere.ds");
    EXPECT_FALSE(g_open.modified);
    for (int press = 0; press < 3; ++press)
        undo_step_forward();
    EXPECT_EQ(g_open.path, "");
    EXPECT_TRUE(g_open.modified) << "it has never been saved";
    EXPECT_EQ(redo_step_count(), 1) << "a key held too long ends at the last step";
    undo_step_back();
    EXPECT_EQ(g_open.document.elements().size(), sample_elements().size());
    edit(5);  // and what the other program had is still offered
    EXPECT_EQ(redo_step_count(), 1);
    undo_step_forward();
    EXPECT_EQ(g_open.document.labels, sample_document().labels);
    EXPECT_EQ(redo_step_count(), 0);
}

TEST_F(Undo, WhatWasRescuedHasItsNameAgain)
{
    const std::string shared = folder / "0#tmps";
    create_folders(folder / "Kunde Mayer");
    for (const char* name : {"Kessel.ds", "Adressen.dsm"}) {  // one shown as a sheet, one as a label
        const std::string label = folder / "Kunde Mayer\\" + name;
        ASSERT_TRUE(write_file(label, std::string_view("wie geöffnet")));
        std::optional<InstanceFolder> crashed(shared);
        folders.temp = crashed->path();
        Document document = sample_document();
        document.parts.clear();
        document.labels.resize(1);
        doc_open(std::move(document), label);
        doc_note_file(label, {read_file_stamp(label)});
        edit(1), edit(2);
        crashed->leave();
        crashed.reset();
        const auto rescued = undo_recover_snapshots(shared, folders.backup);
        ASSERT_TRUE(write_file(label, std::string_view("von einem Kollegen geändert")));
        doc_open(sample_document(), folder / "andere.ds");
        doc_note_file(label, {read_file_stamp(label)});
        undo_offer_recovery(rescued, shared);
        undo_step_forward();
        EXPECT_EQ(g_open.path, label);
        EXPECT_TRUE(g_open.modified);
        EXPECT_TRUE(doc_is_changed_by_others(label)) << "saving must ask";
    }
}

// Two programs were open, and only what is seen last would be saved.
TEST_F(Undo, BeforeWhatWasRescuedComesTheOpenLabelCanBeSaved)
{
    const std::string rescued = folder / "von einem zweiten Programm.ds";
    ASSERT_TRUE(write_file(rescued, doc_build_label_file(sample_document(), {})));
    undo_offer_recovery({rescued}, folder / "0#tmps");
    static bool goes_on;
    static std::string told;
    const auto ask = std::exchange(doc_may_be_replaced, [](const std::string& consequence) {
        told += consequence;
        return goes_on;
    });
    for (void (*const step)() : {undo_step_forward, undo_step_back, undo_step_forward}) {
        const Document before = g_open.document;
        goes_on = false;
        step();
        EXPECT_EQ(g_open.document, before);
        EXPECT_FALSE(told.empty()) << "nobody expects old work there";
        goes_on = true;
        step();
        EXPECT_NE(g_open.document, before);
    }
    doc_may_be_replaced = ask;
}

// Two share a computer: whoever starts it after the crash may not be the one who misses his work.
TEST_F(Undo, WhatWasRescuedIsOfferedAtEachStartUntilItIsTaken)
{
    const std::string shared = folder / "0#tmps";
    std::optional<InstanceFolder> run(shared);
    folders.temp = run->path();
    Document label = sample_document();
    label.parts.clear();
    label.labels.assign(6, {});
    label.labels[0].elements = {sample_element(ElementKind::text)};
    doc_open(std::move(label), "");
    edit(1), edit(2);
    const auto offered_after = [&](bool crash) {
        crash ? run->leave() : undo_clear_all();
        run.reset();
        undo_offer_recovery({}, shared);  // lets go of the folders, as the end of the program does
        const auto rescued = undo_recover_snapshots(shared, folders.backup);
        run.emplace(shared);
        folders.temp = run->path();
        doc_open(sample_document(), "");
        undo_offer_recovery(rescued, shared);
        return redo_step_count();
    };
    EXPECT_EQ(offered_after(true), 1);
    EXPECT_EQ(offered_after(true), 1) << "not taken yet";
    EXPECT_EQ(offered_after(false), 1) << "somebody else has worked and closed the program";
    EXPECT_EQ(list_folder(folders.backup, "*").size(), 1u) << "rescued once";
    undo_step_forward();
    EXPECT_EQ(left(), 1);
    EXPECT_FALSE(g_open.sheet_view) << "a single label can be printed on each place";
    EXPECT_EQ(offered_after(true), 1) << "taken, but not changed";
    edit(3);
    EXPECT_EQ(offered_after(true), 2) << "and what was open beside it";
    undo_step_forward(), undo_step_forward();
    EXPECT_EQ(offered_after(false), 0) << "given up";
}

TEST_F(Undo, TellsWhenWhatWasRescuedCannotBeRead)
{
    Answers user;
    undo_offer_recovery({folder / "weg.ds"}, folder / "0#tmps");
    undo_step_forward();
    EXPECT_EQ(user.told.size(), 1u);
    EXPECT_EQ(redo_step_count(), 0);
}
