#include "kits/dbase/production_index.h"

#include <algorithm>

#include "support/files.h"
#include "support/paths.h"

// The file consists of pages of 512 bytes. After a header come the entries of the tags; each names the page where its
// tag begins, and that one the root of a tree of blocks. A block holds its number of keys and then items of a number
// and a key: in a leaf the number of a record, above it that of the page of a lower block, with one more of these
// behind the last key.
constexpr size_t page_size = 512, first_tag = 544, at_tag_count = 28, at_block_pages = 20, at_entry_size = 26;
constexpr size_t at_item_size = 18, block_header = 8;

struct TagEntry {
    std::string name;
    size_t page;
};

static std::vector<TagEntry> read_tags(const Bytes& file)
{
    ByteReader in(file);
    in.seek(at_entry_size);
    const size_t entry_size = in.u8();
    in.seek(at_tag_count);
    const size_t count = in.u16();
    std::vector<TagEntry> tags;
    for (size_t tag = 0; tag < count && entry_size >= 15; tag++) {
        in.seek(first_tag + tag * entry_size);
        const size_t page = in.u32();
        tags.push_back({in.fixed_text(11), page});
        if (in.failed())
            return {};
    }
    return tags;
}

struct Tree {
    const Bytes& file;
    size_t block_size, item_size;
    std::vector<uint32_t> records;  // as their keys follow one another
    size_t blocks_left;             // more than the file has would go round in circles
};

static bool walk(Tree& tree, uint32_t page, int depth = 0)
{
    constexpr int deepest = 32;
    if (tree.blocks_left-- == 0 || depth > deepest)
        return false;
    ByteReader in(tree.file);
    in.seek(page * page_size);
    const size_t keys = in.u32();
    if (keys > (tree.block_size - block_header) / tree.item_size)
        return false;
    const auto number = [&](size_t item) {
        in.seek(page * page_size + block_header + item * tree.item_size);
        return in.u32();
    };
    const bool room_for_more = block_header + keys * tree.item_size + 4 <= tree.block_size;
    const uint32_t last = room_for_more ? number(keys) : 0;
    for (size_t item = 0; item < keys; item++) {
        if (last == 0)
            tree.records.push_back(number(item));
        else if (!walk(tree, number(item), depth + 1))
            return false;
    }
    return !in.failed() && (last == 0 || walk(tree, last, depth + 1));
}

std::vector<std::string> dbase_index_tags(const std::string& table_path)
{
    std::vector<std::string> names;
    if (const auto file = read_file(app_set_extension(table_path, ".mdx")))
        for (const TagEntry& tag : read_tags(*file))
            names.push_back(tag.name);
    return names;
}

// Empty when the index cannot be used.
static std::vector<uint32_t> indexed_records(const std::string& table_path, int tag)
{
    const auto file = read_file(app_set_extension(table_path, ".mdx"));
    if (!file)
        return {};
    const auto tags = read_tags(*file);
    if (tag < 0 || tag >= static_cast<int>(tags.size()))
        return {};
    ByteReader in(*file);
    in.seek(at_block_pages);
    const size_t block_size = in.u16() * page_size;
    in.seek(tags[tag].page * page_size);
    const uint32_t root = in.u32();
    in.seek(tags[tag].page * page_size + at_item_size);
    const size_t item_size = in.u16();
    if (in.failed() || item_size < 5 || block_size < block_header + item_size)
        return {};
    Tree tree{*file, block_size, item_size, {}, file->size() / block_size + 1};
    return walk(tree, root) ? tree.records : std::vector<uint32_t>();
}

std::vector<int> dbase_record_order(const std::string& table_path, const DbaseTable& table, int tag)
{
    std::vector<int> order;
    std::vector<bool> is_listed(table.records.size());
    const auto list = [&](size_t place) {
        if (!is_listed[place])
            order.push_back(static_cast<int>(place) + 1);
        is_listed[place] = true;
    };
    if (table.has_index())
        for (const uint32_t record : indexed_records(table_path, tag)) {
            const auto found = std::lower_bound(table.records.begin(), table.records.end(), record - 1);
            if (found != table.records.end() && *found == record - 1)
                list(found - table.records.begin());
        }
    for (size_t place = 0; place < is_listed.size(); place++)
        list(place);
    return order;
}
