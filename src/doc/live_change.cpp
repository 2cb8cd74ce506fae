#include "doc/live_change.h"

void LiveChange::keep()
{
    gathering_.reset();
    if (g_open.document == before_)
        return;
    g_open.modified = true;
    undo_push_after_change(before_);
}

LiveChange::~LiveChange()
{
    if (!gathering_ || g_open.document == before_)
        return;
    g_open.document = std::move(before_);
    const int count = static_cast<int>(g_open.document.elements().size());
    std::erase_if(g_open.selection, [=](int index) { return index >= count; });
    g_document_events.repaint();
}
