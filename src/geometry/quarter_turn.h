#pragma once
#include "doc/document.h"
#include "doc/view.h"

// Turns what lies on a label by a quarter. It then lies on a label whose width and height are exchanged, so nothing
// leaves it, and the opposite turn gives back what was there.
enum class QuarterTurn { clockwise, counter_clockwise };

// Half a turn of the label puts the element where its opposite place was, upside down.
void geo_turn_half(const Scene& scene, ElementRecord& element);
// All labels and parts with their work areas. Their new sheet is the caller's.
void geo_reorient_all_labels(Document& document, QuarterTurn turn);

// Squares and circles lie in the upper left corner of their ends, which must fit them before anything is turned or
// placed by its box. Other shapes stay as they are.
void geo_make_ends_square(ElementRecord& shape);
