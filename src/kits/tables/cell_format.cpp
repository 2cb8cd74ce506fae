#include "kits/tables/cell_format.h"

#include <windows.h>

#include <algorithm>
#include <cmath>
#include <cstdio>

constexpr LCID german = MAKELCID(MAKELANGID(LANG_GERMAN, SUBLANG_GERMAN), SORT_DEFAULT);

// Marks in a section: a letter after the first stands for itself, time after the second is not of the day but in all.
constexpr char plain_mark = '\1', elapsed_mark = '\2';

// What a pattern shows for positive numbers, with marks in place of quotes and brackets
static std::string first_section(const std::string& pattern)
{
    std::string result;
    bool quoted = false;
    for (size_t i = 0; i < pattern.size(); i++) {
        const char letter = pattern[i];
        if (letter == '"') {
            quoted = !quoted;
        } else if (quoted) {
            result += {plain_mark, letter};
        } else if (letter == ';') {
            break;
        } else if (letter == '\\' && i + 1 < pattern.size()) {
            result += {plain_mark, pattern[++i]};
        } else if (letter == '_' || letter == '*') {
            i++;  // room as wide as the next letter
        } else if (letter == '[') {
            const size_t end = std::min(pattern.find(']', i), pattern.size());
            const std::string content = pattern.substr(i + 1, end - i - 1);
            if (content == "$-F800" || content == "$-x-sysdate")  // as Windows writes it, whatever stands behind
                return "dddd, d. mmmm yyyy";
            if (content == "$-F400" || content == "$-x-systime")
                return "hh:mm:ss";
            if (content.starts_with('$'))  // a currency, then its country
                for (const char sign : content.substr(1, content.find('-') - 1))
                    result += {plain_mark, sign};
            else if (!content.empty() && content.find_first_not_of("hmsHMS") == std::string::npos)
                result += elapsed_mark + content;
            i = end;
        } else if (pattern.compare(i, 5, "AM/PM") == 0) {
            while (result.ends_with(' ') || result.ends_with(plain_mark))  // German days have 24 hours
                result.pop_back();
            i += 4;
        } else {
            result += letter;
        }
    }
    return result;
}

// The next place with one of the letters in their own meaning; the end when there is none
static size_t find_letter(const std::string& section, std::string_view letters, size_t from = 0)
{
    for (size_t i = from; i < section.size(); i++)
        if (section[i] == plain_mark)
            i++;
        else if (letters.find(section[i]) != std::string_view::npos)
            return i;
    return section.size();
}

static std::string padded(int64_t number, size_t length)
{
    const std::string digits = std::to_string(number);
    return std::string(length > 1 && digits.size() < 2, '0') + digits;
}

static std::string date_part(const SYSTEMTIME& time, char kind, size_t length, bool minutes)
{
    if (kind == 'h' || kind == 's' || minutes)
        return padded(kind == 'h' ? time.wHour : kind == 's' ? time.wSecond : time.wMinute, length);
    char text[64];
    const std::string pattern(std::min<size_t>(length, 4), kind == 'm' ? 'M' : kind);
    const int size = GetDateFormatA(german, 0, &time, pattern.c_str(), text, sizeof text);
    return size > 0 ? std::string(text, size - 1) : "";
}

// Seconds from 30 December 1899 on
static SYSTEMTIME moment_after(uint64_t seconds)
{
    const SYSTEMTIME start{1899, 12, 0, 30, 0, 0, 0, 0};
    FILETIME moment;
    SystemTimeToFileTime(&start, &moment);
    ULARGE_INTEGER ticks{{moment.dwLowDateTime, moment.dwHighDateTime}};
    ticks.QuadPart += seconds * 10000000;
    moment = {ticks.LowPart, ticks.HighPart};
    SYSTEMTIME time;
    FileTimeToSystemTime(&moment, &time);
    return time;
}

static std::string formatted_date(double days, const std::string& section, bool from_1904)
{
    constexpr double a_day = 86400, days_to_1904 = 1462, days_to_10000 = 2958466;
    const double elapsed = std::floor(days * a_day + 0.5);  // in seconds, for 14:30 is stored as a little less
    const double seconds = elapsed + (from_1904 ? days_to_1904 * a_day : 0);
    if (seconds < 0 || seconds >= days_to_10000 * a_day)
        return "";
    const SYSTEMTIME time = moment_after(static_cast<uint64_t>(seconds));

    std::string text;
    char before = 0;
    for (size_t i = 0; i < section.size();) {
        if (section[i] == plain_mark) {
            text += section[i + 1];
            i += 2;
            continue;
        }
        const bool is_elapsed = section[i] == elapsed_mark;
        i += is_elapsed;
        const char kind = static_cast<char>(tolower(static_cast<unsigned char>(section[i])));
        const size_t end = std::min(section.find_first_not_of(section[i], i), section.size());
        const size_t next = find_letter(section, "dDyYhHsS", end);
        const bool minutes = kind == 'm' && (before == 'h' || (next < section.size() && tolower(section[next]) == 's'));
        if (is_elapsed)
            text += padded(static_cast<int64_t>(elapsed) / (kind == 'h' ? 3600 : kind == 'm' ? 60 : 1), end - i);
        else if (strchr("dmyhs", kind))
            text += date_part(time, kind, end - i, minutes);
        else
            text.append(end - i, section[i] == '/' ? '.' : section[i]);  // a slash is where the country's sign stands
        if (strchr("dmyhs", kind))
            before = kind;
        i = end;
    }
    return text;
}

static std::string general_number(double value)
{
    char text[64];
    snprintf(text, sizeof text, "%.*G", std::fabs(value) < 1e15 ? 15 : 6, value);
    std::replace(text, text + strlen(text), '.', ',');
    return text;
}

// Excel knows fifteen digits and rounds up a half behind them. The binary number of 1.005 lies a little below that.
static double for_rounding(double value)
{
    char digits[32];
    snprintf(digits, sizeof digits, "%.14e", value);
    return std::nextafter(strtod(digits, nullptr), HUGE_VAL);
}

std::string formatted_number(double value, const std::string& pattern, bool from_1904)
{
    const std::string section = first_section(pattern);
    if (const size_t general = section.find("General"); general != std::string::npos) {
        std::string text = section;
        text.replace(general, strlen("General"), general_number(value));
        std::erase(text, plain_mark);
        return text;
    }
    if (find_letter(section, "dmyhsDMYHS") < section.size())
        return formatted_date(value, section, from_1904);

    constexpr std::string_view place_letters = "0#?.,";
    std::string places;  // of digits and the point; other letters may stand among them, as in "00-000"
    for (size_t i = 0; (i = find_letter(section, place_letters, i)) < section.size(); i++)
        places += section[i];
    if (places.empty() || find_letter(section, "Ee/@") < section.size())
        return general_number(value);  // powers of ten and fractions

    const bool grouped = std::erase(places, ',') > 0;
    const size_t point = std::min(places.find('.'), places.size());
    const size_t least_whole = point - std::min(places.find('0'), point);
    const size_t decimals = places.size() - std::min(point + 1, places.size());
    const bool percent = find_letter(section, "%") < section.size();
    char digits[400];
    snprintf(digits, sizeof digits, "%.*f", static_cast<int>(std::min<size_t>(decimals, 30)),
             for_rounding(std::fabs(value) * (percent ? 100 : 1)));
    std::string text = digits;
    for (auto optional = std::count(places.begin() + point, places.end(), '#'); optional > 0 && text.back() == '0';
         optional--)
        text.pop_back();
    size_t whole = std::min(text.find('.'), text.size());
    std::replace(text.begin(), text.end(), '.', ',');
    for (; whole < least_whole; whole++)
        text.insert(0, 1, '0');
    if (grouped)
        for (size_t place = whole; place > 3; place -= 3, whole++)
            text.insert(place - 3, 1, '.');

    std::string result = value < 0 && text.find_first_of("123456789") != std::string::npos ? "-" : "";
    size_t place = 0, written = 0;
    for (size_t i = 0; i < section.size(); i++) {
        if (place_letters.find(section[i]) != std::string_view::npos) {
            place += section[i] != ',';
            continue;
        }
        if (place > 0 && whole + place > point + written) {
            result.append(text, written, whole + place - point - written);
            written = std::min(whole + place - point, text.size());
        }
        i += section[i] == plain_mark;
        result += section[i];
    }
    return result.append(text, written);
}
