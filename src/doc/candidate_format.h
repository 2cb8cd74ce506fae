#pragma once
#include <optional>

#include "doc/document.h"

// From the format that the user points at to a new document.

struct CandidateFormat {
    SheetFormat format;
    int doc_kind = 1;
};

// Whether new labels get a work surface that reaches beyond them, as the user has set it last while choosing a format
inline bool g_wants_larger_surface = true;
// Labels that lie closer than 4 mm leave no room for that.
bool fmt_may_enlarge_surface(SheetFormat format);
// Whether the work surfaces lie apart, as far as they reach beyond their labels now
bool fmt_has_room_for_surface(const SheetFormat& format);

// Lets the work surface of an empty document reach beyond the label, for prints without a white edge, if it may.
void fmt_enlarge_surface(Document& document);

// An empty document, with such a work surface if wanted
Document fmt_make_document(const CandidateFormat& candidate, bool enlarged_surface);

// Show them in the main window; see doc_show.
void fmt_open_candidate(const CandidateFormat& candidate, bool enlarged_surface, bool whole_sheet);
// A template as a new document without a name, to be looked at; on its own sheet without a candidate. False: the user
// was told.
bool fmt_preview_template(const std::string& path, const std::optional<CandidateFormat>& candidate, bool whole_sheet);
// The same to begin work with: the document is named like the template and has its table.
bool fmt_load_template_document(const std::string& path, const std::optional<CandidateFormat>& candidate,
                                bool whole_sheet);
