#pragma once
#include <windows.h>

#include <string>
#include <vector>

#include "doc/document.h"

// Something that a label would lack on paper though its design has it
enum class Lack {
    room,     // a text has become longer than its place
    letters,  // the user typed more than a text had room for
    gap,      // a text runs into the next one or a picture, or lies over it
    record,   // none fills a field: its name would be printed
    column,   // the table has none for a field any more
    value,    // the table has an error there
    lines,    // a text box is too low for its text
    barcode,  // a value cannot be made into one
    code,     // there is no value for it
    same,     // another value has the same one
    typed,    // what each record has of its own stands there for all
    bars,     // those of a barcode are too narrow for readers
    white,    // something is printed on or beside the bars
    paper,    // its edge, where the printer leaves it white
    file,     // a picture was not found
    label,    // another one of the sheet looks different, and records are all printed like the open one
};
struct Misfit {
    int label = 0, part = -1;  // where it lies on its sheet
    std::string element;       // what users know it by, or its column or file
    Lack lack = Lack::room;
    double missing_mm = 0;   // beyond the edge
    std::string owner = {};  // the record or file of the label; empty: its place tells enough
};

// Looks through the elements of a label or part for all but lost files. `sheet` gives the room and `designed` the
// elements before they were filled in or counted on: how far the user himself laid those over the edge is no misfit.
std::vector<Misfit> prt_find_misfits(const Document& sheet, int label, int part, const Elements& printed,
                                     const Elements& designed);

// How far one of them is cut off at the label's edge, label units
int prt_find_missing(const Document& label, const Elements& printed, const Elements& designed, size_t i);
