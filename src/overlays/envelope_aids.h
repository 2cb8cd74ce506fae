#pragma once
#include <windows.h>

#include <optional>

#include "doc/view.h"
#include "formats/sheet_format.h"

// What the work surface shows of an envelope: where its address window lies, or instead of that its back with the flap.
// The window's place is kept for each format in the settings.

struct AddressFrame {
    bool shown = true;
    int x = 20, y = 52;  // label units
    int width_mm = 90, height_mm = 45;
    bool operator==(const AddressFrame&) const = default;
};
std::optional<AddressFrame> fmt_standard_frame(const FormatCode& code);  // none for a format that is no such envelope

struct EnvelopeAids {
    AddressFrame frame;
    int flap_view = 0;  // 0 = none, else a view of the back, from 1
};
// Of the format in use; another format brings what was kept for it.
EnvelopeAids& fmt_envelope_aids(const SheetFormat& format);
AddressFrame fmt_load_address_position(const SheetFormat& format);
void fmt_save_address_position(const SheetFormat& format, const AddressFrame& frame);

void fmt_draw_envelope_overlay(HDC dc, const Scene& scene);
