#include "print/record_printing.h"

#include "support/message.h"

void prt_show_db_print_dialog(HWND, const Document&, std::span<const ChosenRecord>)
{
    not_built_yet("Datensätze drucken");
}

void prt_show_db_preview(HWND, const Document&, std::span<const ChosenRecord>)
{
    not_built_yet("Vorschau der Datensätze");
}

std::optional<BackSide> prt_show_back_side_dialog(HWND)
{
    not_built_yet("Rückseite wählen");
    return {};
}
