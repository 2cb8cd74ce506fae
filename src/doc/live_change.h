#pragma once
#include <optional>

#include "doc/open_document.h"
#include "doc/undo.h"

// What a dialog changes in the open document while the user looks on. Kept, it is one step of undo; else the document
// is again what it was. What a further dialog changes meanwhile is part of the same step.
class LiveChange {
public:
    LiveChange() : before_(g_open.document), was_modified_(g_open.modified), gathering_(std::in_place) {}
    ~LiveChange();
    LiveChange(const LiveChange&) = delete;
    LiveChange& operator=(const LiveChange&) = delete;

    const Document& before() const { return before_; }
    void keep();

private:
    Document before_;
    bool was_modified_;
    std::optional<UndoPause> gathering_;  // until it is kept
};
