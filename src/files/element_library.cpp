#include "files/element_library.h"

#include <algorithm>
#include <functional>
#include <numeric>

#include "doc/element_file.h"
#include "doc/taken_pictures.h"
#include "format_dialogs/format_change.h"
#include "geometry/element_sets.h"
#include "geometry/groups.h"
#include "geometry/label_shape.h"
#include "geometry/orientation.h"
#include "geometry/resizing.h"
#include "support/folders.h"
#include "support/gdi.h"
#include "support/paths.h"
#include "support/shared_file.h"

std::string cat_library_file() { return join_path(folders.user_files, "elemente.lib"); }

bool cat_can_be_kept(const ElementRecord& element) { return !element.refuses(refuses_library); }

// ---- The file

std::optional<Elements> cat_read_element_library(const std::string& path)
{
    const std::optional<Bytes> bytes = read_shared_file(path);
    if (!bytes)
        return std::nullopt;
    Elements elements;
    if (bytes->empty())
        return elements;
    ByteReader file(*bytes);
    for (int left = file.u16(); left > 0; --left) {
        std::optional<ElementRecord> element = doc_parse_element(file);
        if (!element)
            return std::nullopt;
        elements.push_back(*std::move(element));
    }
    return file.failed() ? std::nullopt : std::optional(std::move(elements));
}

static Outcome write_library(const std::string& path, Elements elements)
{
    if (elements.size() > UINT16_MAX)
        return Outcome::failed;
    return doc_write_with_pictures(path, doc_named_files({&elements}), [&] {
        ByteWriter file;
        file.u16(static_cast<uint16_t>(elements.size()));
        for (const ElementRecord& element : elements)
            doc_write_element(file, element);
        return file.take();
    });
}

static bool change_library(const std::string& path, const std::function<void(Elements& elements)>& change)
{
    std::optional<FileTurn> turn(path);
    std::optional<Elements> elements = *turn ? cat_read_element_library(path) : std::nullopt;
    if (elements)
        change(*elements);
    const Outcome outcome = elements ? write_library(path, *std::move(elements)) : Outcome::failed;
    turn.reset();
    return doc_is_done_or_tell(GetFocus(), path, outcome);
}

bool cat_add_to_library(const std::string& path, const Elements& added)
{
    return change_library(path, [&](Elements& elements) { geo_add_copies(elements, added); });
}

bool cat_remove_from_library(const std::string& path, const Elements& removed)
{
    return change_library(path, [&](Elements& elements) {
        for (const ElementRecord& element : removed)
            if (const auto place = std::ranges::find(elements, element); place != elements.end())
                elements.erase(place);
    });
}

// ---- From label to label. Between them the elements lie on an upright label, each pixel a label unit.

static Document on_label(Elements elements, SIZE units, int orientation)
{
    Document document;
    document.format.columns = document.format.rows = 1;
    document.format.label_width = units_to_mm(units.cx + 0.5);
    document.format.label_height = units_to_mm(units.cy + 0.5);
    document.orientation = orientation;
    document.labels[0].elements = std::move(elements);
    return document;
}

static RECT box_of_all(const Document& document)
{
    Selection all(document.elements().size());
    std::iota(all.begin(), all.end(), 0);
    return geo_update_selection_box({document, geo_unit_view(document)}, all);
}

static void move_all(Document& document, POINT to)
{
    const RECT box = box_of_all(document);
    for (ElementRecord& element : document.elements())
        geo_move_element(element, to.x - box.left, to.y - box.top);
}

Elements cat_take_from_label(const Scene& scene, const Selection& selection)
{
    Document label = on_label(geo_copy_elements(scene.document.elements(), selection),
                              {scene.view.label_width(), scene.view.label_height()}, scene.view.orientation);
    fmt_turn_contents(label, 0);
    for (ElementRecord& element : label.elements())
        element.help_line = element.help_line_align = 0;
    move_all(label, {0, 0});
    return label.elements();
}

static RECT room_on_label(const Document& document, const View& units)
{
    const int free_units = document.work_area() ? 0 : 3;
    RECT room = geo_get_room_for_new(document, units);
    InflateRect(&room, -free_units, -free_units);
    return room;
}

static void shrink_into(Document& document, const RECT& room)
{
    const RECT box = box_of_all(document);
    const double factor = std::min({1.0, width_of(room) / std::max(1.0, double(width_of(box))),
                                    height_of(room) / std::max(1.0, double(height_of(box)))});
    if (factor == 1 || factor <= 0)
        return;
    for (ElementRecord& element : document.elements())
        geo_scale_element({document, geo_unit_view(document)}, element, factor, {box.left, box.top});
    geo_update_group_offsets(document.elements());
}

Elements cat_fit_on_label(const Scene& scene, Elements elements)
{
    const View units = geo_unit_view(scene.document, scene.view.orientation);
    Document label = on_label(std::move(elements), {units.shown_width_px(), units.shown_height_px()}, 0);
    const RECT room = room_on_label(scene.document, units);
    shrink_into(label, room);
    move_all(label, {room.left, room.top});
    fmt_turn_contents(label, scene.view.orientation);
    geo_leave_cut_corner(scene, label.elements());
    return label.elements();
}
