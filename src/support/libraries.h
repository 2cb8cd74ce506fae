#pragma once

// For the start of a program. Without it a library that lies in the current folder, such as beside a label in an
// unpacked mail, may be loaded in place of the system's.
void load_only_trusted_libraries();
