#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>

// In which characters a table is written. Its file names them in a byte that many programs leave empty and some fill
// with anything, so the texts have the last word.
unsigned dbase_code_page(uint8_t told, std::span<const std::string> texts);  // those with others than plain letters

std::string dbase_decoded(const std::string& text, unsigned code_page);
std::optional<std::string> dbase_encoded(const std::string& text, unsigned code_page);  // none: a character is missing
