#pragma once
#include "doc/element_record.h"
#include "support/file_fields.h"
