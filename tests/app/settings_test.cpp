// The commands of "Einstellungen" and "Ansicht", which the program remembers.
#include "app/settings.h"

#include "app/commands.h"
#include "main_window.h"
#include "strings_main.h"
#include "support/settings.h"

// One thing to begin with at most: the sample, the open file or its sheet
TEST_F(MainWindow, ChoicesForTheNextStartExcludeEachOther)
{
    constexpr int sample = 40062, this_file = 155, this_format = 388;
    const std::string file = folder / "Wein.ds1", not_saved = folder / "Aus Vorlage.ds1";
    ASSERT_TRUE(doc_save_file(file));
    const std::string file_told = fill_in(txt::das_programm_startet_beim_naechsten_32837, {file});
    const std::string format_told =
        fill_in(txt::das_programm_startet_beim_naechsten_32838, {g_open.document.format.name});
    struct {
        int command;
        const char* path;
        bool with_sample, with_file, with_format;
        const char* told;
    } const steps[] = {
        {this_file, "", false, false, false, "Das Programm startet ohne Datei!"},
        {this_file, not_saved.c_str(), false, false, false, "Das Programm startet ohne Datei!"},
        {sample, "", true, false, false, "Das Programm startet mit Demo-Datei!"},
        {this_file, file.c_str(), false, true, true, file_told.c_str()},
        {this_format, file.c_str(), false, false, true, format_told.c_str()},
        {this_format, file.c_str(), false, false, false,
         "Das Programm startet beim nächsten Mal mit der Formatauswahl!"},
        {this_file, file.c_str(), false, true, true, file_told.c_str()},
        {this_file, file.c_str(), false, false, false, "Das Programm startet ohne Datei!"},
        {this_file, file.c_str(), false, true, true, file_told.c_str()},
        {sample, file.c_str(), true, false, false, "Das Programm startet mit Demo-Datei!"},
        {sample, file.c_str(), false, false, false, "Das Programm startet ohne Datei!"},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.told);
        g_open.path = step.path;
        const UiScript user({[](HWND dialog) { return press(dialog, IDCANCEL), false; }});  // asked for a name
        app_run_command(step.command);
        EXPECT_EQ(step.told, answers.last());
        EXPECT_EQ(step.with_sample, ini_read_int("DemoDatei starten", "default"));
        EXPECT_EQ(step.with_file, ini_read_int("Start", "OK"));
        EXPECT_EQ(step.with_format, ini_read_int("Start", "Format"));
    }
    EXPECT_EQ(file, ini_read("Start", "Datei"));
}

TEST_F(MainWindow, KeysZoomWithoutEndingWhatIsBeingTyped)
{
    constexpr int zoom_in = 1478, zoom_out = 1479, percent_50 = 1500;
    app_run_command(percent_50);
    g_canvas.tool = {ToolMode::type_text};
    for (const int percent : {75, 100, 150, 200, 300, 400, 400}) {
        app_run_command(zoom_in);
        EXPECT_EQ(percent, g_open.document.zoom_percent);
    }
    for (const int percent : {300, 200, 100, 75, 50, 45, 33, 33}) {
        app_run_command(zoom_out);
        EXPECT_EQ(percent, g_open.document.zoom_percent);
    }
    EXPECT_EQ(ToolMode::type_text, g_canvas.tool.mode);
}
