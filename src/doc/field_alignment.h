#pragma once
#include <string>

#include "doc/element_record.h"

// Which end or middle of a database field stays while records fill it; its text in the design shows that with bars.
void doc_align_field(ElementRecord& field, const std::string& name, FieldAlign align);
