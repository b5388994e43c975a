// Cuts a text line into characters.
//
// A line comes as strokes that were joined to groups. The way goes down through the rooms: scoring/ reads every run of
// groups that may be a character and scores how much it looks like one, paths/ chains runs to whole lines, flows/ reads
// what is still unread and lets the rules of each script choose. measures/ is what all of them know of the ink,
// recognition/ the way to the recogniser and to the model of the language, records/ what they hand to one another and
// to post-processing.
#pragma once

#include <cstdint>

struct HcrSegLineInfo;

// Leaves up to ten ways to cut the line in its paths, best first, with the candidates of every character. None when the
// line could not be cut. kHwrStopped when the caller stopped the recognition, kHwrNotOffered for ids 4 to 9.
int16_t hcrSegNonConnected(HcrSegLineInfo* line);
