// The rules that put a recognised text right by its ink, in the order in which they run.
//
// The recogniser decides word by word and letter by letter. The rules know what stands beside a letter, how high it
// stands in the line and how it was written. Each edits the text in place and leaves what it doesn't know.
#pragma once

#include "handwriting/post/latin/text.h"

// All of them, on a text whose strokes are described.
void hcrLatinCharRuleDispatch(HcrLatinText* text);

// Joins words that were cut inside a stroke, or all words when the gaps are those of a single one. A text that must be
// one word tells so by a score of 1.
void hcrLatinPreGroupWords(HcrLatinText* text);
// Which mark it is: by its height in the line, its size and the way it was drawn.
void hcrLatinPunctuationRule(HcrLatinText* text);
// Letters that stand for digits in a number.
void hcrLatinDigitContextRule(HcrLatinText* text);
// Letters that were mistaken for others, and their accents.
void hcrLatinLetterShapeRule(HcrLatinText* text);
// Joins words that almost touch, and apostrophes to their word.
void hcrLatinJoinCloseWords(HcrLatinText* text);
// Capital or small: letters that have the same shape in both, by their height.
void hcrLatinCaseRule(HcrLatinText* text);

// After the rules: whether a word holds a gap so wide that it should have been two.
bool MissesWordBreak(const HcrLatinText& text);
