#pragma once
#include <set>
#include <string>

#include "doc/document.h"
#include "doc/open_document.h"

// An empty document on that sheet: its labels and, for a multi-part format, its parts.
Document doc_new_on_format(const SheetFormat& format, int doc_kind);
std::string doc_today();  // as descriptions have it: 24.12.2025

// Gives a document another sheet. Labels keep their elements by row and column, parts by number; what lies on neither
// is dropped.
void doc_set_format(Document& document, const SheetFormat& format);

std::vector<Elements*> doc_element_lists(Document& document);                   // of all labels and parts
std::vector<Elements*> doc_element_lists_of_current_label(Document& document);  // with those of all parts
bool doc_is_filled(const Elements& elements);  // the mark of a catalogued label alone does not count
bool doc_any_elements(const Document& document);
bool doc_has_fields(const Elements& elements);  // that records fill
// The name of its column, from a text of the design such as "|ORT"; empty when it only has a value
std::string doc_designed_name(const ElementRecord& field);
bool doc_is_blank(const Document& document);               // not even a background or lines: nothing is lost with it
bool doc_is_printed(const Document& document, int label);  // with a background alone only the label that is edited
bool doc_has_edit_boxes(const Document& document);
bool doc_has_table_values(const Document& document);  // of its database

// What the user prints all the same, since he has been told: texts that lack letters or say what differs from record to
// record, and pairs that lie over each other ("a + b")
extern std::set<std::string> doc_accepted_texts;

// Records fill one label, which is then the one to work on: the current one unless only another has fields.
int doc_label_for_records(const Document& sheet);
void doc_enter_label(Document& document, int label);  // makes it the current one, with its own work area in force

// Elements that point at what is no longer there lose that: partners, help lines, database fields.
void doc_check_references(Document& document);

// The open document. All tell canvas and menus.
void doc_reset_document();            // empties it for a new design on the same sheet and forgets the undo steps
bool doc_switch_label(int label);     // edits that label position; false when it is edited already or not there
bool doc_switch_part(int part);       // edits that part of a multi-part label, -1 = the label itself
bool doc_has_room_for(int more = 1);  // else tells the user that the label is full
