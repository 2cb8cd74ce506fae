#include "kits/tables/excel_protection.h"

#include <windows.h>

#include <wincrypt.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <optional>

using Digest = std::array<uint8_t, 16>;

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

    Digest md5(const Bytes& bytes) const
    {
        Digest digest = {};
        DWORD size = digest.size();
        HCRYPTHASH hash = 0;
        if (!CryptCreateHash(provider_, CALG_MD5, 0, 0, &hash))
            return digest;
        CryptHashData(hash, bytes.data(), static_cast<DWORD>(bytes.size()), 0);
        CryptGetHashParam(hash, HP_HASHVAL, digest.data(), &size, 0);
        CryptDestroyHash(hash);
        return digest;
    }
    void rc4(const Digest& key, std::span<uint8_t> bytes) const
    {
        struct {
            BLOBHEADER kind = {PLAINTEXTKEYBLOB, CUR_BLOB_VERSION, 0, CALG_RC4};
            DWORD size = sizeof(Digest);
            Digest key;
        } blob = {.key = key};
        HCRYPTKEY imported = 0;
        if (!CryptImportKey(provider_, reinterpret_cast<const BYTE*>(&blob), sizeof blob, 0, 0, &imported))
            return;
        DWORD size = static_cast<DWORD>(bytes.size());
        CryptDecrypt(imported, 0, TRUE, 0, bytes.data(), &size);
        CryptDestroyKey(imported);
    }

private:
    HCRYPTPROV provider_ = 0;
};

constexpr size_t secret_size = 5;    // of each digest only so much counts
constexpr size_t block_size = 1024;  // each has a key of its own

static Digest secret_of_password(const Ciphers& ciphers, std::span<const uint8_t> salt)
{
    Bytes password;
    for (const char letter : std::string_view("VelvetSweatshop"))
        password.insert(password.end(), {static_cast<uint8_t>(letter), 0});
    const Digest digest = ciphers.md5(password);
    Bytes salted;
    for (int turn = 0; turn < 16; ++turn) {
        salted.insert(salted.end(), digest.begin(), digest.begin() + secret_size);
        salted.insert(salted.end(), salt.begin(), salt.end());
    }
    return ciphers.md5(salted);
}

static Digest key_of_block(const Ciphers& ciphers, const Digest& secret, size_t block)
{
    Bytes bytes(secret.begin(), secret.begin() + secret_size);
    for (int shift = 0; shift < 32; shift += 8)
        bytes.push_back(static_cast<uint8_t>(block >> shift));
    return ciphers.md5(bytes);
}

// Nothing when the user chose a password or the workbook is encrypted in another way.
static std::optional<Digest> usual_secret(const Ciphers& ciphers, std::span<const uint8_t> description)
{
    constexpr uint8_t known_way[] = {1, 0, 1, 0, 1, 0};
    constexpr size_t part = sizeof(Digest);  // salt, a test text and its digest
    if (description.size() != sizeof known_way + 3 * part ||
        !std::ranges::equal(description.first(sizeof known_way), known_way))
        return std::nullopt;
    const Digest secret = secret_of_password(ciphers, description.subspan(sizeof known_way, part));
    const auto test = description.last(2 * part);
    Bytes plain(test.begin(), test.end());
    ciphers.rc4(key_of_block(ciphers, secret, 0), plain);
    const Digest digest = ciphers.md5(Bytes(plain.begin(), plain.begin() + part));
    return std::equal(digest.begin(), digest.end(), plain.begin() + part) ? std::optional(secret) : std::nullopt;
}

void lift_usual_protection(Bytes& workbook)
{
    enum : uint16_t { begin_part = 0x809, file_pass = 0x2F, interface_begin = 0xE1, bound_sheet = 0x85, ignored = 0 };
    constexpr size_t head_size = 4, place_size = 4;
    const Ciphers ciphers;
    std::optional<Digest> secret;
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
