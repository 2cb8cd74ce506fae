#pragma once
#include "doc/element_record.h"
#include "render/selection_box.h"

// Whether an element that is about to join the open label lies on it; else the user was told. A text that is seen
// upright may be moved and made smaller when the question asks for that and the user agrees.
bool doc_fit_new_element(ElementRecord& element, FitQuestion question = FitQuestion::none);
