// Finds Latin words in a Chinese, Japanese or Korean line. The front end reads them once more, as words.
#pragma once

struct HcrPostInput;
struct HcrSegCandRecord;
struct TextPlaces;

// A single Chinese character between Latin letters belongs to the word: it is a letter misread.
void ListLatinWords(const HcrPostInput& input, const HcrSegCandRecord& record, const TextPlaces& places);
