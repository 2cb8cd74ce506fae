#pragma once

// Positions and sizes are held in label units (one screen pixel at zoom 1), pictures and font heights in dots of
// 1/300 inch, formats in millimetres.

constexpr double dots_per_unit = 3.125;
constexpr double units_per_mm = 3.125 * 1.21;
constexpr double units_per_inch = 3.125 * 30.734;

constexpr double mm_to_units(double mm) { return mm * 3.125 * 1.21; }
constexpr double units_to_mm(double units) { return units / 3.125 * 0.8264462809917356; }

// Adds a half and cuts toward zero, as all sizes of the program are rounded; stays within an int.
int rounded(double value);
int cut(double value);      // toward zero
int nearest(double value);  // for ways and differences, which may be negative

// The unit in which the user reads and types measures.
enum class MeasureUnit { pixel, mm, inch };
inline MeasureUnit measure_unit = MeasureUnit::mm;  // his choice in the menu, [Einheit] Masstab
