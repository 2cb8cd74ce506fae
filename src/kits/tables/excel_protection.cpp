#include "kits/tables/excel_protection.h"

#include <windows.h>

#include <wincrypt.h>

#include <algorithm>
#include <iterator>
#include <optional>

class Ciphers {  // of Windows
public:
    Ciphers() { CryptAcquireContextA(&provider_, nullptr, MS_ENHANCED_PROV_A, PROV_RSA_FULL, CRYPT_VERIFYCONTEXT); }
    ~Ciphers()
    {
        if (provider_)
            CryptReleaseContext(provider_, 0);
    }
    Ciphers(const Ciphers&) = delete;
    Ciphers& operator=(const Ciphers&) = delete;

    Bytes digest(ALG_ID kind, const Bytes& bytes) const
    {
        Bytes digest(kind == CALG_MD5 ? 16 : 20);
        DWORD size = static_cast<DWORD>(digest.size());
        HCRYPTHASH hash = 0;
        if (!CryptCreateHash(provider_, kind, 0, 0, &hash))
            return digest;
        CryptHashData(hash, bytes.data(), static_cast<DWORD>(bytes.size()), 0);
        CryptGetHashParam(hash, HP_HASHVAL, digest.data(), &size, 0);
        CryptDestroyHash(hash);
        return digest;
    }
    void rc4(const Bytes& key, std::span<uint8_t> bytes) const
    {
        struct {
            BLOBHEADER kind = {PLAINTEXTKEYBLOB, CUR_BLOB_VERSION, 0, CALG_RC4};
            DWORD size = key_size;
            uint8_t key[key_size] = {};
        } blob;
        std::ranges::copy(key, blob.key);
        HCRYPTKEY imported = 0;
        if (!CryptImportKey(provider_, reinterpret_cast<const BYTE*>(&blob), sizeof blob, 0, 0, &imported))
            return;
        DWORD size = static_cast<DWORD>(bytes.size());
        CryptDecrypt(imported, 0, TRUE, 0, bytes.data(), &size);
        CryptDestroyKey(imported);
    }

    static constexpr size_t key_size = 16;

private:
    HCRYPTPROV provider_ = 0;
};

constexpr size_t part = 16;          // salt, a test text
constexpr size_t block_size = 1024;  // each has a key of its own

// Since Excel 97 in one way, since Excel 2002 in another one as well
struct Secret {
    ALG_ID digest;
    size_t key_size;  // the rest of the key is 0
    Bytes bytes;
};

static Bytes usual_password()
{
    Bytes password;
    for (const char letter : std::string_view("VelvetSweatshop"))
        password.insert(password.end(), {static_cast<uint8_t>(letter), 0});
    return password;
}

static Secret old_secret(const Ciphers& ciphers, std::span<const uint8_t> salt)
{
    constexpr size_t counted = 5;  // of each digest
    const Bytes digest = ciphers.digest(CALG_MD5, usual_password());
    Bytes salted;
    for (int turn = 0; turn < 16; ++turn) {
        salted.insert(salted.end(), digest.begin(), digest.begin() + counted);
        salted.insert(salted.end(), salt.begin(), salt.end());
    }
    Bytes bytes = ciphers.digest(CALG_MD5, salted);
    bytes.resize(counted);
    return {CALG_MD5, Ciphers::key_size, std::move(bytes)};
}

static Secret new_secret(const Ciphers& ciphers, std::span<const uint8_t> salt, size_t key_bits)
{
    Bytes salted(salt.begin(), salt.end());
    std::ranges::copy(usual_password(), std::back_inserter(salted));
    return {CALG_SHA1, std::min(key_bits / 8, Ciphers::key_size), ciphers.digest(CALG_SHA1, salted)};
}

static Bytes key_of_block(const Ciphers& ciphers, const Secret& secret, size_t block)
{
    Bytes bytes = secret.bytes;
    for (int shift = 0; shift < 32; shift += 8)
        bytes.push_back(static_cast<uint8_t>(block >> shift));
    Bytes key = ciphers.digest(secret.digest, bytes);
    key.resize(secret.key_size);
    return key;
}

// Nothing when the user chose a password or the workbook is encrypted in a way that is not known.
static std::optional<Secret> usual_secret(const Ciphers& ciphers, std::span<const uint8_t> description)
{
    constexpr uint16_t with_ciphers = 1, old_way = 1, new_way = 2;
    ByteReader in(description);
    if (in.u16() != with_ciphers)
        return std::nullopt;
    in.skip(2);
    const uint16_t way = in.u16();
    size_t key_bits = 0;
    if (way == new_way) {
        in.skip(4);
        ByteReader header(in.bytes(in.u32()));
        header.skip(16);
        key_bits = header.u32();
        in.skip(4);
    } else if (way != old_way) {
        return std::nullopt;
    }
    const auto salt = in.bytes(part);
    const Secret secret = way == old_way ? old_secret(ciphers, salt) : new_secret(ciphers, salt, key_bits);
    Bytes test;
    std::ranges::copy(in.bytes(part), std::back_inserter(test));
    in.skip(way == new_way ? 4 : 0);
    std::ranges::copy(in.bytes(in.left()), std::back_inserter(test));
    if (in.failed())
        return std::nullopt;
    ciphers.rc4(key_of_block(ciphers, secret, 0), test);
    const Bytes digest = ciphers.digest(secret.digest, Bytes(test.begin(), test.begin() + part));
    return std::equal(digest.begin(), digest.end(), test.begin() + part, test.end()) ? std::optional(secret)
                                                                                     : std::nullopt;
}

void lift_usual_protection(Bytes& workbook)
{
    enum : uint16_t { begin_part = 0x809, file_pass = 0x2F, interface_begin = 0xE1, bound_sheet = 0x85, ignored = 0 };
    constexpr size_t head_size = 4, place_size = 4;
    const Ciphers ciphers;
    std::optional<Secret> secret;
    Bytes plain;  // of the whole stream, as if all of it were encrypted
    ByteReader in(workbook);
    while (in.left() >= head_size) {
        const size_t start = in.position();
        const uint16_t kind = in.u16();
        const size_t size = std::min<size_t>(in.u16(), in.left());
        const auto contents = in.bytes(size);
        if (kind == file_pass && !secret) {
            secret = usual_secret(ciphers, contents);
            if (!secret)
                return;
            plain = workbook;
            for (size_t block = 0; block * block_size < plain.size(); ++block)
                ciphers.rc4(key_of_block(ciphers, *secret, block),
                            std::span(plain).subspan(block * block_size,
                                                     std::min(block_size, plain.size() - block * block_size)));
            workbook[start] = workbook[start + 1] = ignored;
        } else if (secret && kind != begin_part && kind != interface_begin) {
            const size_t left_plain = kind == bound_sheet ? std::min(place_size, size) : 0;
            const size_t from = start + head_size + left_plain;
            std::copy_n(plain.begin() + from, size - left_plain, workbook.begin() + from);
        }
    }
}
