#include "doc/complete_elements.h"

#include <algorithm>
#include <map>

#include "doc/document_operations.h"
#include "doc/named_files.h"
#include "strings_main.h"
#include "support/folders.h"
#include "support/path_root.h"
#include "support/paths.h"
#include "ui/long_work.h"

ElementEngines g_element_engines;

static const ElementEngines& engines = g_element_engines;

// Pictures are loaded once, however many elements show them.
class Pictures {
public:
    explicit Pictures(bool shown) : shown(shown) {}

    const bool shown;

    Dib load(const std::string& path)
    {
        if (path.empty() || !engines.load_picture)
            return {};
        const auto [place, is_new] = loaded_.try_emplace(path);
        if (is_new && is_absolute_path(path) && file_exists(path)) {
            place->second = engines.load_picture(path);
            if (!place->second)
                damaged.push_back(path);
        }
        return place->second;
    }

    std::vector<std::string> damaged;

private:
    std::map<std::string, Dib> loaded_;
};

static void take_size(ElementRecord& element, int width, int height, bool turned)
{
    if (turned)
        std::swap(width, height);
    element.box_width = std::min(width, INT16_MAX);
    element.box_height = std::min(height, INT16_MAX);
    element.size_kept = 1;
}

static void take_picture(ElementRecord& element, Dib bitmap, bool turned)
{
    if (!bitmap) {
        element.bitmap = {};
        return;
    }
    element.set_picture(std::move(bitmap));
    if (!element.size_kept)
        take_size(element, element.bitmap.width(), element.bitmap.height(), turned);
}

static void complete(const Document& document, ElementRecord& element, Pictures& pictures, Completion& noted)
{
    const bool has_size = element.size_kept && element.pic_width != 0;
    if (!pictures.shown && element.has_picture() && has_size)
        return;
    switch (element.kind) {
    case ElementKind::pdf417:
        if (engines.draw_pdf417)
            take_picture(element, engines.draw_pdf417(element), element.runs_upright());
        break;
    case ElementKind::symbol:
        if (engines.draw_symbol)
            take_picture(element, engines.draw_symbol(element), element.angle != 0);
        break;
    case ElementKind::old_picture:
    case ElementKind::db_picture:
    case ElementKind::picture:
        take_picture(element, pictures.load(element.picture_file()), element.angle != 0);
        // One that was away when its record was taken has no size yet.
        if (engines.picture_size && element.bitmap && element.box_width == 0) {
            const SIZE size = engines.picture_size(document, element.bitmap);
            take_size(element, size.cx, size.cy, element.angle % 180 != 0);
        }
        break;
    case ElementKind::cut_picture:
    case ElementKind::polygon_picture:
        element.bitmap = pictures.load(element.picture_file());
        break;
    case ElementKind::barcode:
        if (engines.barcode_size && (!element.size_kept || element.box_width == 0))
            if (const SIZE size = engines.barcode_size(element); size.cx > 0)
                take_size(element, size.cx, size.cy, false);
        break;
    case ElementKind::text:
        if (engines.font_exists && !element.face_name.empty() && !engines.font_exists(element.face_name))
            noted.fonts_missing = true;
        break;
    case ElementKind::shape:
    case ElementKind::polygon:
    case ElementKind::db_field:
    case ElementKind::edit_box:
    case ElementKind::db_edit_box:
    case ElementKind::running_number:
    case ElementKind::register_series:
    case ElementKind::year:
    case ElementKind::month_series:
    case ElementKind::text_shape:
    case ElementKind::memo:
    case ElementKind::text_box:
        break;
    }
}

static void place_on_turned_area(Document& document)
{
    document.orientation = 90;
    if (!engines.place_turned)
        return;
    for (LabelPosition& label : document.labels)
        for (ElementRecord& element : label.elements)
            engines.place_turned(document, element);
}

static void load_backgrounds(Document& document, Pictures& pictures)
{
    if (document.background.kind == LabelBackground::picture)
        document.background.bitmap = pictures.load(document.background.picture_file);
    WorkAreaPicture& of_sheet = document.work_area_picture;
    of_sheet.bitmap = pictures.load(is_absolute_path(of_sheet.file) ? of_sheet.file : folders.program + of_sheet.file);
}

static Completion complete_all(Document& document, const std::string& path,
                               const std::function<bool(int done, int total)>& go_on, Pictures pictures)
{
    doc_find_files(document, path);
    Completion noted;
    const int total = static_cast<int>(document.labels.size());
    for (int i = 0; i < total && !noted.cancelled; ++i) {
        for (ElementRecord& element : document.labels[i].elements)
            complete(document, element, pictures, noted);
        noted.cancelled = go_on && !go_on(i + 1, total);
    }
    for (Elements& part : document.parts)
        for (ElementRecord& element : part)
            complete(document, element, pictures, noted);

    if (engines.read_fields)
        engines.read_fields(document.database);
    if (pictures.shown)
        load_backgrounds(document, pictures);
    noted.damaged = std::move(pictures.damaged);
    if (document.orientation == 1)
        place_on_turned_area(document);
    return noted;
}

Completion complete_elements(Document& document, const std::string& path,
                             const std::function<bool(int done, int total)>& go_on)
{
    return complete_all(document, path, go_on, Pictures(true));
}

void doc_complete_lost(Document& document)
{
    Pictures pictures(true);
    const auto find = [](std::string& file, const Dib& picture) {
        if (picture || file.empty())
            return false;
        const bool has_come = !lies_on_server(file) && file_exists(file);  // as photos from a cloud do
        const std::string place = has_come ? file : doc_find_moved_file(file);
        if (!place.empty())
            file = place;
        return !place.empty();
    };
    Completion noted;
    for (Elements* elements : doc_element_lists(document))
        for (ElementRecord& element : *elements)
            if (std::string* file = doc_named_file(element); file && find(*file, element.bitmap))
                complete(document, element, pictures, noted);
    LabelBackground& background = document.background;
    if (background.kind == LabelBackground::picture && find(background.picture_file, background.bitmap))
        background.bitmap = pictures.load(background.picture_file);
    if (WorkAreaPicture& of_sheet = document.work_area_picture; find(of_sheet.file, of_sheet.bitmap))
        of_sheet.bitmap = pictures.load(of_sheet.file);
}

static void settle(LabelFile& file, const std::string& path)
{
    if (engines.settle)
        engines.settle(file.document, file.is_older && !doc_is_single_label_file(path));
}

Completion doc_complete_file(LabelFile& file, const std::string& path,
                             const std::function<bool(int done, int total)>& go_on)
{
    const Completion completion = complete_elements(file.document, path, go_on);
    settle(file, path);
    return completion;
}

Completion doc_complete_opened(LabelFile& file, const std::string& path, FileFinder& search)
{
    Document asked_about = file.document;  // whose names tell best where its files are, now that all is known
    search.find_all(doc_named_files(asked_about), path);  // before the work: Esc there does not cancel it
    LongWork work(GetFocus(), txt::lade_aufkleber_karten, txt::laden_abgebrochen);
    Completion completion = doc_complete_file(file, path, [&](int done, int total) { return work.go_on(done, total); });
    search.note_damaged(completion.damaged);
    return completion;
}

void doc_complete_unseen(LabelFile& file, const std::string& path)
{
    complete_all(file.document, path, {}, Pictures(false));
    settle(file, path);
}
