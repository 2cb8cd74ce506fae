#pragma once
#include <string>
#include <vector>

#include "barcode/series_texts.h"
#include "doc/document.h"

// Series: running numbers, shown as text or barcode, month and register series. Each has an element on every label from
// where it begins, all of one kind and link number; `series_count` says how many labels are still to come, this one
// included. The next printed sheet continues where the last one ended.

constexpr int16_t endless_series = INT16_MAX;  // `series_count` of running numbers that never end

// What an element shows on its label when a sheet is printed or previewed; empty once its series has ended.
std::string ser_shown_text(const ElementRecord& series);
// The widest text of a list of months or of a register, in its own font
std::string ser_widest_text(const ElementRecord& series);
// Moves a series on by a number of labels. Other elements stay as they are.
void ser_advance_element(const Document& document, ElementRecord& element, int labels);
std::string ser_first_and_last(const Document& document, const ElementRecord& first);  // "1 ... 90"

// Where a series begins, whatever label one of its elements stands on, and what it has there
struct SeriesStart {
    int label = 0;
    ElementRecord element;
};
SeriesStart ser_find_start(const Document& document, const ElementRecord& element);
// For a number that has become longer or shorter: what stands in the middle of its label does so on each, unless it
// would run into a word before it there.
bool ser_stays_in_middle(const Document& document, const ElementRecord& number);
void ser_follow_width(const Document& document, ElementRecord& element, const ElementRecord& before);
// A running number, as it would look where it needs most room
ElementRecord ser_widest_number(const Document& document, const ElementRecord& element);
// An element of a series gets the place and look of another one and keeps its own number and group.
void ser_become_like(const Document& document, ElementRecord& copy, const ElementRecord& element);
// The parts of a series may differ in the colours of their letters and else be one drawing.
ElementRecord ser_in_colors_of(ElementRecord element, const ElementRecord& other);

enum class Others { passed_over, replaced };  // whose labels lie directly behind those of a series that needs more

// Puts a series on its labels, in place of what it had on the sheet. It begins with an element of the current label.
// Gives how many labels of others it has taken.
int ser_spread_series(Document& document, int element, Others others = Others::passed_over);
// After a change of the series itself. Labels that the user has emptied stay empty, and a series that stands alone, as
// on a single label from its file, stays so.
int ser_spread_changed_series(Document& document, const ElementRecord& first, Others others = Others::passed_over);
// What is left of a series from the open label on becomes one of its own; the first one ends before it.
void ser_split_series(Document& document, const ElementRecord& series);
// A copy of a series element becomes a series of its own, on the labels that have its original.
void ser_redistribute_series(Document& document, int element);
// Where an element has been copied to these labels before, or typed there with their numbers, the series that it became
// takes its place.
void ser_replace_copies(Document& document, const ElementRecord& element, const ElementRecord& series, int begin,
                        int end);
// Texts and barcodes of a label that say the same as a series there are mostly meant to count along. Each becomes a
// series of its own then, with the same numbers on the same labels.
Elements ser_find_same_numbers(const Document& document, int label);
void ser_count_along(Document& document, int label, const Elements& same);
// Takes all off labels, or one element off the open one. Numbers deleted at the end of a series do not come on the next
// sheet instead: it gets shorter.
void ser_clear_labels(Document& document, const std::vector<bool>& chosen);
void ser_remove_from_label(Document& document, int element);
// The open label, and those of its series when all have the same beside it
std::vector<bool> ser_find_alike_labels(const Document& document);
int16_t ser_free_link_number(const Document& document);
int ser_labels_left(const Document& document);  // from the current one to the end of the sheet, without those of others
// Each series goes on from where it begins. After the sheet has got more or fewer labels, what was empty stays so, as
// after a change; where it had but one, what stands beside its series was on each page and is now on each label.
void ser_spread_all(Document& document, size_t labels_before = 0);

// ---- Behind the sheet

// The labels that a series has on each further sheet: those of this one and those that the user has emptied between
// them.
std::vector<int> ser_find_further_places(const Document& sheet, const ElementRecord& series);
// How many labels it has there; none where it never ends
int ser_count_behind_sheet(const Document& sheet, const ElementRecord& series);

struct SeriesGoingOn {
    ElementRecord last;  // on the sheet
    int ahead = 1;       // by so many labels the series has gone on from there
};
// What the user has done to a few labels is for these: each place of a further sheet gets a label of this one, which is
// another where its own has a remark or has lost a number. It is like nearly all of its column, else like most of the
// sheet. Where there are no such, all go on as they are. `series` are those that go on there.
std::vector<int> ser_find_models(const Document& sheet, const Elements& series);
Elements ser_continue_label(const Document& sheet, int model, const std::vector<SeriesGoingOn>& steps);

// After a file was read. Series to which an older program gave one link number become separate, and those of an older
// sheet that has elements on its first label alone are spread: all others are as the user left them.
void ser_refresh_sheet_series(Document& document, bool is_older_sheet);
