// The Chinese natives, and their answers to Java.
#include <algorithm>

#include "bridge/chinese/categories.h"
#include "bridge/chinese/chinese.h"
#include "bridge/java_values.h"
#include "bridge/natives.h"
#include "engine/chinese/list/candidates.h"
#include "engine/chinese/list/selection.h"
#include "engine/chinese/system.h"
#include "engine/core/symbols/status.h"

namespace {

constexpr uint32_t kContextUnits = 10;  // of the text before the cursor

jstring ToJava(JNIEnv* env, ChineseText text) { return NewJavaText(env, text.units, text.length); }

jint ToJava(RN5Status status) { return static_cast<jint>(status); }

// Engine options are two calls each.
using Switch = RN5Status (*)(RN5CPLingInfo*);
jint Set(jboolean on, Switch set, Switch clear) { return ToJava((on ? set : clear)(PYM_CHN_Ling())); }

using Convert = RN5Status (*)(uint16_t* units, uint32_t count);
jstring Converted(JNIEnv* env, jchar character, jbyte count, Convert convert) {
  uint16_t unit = character;
  return convert(&unit, count != 0 ? 1 : 0) == kRn5Ok ? NewJavaText(env, &unit, 1) : EmptyJavaText(env);
}

}  // namespace

// ---- Database, mode, keyboard ----

void nativeImPYMCHNLoadLDBNum(JNIEnv*, jobject, jint database, jboolean force) { PYM_CHN_SetLanguage(database, force); }
jint nativeImPYMCHNSetInputMode(JNIEnv*, jobject, jint mode, jboolean keypad) {
  return ToJava(PYM_CHN_SetInputMode(static_cast<uint32_t>(mode), keypad));
}
void nativeImPYMCHNSetSKBValue(JNIEnv*, jobject, jint width, jint height) {
  PYM_CHN_SetXMLLayoutValue(static_cast<uint16_t>(width), static_cast<uint16_t>(height));
}
void nativeImPYMCHNSetDoublePYSolutiion(JNIEnv*, jobject, jint scheme) {
  PYM_CHN_DoublePY_SetSolution(static_cast<uint32_t>(scheme));
}

// ---- Keys ----

void nativeImPYMCHNReset(JNIEnv*, jobject) { PYM_CHN_Reset(); }
jint nativeImPYMCHNAddOneChar(JNIEnv*, jobject, jchar key) { return ToJava(PYM_CHN_AddOneChar(key)); }
jint nativeImPYMCHNProcessBackspace(JNIEnv*, jobject) {
  PYM_CHN_ProcessBackspace();
  return 0;
}

// ---- Spelling, prefixes, candidates ----

jstring nativeImPYMCHNGetSpell(JNIEnv* env, jobject) { return ToJava(env, PYM_CHN_GetSpell()); }
jstring nativeImPYMCHNGetRefinedSpell(JNIEnv* env, jobject) { return ToJava(env, PYM_CHN_RefinedSpell()); }
jstring nativeImPYMCHNGetDoublePYLastInitial(JNIEnv* env, jobject) {
  return ToJava(env, PYM_CHN_DoublePY_GetLastInitial());
}

jint nativeImPYMCHNGetPrefixCount(JNIEnv*, jobject) { return static_cast<jint>(RN5CPGetPrefixCount(PYM_CHN_Ling())); }
jstring nativeImPYMCHNGetPrefix(JNIEnv* env, jobject, jint index) {
  return ToJava(env, PYM_CHN_GetPrefix(static_cast<uint32_t>(index)));
}
jint nativeImPYMCHNSetActivePrefix(JNIEnv*, jobject, jint index) {
  return ToJava(PYM_CHN_SetActivePrefix(static_cast<uint32_t>(index)));
}
jboolean nativeImPYMCHNHasBilingualPrefix(JNIEnv*, jobject) { return RN5CPHasBilingualPrefix(PYM_CHN_Ling()) != 0; }

jstring nativeImPYMCHNGetPhrase(JNIEnv* env, jobject, jint index) {
  ChineseText text;
  uint32_t type = 0;
  PYM_CHN_GetPhrase(static_cast<uint32_t>(index), &text, &type);
  return ToJava(env, text);
}
void nativeImPYMCHNGetPhraseInfo(JNIEnv* env, jobject, jint index, jobject detail) {
  ChineseText text;
  uint32_t type = 0;
  PYM_CHN_GetPhrase(static_cast<uint32_t>(index), &text, &type);
  SetCandidateDetail(env, detail, text.units, text.length, static_cast<jint>(type));
}
jint nativeImPYMCHNChoosePhrase(JNIEnv*, jobject, jint index) {
  return ToJava(PYM_CHN_ChoosePhrase(static_cast<uint32_t>(index)));
}
jint nativeImPYMCHNGetSelectionLength(JNIEnv*, jobject) {
  uint8_t covered = 0;
  RN5CPGetSelection(PYM_CHN_Ling(), nullptr, nullptr, &covered);
  return covered;
}
jint nativeImPYMCHNPreparePrediction(JNIEnv* env, jobject, jstring context) {
  const JavaText text(env, context);
  const uint32_t length = std::min(text.length(), kContextUnits);
  return ToJava(PYM_CHN_PreparePrediction(text.units() + text.length() - length, length));
}

// ---- Options ----

void nativeImPYMCHNSetSentenceApprox(JNIEnv*, jobject, jboolean on) {
  Set(on, RN5CPSetSentenceApprox, RN5CPClearSentenceApprox);
}
jint nativeImPYMCHNPYEnableMohuPairs(JNIEnv*, jobject, jint pairs) {
  return ToJava(RN5CPSetMohuPairs(PYM_CHN_Ling(), static_cast<uint16_t>(pairs)));
}
jint nativeImPYMCHNSTREnableComponent(JNIEnv*, jobject, jboolean on) {
  return Set(on, RN5CPSetComponent, RN5CPClearComponent) & 0xFF;
}
jint nativeImPYMCHNEnableErrorCorrect(JNIEnv*, jobject, jboolean on) { return ToJava(PYM_CHN_EnableErrorCorrect(on)); }
jint nativeImPYMCHNSetMdbPriorityHigh(JNIEnv*, jobject, jboolean high) {
  return ToJava(RN5CPMdbSetPriority(PYM_CHN_Ling(), high));
}
jint nativeImPYMCHNEnableFullSentence(JNIEnv*, jobject, jboolean on) { return ToJava(PYM_CHN_EnableFullSentence(on)); }
jint nativeImPYMCHNEnableBilingual(JNIEnv*, jobject, jboolean on) {
  return Set(on, RN5CPSetBilingual, RN5CPClearBilingual);
}
jint nativeImPYMCHNEnableCommonChar(JNIEnv*, jobject, jboolean on) {
  return Set(on, RN5CPSetCommonChar, RN5CPClearCommonChar);
}

// ---- Characters ----

jstring nativeImPYMCHNGetSpelling(JNIEnv* env, jobject, jchar character, jbyte index) {
  RN5CPExternalSpell spell = {};
  const RN5Status status = PYM_CHN_GetSpelling(character, static_cast<uint8_t>(index), &spell);
  return status == kRn5Ok ? NewJavaText(env, spell.symbols, spell.count) : EmptyJavaText(env);
}
jstring nativeImPYMCHNSimplifiedToTraditional(JNIEnv* env, jobject, jchar character, jbyte count) {
  return Converted(env, character, count, PYM_CHN_SimplifiedToTraditional);
}
jstring nativeImPYMCHNTraditionalToSimplified(JNIEnv* env, jobject, jchar character, jbyte count) {
  return Converted(env, character, count, PYM_CHN_TraditionalToSimplified);
}

// ---- Dictionaries ----

void nativeImPYMCHNFreeUdbBuf(JNIEnv*, jobject) { PYM_CHN_FreeUdbBuf(); }
jboolean nativeImPYMCHNOpenUdbCache(JNIEnv* env, jobject, jint database, jbyteArray bytes, jint length) {
  return PYM_CHN_InitUdb(database, JavaBytes(env, bytes, length).bytes()) != 0;
}
jboolean nativeImPYMCHNLoadExportUdb(JNIEnv* env, jobject, jint database, jbyteArray bytes, jint length) {
  return PYM_CHN_Load_ExportUdb(database, JavaBytes(env, bytes, length).bytes()) != 0;
}
jint nativeImPYMCHNExportUDB(JNIEnv* env, jobject, jint database, jstring path) {
  return ToJava(CHN_ExportUdb(database, JavaName(env, path).text()));
}
jboolean nativeImPYMCHNDelUDBPhrase(JNIEnv*, jobject, jint index) {
  return PYM_CHN_DelUDBPhrase(static_cast<uint32_t>(index)) == kRn5Ok;
}

jint nativeImPYMAddMdb(JNIEnv* env, jobject, jstring phrase, jstring spelling) {
  const JavaText text(env, phrase);
  const JavaText spell(env, spelling);
  return ToJava(CHN_MdbAddPhrase(text.units(), text.length(), spell.units(), spell.length()));
}
jint nativeImPYMDeleteMdb(JNIEnv* env, jobject, jstring phrase) {
  const JavaText text(env, phrase);
  return ToJava(CHN_MdbDeletePhrase(text.units(), text.length()));
}
jint nativeImPYMImportMdb(JNIEnv* env, jobject, jstring path) {
  return ToJava(CHN_ImportMdb(JavaName(env, path).text()));
}
jint nativeImPYMExportMdb(JNIEnv* env, jobject, jstring path) {
  return ToJava(CHN_ExportMdb(JavaName(env, path).text()));
}
jint nativeImPYMResetMdb(JNIEnv*, jobject) { return ToJava(CHN_ResetMdb()); }

jint nativeImPYMCHNEnableCDB(JNIEnv* env, jobject, jint category, jint database, jstring fileName, jstring name,
                             jboolean enable) {
  const JavaName file(env, fileName);
  if (!file.text()) return kRn5Failed;
  const JavaName shown(env, name);
  return ToJava(PYM_CHN_EnableCDB(category & 0xFFFF, database, file.text(), shown.text(), enable));
}
