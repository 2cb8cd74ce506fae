#include "ui/turn_waiting.h"

#include "strings_main.h"
#include "support/shared_file.h"
#include "ui/long_work.h"

static void wait_with_progress(const std::string&, const std::function<bool()>& is_over)
{
    constexpr int pause_ms = 20;
    if (is_over())
        return;
    LongWork work(GetActiveWindow(), txt::ein_anderer_benutzer_speichert, "");
    while (!is_over() && work.go_on())
        Sleep(pause_ms);
}

void ui_show_waiting_for_turns() { wait_for_turn = wait_with_progress; }
