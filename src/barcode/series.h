#pragma once
#include <string>

#include "barcode/series_texts.h"
#include "doc/document.h"

// Series: running numbers, shown as text or barcode, month and register series. Each has an element on every label from
// where it begins, all of one kind and link number; `series_count` says how many labels are still to come, this one
// included. The next printed sheet continues where the last one ended.

// What an element shows on its label when a sheet is printed or previewed; empty once its series has ended.
std::string ser_shown_text(const ElementRecord& series);
// The widest text that it will ever show, in its own font
std::string ser_widest_text(const ElementRecord& series);
// Moves a series on by a number of labels. Other elements stay as they are.
void ser_advance_element(ElementRecord& element, int labels);

// Puts the series of an element of the current label on the labels that follow, in place of what it had there.
void ser_spread_series(Document& document, int element);
// The same for a copy of a series element, which thereby becomes a series of its own.
void ser_redistribute_series(Document& document, int element);
int16_t ser_free_link_number(const Document& document);
// After the sheet has got more or fewer labels: each series goes on from where it begins.
void ser_spread_all(Document& document);

// After a file was opened or the sheet changed: running numbers, month and register series of a sheet that has elements
// on its first label alone are spread. Series to which an older program gave one link number become separate.
void ser_refresh_sheet_series(Document& document, bool single_label = false);

// Months and registers: the list of texts of an element, and what stands on the label while it is edited
const TextList& ser_text_list(ElementKind kind, int list);
enum SeriesAlignment : int16_t { series_left = 0, series_centred = 1, series_right = 2 };
std::string ser_build_placeholder(const TextList& list, int alignment);
