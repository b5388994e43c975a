// Corrects the score of a run by what was read in it and in its parts. Chinese characters are often written as separate
// parts: the mixture model sees their gaps only, while the readings tell whether the parts make up the whole.
#pragma once

#include <cstdint>

#include "handwriting/segment/records/runs.h"

struct StructureRules {
  const SegRuns& runs;
  int coreHeight;
  int refSize;
  bool hasRadicals;  // simplified Chinese also has rules for the radicals of water and heart

  StructureRules(const SegRuns& runs, int coreHeight)
      : runs(runs),
        coreHeight(coreHeight),
        refSize(runs.line.engine->refSize),
        hasRadicals(runs.line.engine->language == kLanguageSimplified) {}

  // What to add to the score of a run: the amount of the first rule that applies, or 0.
  int amountFor(int first, int last) const;
};
