#include "doc/live_change.h"

void LiveChange::keep()
{
    gathering_.reset();
    const bool has_changed = undo_state_of(g_open.document) != undo_state_of(before_);
    g_open.modified = was_modified_ || has_changed;
    if (has_changed)
        undo_push_after_change(before_);
}

LiveChange::~LiveChange()
{
    if (!gathering_)
        return;
    g_open.modified = was_modified_;
    if (g_open.document == before_)
        return;
    g_open.document = std::move(before_);
    const int count = static_cast<int>(g_open.document.elements().size());
    std::erase_if(g_open.selection, [=](int index) { return index >= count; });
    g_document_events.repaint();
}
