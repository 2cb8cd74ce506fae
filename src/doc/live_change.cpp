#include "doc/live_change.h"

#include <utility>

#include "doc/undo.h"

LiveChange::LiveChange() : before_(g_open.document) { ++undo_gathered; }

void LiveChange::keep()
{
    if (!std::exchange(kept_, true))
        --undo_gathered;
    if (g_open.document == before_)
        return;
    std::swap(g_open.document, before_);  // the step is made of what was there
    undo_push_before_change();
    std::swap(g_open.document, before_);
    g_open.modified = true;
    g_document_events.update_menus();
}

LiveChange::~LiveChange()
{
    if (kept_)
        return;
    --undo_gathered;
    if (g_open.document == before_)
        return;
    g_open.document = std::move(before_);
    g_document_events.repaint();
}
