#pragma once
#include <windows.h>

#include <concepts>
#include <memory>
#include <optional>

#include "doc/open_document.h"
#include "doc/undo.h"

// The one way to change the open document. Whoever changes it only says what: while a LabelChange lives, the document
// may be changed, and keep() does all that belongs to a change for what differs then. The same happens to the other
// labels of a series, what hangs on a help line is put there, the change is one step of undo and waits to be saved,
// and work surface and menus show it. Not kept, the document is again what it was.
//
// A command does its change by change_label; gestures, keys and dialogs that show their effect while they are open hold
// a LabelChange meanwhile. What is changed within another change shows at once and belongs to its step.
class LabelChange {
public:
    LabelChange();
    ~LabelChange();
    LabelChange(const LabelChange&) = delete;
    LabelChange& operator=(const LabelChange&) = delete;

    const Document& before() const { return *before_; }

    enum Step { own_step, last_step };  // last: it goes on with what the last step began, as letters of a word do
    void keep(Step step = own_step);
    void keep_letter(Step step, const RECT& area);  // only that part of the canvas is painted again

private:
    using State = std::shared_ptr<const Document>;
    bool finish(Step step);  // whether turned copies of a text have changed with it

    State before_, in_step_before_;
    StepView view_;
    bool was_modified_;
    std::optional<UndoPause> gathering_;  // until it is kept

    static inline State in_step_;  // when all labels of each series were last alike; none: nothing is being changed
};

// Gives what `change` gives; after a false nothing has changed.
template <std::invocable<Document&> Change>
auto change_label(Change change)
{
    LabelChange label;
    if constexpr (std::is_void_v<std::invoke_result_t<Change, Document&>>) {
        change(g_open.document);
        label.keep();
    } else {
        auto done = change(g_open.document);
        if (done)
            label.keep();
        return done;
    }
}
