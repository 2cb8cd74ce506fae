#pragma once
#include "support/bytes.h"

// Excel encrypts a workbook whose sheets are only protected from changes with a password that it tries by itself. Such
// a stream becomes like that of any other workbook; all others stay as they are.
void lift_usual_protection(Bytes& workbook);
