#pragma once
#include <string>

// Windows offers the user's name and password to each server that is asked for a file, and a silent one makes him wait.
// So what only a label names on a server is not there until the user says that he knows the server: then it is as if
// its files did not exist for file_exists, read_file and the others of this folder.

std::string server_of(const std::string& path);  // in capitals; empty for a file on a drive
void trust_server(const std::string& path);      // the user has been there himself
void trust_server_for_good(const std::string& path);
void meet_server(const std::string& path);  // which a label names
bool is_unknown_server(const std::string& path);
