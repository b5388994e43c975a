/*
 * Joins tokens that meet: the better one leads, and the ways of the other live on as readings.
 * Their scores are relative to the token's, best first, at most `kept` of them and one for each
 * last letter.
 */
#include "handwriting/hmm/korean/readings.h"

namespace {

// Two ways whose last letters are the same count as one reading.
uint32_t LastLetter(KhwHmmSearch* s, const KhwHmmRelToken& reading) {
  const KhwHmmPath* path = reading.path.in(s);
  return path ? path->node.offset : 0;
}

// Adds the readings of a token whose score is lower by `behind`.
void MergeReadings(KhwHmmSearch* s, const KhwHmmRelToken* added, int32_t count, int32_t behind, KhwHmmToken* token) {
  KhwHmmRelToken* held = token->readings.in(s);
  for (int32_t i = 0; i < count; ++i) {
    // A reading at -5 of a token that is 30 behind comes to -35.
    const int32_t score = added[i].score - behind;
    if (AddScores(token->score, score) < s->readingThreshold) break;  // they come best first
    const uint32_t letter = LastLetter(s, added[i]);
    int32_t place = 0;
    while (place < token->readingCount && LastLetter(s, held[place]) != letter) ++place;
    const bool isNew = place == token->readingCount;
    if (isNew && place < s->kept) {
      ++token->readingCount;
    } else {
      if (isNew) --place;  // takes the place of the worst
      if (score <= held[place].score) continue;
    }
    // Moves weaker readings down by one, over the place being replaced, to keep the order.
    for (; place > 0 && held[place - 1].score < score; --place) held[place] = held[place - 1];
    held[place] = {score, added[i].path};
  }
}

}  // namespace

// Relative scores let the readings be copied unchanged even when the token's score differs.
void CopyToken(KhwHmmSearch* s, const KhwHmmToken& from, int32_t score, KhwHmmToken* to) {
  to->score = score;
  to->path = from.path;
  to->readingCount = from.readingCount;
  std::copy_n(from.readings.in(s), from.readingCount, to->readings.in(s));
}

void MergeToken(KhwHmmSearch* s, const KhwHmmToken& from, int32_t score, KhwHmmToken* to) {
  // Without readings only the better way survives; on a tie the held one stays.
  if (s->kept == 0) {
    if (score > to->score) CopyToken(s, from, score, to);
    return;
  }
  if (score <= s->readingThreshold) return;
  if (score < to->score) {
    MergeReadings(s, from.readings.in(s), from.readingCount, to->score - score, to);
    return;
  }
  // A copy is needed, as CopyToken overwrites the readings in place.
  KhwHmmRelToken old[kKhwMaxKept];
  const int32_t oldScore = to->score, oldCount = oldScore > s->readingThreshold ? to->readingCount : 0;
  std::copy_n(to->readings.in(s), oldCount, old);
  CopyToken(s, from, score, to);
  MergeReadings(s, old, oldCount, score - oldScore, to);
}
