/*
 * Runs the rules for marks, digits, letters and words over one text in a fixed order, so later
 * ones build on the codes and words that earlier ones left.
 */
#include "handwriting/post/latin/letter_rules.h"

#include "handwriting/post/latin/marks.h"

void hcrLatinCharRuleDispatch(HcrLatinText* text) {
  hcrLatinPreGroupWords(text);
  TakeEdgeMarks(text);
  PartMarksFromLetters(text);
  ReadDotsOfDash(text);
  hcrLatinPunctuationRule(text);
  hcrLatinDigitContextRule(text);
  hcrLatinLetterShapeRule(text);
  hcrLatinJoinCloseWords(text);
  hcrLatinCaseRule(text);
}
