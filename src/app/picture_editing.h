#pragma once

void app_edit_picture(int command);  // the selected one in the picture editor, which gives it back to the label
