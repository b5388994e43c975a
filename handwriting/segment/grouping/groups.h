// Joins the strokes of a line that surely belong to one character, so that the segmentation has less to try out.
//
// A group is a run of strokes in writing order. It may still be joined with its neighbours to a character, but it is
// never cut again. This room decides for each pair of neighbours whether a cut may lie between them: stroke_scan.h
// describes the strokes, a file for each script has its rules (cut_rules.h), merge.cpp joins groups once more by their
// boxes.
#pragma once

#include <cstdint>

struct HcrSegLineInfo;

constexpr int16_t kPreSegTooManyStrokes = 1301;
constexpr int16_t kPreSegFailed = 1302;  // too many groups, or a language without rules

// Fills the line's table of groups, and the records and statistics of its prepared strokes on the way.
int16_t hcrPreSegmentChnKorJap(HcrSegLineInfo* line, uint16_t language);
