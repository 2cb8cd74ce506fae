#pragma once
#include "mail/hover_button.h"
#include "ui/shaded_surface.h"

// A hover button on a grainy surface, or a banner with the program's name.
class CShadeButton : public CHoverButton {
public:
    // For the button's present size. Under the mouse it is lighter by the highlight.
    void shade(Shade shade, int noise, int highlight_percent, int tint_percent = 0, COLORREF tint = 0);

protected:
    void draw_background(HDC dc, const RECT& area) override;
    void draw_border(HDC dc, const RECT& area) override;

private:
    CDibSurface normal_, highlighted_;
    bool is_banner_ = false;
};
