#pragma once
#include "formats/label_places.h"
