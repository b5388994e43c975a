// English words for databases of real size, the most frequent first, without the network.
#pragma once

#include <cstddef>
#include <string>
#include <vector>

// The words of tools/english_words.txt, then as many made of them as it takes: with endings, then in pairs. They are no
// English, but as long and as much alike as a dictionary's.
std::vector<std::string> EnglishWords(size_t count);
