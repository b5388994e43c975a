// Files of the checkout, and databases that are read and written whole.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Where a file of the checkout lies: SourcePath("tools/english_words.txt").
std::string SourcePath(const std::string& name);

// Empty when there is no such file.
std::vector<uint8_t> ReadFile(const std::string& path);
// False when it can't be written.
bool WriteFile(const std::string& path, const std::vector<uint8_t>& bytes);
