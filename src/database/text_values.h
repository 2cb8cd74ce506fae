#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

// Tables give numbers and dates as texts too: "9,90", "10.50" or "31.01.2005". Their values order them. What a dot
// means only the whole column tells: beside "950" it groups the digits of "1.050", beside "0.950" it does not.
class ColumnValues {
public:
    explicit ColumnValues(const std::vector<std::string>& texts, std::map<std::string, int> dates = {});

    // Of a text of the column or one that is compared with it. None for other texts, also for zip codes and the like
    // that begin with a zero. Dates are numbers such as 20050131. Among them a month or a year may stand alone; as the
    // end of a range all of it is meant. A day without a year is one of any year: 131.
    std::optional<double> value(const std::string& text) const;  // either of these
    std::optional<int> date(const std::string& text, bool is_end = false) const;
    std::optional<double> number(std::string text) const;

    bool has_dates() const { return has_dates_; }

private:
    std::map<std::string, int> dates_;  // that the table tells, see TableRows
    bool has_only_times_;
    bool has_dates_;
    bool dots_group_digits_;
};

// A text to compare in its place, so that the numbers in others are in order, too: 9, 57, 57a, 112. Numbers that begin
// with a zero, such as zip codes, are compared as letters are, and so is what follows a comma: 0,33 l, 0,5 l.
std::string dbs_text_in_order(const std::string& text);
