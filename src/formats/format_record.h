#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "formats/sheet_format.h"
#include "support/bytes.h"

// A label sheet as the format database, the library of own formats and exchange files hold it, with what lists show of
// it. In the database `number` is 0.
struct FormatRecord : SheetFormat {
    std::string width_text = {}, height_text = {};  // of its labels
    std::string extra_text = {};  // label size as in the folder of the format's templates; database only

    bool operator==(const FormatRecord&) const = default;
};

// ---- The database: read once at start, never changed
constexpr int format_group_count = 12;
using FormatDatabase = std::array<std::vector<FormatRecord>, format_group_count>;

bool fmt_load_database(const std::string& path);           // false: nothing was loaded, tell the user
const std::vector<FormatRecord>& format_group(int group);  // 1 to 12 in the order of the file; empty before loading

// Nothing when the file is cut or of another version.
std::optional<FormatDatabase> fmt_parse_database(std::span<const uint8_t> file);

// ---- Records in files
enum class RecordLayout { database, own_format };
constexpr size_t database_record_size = 441, own_record_size = 198;
constexpr int own_name_length = 65, own_brand_length = 11, own_article_number_length = 16, own_description_length = 40;

FormatRecord fmt_unpack_record(ByteReader& file, RecordLayout layout);
void fmt_pack_record(ByteWriter& file, const FormatRecord& record, RecordLayout layout);
// Whether its labels find room on a sheet; readers leave other records out.
bool fmt_can_be_laid_out(const FormatRecord& record);

// Texts in files of formats and printer adjustments are moved up by a value of their field and by their place in it.
enum class FieldShift : uint8_t { name = 0x35, brand = 0x5B, article_number = 0x17, description = 0x71 };
std::string fmt_read_text(ByteReader& file, size_t width, FieldShift shift);
void fmt_write_text(ByteWriter& file, std::string_view text, size_t width, FieldShift shift);  // cut to the width
