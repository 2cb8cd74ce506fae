#pragma once
#include "doc/element_record.h"

// Whether an element that is about to join the open label lies on it; else the user was told. A text that is seen
// upright is moved and made smaller when he agrees.
bool doc_fit_new_element(ElementRecord& element);
