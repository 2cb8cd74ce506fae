#include "kits/pdf417/pdf417_data.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>

constexpr uint16_t latch_text = 900, latch_bytes = 901, latch_numbers = 902, shift_byte = 913, latch_sixes = 924;

// ---- Text: two characters in a codeword, from four alphabets of 30

enum Alphabet { capitals, small_letters, mixed, marks };
static constexpr std::array<std::string_view, 4> alphabets = {
    "ABCDEFGHIJKLMNOPQRSTUVWXYZ ", "abcdefghijklmnopqrstuvwxyz ", "0123456789&\r\t,:#-.$/+%*=^",
    ";<>@[\\]_`~!\r\t,:\n-.$/\"|*()?{}'"};
constexpr int shift_capital = 27, shift_mark = 29, padding = 29;  // a shift is for one character

static int place_in(Alphabet alphabet, char character)  // -1 = not there
{
    if (alphabet == mixed && character == ' ')
        return 26;
    const size_t place = alphabets[alphabet].find(character);
    return place == std::string_view::npos ? -1 : static_cast<int>(place);
}

static int alphabet_of(char character)  // -1 = no text
{
    for (const Alphabet alphabet : {capitals, small_letters, mixed, marks})
        if (place_in(alphabet, character) >= 0)
            return alphabet;
    return -1;
}

namespace {
class TextWriter {
public:
    explicit TextWriter(Codewords& codewords) : codewords_(codewords) {}
    ~TextWriter() { fill_up(); }

    void add(char character, char next)
    {
        if (place_in(alphabet_, character) < 0) {
            const int wanted = alphabet_of(character);
            if (wanted < 0)
                return add_byte(character);
            const bool alone = place_in(static_cast<Alphabet>(wanted), next) < 0;
            if (alone && wanted == marks)
                return add_values({shift_mark, place_in(marks, character)});
            if (alone && wanted == capitals && alphabet_ == small_letters)
                return add_values({shift_capital, place_in(capitals, character)});
            change_to(static_cast<Alphabet>(wanted));
        }
        add_values({place_in(alphabet_, character)});
    }

private:
    void change_to(Alphabet wanted)
    {
        static const std::vector<int> ways[4][4] = {{{}, {27}, {28}, {28, 25}},
                                                    {{28, 28}, {}, {28}, {28, 25}},
                                                    {{28}, {27}, {}, {25}},
                                                    {{29}, {29, 27}, {29, 28}, {}}};
        add_values(ways[alphabet_][wanted]);
        alphabet_ = wanted;
    }

    void add_byte(char character)
    {
        fill_up();
        codewords_.push_back(shift_byte);
        codewords_.push_back(static_cast<unsigned char>(character));
    }

    void add_values(const std::vector<int>& values)
    {
        for (const int value : values) {
            if (first_ < 0)
                first_ = value;
            else
                codewords_.push_back(static_cast<uint16_t>(std::exchange(first_, -1) * 30 + value));
        }
    }

    void fill_up()
    {
        if (first_ < 0)
            return;
        add_values({padding});
        if (alphabet_ == marks)
            alphabet_ = capitals;  // there the padding leads back
    }

    Codewords& codewords_;
    Alphabet alphabet_ = capitals;
    int first_ = -1;  // waits for the second value of its codeword
};
}  // namespace

static void add_text(Codewords& codewords, std::string_view text)
{
    TextWriter writer(codewords);
    for (size_t i = 0; i < text.size(); ++i)
        writer.add(text[i], i + 1 < text.size() ? text[i + 1] : '\0');
}

// ---- Bytes and numbers: long numbers written to the base 900

// The digits of a number, highest first, from one base to another
static Codewords convert(std::string_view digits, int zero, int base, size_t codewords)
{
    Codewords result(codewords);
    for (const char digit : digits) {
        int carry = static_cast<unsigned char>(digit) - zero;
        for (auto word = result.rbegin(); word != result.rend(); ++word) {
            carry += *word * base;
            *word = static_cast<uint16_t>(carry % 900);
            carry /= 900;
        }
    }
    return result;
}

static void append(Codewords& codewords, const Codewords& more)
{
    codewords.insert(codewords.end(), more.begin(), more.end());
}

static void add_bytes(Codewords& codewords, std::string_view bytes)
{
    codewords.push_back(bytes.size() % 6 == 0 ? latch_sixes : latch_bytes);
    for (; bytes.size() >= 6; bytes.remove_prefix(6))
        append(codewords, convert(bytes.substr(0, 6), 0, 256, 5));
    for (const char byte : bytes)
        codewords.push_back(static_cast<unsigned char>(byte));
}

static void add_numbers(Codewords& codewords, std::string_view digits)
{
    codewords.push_back(latch_numbers);
    while (!digits.empty()) {
        const std::string group = "1" + std::string(digits.substr(0, 44));
        append(codewords, convert(group, '0', 10, (group.size() - 1) / 3 + 1));
        digits.remove_prefix(group.size() - 1);
    }
}

// ---- All together

template <class Test>
static size_t run_length(std::string_view data, Test test)
{
    return std::find_if_not(data.begin(), data.end(), test) - data.begin();
}

Codewords pdf417_compact(std::string_view data, bool binary)
{
    constexpr size_t shortest_number = 13, shortest_bytes = 3;  // below that changing costs more than it saves
    auto numbers = [](std::string_view rest) {
        const size_t length = run_length(rest, [](char c) { return c >= '0' && c <= '9'; });
        return length >= shortest_number ? length : 0;
    };
    auto bytes = [](std::string_view rest) {
        const size_t length = run_length(rest, [](char c) { return alphabet_of(c) < 0; });
        return length >= shortest_bytes ? length : 0;
    };

    Codewords codewords;
    if (binary) {
        add_bytes(codewords, data);
        return codewords;
    }
    while (!data.empty()) {
        size_t length = 0;
        if ((length = numbers(data)) > 0)
            add_numbers(codewords, data.substr(0, length));
        else if ((length = bytes(data)) > 0)
            add_bytes(codewords, data.substr(0, length));
        else {
            if (!codewords.empty())
                codewords.push_back(latch_text);
            while (length < data.size() && !numbers(data.substr(length)) && !bytes(data.substr(length)))
                ++length;
            add_text(codewords, data.substr(0, length));
        }
        data.remove_prefix(length);
    }
    return codewords;
}

// Reed-Solomon over the prime field of 929 with the generator 3
Codewords pdf417_error_correction(const Codewords& codewords, int level)
{
    constexpr int prime = 929;
    const size_t count = size_t{2} << level;
    std::vector<int> factors(count + 1);  // of (x - 3)(x - 9)(x - 27) ..., lowest power first
    factors[0] = 1;
    int root = 1;
    for (size_t i = 1; i <= count; ++i) {
        root = root * 3 % prime;
        for (size_t power = i; power > 0; --power)
            factors[power] = (factors[power - 1] + (prime - root) * factors[power]) % prime;
        factors[0] = (prime - root) * factors[0] % prime;
    }

    std::vector<int> rest(count);  // of the division, highest power first
    for (const int codeword : codewords) {
        const int head = (codeword + rest[0]) % prime;
        for (size_t i = 0; i < count; ++i)
            rest[i] = ((i + 1 < count ? rest[i + 1] : 0) + (prime - head) * factors[count - 1 - i]) % prime;
    }
    Codewords result;
    for (const int value : rest)
        result.push_back(static_cast<uint16_t>((prime - value) % prime));
    return result;
}
