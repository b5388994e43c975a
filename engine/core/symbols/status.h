// Statuses of the predictive engine: every call returns one, 0 for success.
//
// The numbers reach Java, where a caller compares them, so none may change. Several modules chose the
// same number for unlike things; each meaning has a name of its own here, and a caller that only sees the
// number can't tell them apart. The groups follow the module that raises the status first.
#pragma once

#include <cstdint>

using RN5Status = uint32_t;

// An engine record counts as initialised while its marker field holds this value.
inline constexpr uint16_t kRn5InitMarker = 5160;

// Any module.
inline constexpr RN5Status kRn5Ok = 0;
inline constexpr RN5Status kRn5Failed = 1;          // can't be done in the present state
inline constexpr RN5Status kRn5NotInitialised = 2;  // the marker is missing
inline constexpr RN5Status kRn5NoWord = 4;          // nothing typed, no exact form, not found, no more words
inline constexpr RN5Status kRn5IndexPastEnd = 7;    // past a list or a text, or no such identifier
inline constexpr RN5Status kRn5TextBufferTooSmall = 8;
inline constexpr RN5Status kRn5NullArgument = 9;  // or a record that should be attached is missing
inline constexpr RN5Status kRn5SizeWrong = 26;    // of a caller's buffer or a stored image
inline constexpr RN5Status kRn5OutOfRange = 27;
inline constexpr RN5Status kRn5AlreadyAttached = 28;  // a touch model, or a buffer of learned words
inline constexpr RN5Status kRn5BufferTooSmall = 31;   // for the list or the text asked for
inline constexpr RN5Status kRn5NotAttached = 32;      // no buffer of learned words
inline constexpr RN5Status kRn5MathBroken = 46;       // the math library failed the self-test

// The input.
inline constexpr RN5Status kRn5InputFull = 5;
inline constexpr RN5Status kRn5NothingToRemove = 6;    // also: no composition, no earlier selection
inline constexpr RN5Status kRn5ReselectLocked = 34;    // the input holds a word taken back for reselection
inline constexpr RN5Status kRn5ListStale = 34;         // the list is out of date and must be built again
inline constexpr RN5Status kRn5SymbolNotAllowed = 35;  // also: a word without text symbols
inline constexpr RN5Status kRn5TooManyForms = 36;      // an alternative would hold more than 16
inline constexpr RN5Status kRn5TooManyAlternatives = 37;
inline constexpr RN5Status kRn5Reselecting = 64;   // a setter is refused during a reselection
inline constexpr RN5Status kRn5ListBuilt = 64;     // a setter is refused while a list stands for the input
inline constexpr RN5Status kRn5InputChanged = 89;  // under a replay of stored taps

// Keyboards.
inline constexpr RN5Status kRn5NoReadCallback = 10;
inline constexpr RN5Status kRn5PageOutOfRange = 17;
inline constexpr RN5Status kRn5NoKey = 19;
inline constexpr RN5Status kRn5PageNotValidated = 41;
inline constexpr RN5Status kRn5KeyboardsDisagree = 48;  // primary and secondary; the previous ones are kept
inline constexpr RN5Status kRn5NoKeyboardNumber = 50;
inline constexpr RN5Status kRn5NoSecondaryKeyboard = 51;  // but a page for it
inline constexpr RN5Status kRn5PageWithoutKeys = 56;
inline constexpr RN5Status kRn5TraceWithoutKeys = 57;
inline constexpr RN5Status kRn5WrongKeyboardRead = 72;  // the page carries other identifier bytes
inline constexpr RN5Status kRn5PageCountsDisagree = 73;
inline constexpr RN5Status kRn5NoInputMode = 90;  // neither ambiguous nor multitap
inline constexpr RN5Status kRn5NoTouchModel = 98;

// Loading a keyboard key by key.
inline constexpr RN5Status kRn5TooManyKeys = 58;
inline constexpr RN5Status kRn5CharacterPoolFull = 59;
inline constexpr RN5Status kRn5TooManyCharacters = 61;  // on one key
inline constexpr RN5Status kRn5CharacterTwice = 62;
inline constexpr RN5Status kRn5LoadInProgress = 65;
inline constexpr RN5Status kRn5NoLoadInProgress = 66;
inline constexpr RN5Status kRn5LoadOrder = 67;
inline constexpr RN5Status kRn5AlreadyGiven = 68;
inline constexpr RN5Status kRn5KeyOutsideKeyboard = 69;
inline constexpr RN5Status kRn5KeysOverlap = 70;
inline constexpr RN5Status kRn5KeyTypeMismatch = 71;
inline constexpr RN5Status kRn5NotOnFunctionKey = 76;
inline constexpr RN5Status kRn5KeyIdentifierTwice = 83;
inline constexpr RN5Status kRn5KeyboardWithoutSize = 86;
inline constexpr RN5Status kRn5KeyboardWithoutPages = 87;
inline constexpr RN5Status kRn5KeyInverted = 88;

// Keyboard texts.
inline constexpr RN5Status kRn5FormatVersion = 15;
inline constexpr RN5Status kRn5KeyWithoutCharacters = 60;
inline constexpr RN5Status kRn5Syntax = 74;
inline constexpr RN5Status kRn5AttributeTwice = 75;
inline constexpr RN5Status kRn5AttributeNotAllowed = 76;
inline constexpr RN5Status kRn5AttributeMissing = 77;
inline constexpr RN5Status kRn5BadValue = 78;
inline constexpr RN5Status kRn5NoLineOnPage = 79;
inline constexpr RN5Status kRn5TooManyLines = 80;
inline constexpr RN5Status kRn5LineWithoutKeys = 81;
inline constexpr RN5Status kRn5MixedLines = 82;  // also: text behind the end
inline constexpr RN5Status kRn5Utf16Text = 84;
inline constexpr RN5Status kRn5NoSuchSection = 85;

// Language databases. The alphabetic and the Chinese one share their numbers.
inline constexpr RN5Status kRn5DatabaseEmpty = 10;
inline constexpr RN5Status kRn5DatabaseHeader = 12;  // also: a symbol table with an unassigned symbol
inline constexpr RN5Status kRn5DatabaseMagic = 13;
inline constexpr RN5Status kRn5DatabaseVersion = 14;  // of the layout or of a module
inline constexpr RN5Status kRn5DatabaseNumber = 14;   // out of range, or made for another database
inline constexpr RN5Status kRn5DatabaseLanguage = 16;
inline constexpr RN5Status kRn5WordFound = 20;
inline constexpr RN5Status kRn5DatabaseDamaged = 22;  // also: an export or a stored buffer that fails its checks
inline constexpr RN5Status kRn5DatabaseKind = 23;
inline constexpr RN5Status kRn5NoDatabaseCallback = 41;
inline constexpr RN5Status kRn5SecondaryWithoutPrimary = 47;
inline constexpr RN5Status kRn5SameLanguageTwice = 49;
inline constexpr RN5Status kRn5LanguageNotServed = 52;  // language number 196

// Alphabetic and Korean words.
inline constexpr RN5Status kRn5TooManySymbols = 1;   // more than 64 when a list is built
inline constexpr RN5Status kRn5WholeUnitsOnly = 42;  // Hangul is taken back unit by unit
inline constexpr RN5Status kRn5SchemeInUse = 43;     // there is input from the other keypad
inline constexpr RN5Status kRn5TooManyKeysComposed = 5;
inline constexpr RN5Status kRn5TextExhausted = 6;
inline constexpr RN5Status kRn5ShortcutPresent = 20;
inline constexpr RN5Status kRn5NotMatched = 21;  // a word outside its limits, a text outside its language's profile
inline constexpr RN5Status kRn5SubstitutionsFull = 29;
inline constexpr RN5Status kRn5SubstitutionsOff = 30;
inline constexpr RN5Status kRn5NoSubstitutions = 38;  // no buffer for them
inline constexpr RN5Status kRn5ModeConflict = 42;     // an option or a call that another one rules out
inline constexpr RN5Status kRn5NoWordShape = 24;      // mostly marks and digits
inline constexpr RN5Status kRn5NoContextDatabase = 25;
inline constexpr RN5Status kRn5ListingRebuilt = 33;  // while somebody walked it
inline constexpr RN5Status kRn5NoLanguageModel = 91;
inline constexpr RN5Status kRn5NothingLearns = 92;  // neither user words nor a language model
inline constexpr RN5Status kRn5OldLanguageModel = 93;
inline constexpr RN5Status kRn5CategoriesFull = 94;
inline constexpr RN5Status kRn5NoUserCategory = 95;
inline constexpr RN5Status kRn5NoCommandWords = 96;
inline constexpr RN5Status kRn5UserWordsBound = 97;  // so no language model, and the other way round
inline constexpr RN5Status kRn5DatabaseNotReady = 97;

// Chinese.
inline constexpr RN5Status kRn5DictionaryText = 3;  // malformed, or cut off
inline constexpr RN5Status kRn5CategorySlotsFull = 5;
inline constexpr RN5Status kRn5DictionaryFull = 5;
inline constexpr RN5Status kRn5HistoryEmpty = 6;
inline constexpr RN5Status kRn5PhraseLength = 21;  // not 1 to 6, or a phrase without frequency
inline constexpr RN5Status kRn5NoCangjieTable = 23;
inline constexpr RN5Status kRn5NothingToDo = 24;
inline constexpr RN5Status kRn5TraceCommand = 24;  // the trace ended on a command word
inline constexpr RN5Status kRn5CategoryUnusable = 30;
inline constexpr RN5Status kRn5NotInDatabase = 33;  // a character, or one of its readings
inline constexpr RN5Status kRn5NothingDeleted = 33;
inline constexpr RN5Status kRn5NoTableForMode = 42;
inline constexpr RN5Status kRn5InputNotBuildable = 43;
inline constexpr RN5Status kRn5PhraseNotAdded = 43;
inline constexpr RN5Status kRn5DictionaryChanged = 44;  // during an enumeration
inline constexpr RN5Status kRn5ComponentChosen = 100;   // it joins the input
inline constexpr RN5Status kRn5AllSelected = 101;
inline constexpr RN5Status kRn5NoTableForOption = 103;
inline constexpr RN5Status kRn5CategoryNumber = 104;
inline constexpr RN5Status kRn5UserDictionaryMismatch = 105;
inline constexpr RN5Status kRn5MakerDictionaryMismatch = 106;
inline constexpr RN5Status kRn5DictionaryLanguage = 107;

// Sync events.
inline constexpr RN5Status kRn5EventSize = 1;  // the size byte does not match the type
inline constexpr RN5Status kRn5EventFieldLimit = 7;
inline constexpr RN5Status kRn5NoSyncEvent = 203;
