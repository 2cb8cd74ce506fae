#include "kits/tables/cell_format.h"

#include <windows.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <functional>
#include <optional>
#include <string_view>
#include <vector>

#include "support/german.h"
#include "support/known_digits.h"
#include "support/text.h"

// ---- Sections: for positive numbers, negative ones, zero and texts, or with conditions of their own

// Marks in a section: a letter after the first stands for itself, time after the second is not of the day but in all.
constexpr char plain_mark = '\1', elapsed_mark = '\2';

struct Section {
    std::string places;     // with marks instead of quotes and brackets
    std::string condition;  // such as ">=100"
};

// What stands in brackets: a currency with its country, time in all, a condition or a colour
static void take_brackets(Section& section, const std::string& content)
{
    if (content.starts_with('$'))
        for (const char sign : content.substr(1, content.find('-') - 1))
            section.places += {plain_mark, sign};
    else if (!content.empty() && content.find_first_not_of("hmsHMS") == std::string::npos)
        section.places += elapsed_mark + content;
    else if (content.find_first_of("<>=") == 0)
        section.condition = content;
}

static std::vector<Section> sections_of(const std::string& pattern)
{
    std::vector<Section> sections(1);
    bool quoted = false;
    for (size_t i = 0; i < pattern.size(); i++) {
        const char letter = pattern[i];
        std::string& places = sections.back().places;
        if (letter == '"') {
            quoted = !quoted;
        } else if (quoted) {
            places += {plain_mark, letter};
        } else if (letter == ';') {
            sections.emplace_back();
        } else if (letter == '\\' && i + 1 < pattern.size()) {
            places += {plain_mark, pattern[++i]};
        } else if (letter == '_' || letter == '*') {
            i++;  // room as wide as the next letter
        } else if (letter == '[') {
            const size_t end = std::min(pattern.find(']', i), pattern.size());
            const std::string content = pattern.substr(i + 1, end - i - 1);
            if (content == "$-F800" || content == "$-x-sysdate")  // as Windows writes it, whatever stands behind
                return {{"dddd, d. mmmm yyyy", ""}};
            if (content == "$-F400" || content == "$-x-systime")
                return {{"hh:mm:ss", ""}};
            take_brackets(sections.back(), content);
            i = end;
        } else if (pattern.compare(i, 5, "AM/PM") == 0) {
            while (places.ends_with(' ') || places.ends_with(plain_mark))  // German days have 24 hours
                places.pop_back();
            i += 4;
        } else {
            places += letter;
        }
    }
    return sections;
}

static bool holds(const std::string& condition, double value)
{
    const size_t sign_size = std::min(condition.find_first_not_of("<>="), condition.size());
    const std::string sign = condition.substr(0, sign_size);
    const double limit = strtod(condition.c_str() + sign_size, nullptr);
    return sign == "<"    ? value < limit
           : sign == ">"  ? value > limit
           : sign == "="  ? value == limit
           : sign == "<=" ? value <= limit
           : sign == ">=" ? value >= limit
                          : value != limit;
}

// The second section shows negative numbers without their sign: it has one of its own where it wants to.
static const Section& section_for(const std::vector<Section>& sections, double& value)
{
    const size_t count = std::min<size_t>(sections.size(), 3);
    const auto is_for = [&](size_t section) {
        if (!sections[section].condition.empty())
            return holds(sections[section].condition, value);
        return section + 1 == count || (section == 0 ? value > 0 || (count == 2 && value == 0) : value < 0);
    };
    size_t section = 0;
    while (section + 1 < count && !is_for(section))
        section++;
    if (section == 1 && value < 0)
        value = -value;
    return sections[section];
}

// ---- Dates and times

constexpr std::string_view date_letters = "dmyhsDMYHS";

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

// Decimals of the seconds, as in "mm:ss.00". Nothing else in a date has such places.
static size_t second_decimals(const std::string& section)
{
    constexpr size_t most = 6;
    const size_t first = find_letter(section, "0");
    return std::min(std::min(section.find_first_not_of('0', first), section.size()) - first, most);
}

static std::string formatted_date(double days, const std::string& section, bool from_1904)
{
    constexpr double a_day = 86400, days_to_1904 = 1462, days_to_10000 = 2958466;
    const double parts = std::pow(10, second_decimals(section));    // of a second
    const double counted = std::floor(days * a_day * parts + 0.5);  // for 14:30 is stored as a little less
    const double elapsed = std::floor(counted / parts);             // in seconds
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
        else if (kind == '0')
            text += std::to_string(static_cast<int64_t>(parts + counted - elapsed * parts)).substr(1);
        else if (kind == '.' && end < section.size() && section[end] == '0')
            text += ',';
        else
            text.append(end - i, section[i] == '/' ? '.' : section[i]);  // a slash is where the country's sign stands
        if (strchr("dmyhs", kind))
            before = kind;
        i = end;
    }
    return text;
}

// ---- Numbers

constexpr std::string_view place_letters = "0#?.,";

static bool is_placeholder(char letter) { return letter == '0' || letter == '#' || letter == '?'; }

static std::string with_comma(std::string number)
{
    std::ranges::replace(number, '.', ',');
    return number;
}

// Excel knows fifteen digits and rounds up a half behind them. The binary number of 1.005 lies a little below that.
// Whole numbers from other programs may have more digits, such as those of cards.
static std::string rounded_text(double value, int decimals)
{
    char text[400];
    if (known_digits(value) > usual_digits) {
        snprintf(text, sizeof text, "%.*f", decimals, value);
        return text;
    }
    snprintf(text, sizeof text, "%.*e", usual_digits - 1, value);
    snprintf(text, sizeof text, "%.*f", decimals,
             std::nextafter(strtod(text, nullptr), std::copysign(HUGE_VAL, value)));
    int digits = 0;
    for (char* letter = text + strcspn(text, "123456789"); *letter; letter++)
        if (*letter != '.' && ++digits > usual_digits)
            *letter = '0';
    return text;
}

// With as many decimals as there is room for. All of the whole number is shown, whatever the room.
static std::string general_number(double value, int room)
{
    char text[64];
    snprintf(text, sizeof text, "%.*G", known_digits(value), value);
    if (room < usual_digits && strchr(text, '.') && !strchr(text, 'E')) {
        const double size = std::fabs(value);
        const int whole = size < 1 ? 1 : static_cast<int>(std::log10(size)) + 1;
        std::string shorter = rounded_text(value, std::max(room - whole, 0));
        if (shorter.find('.') != std::string::npos)
            shorter.resize(shorter.find_last_not_of('0') + 1);
        return with_comma(shorter.ends_with('.') ? shorter.substr(0, shorter.size() - 1) : shorter);
    }
    return with_comma(text);
}

// Letters that stand for themselves
static std::string plain_text(std::string section)
{
    std::erase(section, plain_mark);
    return section;
}

// "1 1/2", with the nearest fraction that the places below the line have room for
static std::string fraction(double value, const std::string& section, size_t line)
{
    size_t above = line;
    while (above > 0 && is_placeholder(section[above - 1]))
        above--;
    const size_t end = std::min(section.find_first_not_of("0123456789#?", line + 1), section.size());
    const std::string below = section.substr(line + 1, end - line - 1);
    const int told = atoi(below.c_str());
    const int most = told > 0 ? told : static_cast<int>(std::pow(10, std::min<size_t>(below.size(), 4))) - 1;
    const bool has_whole = find_letter(section, "0#?") < above;
    const double size = std::fabs(value), whole = has_whole ? std::floor(size) : 0;
    const auto distance = [&](int parts) {
        return std::fabs(std::round((size - whole) * parts) / parts - (size - whole));
    };
    int parts = told > 0 ? told : 1;
    for (int other = parts + 1; other <= most; other++)
        if (distance(other) < distance(parts) - 1e-12)
            parts = other;
    double counted = std::round((size - whole) * parts), shown_whole = whole;
    if (has_whole && counted == parts)
        counted = 0, shown_whole++;
    char text[128];
    if (counted == 0)
        snprintf(text, sizeof text, "%.0f", shown_whole);
    else if (shown_whole > 0)
        snprintf(text, sizeof text, "%.0f %.0f/%d", shown_whole, counted, parts);
    else
        snprintf(text, sizeof text, "%.0f/%d", counted, parts);
    return (value < 0 ? "-" : "") + std::string(text) + plain_text(section.substr(end));
}

// "1,5E+06"; several places before the point let the power go in steps of as many
static std::string power_of_ten(double value, const std::string& section, size_t letter)
{
    const std::string places = section.substr(0, letter), power = section.substr(std::min(letter + 2, section.size()));
    const size_t point = std::min(places.find('.'), places.size());
    const int step =
        std::max<int>(static_cast<int>(std::count_if(places.begin(), places.begin() + point, is_placeholder)), 1);
    const auto decimals = std::count_if(places.begin() + point, places.end(), is_placeholder);
    const int tens = value == 0 ? 0 : static_cast<int>(std::floor(std::log10(std::fabs(value)) / step)) * step;
    char text[128];
    snprintf(text, sizeof text, "%.*fE%s%0*d", static_cast<int>(std::min<ptrdiff_t>(decimals, 30)),
             value / std::pow(10, tens),
             tens < 0                     ? "-"
             : section[letter + 1] == '+' ? "+"
                                          : "",
             static_cast<int>(std::min<size_t>(power.size(), 9)), std::abs(tens));
    return with_comma(text);
}

// Commas behind the last digit, before the point or at the end, each stand for three digits that are not shown.
static int take_thousands(std::string& places)
{
    int commas = 0;
    for (size_t i = places.size(); i-- > 0;)
        if (places[i] == ',' && (i + 1 == places.size() || places[i + 1] == '.')) {
            places.erase(i, 1);
            commas++;
        }
    return commas;
}

// Digits take the places from the right, and what stands among these stays there, as in "00-000".
static std::string number_in_places(double value, const std::string& section)
{
    std::string places;
    for (size_t i = 0; (i = find_letter(section, place_letters, i)) < section.size(); i++)
        places += section[i];
    double unit = find_letter(section, "%") < section.size() ? 0.01 : 1;
    for (int thousands = take_thousands(places); thousands > 0; thousands--)
        unit *= 1000;
    const bool grouped = std::erase(places, ',') > 0;
    const size_t point = std::min(places.find('.'), places.size());
    const size_t least_whole = point - std::min(places.find('0'), point);
    const size_t decimals = places.size() - std::min(point + 1, places.size());
    std::string text = rounded_text(std::fabs(value) / unit, static_cast<int>(std::min<size_t>(decimals, 30)));
    if (decimals == 0 && point < places.size())  // also "12,-" has its comma
        text += '.';
    for (size_t place = places.size(); place > point + 1 && places[place - 1] != '0' && text.back() == '0'; place--)
        text.pop_back();
    if (least_whole == 0 && text[0] == '0')
        text.erase(0, 1);
    size_t whole = std::min(text.find('.'), text.size());
    text = with_comma(std::move(text));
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

std::string formatted_number(double value, const std::string& pattern, bool from_1904, int room)
{
    const std::vector<Section> sections = sections_of(pattern);
    const std::string& section = section_for(sections, value).places;
    constexpr std::string_view general = "GENERAL";  // programs write it in any case
    if (const size_t place = upper(section).find(general); place != std::string::npos)
        return plain_text(section.substr(0, place)) + general_number(value, room) +
               plain_text(section.substr(place + general.size()));
    if (find_letter(section, "@") < section.size())
        return general_number(value, room);
    if (find_letter(section, date_letters) < section.size())
        return formatted_date(value, section, from_1904);
    if (find_letter(section, "0#?") == section.size())
        return plain_text(section);  // nothing, or a word for it
    if (const size_t letter = find_letter(section, "Ee"); letter < section.size())
        return power_of_ten(value, section, letter);
    if (const size_t line = find_letter(section, "/"); line < section.size())
        return fraction(value, section, line);
    return number_in_places(value, section);
}

std::optional<int> shown_day(double value, const std::string& pattern, bool from_1904)
{
    const std::vector<Section> sections = sections_of(pattern);
    const std::string& section = section_for(sections, value).places;
    const auto shows = [&](std::string_view letters) { return find_letter(section, letters) < section.size(); };
    if (!shows(date_letters))
        return std::nullopt;
    if (!shows("mM") || !shows("yYdD"))
        return 0;
    return atoi(formatted_date(value, shows("yY") ? "yyyymmdd" : "mmdd", from_1904).c_str());
}

std::string formatted_text(const std::string& text, const std::string& pattern)
{
    constexpr size_t for_texts = 3;
    const std::vector<Section> sections = sections_of(pattern);
    const std::string& section = sections[std::min(sections.size() - 1, for_texts)].places;
    const size_t place = find_letter(section, "@");
    if (place < section.size())
        return plain_text(section.substr(0, place)) + text + plain_text(section.substr(place + 1));
    return sections.size() > for_texts ? plain_text(section) : text;
}
