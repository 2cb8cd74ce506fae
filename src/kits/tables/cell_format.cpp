#include "kits/tables/cell_format.h"

#include <windows.h>

#include <algorithm>
#include <cmath>
#include <cstdio>

constexpr LCID german = MAKELCID(MAKELANGID(LANG_GERMAN, SUBLANG_GERMAN), SORT_DEFAULT);

// What a pattern shows for positive numbers, its plain texts marked: letters stand for themselves after a '\1'.
static std::string first_section(const std::string& pattern)
{
    std::string result;
    bool quoted = false;
    for (size_t i = 0; i < pattern.size(); i++) {
        const char letter = pattern[i];
        if (letter == '"') {
            quoted = !quoted;
        } else if (quoted) {
            result += {'\1', letter};
        } else if (letter == ';') {
            break;
        } else if (letter == '\\' && i + 1 < pattern.size()) {
            result += {'\1', pattern[++i]};
        } else if (letter == '_' || letter == '*') {
            i++;  // room as wide as the next letter
        } else if (letter == '[') {
            const size_t end = pattern.find(']', i);
            if (pattern.compare(i, 2, "[$") == 0)  // a currency, then its country
                for (i += 2; i < end && i < pattern.size() && pattern[i] != '-'; i++)
                    result += {'\1', pattern[i]};
            i = std::min(end, pattern.size());
        } else {
            result += letter;
        }
    }
    return result;
}

static bool is_date(const std::string& section)
{
    for (size_t i = 0; i < section.size(); i++)
        if (section[i] == '\1')
            i++;
        else if (strchr("dmyhsDMYHS", section[i]))
            return true;
    return false;
}

static std::string date_part(const SYSTEMTIME& time, char kind, size_t length, bool minutes)
{
    char text[64];
    const int number = kind == 'h' ? time.wHour : kind == 's' ? time.wSecond : time.wMinute;
    if (kind == 'h' || kind == 's' || minutes) {
        snprintf(text, sizeof text, length > 1 ? "%02d" : "%d", number);
        return text;
    }
    const std::string pattern(std::min<size_t>(length, 4), kind == 'm' ? 'M' : kind);
    const int size = GetDateFormatA(german, 0, &time, pattern.c_str(), text, sizeof text);
    return size > 0 ? std::string(text, size - 1) : "";
}

static std::string formatted_date(double days, const std::string& section, bool from_1904)
{
    // Days from 30 December 1899; seconds are rounded, for 14:30 is stored as a little less.
    const double seconds = std::floor((days + (from_1904 ? 1462 : 0)) * 86400 + 0.5);
    SYSTEMTIME start{1899, 12, 0, 30, 0, 0, 0, 0}, time;
    FILETIME moment;
    SystemTimeToFileTime(&start, &moment);
    ULARGE_INTEGER ticks{{moment.dwLowDateTime, moment.dwHighDateTime}};
    if (seconds < 0 || seconds > 2958466.0 * 86400)
        return "";
    ticks.QuadPart += static_cast<ULONGLONG>(seconds) * 10000000;
    moment = {ticks.LowPart, ticks.HighPart};
    FileTimeToSystemTime(&moment, &time);

    std::string text;
    char before = 0;
    for (size_t i = 0; i < section.size();) {
        const char kind = static_cast<char>(tolower(static_cast<unsigned char>(section[i])));
        if (section[i] == '\1') {
            text += section[i + 1];
            i += 2;
            continue;
        }
        const size_t end = std::min(section.find_first_not_of(section[i], i), section.size());
        if (strchr("dmyhs", kind)) {
            const size_t next = section.find_first_of("dDyYhHsS", end);
            const bool minutes =
                kind == 'm' && (before == 'h' || (next < section.size() && tolower(section[next]) == 's'));
            text += date_part(time, kind, end - i, minutes);
            before = kind;
        } else {
            text.append(section, i, end - i);
        }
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

std::string formatted_number(double value, const std::string& pattern, bool from_1904)
{
    const std::string section = first_section(pattern);
    if (is_date(section) && section.find("General") == std::string::npos)
        return formatted_date(value, section, from_1904);

    const char* const places = "0#?.,";
    size_t first = 0;
    while (first < section.size() && !strchr(places, section[first]))
        first += section[first] == '\1' ? 2 : 1;
    const size_t last = std::min(section.find_first_not_of(places, first), section.size());
    if (first >= section.size() || section.find_first_of("Ee/@") < section.size())
        return general_number(value);  // "General", powers of ten and fractions

    const std::string number = section.substr(first, last - first);
    const size_t point = std::min(number.find('.'), number.size());
    const auto zeros = std::count(number.begin(), number.begin() + point, '0');
    const auto decimals = number.size() - std::min(point + 1, number.size());
    const bool percent = section.find('%', last) != std::string::npos;
    char digits[400];
    snprintf(digits, sizeof digits, "%.*f", static_cast<int>(std::min<size_t>(decimals, 30)),
             std::fabs(value) * (percent ? 100 : 1));
    std::string text = digits;
    size_t whole = std::min(text.find('.'), text.size());
    std::replace(text.begin(), text.end(), '.', ',');
    for (; whole < static_cast<size_t>(zeros); whole++)
        text.insert(0, 1, '0');
    if (number.find(',') != std::string::npos)
        for (size_t place = whole; place > 3; place -= 3)
            text.insert(place - 3, 1, '.');

    std::string result = value < 0 && text.find_first_of("123456789") != std::string::npos ? "-" : "";
    for (size_t i = 0; i < section.size(); i++) {
        if (i == first) {
            result += text;
            i = last - 1;
        } else if (section[i] != '\1') {
            result += section[i];
        }
    }
    return result;
}
