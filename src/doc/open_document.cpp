#include "doc/open_document.h"

OpenDocument g_open;
DocumentEvents g_document_events;

void doc_show_again()
{
    g_document_events.repaint();
    g_document_events.update_menus();
}

void doc_set_modified(bool modified) { g_open.modified = modified; }
