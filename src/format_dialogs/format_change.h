#pragma once
#include <string>
#include <vector>

#include "doc/document.h"

// Carries a document over to another sheet. Its contents grow or shrink with the label. Where labels that lie on the
// old sheet stand upright on the new one, or the other way round, and are shown turned for that, their contents are
// turned as well: the user sees them as before. `sheet` is an empty document on the new format.
Document fmt_convert_document(Document document, const Document& sheet);

// Labels keep their order, however many there are in a row, and series go on over new ones. A work surface that was
// enlarged where labels had room for that becomes as large as the label where they have none.
void fmt_lay_on_format(Document& document, const SheetFormat& format, bool had_room);

// Turns the contents with the labels, so that a work area of another orientation shows them as before.
void fmt_turn_contents(Document& document, int orientation);

// Labels with something of their own on them for which the new sheet has no place. Parts of a label have none on any.
// Named for the user.
std::vector<std::string> fmt_name_lost_labels(const Document& document, const SheetFormat& format);

// Whether each label can hold its elements on the new sheet: the more labels that has, the fewer fit on one.
bool fmt_has_room_for_elements(const Document& document, const SheetFormat& format);
