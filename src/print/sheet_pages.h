#pragma once
#include <functional>
#include <string>
#include <vector>

#include "doc/document.h"
#include "print/misfits.h"

// One side of a sheet of paper. Labels of several documents may lie on it: then there is a sheet for each of them,
// which holds its labels and is empty elsewhere. All have one format.
struct PaperSide {
    std::vector<Document> sheets;
    std::string description = {};  // the line in the margin; empty = none
    bool is_back = false;          // its labels lie behind those of the front
    std::vector<Misfit> misfits = {};
    int number = 0;  // in its whole job, from 0; only some of its pages may be printed
};

// Each page ends with it: pictures come in whose folder the user has named since their label was read, and those that
// are still lost are noted.
void prt_complete_page(PaperSide& page);

// Lays a document onto a sheet. It keeps its own work surface, from whose corner its elements are measured.
void prt_lay_onto_sheet(Document& document, const SheetFormat& sheet);

// Pages that are printed, or shown as they would be.
struct SheetPages {
    SheetFormat format;
    int count = 1;
    std::function<PaperSide(int page)> compose;  // from 0; any page at any time
    bool has_backs = false;                      // every other page belongs on the back of the one before
};

// The pages that a document makes. The first is its sheet as it is; on each further one its series go on where they
// ended on the page before, and labels without a series that goes on stay empty.
SheetPages prt_document_pages(const Document& document, const std::string& description);
int prt_count_pages(const Document& first);
int prt_count_further_labels(const Document& first);         // on all pages but the first
Document prt_compose_page(const Document& first, int page);  // from 0
Document prt_page_alone(const Document& first, int page);    // a document that makes no other
