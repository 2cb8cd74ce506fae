#pragma once
#include <string>

// The settings files. One named without a folder lies in the settings folder of this computer.

inline constexpr const char *program_ini = "Quorvantel_Server_Demo.ini", *dialogs_ini = "iPOSDIALOG.ini",
                            *format_list_ini = "iauswDIALOG.ini", *own_formats_ini = "zorform.ini";

std::string ini_read(const std::string& section, const std::string& key, const std::string& otherwise = "",
                     const std::string& file = program_ini);
int ini_read_int(const std::string& section, const std::string& key, int otherwise = 0,
                 const std::string& file = program_ini);
double ini_read_decimal(const std::string& section, const std::string& key, double otherwise = 0,
                        const std::string& file = program_ini);
bool ini_write(const std::string& section, const std::string& key, const std::string& value,
               const std::string& file = program_ini);
bool ini_write(const std::string& section, const std::string& key, int value, const std::string& file = program_ini);
std::string ini_path(const std::string& file);  // where that settings file lies
