#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <random>

#include "doc/help_lines.h"
#include "doc/sample_document.h"
#include "files/archive.h"
#include "files/archive_file.h"
#include "files/catalogue.h"
#include "files/element_library.h"
#include "formats/format_record.h"
#include "formats/own_formats.h"
#include "label_documents.h"
#include "print/adjustment_table.h"
#include "print/feed_adjustment.h"
#include "print_jobs/job_files.h"
#include "program.h"
#include "support/files.h"
#include "text/char_color_presets.h"

// What colleagues, other programs and bad disks may hand over: whatever a byte says, a file is read safely or refused.
// Label files, pictures and tables have such tests of their own.

namespace {
struct OutsideFile {
    const char* name;
    std::string path;
    std::function<bool()> read;
};

Elements short_elements()
{
    Elements elements = sample_elements();
    std::erase_if(elements, [](const ElementRecord& e) { return !cat_can_be_kept(e); });
    shorten(elements);
    return elements;
}

Bytes small_archive()
{
    ArchiveWriter archive;
    archive.add("C:\\a\\Wein.ds", doc_build_label_file(label_document({"Wein"}), {}));
    archive.add("C:\\a\\Logo.png", Bytes(40, 'x'));
    return archive.take();
}

std::vector<OutsideFile> write_outside_files(const TestFolder& folder)
{
    const Document sample = sample_document();
    SheetFormat own = sample.format, bought = sample.format;
    own.brand = "Marke", own.description = "Glas";
    bought.code = "vo";
    CatalogueEntry wine, honey;
    wine.title1 = "Wein", honey.title1 = "Honig", honey.remarks = "a\nb";
    const std::string printer = "Büro", catalogue = folder / "k.kds", archive = folder / "a.zds";
    const std::string exchange = folder / "e.xlb";

    EXPECT_TRUE(cat_write_catalogue(catalogue, {wine, honey}));
    EXPECT_TRUE(cat_add_to_library(cat_library_file(), short_elements()));
    EXPECT_TRUE(write_file(archive, small_archive()));
    EXPECT_TRUE(fmt_write_own_formats(exchange, {fmt_own_record(own), fmt_own_record(own)}));
    EXPECT_TRUE(prt_save_printer_adjustment(printer, {1, 2}));
    EXPECT_TRUE(prt_save_feed_adjustment(printer, own, {{1, 2}, {3, 4}}));
    EXPECT_TRUE(prt_save_feed_adjustment(printer, bought, {{1, 2}, {3, 4}}));
    EXPECT_EQ(view_write_help_line_preset(nullptr, "Rand", sample), PresetSaved::yes);
    EXPECT_TRUE(text_save_char_colors("Bunt", rainbow()));

    return {
        {"catalogue", catalogue, [=] { return cat_read_catalogue(catalogue).has_value(); }},
        {"element library", cat_library_file(),
         [] { return cat_read_element_library(cat_library_file()).has_value(); }},
        {"archive", archive,
         [=] {
             const auto file = read_file(archive);
             const auto entries = archive_entries(*file);
             return entries && std::ranges::all_of(*entries, [](const ArchiveEntry& entry) {
                        return archive_unpack(entry).has_value();
                    });
         }},
        {"own formats", exchange, [=] { return fmt_read_own_formats(exchange)->size() == 2; }},
        {"printer adjustments", folder / "zordrgb.lib",
         [=] { return prt_lookup_printer_adjustment(printer).has_value(); }},
        {"feed of own formats", folder / "eZORVERRGB0.lib",
         [=] { return prt_find_feed_adjustment(printer, own).has_value(); }},
        {"feed of other formats", folder / "ZORVERRGB0.lib",
         [=] { return prt_find_feed_adjustment(printer, bought).has_value(); }},
        {"help lines", folder / "Hilfslinien\\Rand.vgh",
         [] {
             Document document = sample_document();
             return view_read_help_line_preset("Rand", document);
         }},
        {"character colours", folder / "char_col\\Bunt.@ol", [] { return text_load_char_colors("Bunt").has_value(); }},
    };
}

// As quick as can be: many versions of each file are written.
void overwrite(const std::string& path, std::span<const uint8_t> bytes)
{
    const UniqueHandle file(CreateFileA(path.c_str(), GENERIC_WRITE, 0, nullptr, CREATE_ALWAYS, 0, nullptr));
    DWORD written = 0;
    WriteFile(file.get(), bytes.data(), static_cast<DWORD>(bytes.size()), &written, nullptr);
}
}  // namespace

TEST(DamagedFiles, CutAtAnyByteAreRefused)
{
    const TestFolder folder;
    for (const OutsideFile& file : write_outside_files(folder)) {
        SCOPED_TRACE(file.name);
        const Bytes good = read_file(file.path).value_or(Bytes());
        ASSERT_FALSE(good.empty());
        EXPECT_TRUE(file.read());
        for (size_t size = 1; size < good.size(); size += size < 150 ? 1 : 11) {
            overwrite(file.path, std::span(good).first(size));
            ASSERT_FALSE(file.read()) << size;
        }
        overwrite(file.path, good);  // others build on it
    }
}

TEST(DamagedFiles, WrongBytesDoNoHarm)
{
    std::mt19937 random(1);
    constexpr uint8_t extremes[] = {0, 0x7F, 0x80, 0xFF};
    const TestFolder folder;
    for (const OutsideFile& file : write_outside_files(folder)) {
        SCOPED_TRACE(file.name);
        const Bytes good = read_file(file.path).value_or(Bytes());
        for (int round = 0; round < 150; ++round) {
            Bytes damaged = good;
            for (int i = 0; i < 3; ++i)
                damaged[random() % std::min<size_t>(good.size(), round % 2 ? 100 : good.size())] =
                    extremes[random() % 4];
            overwrite(file.path, damaged);
            file.read();
        }
        overwrite(file.path, good);
        EXPECT_TRUE(file.read());
    }
}
