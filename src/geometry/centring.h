#pragma once
#include "doc/document.h"
#include "doc/view.h"

// Keep-centred elements follow their text and the label, and the second of two paired database fields follows the
// first. Belongs to each change of the open label, and to labels whose texts have been filled in.
void geo_settle_elements(const Document& document, Elements& elements);
Document geo_settled_sheet(Document sheet);                                     // on all labels and parts
void geo_recentre_element(const Document& document, ElementRecord& element);    // one of any kind, if kept centred
void geo_recentre_resized_text(const Document& document, ElementRecord& text);  // those round a disc in any case
void geo_keep_centred(const Scene& scene, ElementRecord& element, bool on);     // from left to right, as it is seen

// What of a line of text stays where it is, as it is seen, when it becomes longer or shorter: its start where others
// begin, too, be it on other labels, else its middle in that of the label, or its end where others end. Words begin and
// end with others by chance and keep their start. Prices do so because digits are equally wide: they get longer in
// front, also at the edge of the label and where those of other labels end.
enum class TextAnchor { start, middle, end };
struct TextHold {
    TextAnchor anchor = TextAnchor::start;
    int place = 0;             // of the end, or twice that of the middle
    bool is_of_price = false;  // holds no words
};
TextHold geo_find_hold(const Scene& scene, int element);
void geo_put_back(const Scene& scene, TextHold hold, ElementRecord& text);
inline bool geo_stands_in_middle(const Scene& scene, int element)
{
    return geo_find_hold(scene, element).anchor == TextAnchor::middle;
}
// The lines of a spine are turned and stand below each other all the same: the view in which such a text is level
View geo_view_to_read(View view, const ElementRecord& text);

// The commands that move an element of the edited label to the middle of the label or of its work area, with its group
// as a whole. False when the element may not move by itself.
bool geo_centre_horizontally(Document& document, int element);
bool geo_centre_vertically(Document& document, int element);
