/*
 * Sets and reports the primary and secondary language of an engine instance. Setting activates
 * each requested database and stores the language that activation leaves in force, the secondary
 * one first so that the primary database is active at the end. The getters read these fields, and
 * an active flag in the word state picks between the two.
 */
#include "engine/alpha/database/languages.h"

#include "engine/alpha/database/image.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/records/call_checks.h"

namespace {

constexpr uint32_t kNoLanguageNumber = 255;

}  // namespace

uint32_t RN5AWLdbSetLanguage(RN5AWLingInfo* ling, uint32_t primary, uint32_t secondary) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  const uint32_t secondaryNumber = LanguageNumber(secondary);
  if (LanguageNumber(primary) == 0 && secondaryNumber != 0) return kRn5SecondaryWithoutPrimary;
  if (secondary == primary && secondaryNumber != 0) return kRn5SameLanguageTwice;

  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  _RN5AWMarkLanguageChanged(cmn->wordSymbInfo);
  cmn->wordSymbInfo->secondaryActive = 0;
  // Stays 0 when no secondary language is asked for, which clears an earlier one below.
  uint32_t validated = 0;
  if (secondaryNumber != 0 && secondaryNumber != kNoLanguageNumber) {
    if (const uint32_t status = _RN5AWLdbActivate(ling, secondary)) return status;
    validated = cmn->ldbLanguage;
  }
  cmn->secondaryLanguage = cmn->ldb.secondKept = validated;
  _RN5AWLdbClearLookups(cmn);  // the databases may be others now
  if (const uint32_t status = _RN5AWLdbActivate(ling, primary)) return status;
  cmn->primaryLanguage = cmn->ldbLanguage;
  // Both entries start as the primary language, so nothing of the former languages remains in
  // them.
  cmn->build.recentLanguages[0] = cmn->build.recentLanguages[1] = cmn->primaryLanguage;
  return kRn5Ok;
}

uint32_t RN5AWLdbGetLanguage(RN5AWLingInfo* ling, uint32_t* primary, uint32_t* secondary) {
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  // The secondary pointer may be null only while no secondary language is set.
  if (!primary || (!secondary && LanguageNumber(cmn->secondaryLanguage) != 0)) return kRn5NullArgument;
  *primary = cmn->primaryLanguage;
  if (secondary) *secondary = cmn->secondaryLanguage;
  return kRn5Ok;
}

uint32_t RN5AWLdbGetActiveLanguage(RN5AWLingInfo* ling, uint32_t* language) {
  if (language) *language = 0;
  if (const uint32_t status = _RN5AW_SysBasicCheck(ling)) return status;
  if (!language) return kRn5NullArgument;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const bool hasSecondary = LanguageNumber(cmn->secondaryLanguage) != 0;
  // Reading also repairs the flag: it cannot stay set once switching is off or the secondary
  // language is gone.
  if (!cmn->options.activeLanguageSwitch || !hasSecondary) cmn->wordSymbInfo->secondaryActive = 0;
  *language = cmn->wordSymbInfo->secondaryActive ? cmn->secondaryLanguage : cmn->primaryLanguage;
  return kRn5Ok;
}
