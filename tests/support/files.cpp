/*
 * Joins checkout paths onto a root fixed at compile time, and copies whole files between disk and
 * memory.
 */
#include "tests/support/files.h"

#include <fstream>
#include <iterator>

std::string SourcePath(const std::string& name) { return ORBE_SOURCE "/" + name; }

std::vector<uint8_t> ReadFile(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

bool WriteFile(const std::string& path, const std::vector<uint8_t>& bytes) {
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  // Flushing before the test makes errors in still-buffered bytes count, along with a failed open
  // or write.
  return static_cast<bool>(file.flush());
}
