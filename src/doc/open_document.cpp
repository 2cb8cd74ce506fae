#include "doc/open_document.h"

OpenDocument g_open;
Elements g_clip_elements;
DocumentEvents g_document_events;
