// Shows what single steps of the engines make of their cases. From outside one sees only the text that the last step
// writes; here a wrong letter leads to the step that went wrong. answers_test.cpp keeps cases and answers of each.
//
// usage: stages AREA STAGE FOLDER < cases > answers     ends with 2 when it doesn't know the stage
#include "tests/stages/stages.h"

#include <cstdlib>
#include <cstring>
#include <iostream>
#include <sstream>

#include "tests/support/files.h"

namespace {

// The stages register themselves before main, in any order.
std::vector<const Stage*>& Stages() {
  static std::vector<const Stage*> stages;
  return stages;
}

std::string folder;

void AnswerCases(const Stage& stage) {
  StageCase c;
  for (std::string line; std::getline(std::cin, line);) {
    const size_t space = line.find(' ');
    const std::string key = line.substr(0, space), value = space == line.npos ? "" : line.substr(space + 1);
    if (key == "case") {
      c = {value, {}};
    } else if (key != "end") {
      c.lines.emplace_back(key, value);
    } else {
      printf("case %s\n", c.name.c_str());
      stage.answer(c);
      printf("end\n");
      fflush(stdout);  // a crash costs only the cases behind it
    }
  }
}

}  // namespace

Stage::Stage(const char* area, const char* name, Answer answer) : area(area), name(name), answer(answer) {
  Stages().push_back(this);
}

Stage::Stage(const char* area, const char* name, Program program) : area(area), name(name), program(program) {
  Stages().push_back(this);
}

const std::string* StageCase::find(const std::string& key) const {
  for (const auto& line : lines) {
    if (line.first == key) return &line.second;
  }
  return nullptr;
}

std::string StageCase::text(const std::string& key, const std::string& missing) const {
  const std::string* value = find(key);
  return value ? *value : missing;
}

int StageCase::number(const std::string& key, int missing) const {
  const std::string* value = find(key);
  return value ? std::atoi(value->c_str()) : missing;
}

std::vector<int> StageCase::numbers(const std::string& key) const { return StageNumbers(text(key)); }

Ink StageCase::ink(const std::string& key) const {
  Ink ink;
  std::istringstream words(text(find(key) ? key : "ink"));
  for (std::string word; words >> word;) {
    const std::vector<int> point = StageNumbers(word);
    point.size() == 2 ? ink.point(point[0], point[1]) : ink.up();
  }
  return ink;
}

std::vector<std::vector<StageCharacter>> StageCase::paths() const {
  std::vector<std::vector<StageCharacter>> paths;
  for (const auto& [key, value] : lines) {
    if (key == "path") paths.emplace_back();
    if (key != "char") continue;
    StageCharacter character;
    std::istringstream words(value);
    std::string word;
    words >> word;
    character.strokes = StageNumbers(word);
    while (words >> word) {
      const uint16_t code = static_cast<uint16_t>(std::strtol(word.c_str(), nullptr, 16));
      character.candidates.emplace_back(code, std::atoi(word.c_str() + word.find(':') + 1));
    }
    if (paths.empty()) paths.emplace_back();
    paths.back().push_back(character);
  }
  return paths;
}

std::vector<int> StageNumbers(const std::string& text, int base) {
  std::vector<int> numbers;
  const char* at = text.c_str();
  while (*at) {
    char* end;
    const long value = std::strtol(at, &end, base);
    if (end == at) {
      ++at;
    } else {
      numbers.push_back(static_cast<int>(value));
      at = end;
    }
  }
  return numbers;
}

const std::string& StageFolder() { return folder; }

std::vector<uint8_t> StageImage(const std::string& name) { return ReadFile(folder + "/" + name + ".image"); }

int main(int argc, char** argv) {
  if (argc < 4) return 2;
  folder = argv[3];
  for (const Stage* stage : Stages()) {
    if (std::strcmp(stage->area, argv[1]) || std::strcmp(stage->name, argv[2])) continue;
    stage->program ? stage->program() : AnswerCases(*stage);
    return 0;
  }
  return 2;
}
