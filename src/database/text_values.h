#pragma once
#include <optional>
#include <string>

// Tables give numbers and dates as texts too: "9,90", "10.50" or "31.01.2005". Their values order them. None for other
// texts, also for zip codes and the like that begin with a zero.
std::optional<double> dbs_value_of_text(std::string text);
