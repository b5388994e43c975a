// The library's entry: binds the natives of the three Java service classes when Java loads it.
#include <iterator>
#include <mutex>
#include <string_view>
#include <type_traits>

#include "bridge/files/files.h"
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

Lock handwritingCalls;
Lock calligraphyCalls;

// The native as Java calls it: when no other call of its service is running.
template <Lock& service, auto native>
struct OneAtATime;
template <Lock& service, typename Result, typename... Arguments, Result (*native)(JNIEnv*, jobject, Arguments...)>
struct OneAtATime<service, native> {
  static Result Call(JNIEnv* env, jobject self, Arguments... arguments) {
    const std::lock_guard<Lock> alone(service);
    return native(env, self, arguments...);
  }
};

#define BOUND(name, signature, function) \
  { const_cast<char*>(#name), const_cast<char*>(Checked(name, signature)), reinterpret_cast<void*>(function) }
#define TYPING(name, signature) BOUND(name, signature, (OneAtATime<typingCalls, name>::Call))
#define SAVING(name, signature) BOUND(name, signature, name)  // takes the lock itself, until it has what it writes
#define HANDWRITING(name, signature) BOUND(name, signature, (OneAtATime<handwritingCalls, name>::Call))
#define CALLIGRAPHY(name, signature) BOUND(name, signature, (OneAtATime<calligraphyCalls, name>::Call))

// clang-format off
JNINativeMethod gPYMMethods[] = {
    TYPING(nativeImPYMInit, "(Landroid/content/res/AssetManager;CC)Z"),
    TYPING(nativeImPYMExit, "()Z"),
    TYPING(nativeImPYMInitDBNameInfo, "()V"),
    TYPING(nativeImPYMSetDBName, "(IILjava/lang/String;)V"),
    TYPING(nativeImPYMCHNReset, "()V"),
    TYPING(nativeImPYMCHNLoadLDBNum, "(IZ)V"),
    TYPING(nativeImPYMCHNSetSentenceApprox, "(Z)V"),
    TYPING(nativeImPYMCHNSetInputMode, "(IZ)I"),
    TYPING(nativeImPYMCHNSetSKBValue, "(II)V"),
    TYPING(nativeImPYMCHNAddOneChar, "(C)I"),
    TYPING(nativeImPYMCHNProcessBackspace, "()I"),
    TYPING(nativeImPYMCHNGetSpell, "()Ljava/lang/String;"),
    TYPING(nativeImPYMCHNGetDoublePYLastInitial, "()Ljava/lang/String;"),
    TYPING(nativeImPYMCHNSetDoublePYSolutiion, "(I)V"),
    TYPING(nativeImPYMCHNGetPrefixCount, "()I"),
    TYPING(nativeImPYMCHNGetPrefix, "(I)Ljava/lang/String;"),
    TYPING(nativeImPYMCHNSetActivePrefix, "(I)I"),
    TYPING(nativeImPYMCHNHasBilingualPrefix, "()Z"),
    TYPING(nativeImPYMCHNGetPhrase, "(I)Ljava/lang/String;"),
    TYPING(nativeImPYMCHNChoosePhrase, "(I)I"),
    TYPING(nativeImPYMCHNGetRefinedSpell, "()Ljava/lang/String;"),
    TYPING(nativeImPYMCHNPreparePrediction, "(Ljava/lang/String;)I"),
    TYPING(nativeImPYMCHNPYEnableMohuPairs, "(I)I"),
    TYPING(nativeImPYMCHNSTREnableComponent, "(Z)I"),
    TYPING(nativeImPYMCHNEnableErrorCorrect, "(Z)I"),
    TYPING(nativeImPYMCHNSetMdbPriorityHigh, "(Z)I"),
    TYPING(nativeImPYMCHNEnableFullSentence, "(Z)I"),
    TYPING(nativeImPYMCHNEnableBilingual, "(Z)I"),
    TYPING(nativeImPYMCHNEnableCommonChar, "(Z)I"),
    TYPING(nativeImPYMCHNFreeUdbBuf, "()V"),
    TYPING(nativeImPYMCHNOpenUdbCache, "(I[BI)Z"),
    TYPING(nativeImPYMCHNLoadExportUdb, "(I[BI)Z"),
    SAVING(nativeImPYMCHNExportUDB, "(ILjava/lang/String;)I"),
    TYPING(nativeImPYMCHNGetPhraseInfo, "(ILcom/varnok/inputmethod/candidate/OrbeCandDetailInfo;)V"),
    TYPING(nativeImPYMCHNGetSpelling, "(CB)Ljava/lang/String;"),
    TYPING(nativeImPYMCHNSimplifiedToTraditional, "(CB)Ljava/lang/String;"),
    TYPING(nativeImPYMCHNTraditionalToSimplified, "(CB)Ljava/lang/String;"),
    TYPING(nativeImPYMCHNDelUDBPhrase, "(I)Z"),
    TYPING(nativeImPYMCHNGetSelectionLength, "()I"),
    TYPING(nativeImPYMAddMdb, "(Ljava/lang/String;Ljava/lang/String;)I"),
    TYPING(nativeImPYMDeleteMdb, "(Ljava/lang/String;)I"),
    TYPING(nativeImPYMImportMdb, "(Ljava/lang/String;)I"),
    SAVING(nativeImPYMExportMdb, "(Ljava/lang/String;)I"),
    TYPING(nativeImPYMResetMdb, "()I"),
    TYPING(nativeImPYMCHNEnableCDB, "(IILjava/lang/String;Ljava/lang/String;Z)I"),
    TYPING(nativePYMAWGetPhrase, "(I)Ljava/lang/String;"),
    TYPING(nativePYMAWGetPhraseInfo, "(ILcom/varnok/inputmethod/candidate/OrbeCandDetailInfo;)V"),
    TYPING(nativePYMAWDelUDBPhrase, "(I)Z"),
    TYPING(nativePYMAWSearch, "(C)I"),
    TYPING(nativePYMAWClearInput, "()I"),
    TYPING(nativePYMAWDelSearch, "()I"),
    TYPING(nativePYMAWGetNumSymbs, "()I"),
    TYPING(nativePYMAWSetShift, "()I"),
    TYPING(nativePYMAWSetUnShift, "()I"),
    TYPING(nativePYMAWSetShiftMode, "(I)I"),
    TYPING(nativePYMAWSetCapsLock, "()I"),
    TYPING(nativePYMAWSetInputLanguage, "(Z)I"),
    TYPING(nativePYMAWSetInputMode, "(IZ)I"),
    TYPING(nativePYMAWSetSKBValue, "(II)V"),
    TYPING(nativeImPYMAWReset, "()V"),
    TYPING(nativeImPYMAWChoosePhrase, "(I)I"),
    TYPING(nativeImPYMAWGetDefaultActiveIndex, "()I"),
    TYPING(nativeImPYMAWLoadExportUdb, "([BI)Z"),
    SAVING(nativeImPYMAWExportUDBToFile, "(Ljava/lang/String;)I"),
    TYPING(nativePYMKORSetSKBValue, "(II)V"),
    TYPING(nativeImPYMKORFreeUdbBuf, "()V"),
    TYPING(nativeImPYMKOROpenUdbCache, "([BI)Z"),
    SAVING(nativeImPYMKORExportUDB, "(Ljava/lang/String;)I"),
    TYPING(nativePYMKORSetInputLanguage, "(Z)I"),
    TYPING(nativePYMKORSetInputMode, "(IZ)I"),
    TYPING(nativePYMKORSearch, "(C)I"),
    TYPING(nativePYMKORGetPhrase, "(IZ)Ljava/lang/String;"),
    TYPING(nativeImPYMKORChoosePhrase, "(I)I"),
    TYPING(nativePYMKORClearInput, "()I"),
    TYPING(nativePYMKORDelSearch, "()I"),
    TYPING(nativePYMKORGetCompleteLength, "()I"),
    TYPING(nativePYMKORDeletePreSyms, "(I)I"),
    TYPING(nativePYMKORSetShift, "()I"),
    TYPING(nativePYMKORSetUnShift, "()I"),
    TYPING(nativeImPYMKORGetDefaultActiveIndex, "()I"),
    TYPING(nativePYMKORDecodeHangul, "(Ljava/lang/String;)Ljava/lang/String;"),
    TYPING(nativePYMKORFillContext, "(Ljava/lang/String;)I"),
    TYPING(nativeResetTracePoint, "()V"),
    TYPING(nativeAddTracePoint, "(II)Z"),
    TYPING(nativeProcessTrace, "()I"),
    TYPING(nativeProcessTap, "(II)I"),
    TYPING(nativeGetTapKeyIndex, "(II)I"),
    TYPING(nativeAddKDBKey, "(IIIILjava/lang/String;I)I"),
    TYPING(nativeAddKDBKeyChar, "(IIIICI)I"),
    TYPING(nativeAddKDBKeySequence, "(IIII[II)I"),
    TYPING(nativeImPYMResetKDBInfo, "()V"),
    TYPING(nativeITraceKDBInit, "()I"),
    TYPING(nativeKeylearnSetRegional, "(Z)V"),
};

JNINativeMethod gHWMethods[] = {
    HANDWRITING(nativeHWLoadDB, "(Ljava/lang/String;I)I"),
    HANDWRITING(nativeHWReleaseDB, "()V"),
    HANDWRITING(nativeHWSetRange, "(CLjava/lang/String;)I"),
    HANDWRITING(nativeHWSetRect, "(III)I"),
    HANDWRITING(nativeHWRecogChar, "([II[CI[CI)I"),
    HANDWRITING(nativeHWRecogText, "([IIII[C[CI)I"),
    BOUND(nativeHWRStopRecog, "()I", nativeHWRStopRecog),
    HANDWRITING(nativeHWGetEngineVer, "()J"),
    HANDWRITING(nativeHwrGetDbVer, "(Ljava/lang/String;)J"),
};

JNINativeMethod gCBMethods[] = {
    CALLIGRAPHY(nativeCBInitEngine, "()I"),
    CALLIGRAPHY(nativeCBCloseEngine, "()V"),
    CALLIGRAPHY(nativeCBLoadPDB, "(I[B)I"),
    CALLIGRAPHY(nativeCBLoadPDBEx, "(Ljava/lang/Object;)I"),
    CALLIGRAPHY(nativeCBSetCbRect, "(III)I"),
    CALLIGRAPHY(nativeCBSetLittleStorkeFlag, "(I)I"),
    CALLIGRAPHY(nativeCBSetSlantValue, "(I)I"),
    CALLIGRAPHY(nativeCBSetStyle, "(I)I"),
    CALLIGRAPHY(nativeCBSetStyleParam, "(II)I"),
    CALLIGRAPHY(nativeCBBeautifyStrokes, "([II[II)Ljava/lang/Object;"),
    CALLIGRAPHY(nativeCBGetSlantDir, "()I"),
    CALLIGRAPHY(nativeCBGetStyleParam, "(II)I"),
    CALLIGRAPHY(nativeCBGetStyleParams, "(I[I)I"),
};
// clang-format on

#undef CALLIGRAPHY
#undef HANDWRITING
#undef SAVING
#undef TYPING
#undef BOUND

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
