#pragma once
#include "doc/element_record.h"
#include "doc/view.h"

bool geo_can_be_mirrored(const ElementRecord& element);
void geo_mirror_element(ElementRecord& element);  // left and right, within its own box
// ...and to the other side of the label, as a mirror shows it. The scene has a pixel for each label unit.
void geo_mirror_on_label(const Scene& scene, ElementRecord& element);
