#pragma once
#include "doc/document.h"

// The pages that a document makes. The first is its sheet as it is; on each further one its series go on where they
// ended on the page before, and labels without a series that goes on stay empty.
int prt_count_pages(const Document& first);
Document prt_compose_page(const Document& first, int page);  // from 0
