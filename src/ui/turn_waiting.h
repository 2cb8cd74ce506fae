#pragma once

void ui_show_waiting_for_turns();  // on files that others are writing (support/shared_file.h), with "Abbrechen"
