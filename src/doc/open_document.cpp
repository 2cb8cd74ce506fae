#include "doc/open_document.h"

OpenDocument g_open;
DocumentEvents g_document_events;
