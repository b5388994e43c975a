// The renderers of the Chinese and the Korean style families, as the style table names them.
//
// Each draws one kind of stroke of its family: see `CbRenderer` and `CbRendererOutput`.
#pragma once

#include "beautify/engine/records/types.h"

using CbRendererFunction = int(CbSegment* segment, int penWidth, CbRendererOutput* out);

CbRendererFunction CalWangHeng, CalWangShu, CalWangPie, CalWangNa, CalWangTi, CalWangGou, CalWangDian;
CbRendererFunction CalCursiveHeng, CalCursiveShu, CalCursivePie, CalCursiveNa, CalCursiveTi, CalCursiveGou,
    CalCursiveDian;
CbRendererFunction CalLiShuHeng, CalLiShuShu, CalLiShuPie, CalLiShuNa, CalLiShuTi, CalLiShuGou, CalLiShuDian;

CbRendererFunction CalGungSeoCheHeng, CalGungSeoCheShu, CalGungSeoChePie, CalGungSeoCheNa, CalGungSeoCheTi,
    CalGungSeoCheHu, CalGungSeoCheDian;
CbRendererFunction CalKoreanGulim, CalKoreanHeadline;
CbRendererFunction CalHuminOldCheHeng, CalHuminOldCheShu, CalHuminOldChePie, CalHuminOldCheNa, CalHuminOldCheTi,
    CalHuminOldCheGou, CalHuminOldCheHu;
CbRendererFunction CalKoreanFatHeng, CalKoreanFatShu, CalKoreanFatPie, CalKoreanFatNa, CalKoreanFatTi, CalKoreanFatHu,
    CalKoreanFatDian;

// A rounded square round the segment's middle, as wide as the strokes: for what has no length.
CbRendererFunction CalKoreanDotContour;
