#include "doc/field_alignment.h"

void doc_align_field(ElementRecord& field, const std::string& name, FieldAlign align)
{
    field.text = (align == field_right ? "" : "|") + name + (align == field_left ? "" : "|");
    field.set_alignment(align);
}
