// The library's entry: binds the natives of the three Java service classes when Java loads it.
#include <iterator>
#include <string_view>
#include <type_traits>

#include "bridge/natives.h"

namespace {

// How a signature writes the type of a native's argument or result. An object may be of any class.
template <typename Type>
using Of = std::type_identity<Type>;
constexpr std::string_view Code(Of<void>) { return "V"; }
constexpr std::string_view Code(Of<jint>) { return "I"; }
constexpr std::string_view Code(Of<jlong>) { return "J"; }
constexpr std::string_view Code(Of<jchar>) { return "C"; }
constexpr std::string_view Code(Of<jbyte>) { return "B"; }
constexpr std::string_view Code(Of<jboolean>) { return "Z"; }
constexpr std::string_view Code(Of<jstring>) { return "Ljava/lang/String;"; }
constexpr std::string_view Code(Of<jintArray>) { return "[I"; }
constexpr std::string_view Code(Of<jcharArray>) { return "[C"; }
constexpr std::string_view Code(Of<jbyteArray>) { return "[B"; }
constexpr std::string_view Code(Of<jobject>) { return "L"; }

template <typename Type>
constexpr bool Take(std::string_view& signature) {
  constexpr std::string_view kCode = Code(Of<Type>());
  if (!signature.starts_with(kCode)) return false;
  signature.remove_prefix(std::is_same_v<Type, jobject> ? signature.find(';') + 1 : kCode.size());
  return true;
}

void SignatureDiffersFromFunction() {}

// Java trusts the signature when it passes the arguments, so one that doesn't fit its function must not compile.
template <typename Result, typename... Arguments>
consteval const char* Checked(Result (*)(JNIEnv*, jobject, Arguments...), const char* signature) {
  std::string_view rest = signature;
  rest.remove_prefix(1);
  const bool fits = (Take<Arguments>(rest) && ...) && rest.starts_with(')');
  rest.remove_prefix(1);
  if (!fits || !Take<Result>(rest) || !rest.empty()) SignatureDiffersFromFunction();
  return signature;
}

#define NATIVE(name, signature) \
  { const_cast<char*>(#name), const_cast<char*>(Checked(name, signature)), reinterpret_cast<void*>(name) }

// clang-format off
JNINativeMethod gPYMMethods[] = {
    NATIVE(nativeImPYMInit, "(Landroid/content/res/AssetManager;CC)Z"),
    NATIVE(nativeImPYMExit, "()Z"),
    NATIVE(nativeImPYMInitDBNameInfo, "()V"),
    NATIVE(nativeImPYMSetDBName, "(IILjava/lang/String;)V"),
    NATIVE(nativeImPYMCHNReset, "()V"),
    NATIVE(nativeImPYMCHNLoadLDBNum, "(IZ)V"),
    NATIVE(nativeImPYMCHNSetSentenceApprox, "(Z)V"),
    NATIVE(nativeImPYMCHNSetInputMode, "(IZ)I"),
    NATIVE(nativeImPYMCHNSetSKBValue, "(II)V"),
    NATIVE(nativeImPYMCHNAddOneChar, "(C)I"),
    NATIVE(nativeImPYMCHNProcessBackspace, "()I"),
    NATIVE(nativeImPYMCHNGetSpell, "()Ljava/lang/String;"),
    NATIVE(nativeImPYMCHNGetDoublePYLastInitial, "()Ljava/lang/String;"),
    NATIVE(nativeImPYMCHNSetDoublePYSolutiion, "(I)V"),
    NATIVE(nativeImPYMCHNGetPrefixCount, "()I"),
    NATIVE(nativeImPYMCHNGetPrefix, "(I)Ljava/lang/String;"),
    NATIVE(nativeImPYMCHNSetActivePrefix, "(I)I"),
    NATIVE(nativeImPYMCHNHasBilingualPrefix, "()Z"),
    NATIVE(nativeImPYMCHNGetPhrase, "(I)Ljava/lang/String;"),
    NATIVE(nativeImPYMCHNChoosePhrase, "(I)I"),
    NATIVE(nativeImPYMCHNGetRefinedSpell, "()Ljava/lang/String;"),
    NATIVE(nativeImPYMCHNPreparePrediction, "(Ljava/lang/String;)I"),
    NATIVE(nativeImPYMCHNPYEnableMohuPairs, "(I)I"),
    NATIVE(nativeImPYMCHNSTREnableComponent, "(Z)I"),
    NATIVE(nativeImPYMCHNEnableErrorCorrect, "(Z)I"),
    NATIVE(nativeImPYMCHNSetMdbPriorityHigh, "(Z)I"),
    NATIVE(nativeImPYMCHNEnableFullSentence, "(Z)I"),
    NATIVE(nativeImPYMCHNEnableBilingual, "(Z)I"),
    NATIVE(nativeImPYMCHNEnableCommonChar, "(Z)I"),
    NATIVE(nativeImPYMCHNFreeUdbBuf, "()V"),
    NATIVE(nativeImPYMCHNOpenUdbCache, "(I[BI)Z"),
    NATIVE(nativeImPYMCHNLoadExportUdb, "(I[BI)Z"),
    NATIVE(nativeImPYMCHNExportUDB, "(ILjava/lang/String;)I"),
    NATIVE(nativeImPYMCHNGetPhraseInfo, "(ILcom/varnok/inputmethod/candidate/OrbeCandDetailInfo;)V"),
    NATIVE(nativeImPYMCHNGetSpelling, "(CB)Ljava/lang/String;"),
    NATIVE(nativeImPYMCHNSimplifiedToTraditional, "(CB)Ljava/lang/String;"),
    NATIVE(nativeImPYMCHNTraditionalToSimplified, "(CB)Ljava/lang/String;"),
    NATIVE(nativeImPYMCHNDelUDBPhrase, "(I)Z"),
    NATIVE(nativeImPYMCHNGetSelectionLength, "()I"),
    NATIVE(nativeImPYMAddMdb, "(Ljava/lang/String;Ljava/lang/String;)I"),
    NATIVE(nativeImPYMDeleteMdb, "(Ljava/lang/String;)I"),
    NATIVE(nativeImPYMImportMdb, "(Ljava/lang/String;)I"),
    NATIVE(nativeImPYMExportMdb, "(Ljava/lang/String;)I"),
    NATIVE(nativeImPYMResetMdb, "()I"),
    NATIVE(nativeImPYMCHNEnableCDB, "(IILjava/lang/String;Ljava/lang/String;Z)I"),
    NATIVE(nativePYMAWGetPhrase, "(I)Ljava/lang/String;"),
    NATIVE(nativePYMAWGetPhraseInfo, "(ILcom/varnok/inputmethod/candidate/OrbeCandDetailInfo;)V"),
    NATIVE(nativePYMAWDelUDBPhrase, "(I)Z"),
    NATIVE(nativePYMAWSearch, "(C)I"),
    NATIVE(nativePYMAWClearInput, "()I"),
    NATIVE(nativePYMAWDelSearch, "()I"),
    NATIVE(nativePYMAWGetNumSymbs, "()I"),
    NATIVE(nativePYMAWSetShift, "()I"),
    NATIVE(nativePYMAWSetUnShift, "()I"),
    NATIVE(nativePYMAWSetShiftMode, "(I)I"),
    NATIVE(nativePYMAWSetCapsLock, "()I"),
    NATIVE(nativePYMAWSetInputLanguage, "(Z)I"),
    NATIVE(nativePYMAWSetInputMode, "(IZ)I"),
    NATIVE(nativePYMAWSetSKBValue, "(II)V"),
    NATIVE(nativeImPYMAWReset, "()V"),
    NATIVE(nativeImPYMAWChoosePhrase, "(I)I"),
    NATIVE(nativeImPYMAWGetDefaultActiveIndex, "()I"),
    NATIVE(nativeImPYMAWLoadExportUdb, "([BI)Z"),
    NATIVE(nativeImPYMAWExportUDBToFile, "(Ljava/lang/String;)I"),
    NATIVE(nativePYMKORSetSKBValue, "(II)V"),
    NATIVE(nativeImPYMKORFreeUdbBuf, "()V"),
    NATIVE(nativeImPYMKOROpenUdbCache, "([BI)Z"),
    NATIVE(nativeImPYMKORExportUDB, "(Ljava/lang/String;)I"),
    NATIVE(nativePYMKORSetInputLanguage, "(Z)I"),
    NATIVE(nativePYMKORSetInputMode, "(IZ)I"),
    NATIVE(nativePYMKORSearch, "(C)I"),
    NATIVE(nativePYMKORGetPhrase, "(IZ)Ljava/lang/String;"),
    NATIVE(nativeImPYMKORChoosePhrase, "(I)I"),
    NATIVE(nativePYMKORClearInput, "()I"),
    NATIVE(nativePYMKORDelSearch, "()I"),
    NATIVE(nativePYMKORGetCompleteLength, "()I"),
    NATIVE(nativePYMKORDeletePreSyms, "(I)I"),
    NATIVE(nativePYMKORSetShift, "()I"),
    NATIVE(nativePYMKORSetUnShift, "()I"),
    NATIVE(nativeImPYMKORGetDefaultActiveIndex, "()I"),
    NATIVE(nativePYMKORDecodeHangul, "(Ljava/lang/String;)Ljava/lang/String;"),
    NATIVE(nativePYMKORFillContext, "(Ljava/lang/String;)I"),
    NATIVE(nativeResetTracePoint, "()V"),
    NATIVE(nativeAddTracePoint, "(II)Z"),
    NATIVE(nativeProcessTrace, "()I"),
    NATIVE(nativeProcessTap, "(II)I"),
    NATIVE(nativeGetTapKeyIndex, "(II)I"),
    NATIVE(nativeAddKDBKey, "(IIIILjava/lang/String;I)I"),
    NATIVE(nativeAddKDBKeyChar, "(IIIICI)I"),
    NATIVE(nativeAddKDBKeySequence, "(IIII[II)I"),
    NATIVE(nativeImPYMResetKDBInfo, "()V"),
    NATIVE(nativeITraceKDBInit, "()I"),
    NATIVE(nativeKeylearnSetRegional, "(Z)V"),
};

JNINativeMethod gHWMethods[] = {
    NATIVE(nativeHWLoadDB, "(Ljava/lang/String;I)I"),
    NATIVE(nativeHWReleaseDB, "()V"),
    NATIVE(nativeHWSetRange, "(CLjava/lang/String;)I"),
    NATIVE(nativeHWSetRect, "(III)I"),
    NATIVE(nativeHWRecogChar, "([II[CI[CI)I"),
    NATIVE(nativeHWRecogText, "([IIII[C[CI)I"),
    NATIVE(nativeHWRStopRecog, "()I"),
    NATIVE(nativeHWGetEngineVer, "()J"),
    NATIVE(nativeHwrGetDbVer, "(Ljava/lang/String;)J"),
};

JNINativeMethod gCBMethods[] = {
    NATIVE(nativeCBInitEngine, "()I"),
    NATIVE(nativeCBCloseEngine, "()V"),
    NATIVE(nativeCBLoadPDB, "(I[B)I"),
    NATIVE(nativeCBLoadPDBEx, "(Ljava/lang/Object;)I"),
    NATIVE(nativeCBSetCbRect, "(III)I"),
    NATIVE(nativeCBSetLittleStorkeFlag, "(I)I"),
    NATIVE(nativeCBSetSlantValue, "(I)I"),
    NATIVE(nativeCBSetStyle, "(I)I"),
    NATIVE(nativeCBSetStyleParam, "(II)I"),
    NATIVE(nativeCBBeautifyStrokes, "([II[II)Ljava/lang/Object;"),
    NATIVE(nativeCBGetSlantDir, "()I"),
    NATIVE(nativeCBGetStyleParam, "(II)I"),
    NATIVE(nativeCBGetStyleParams, "(I[I)I"),
};
// clang-format on

#undef NATIVE

bool Register(JNIEnv* env, const char* className, const JNINativeMethod* methods, jint count) {
  const jclass type = env->FindClass(className);
  if (!type) return false;
  const bool done = env->RegisterNatives(type, methods, count) >= 0;
  env->DeleteLocalRef(type);
  return done;
}

}  // namespace

// A refusal leaves Java's exception pending: it names the class or the method that is missing.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* vm, void*) {
  void* env = nullptr;
  if (vm->GetEnv(&env, JNI_VERSION_1_4) != JNI_OK) return -1;
  const struct {
    const char* className;
    const JNINativeMethod* methods;
    jint count;
  } services[] = {
      {"com/varnok/inputmethod/service/pym/OrbeDecoderService", gPYMMethods, std::size(gPYMMethods)},
      {"com/varnok/inputmethod/service/handwriting/OrbeHWService", gHWMethods, std::size(gHWMethods)},
      {"com/varnok/inputmethod/service/handwritingbeautify/OrbeHWCBService", gCBMethods, std::size(gCBMethods)},
  };
  for (const auto& service : services) {
    if (!Register(static_cast<JNIEnv*>(env), service.className, service.methods, service.count)) return -1;
  }
  return JNI_VERSION_1_4;
}
