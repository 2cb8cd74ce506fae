#pragma once

// The user chooses the folder of his label files, which is then `folders.data` and kept in the settings. False when
// he cancelled.
bool app_choose_data_folder();
