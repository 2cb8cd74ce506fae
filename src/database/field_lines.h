#pragma once
#include <string>
#include <vector>

#include "doc/document.h"
#include "kits/tables/tables.h"

// What the user has laid in one line like words: fields such as first and last name, and texts of his own before,
// between and behind them. Each for itself, they leave gaps beside short values, long ones run into what follows, and
// "Allergie:" stands beside an empty field.
struct FieldLine {
    struct Word {
        int element;
        bool is_apart = false;  // there is a gap before it
    };
    std::vector<int> texts_before;  // the first field, which keep their places
    std::vector<Word> words;        // from the first field on
    bool is_centred = false;        // as a whole, on the label

    std::vector<int> elements() const;
    std::string text(const Elements& design) const;  // for the user, who knows the fields by their names
};

// Lines that the user may want joined and that have a word he has not been asked about: something follows a field, or
// that can be empty.
std::vector<FieldLine> dbs_find_open_lines(const Document& design, const TableRows& table);
// What was joined before stays so without the new words, too.
void dbs_settle_line(Document& design, const FieldLine& line, bool joined);

std::vector<FieldLine> dbs_find_joined_lines(const Document& design);
bool dbs_centre_fields(Document& design, const std::vector<int>& elements);  // with what is joined to them
// As words, also after some have got larger letters; before they show a record
void dbs_lay_in_line(Document& design, const FieldLine& line);
// While they show a record: the first field takes all words that look like it, others follow it, and texts beside empty
// fields go.
void dbs_join_words(Document& label, const FieldLine& line);
