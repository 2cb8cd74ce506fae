#pragma once
#include "doc/document.h"
#include "doc/view.h"

bool geo_can_be_mirrored(const ElementRecord& element);
// Left and right as they are seen: the element stays where it is, or goes to the other side of the label as well.
void geo_mirror_element(const Scene& scene, ElementRecord& element);
void geo_mirror_on_label(const Scene& scene, ElementRecord& element);
void geo_mirror_on_label(const Scene& scene, LabelBackground& background);
