#pragma once
#include <string>

#include "doc/element_record.h"

// Whether an element that is about to join the open label lies on it; else the user was told. A text that is seen
// upright is moved and made smaller when he agrees.
bool doc_fit_new_element(ElementRecord& element);

// What the user is told when an element has no room on the label: of texts also which one it is and what helps.
std::string doc_no_room_for(const ElementRecord& element);
std::string doc_no_room_for(const ElementRecord& element, int message);
