#include "doc/complete_elements.h"

#include <algorithm>
#include <map>

#include "support/folders.h"
#include "support/paths.h"

ElementEngines g_element_engines;

static const ElementEngines& engines = g_element_engines;

// Pictures are loaded once, however many elements show them.
class Pictures {
public:
    explicit Pictures(std::string document_folder = "", LostPictures lost = LostPictures::asked_for)
        : document_folder_(std::move(document_folder)), lost_(lost)
    {
    }

    Dib load(std::string& path, Completion& noted)
    {
        if (path.empty() || !engines.load_picture)
            return {};
        const auto [place, is_new] = loaded_.try_emplace(path);
        Picture& picture = place->second;
        if (is_new) {
            picture.path = place_of(path);
            if (lost_ == LostPictures::asked_for || file_exists(picture.path))
                picture.bitmap = engines.load_picture(picture.path);
        }
        if (picture.path != path) {
            path = picture.path;
            noted.pictures_moved = true;
        }
        return picture.bitmap;
    }

private:
    struct Picture {
        std::string path;  // where it was found
        Dib bitmap;
    };

    // Where a document has moved, its pictures lie beside it: as before in a folder of their own, or all together. The
    // folder comes first, for the pictures that documents take along have the same names in all of them.
    std::string place_of(const std::string& path) const
    {
        if (document_folder_.empty() || file_exists(path))
            return path;
        const std::string name = app_get_file_name(path), folder = app_get_file_name(app_get_folder(path));
        for (const std::string& beside : {join_path(folder, name), name})
            if (std::string place = join_path(document_folder_, beside); file_exists(place))
                return place;
        return path;
    }

    std::string document_folder_;
    LostPictures lost_;
    std::map<std::string, Picture> loaded_;
};

static void take_size(ElementRecord& element, int width, int height, bool turned)
{
    if (turned)
        std::swap(width, height);
    element.box_width = static_cast<int16_t>(std::min(width, INT16_MAX));
    element.box_height = static_cast<int16_t>(std::min(height, INT16_MAX));
    element.size_kept = 1;
}

static void take_picture(ElementRecord& element, Dib bitmap, bool turned)
{
    element.bitmap = std::move(bitmap);
    if (!element.bitmap)
        return;
    element.ref_a = static_cast<int16_t>(std::min(element.bitmap.width(), INT16_MAX));
    element.ref_b = static_cast<int16_t>(std::min(element.bitmap.height(), INT16_MAX));
    element.color = element.bitmap.bits_per_pixel();
    if (!element.size_kept)
        take_size(element, element.bitmap.width(), element.bitmap.height(), turned);
}

static void complete(ElementRecord& element, Pictures& pictures, Completion& noted)
{
    switch (element.kind) {
    case ElementKind::pdf417:
        if (engines.draw_pdf417)
            take_picture(element, engines.draw_pdf417(element), element.angle == 90 || element.angle == 270);
        break;
    case ElementKind::symbol:
        if (engines.draw_symbol)
            take_picture(element, engines.draw_symbol(element), element.angle != 0);
        break;
    case ElementKind::old_picture:
    case ElementKind::db_picture:
    case ElementKind::picture:
        take_picture(element, pictures.load(element.source, noted), element.angle != 0);
        break;
    case ElementKind::cut_picture:
    case ElementKind::polygon_picture:
        element.bitmap = pictures.load(element.source, noted);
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

Completion complete_elements(Document& document, const std::string& path, LostPictures lost,
                             const std::function<bool(int done, int total)>& go_on)
{
    Completion noted;
    Pictures pictures(path.find('\\') == std::string::npos ? "" : app_get_folder(path), lost);
    const int total = static_cast<int>(document.labels.size());
    for (int i = 0; i < total && !noted.cancelled; ++i) {
        for (ElementRecord& element : document.labels[i].elements)
            complete(element, pictures, noted);
        noted.cancelled = go_on && !go_on(i + 1, total);
    }
    for (Elements& part : document.parts)
        for (ElementRecord& element : part)
            complete(element, pictures, noted);

    if (engines.read_fields)
        engines.read_fields(document.database);
    if (document.background.kind == LabelBackground::picture)
        document.background.bitmap = pictures.load(document.background.picture_file, noted);
    WorkAreaPicture& of_sheet = document.work_area_picture;
    std::string installed = folders.program + of_sheet.file;
    of_sheet.bitmap = pictures.load(file_exists(installed) ? installed : of_sheet.file, noted);
    if (document.orientation == 1)
        place_on_turned_area(document);
    return noted;
}
