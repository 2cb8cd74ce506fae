#pragma once
#include "doc/element_record.h"

void app_edit_picture(int command);  // the selected one in the picture editor, which gives it back to the label
// Pictures that other programs have saved anew since
void app_fetch_changed_pictures();
bool app_can_be_edited(const ElementRecord& element);
