#pragma once
#include "doc/element_record.h"

bool geo_can_be_mirrored(const ElementRecord& element);
void geo_mirror_element(ElementRecord& element);  // left and right, within its own box
