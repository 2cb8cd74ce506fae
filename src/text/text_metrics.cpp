#include "text/text_metrics.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "formats/sheet_format.h"
#include "support/gdi.h"
#include "support/measure.h"
#include "support/text.h"

LOGFONTA g_text_font = {};

static MeasureFont g_measure = nullptr;

using FontKey = std::tuple<std::string, LONG, LONG, LONG, BYTE, BYTE>;
static std::map<FontKey, FontMetrics> g_measured;

static HDC display_dc()
{
    static const HDC dc = CreateCompatibleDC(nullptr);
    return dc;
}

// On the display whatever the printer: paper takes the same advances, and a label does not change with the printer.
static FontMetrics measure_font(const LOGFONTA& font)
{
    const HDC dc = display_dc();
    const UniqueFont handle(CreateFontIndirectA(&font));
    const Selected selected(dc, handle.get());
    FontMetrics metrics;
    TEXTMETRICA cell = {};
    GetTextMetricsA(dc, &cell);
    metrics.cell_height = cell.tmHeight;
    metrics.ascent = cell.tmAscent;
    metrics.external_leading = cell.tmExternalLeading;
    if (GetCharWidth32A(dc, 0, 255, metrics.widths.data()))
        return metrics;
    for (int code = 0; code < 256; ++code) {
        const char character = static_cast<char>(code);
        SIZE extent;
        const bool measured = GetTextExtentPoint32A(dc, &character, 1, &extent);
        metrics.widths[code] = measured ? extent.cx : metrics.cell_height;
    }
    return metrics;
}

constexpr double dots_per_point = 300.0 / 72;

// Just below the middle, so that 9.5 points stay apart from the 40 dots that labels have had for 10.
int text_font_height(double points) { return -cut(points * dots_per_point + 0.4); }

std::string text_font_size(int font_height)
{
    const int height = -std::abs(font_height), whole = rounded(-height / dots_per_point);
    for (const double half : {whole - 0.5, whole + 0.5})
        if (text_font_height(half) == height)
            return shown_decimal(half, 1);
    return std::to_string(whole);
}

LOGFONTA text_element_font(const ElementRecord& element, int height_px, int angle)
{
    LOGFONTA font = element.font();
    font.lfHeight = height_px;
    font.lfEscapement = font.lfOrientation = angle * 10;
    font.lfUnderline = font.lfStrikeOut = FALSE;  // such lines are drawn apart from the letters
    font.lfOutPrecision = OUT_TT_PRECIS;
    font.lfClipPrecision = CLIP_TT_ALWAYS;
    font.lfQuality = DRAFT_QUALITY;
    font.lfPitchAndFamily = VARIABLE_PITCH;
    return font;
}

const FontMetrics& text_font_metrics(const LOGFONTA& font)
{
    const FontKey key(font.lfFaceName, font.lfHeight, font.lfWidth, font.lfWeight, font.lfItalic, font.lfCharSet);
    const auto known = g_measured.find(key);
    if (known != g_measured.end())
        return known->second;

    LOGFONTA plain = font;  // angles change no width
    plain.lfEscapement = plain.lfOrientation = 0;
    return g_measured.emplace(key, (g_measure ? g_measure : measure_font)(plain)).first->second;
}

const FontMetrics& text_select_element_font(const ElementRecord& element)
{
    LOGFONTA font = text_element_font(element, element.letter_height());
    font.lfWidth = 0;
    return text_font_metrics(font);
}

std::vector<int> text_char_advances(const ElementRecord& element)
{
    const FontMetrics& font = text_select_element_font(element);
    std::vector<int> advances;
    advances.reserve(element.text.size());
    for (const char character : element.text)
        advances.push_back(font.width(character) + element.spacing());
    if (!advances.empty())
        advances.back() -= element.spacing();
    if (advances.size() > 1)
        advances[1] += element.first_spacing();
    return advances;
}

void text_measure_by(MeasureFont measure)
{
    g_measure = measure;
    g_measured.clear();
}

std::optional<BYTE> text_find_font(const std::string& face)
{
    LOGFONTA wanted = {};
    wanted.lfCharSet = DEFAULT_CHARSET;
    lstrcpynA(wanted.lfFaceName, face.c_str(), LF_FACESIZE);
    if (face.empty() || face.size() >= LF_FACESIZE)
        return std::nullopt;

    // One call for each character set that the font has; Western counts more than the others
    std::optional<BYTE> charset;
    auto look_at = [](const LOGFONTA* font, const TEXTMETRICA*, DWORD, LPARAM result) CALLBACK -> int {
        auto& found = *reinterpret_cast<std::optional<BYTE>*>(result);
        if (!found || font->lfCharSet == ANSI_CHARSET)
            found = font->lfCharSet;
        return found != ANSI_CHARSET;
    };
    EnumFontFamiliesExA(display_dc(), &wanted, look_at, reinterpret_cast<LPARAM>(&charset), 0);
    return charset;
}

std::set<std::string> text_installed_fonts(bool truetype_only)
{
    struct Found {
        std::set<std::string> truetype, of_printers, others;
    } found;
    const auto add = [](const LOGFONTA* font, const TEXTMETRICA*, DWORD type, LPARAM result) CALLBACK -> int {
        Found& found = *reinterpret_cast<Found*>(result);
        auto& names = type & TRUETYPE_FONTTYPE ? found.truetype
                      : type & DEVICE_FONTTYPE ? found.of_printers
                                               : found.others;
        if (font->lfFaceName[0] != '@')  // those are for vertical writing
            names.insert(font->lfFaceName);
        return 1;
    };
    EnumFontFamiliesA(display_dc(), nullptr, add, reinterpret_cast<LPARAM>(&found));
    if (!truetype_only || found.truetype.empty())
        found.truetype.merge(found.of_printers);
    return found.truetype.empty() ? found.others : found.truetype;
}

// Arial where there are TrueType fonts: every Windows of today puts one in the place of a missing Arial. Else the first
// one of a printer; empty when there is none either.
static std::string find_scalable_face()
{
    struct Found {
        bool truetype = false;
        std::string device_face;
    } found;
    LOGFONTA any = {};
    any.lfCharSet = DEFAULT_CHARSET;
    auto look_at = [](const LOGFONTA* font, const TEXTMETRICA*, DWORD type, LPARAM result) CALLBACK -> int {
        auto& found = *reinterpret_cast<Found*>(result);
        found.truetype = type & TRUETYPE_FONTTYPE;
        if (type == DEVICE_FONTTYPE && found.device_face.empty())
            found.device_face = font->lfFaceName;
        return !found.truetype;
    };
    EnumFontFamiliesExA(display_dc(), &any, look_at, reinterpret_cast<LPARAM>(&found), 0);
    return found.truetype ? "Arial" : found.device_face;
}

static const std::string& scalable_face()
{
    static const std::string face = find_scalable_face();
    return face;
}

bool text_has_scalable_fonts() { return !scalable_face().empty(); }

void text_measure_default_font(const std::string& format_code, double zoom)
{
    g_text_font = {};
    g_text_font.lfHeight = text_font_height(format_code == banner_code ? 200 : zoom > 1 ? 18 : 10);
    g_text_font.lfWeight = FW_NORMAL;
    g_text_font.lfQuality = PROOF_QUALITY;
    g_text_font.lfPitchAndFamily = VARIABLE_PITCH | FF_ROMAN;
    lstrcpynA(g_text_font.lfFaceName, text_has_scalable_fonts() ? scalable_face().c_str() : "System", LF_FACESIZE);
}
