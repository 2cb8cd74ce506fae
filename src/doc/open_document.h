#pragma once
#include <functional>
#include <string>
#include <vector>

#include "doc/document.h"
#include "doc/view.h"

// The document in the main window. Only commands, canvas and dialogs that act on it use this; engines take a Document
// and a View as parameters.
struct OpenDocument {
    Document document;
    View view;
    std::string path;         // empty = not saved yet
    bool sheet_view = false;  // works on all labels of the sheet (".ds"), not on one label (".ds1")
    bool modified = false;
    std::vector<int> selection;  // indices into document.elements()
    int current_element = 0;     // under edit

    Scene scene() const { return {document, view}; }
};
extern OpenDocument g_open;

// What the rest of the program does when the open document changes. Work surface and menus fill it in at start.
struct DocumentEvents {
    void (*opened)() = [] {};           // another document is there; layout and the others follow
    void (*repaint)() = [] {};          // elements changed: canvas and sheet panel
    void (*layout)() = [] {};           // zoom, orientation, size or format changed
    void (*update_menus)() = [] {};     // selection, undo steps or kind of document changed
    void (*leave_tool_mode)() = [] {};  // end what the mouse or the text caret has begun
    // Gives a function that makes new texts and shapes look as they would now and, after another sheet was open, shows
    // the document as it is seen now.
    using ShowAsBefore = std::function<void(bool was_other_sheet)>;
    ShowAsBefore (*keep_view)() = []() -> ShowAsBefore { return [](bool) {}; };
};
extern DocumentEvents g_document_events;

// Work surface and menus show the open document as it is now: after another selection, tool or way to look at it.
// Changes of the document do so themselves, see canvas/label_change.h.
void doc_show_again();

// Whether the open document waits to be saved, as opening, saving and undoing leave it. Changes see to it themselves.
void doc_set_modified(bool modified);

// The open document as it is now, for dialogs that show others in its place; see doc_put_back.
struct KeptDocument {
    OpenDocument open = g_open;
    DocumentEvents::ShowAsBefore show_as_before = g_document_events.keep_view();
};
