// The native methods of the three Java service classes, under the names that Java has for them.
//
// Each takes the Java environment and the object or class it was called on; the latter is never used. entry.cpp binds
// them when Java loads the library, and java_values.h has what they need to read arguments and to answer. Two more
// classes have theirs bound by their exported names: hotword_natives.cpp and version/version_natives.cpp.
//
// Those of handwriting and calligraphy go on to their engine. The others lead to the rooms of this folder, each above
// what it uses:
//   chinese   chinese.h               the Chinese adapter: keeps its engine's state and the phrases that were taught
//   alpha     alphabetic.h, korean.h  the adapters of words of letters and of Korean
//   touch     trace_keyboard.h        the keyboard that Java draws; touch_model_file.h keeps what the taps on it teach
//   files     databases.h             which database an engine may read now; files.h reads and writes
// Nothing calls back up but through functions that it was handed.
//
// Most calls return a status, 0 for success: engine/core/symbols/status.h says what those of typing mean,
// handwriting/ground/memory/results.h and beautify/engine/records/status.h the others.
//
// Java may call from any thread. Calls of one service, typing, handwriting, calligraphy or the hotword converter, wait
// for one another; those of two run side by side, but for nativeImPYMInit, which waits while handwriting reads an
// asset. nativeHWRStopRecog ends a recognition that is running; it waits only while nativeHWLoadDB sets up what it has
// read. The user's words may be exported while somebody types: other calls wait until they are gathered, not until the
// disk has them. For that only nativeImPYMExit and nativeImPYMImportMdb wait, too.
#pragma once

#include <jni.h>

// The service as a whole: general_natives.cpp.
jboolean nativeImPYMInit(JNIEnv*, jobject, jobject assets, jchar, jchar);
jboolean nativeImPYMExit(JNIEnv*, jobject);
void nativeImPYMInitDBNameInfo(JNIEnv*, jobject);
void nativeImPYMSetDBName(JNIEnv*, jobject, jint downloaded, jint database, jstring fileName);

// Chinese: chinese_natives.cpp.
void nativeImPYMCHNReset(JNIEnv*, jobject);
void nativeImPYMCHNLoadLDBNum(JNIEnv*, jobject, jint database, jboolean force);
void nativeImPYMCHNSetSentenceApprox(JNIEnv*, jobject, jboolean on);
jint nativeImPYMCHNSetInputMode(JNIEnv*, jobject, jint mode, jboolean keypad);
void nativeImPYMCHNSetSKBValue(JNIEnv*, jobject, jint width, jint height);
// Pinyin takes 32 keys, those of pieces that were chosen already included.
jint nativeImPYMCHNAddOneChar(JNIEnv*, jobject, jchar key);
jint nativeImPYMCHNProcessBackspace(JNIEnv*, jobject);
jstring nativeImPYMCHNGetSpell(JNIEnv*, jobject);
jstring nativeImPYMCHNGetDoublePYLastInitial(JNIEnv*, jobject);
void nativeImPYMCHNSetDoublePYSolutiion(JNIEnv*, jobject, jint scheme);
jint nativeImPYMCHNGetPrefixCount(JNIEnv*, jobject);
jstring nativeImPYMCHNGetPrefix(JNIEnv*, jobject, jint index);
jint nativeImPYMCHNSetActivePrefix(JNIEnv*, jobject, jint index);
jboolean nativeImPYMCHNHasBilingualPrefix(JNIEnv*, jobject);
jstring nativeImPYMCHNGetPhrase(JNIEnv*, jobject, jint index);
jint nativeImPYMCHNChoosePhrase(JNIEnv*, jobject, jint index);
jstring nativeImPYMCHNGetRefinedSpell(JNIEnv*, jobject);
jint nativeImPYMCHNPreparePrediction(JNIEnv*, jobject, jstring context);
jint nativeImPYMCHNPYEnableMohuPairs(JNIEnv*, jobject, jint pairs);
jint nativeImPYMCHNSTREnableComponent(JNIEnv*, jobject, jboolean on);
jint nativeImPYMCHNEnableErrorCorrect(JNIEnv*, jobject, jboolean on);
jint nativeImPYMCHNSetMdbPriorityHigh(JNIEnv*, jobject, jboolean high);
jint nativeImPYMCHNEnableFullSentence(JNIEnv*, jobject, jboolean on);
jint nativeImPYMCHNEnableBilingual(JNIEnv*, jobject, jboolean on);
jint nativeImPYMCHNEnableCommonChar(JNIEnv*, jobject, jboolean on);
void nativeImPYMCHNFreeUdbBuf(JNIEnv*, jobject);
jboolean nativeImPYMCHNOpenUdbCache(JNIEnv*, jobject, jint database, jbyteArray bytes, jint length);
jboolean nativeImPYMCHNLoadExportUdb(JNIEnv*, jobject, jint database, jbyteArray bytes, jint length);
jint nativeImPYMCHNExportUDB(JNIEnv*, jobject, jint database, jstring path);
void nativeImPYMCHNGetPhraseInfo(JNIEnv*, jobject, jint index, jobject detail);
jstring nativeImPYMCHNGetSpelling(JNIEnv*, jobject, jchar character, jbyte index);
jstring nativeImPYMCHNSimplifiedToTraditional(JNIEnv*, jobject, jchar character, jbyte count);
jstring nativeImPYMCHNTraditionalToSimplified(JNIEnv*, jobject, jchar character, jbyte count);
jboolean nativeImPYMCHNDelUDBPhrase(JNIEnv*, jobject, jint index);
jint nativeImPYMCHNGetSelectionLength(JNIEnv*, jobject);
jint nativeImPYMAddMdb(JNIEnv*, jobject, jstring phrase, jstring spelling);
jint nativeImPYMDeleteMdb(JNIEnv*, jobject, jstring phrase);
jint nativeImPYMImportMdb(JNIEnv*, jobject, jstring path);
jint nativeImPYMExportMdb(JNIEnv*, jobject, jstring path);
jint nativeImPYMResetMdb(JNIEnv*, jobject);
jint nativeImPYMCHNEnableCDB(JNIEnv*, jobject, jint category, jint database, jstring fileName, jstring name,
                             jboolean enable);

// Alphabetic: alphabetic_natives.cpp.
jstring nativePYMAWGetPhrase(JNIEnv*, jobject, jint index);
void nativePYMAWGetPhraseInfo(JNIEnv*, jobject, jint index, jobject detail);
jboolean nativePYMAWDelUDBPhrase(JNIEnv*, jobject, jint index);
jint nativePYMAWSearch(JNIEnv*, jobject, jchar key);
jint nativePYMAWClearInput(JNIEnv*, jobject);
jint nativePYMAWDelSearch(JNIEnv*, jobject);
jint nativePYMAWGetNumSymbs(JNIEnv*, jobject);
jint nativePYMAWSetShift(JNIEnv*, jobject);
jint nativePYMAWSetUnShift(JNIEnv*, jobject);
jint nativePYMAWSetShiftMode(JNIEnv*, jobject, jint mode);
jint nativePYMAWSetCapsLock(JNIEnv*, jobject);
jint nativePYMAWSetInputLanguage(JNIEnv*, jobject, jboolean force);
jint nativePYMAWSetInputMode(JNIEnv*, jobject, jint mode, jboolean keypad);
void nativePYMAWSetSKBValue(JNIEnv*, jobject, jint width, jint height);
void nativeImPYMAWReset(JNIEnv*, jobject);
jint nativeImPYMAWChoosePhrase(JNIEnv*, jobject, jint index);
jint nativeImPYMAWGetDefaultActiveIndex(JNIEnv*, jobject);
jboolean nativeImPYMAWLoadExportUdb(JNIEnv*, jobject, jbyteArray bytes, jint length);
jint nativeImPYMAWExportUDBToFile(JNIEnv*, jobject, jstring path);

// Korean: korean_natives.cpp.
void nativePYMKORSetSKBValue(JNIEnv*, jobject, jint width, jint height);
void nativeImPYMKORFreeUdbBuf(JNIEnv*, jobject);
jboolean nativeImPYMKOROpenUdbCache(JNIEnv*, jobject, jbyteArray bytes, jint length);
jint nativeImPYMKORExportUDB(JNIEnv*, jobject, jstring path);
jint nativePYMKORSetInputLanguage(JNIEnv*, jobject, jboolean force);
jint nativePYMKORSetInputMode(JNIEnv*, jobject, jint prediction, jboolean keypad);
jint nativePYMKORSearch(JNIEnv*, jobject, jchar key);
jstring nativePYMKORGetPhrase(JNIEnv*, jobject, jint index, jboolean composed);
jint nativeImPYMKORChoosePhrase(JNIEnv*, jobject, jint index);
jint nativePYMKORClearInput(JNIEnv*, jobject);
jint nativePYMKORDelSearch(JNIEnv*, jobject);
jint nativePYMKORGetCompleteLength(JNIEnv*, jobject);
jint nativePYMKORDeletePreSyms(JNIEnv*, jobject, jint count);
jint nativePYMKORSetShift(JNIEnv*, jobject);
jint nativePYMKORSetUnShift(JNIEnv*, jobject);
jint nativeImPYMKORGetDefaultActiveIndex(JNIEnv*, jobject);
jstring nativePYMKORDecodeHangul(JNIEnv*, jobject, jstring text);
jint nativePYMKORFillContext(JNIEnv*, jobject, jstring context);

// Trace keyboard and touch model: trace_natives.cpp.
void nativeResetTracePoint(JNIEnv*, jobject);
jboolean nativeAddTracePoint(JNIEnv*, jobject, jint x, jint y);
// What one path wrote is chosen before the next one is drawn.
jint nativeProcessTrace(JNIEnv*, jobject);
jint nativeProcessTap(JNIEnv*, jobject, jint x, jint y);
jint nativeGetTapKeyIndex(JNIEnv*, jobject, jint x, jint y);
// Right and bottom still belong to the key, unlike those of a Java Rect. Where two keys share an edge,
// nativeITraceKDBInit refuses all keys and returns 56, as if there were none.
//
// For another language of letters, its database is made as number 265 and named for 265; after a change of the file,
// nativePYMAWSetInputLanguage(true) reads it. Each key has its letter with all marks ("eéèêë"), so that words typed
// without them are found.
//
// Keys of double pinyin have their initial and finals as characters, "\uF23D\uF25E" for n and iao; letters write
// nothing. doublepinyinDB in engine/core/layouts/builtin_keyboards.cpp has all of them.
jint nativeAddKDBKey(JNIEnv*, jobject, jint left, jint top, jint right, jint bottom, jstring characters, jint type);
jint nativeAddKDBKeyChar(JNIEnv*, jobject, jint left, jint top, jint right, jint bottom, jchar character, jint type);
jint nativeAddKDBKeySequence(JNIEnv*, jobject, jint left, jint top, jint right, jint bottom, jintArray characters,
                             jint type);
void nativeImPYMResetKDBInfo(JNIEnv*, jobject);
// Forgets nativeKeylearnSetRegional(false).
jint nativeITraceKDBInit(JNIEnv*, jobject);
void nativeKeylearnSetRegional(JNIEnv*, jobject, jboolean regional);

// Handwriting: handwriting_natives.cpp.
jint nativeHWLoadDB(JNIEnv*, jobject, jstring locale, jint loadFlag);
void nativeHWReleaseDB(JNIEnv*, jobject);
jint nativeHWSetRange(JNIEnv*, jobject, jchar range, jstring);
// The reference size is about the height of a written character; spaces of a Korean line that are narrower are lost.
jint nativeHWSetRect(JNIEnv*, jobject, jint width, jint height, jint referenceSize);
jint nativeHWRecogChar(JNIEnv*, jobject, jintArray ink, jint pointCount, jcharArray result, jint candidateCount,
                       jcharArray previous, jint previousLength);
jint nativeHWRecogText(JNIEnv*, jobject, jintArray ink, jint pointCount, jint textMode, jint candidateCount,
                       jcharArray result, jcharArray previous, jint previousLength);
jint nativeHWRStopRecog(JNIEnv*, jobject);
jlong nativeHWGetEngineVer(JNIEnv*, jobject);
jlong nativeHwrGetDbVer(JNIEnv*, jobject, jstring locale);

// Beautification: beautify_natives.cpp.
jint nativeCBInitEngine(JNIEnv*, jobject);
void nativeCBCloseEngine(JNIEnv*, jobject);
jint nativeCBLoadPDB(JNIEnv*, jobject, jint size, jbyteArray bytes);
jint nativeCBLoadPDBEx(JNIEnv*, jobject, jobject assets);
jint nativeCBSetCbRect(JNIEnv*, jobject, jint width, jint height, jint density);
jint nativeCBSetLittleStorkeFlag(JNIEnv*, jobject, jint flag);
jint nativeCBSetSlantValue(JNIEnv*, jobject, jint slant);
jint nativeCBSetStyle(JNIEnv*, jobject, jint style);
jint nativeCBSetStyleParam(JNIEnv*, jobject, jint index, jint value);
jobject nativeCBBeautifyStrokes(JNIEnv*, jobject, jintArray ink, jint pointCount, jintArray result,
                                jint resultCapacity);
jint nativeCBGetSlantDir(JNIEnv*, jobject);
jint nativeCBGetStyleParam(JNIEnv*, jobject, jint style, jint index);
jint nativeCBGetStyleParams(JNIEnv*, jobject, jint style, jintArray values);
