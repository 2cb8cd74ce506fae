#include "kits/pdf417/pdf417.h"

#include <array>
#include <cmath>
#include <optional>

#include "kits/pdf417/pdf417_data.h"

constexpr int row_px = 3 * pdf417_module_px;
constexpr int most_codewords = 928, most_rows = 90, least_rows = 3, most_columns = 30;
constexpr uint16_t padding = 900;

// Widths of four bars and four spaces, as the digits of a number; each row uses one of three sets.
static constexpr uint32_t widths[][3] = {
#include "pdf417-codewords.inc"
};
static_assert(std::size(widths) == 929);

namespace {
struct Layout {
    int rows, columns, level;
    int data_codewords() const { return rows * columns - (2 << level); }
};
}  // namespace

static int width_px(int columns) { return (17 * columns + 69) * pdf417_module_px; }

// Rows and columns for a number of codewords; nothing when they do not fit.
static std::optional<Layout> lay_out(int codewords, int level, const Pdf417Shape& shape)
{
    auto rows_for = [=](int columns) { return std::max((codewords + columns - 1) / columns, least_rows); };
    Layout layout = {shape.rows, shape.columns, level};
    if (!layout.rows && !layout.columns) {
        auto flatness = [&](int columns) {
            return std::abs(std::log(width_px(columns) / (3.0 * rows_for(columns) * row_px)));
        };
        layout.columns = 1;
        for (int columns = 2; columns <= most_columns; ++columns)
            if (rows_for(layout.columns) > most_rows || flatness(columns) < flatness(layout.columns))
                layout.columns = columns;
    }
    if (!layout.columns)
        layout.columns = std::max((codewords + layout.rows - 1) / layout.rows, 1);
    if (!layout.rows)
        layout.rows = rows_for(layout.columns);
    const int room = layout.rows * layout.columns;
    const bool fits = layout.rows >= least_rows && layout.rows <= most_rows && layout.columns <= most_columns &&
                      room >= codewords && room <= most_codewords;
    return fits ? std::optional(layout) : std::nullopt;
}

// As much error correction as is advised for that amount of data, less when there is no room.
static std::optional<Layout> choose_layout(int codewords, const Pdf417Shape& shape)
{
    int level = codewords <= 40 ? 2 : codewords <= 160 ? 3 : codewords <= 320 ? 4 : 5;
    for (; level >= 0; --level)
        if (const auto layout = lay_out(codewords + (2 << level), level, shape))
            return layout;
    return std::nullopt;
}

namespace {
class Canvas {
public:
    explicit Canvas(const Layout& layout) : draft_(width_px(layout.columns), layout.rows * row_px, 1) {}

    void start_row(int row) { row_ = row, x_ = 0, black_ = true; }
    void add(std::string_view widths)
    {
        for (const char width : widths) {
            for (const int end = x_ + (width - '0') * pdf417_module_px; x_ < end; ++x_)
                for (int y = row_ * row_px; y < (row_ + 1) * row_px; ++y)
                    draft_.set(x_, y, black_ ? 0 : 1);
            black_ = !black_;
        }
    }
    void add_codeword(int codeword) { add(std::to_string(widths[codeword][row_ % 3])); }
    Dib finish() { return draft_.finish(); }

private:
    DibDraft draft_;
    int row_ = 0, x_ = 0;
    bool black_ = true;
};
}  // namespace

// The codewords at both ends of each row tell where it belongs and what the symbol's shape is.
static void draw_row(Canvas& canvas, const Layout& layout, int row, std::span<const uint16_t> codewords)
{
    const int rows = (layout.rows - 1) / 3, level = layout.level * 3 + (layout.rows - 1) % 3,
              columns = layout.columns - 1;
    const std::array<int, 3> facts = {rows, level, columns};
    const int triple = row / 3 * 30;
    canvas.start_row(row);
    canvas.add("81111113");
    canvas.add_codeword(triple + facts[row % 3]);
    for (const uint16_t codeword : codewords)
        canvas.add_codeword(codeword);
    canvas.add_codeword(triple + facts[(row + 2) % 3]);
    canvas.add("711311121");
}

Dib pdf417_encode(std::string_view data, const Pdf417Shape& shape)
{
    if (data.empty() || data.size() > longest_pdf417_data)
        return {};
    Codewords codewords = pdf417_compact(data, shape.binary);
    const auto layout = choose_layout(static_cast<int>(codewords.size()) + 1, shape);
    if (!layout)
        return {};
    codewords.insert(codewords.begin(), static_cast<uint16_t>(layout->data_codewords()));
    codewords.resize(layout->data_codewords(), padding);
    const Codewords correction = pdf417_error_correction(codewords, layout->level);
    codewords.insert(codewords.end(), correction.begin(), correction.end());

    Canvas canvas(*layout);
    for (int row = 0; row < layout->rows; ++row)
        draw_row(canvas, *layout, row, std::span(codewords).subspan(row * layout->columns, layout->columns));
    return canvas.finish();
}
