// The calligraphy engine as its host sees it: one block of memory, a style database, ink in, outlines out.
//
// The host owns the block (`kCbEngineRamSize` bytes, zeroed) and the style image; the engine works on both in
// place. Ink is pairs of (x, y): (0xFFFF, 0) closes a stroke, (0xFFFF, 0xFFFF) the ink. An outline is a run of
// cubic Beziers of four points each, closed by (0xFFFF, 0); (0xFFFF, 0xFFFF) ends the list.
//
// The rooms of this folder follow the way of the ink. cb_driver.cpp leads through them:
//
//   records    the data of the engine and its memory
//   geometry   arithmetic on points and curves
//   points     raw ink is resampled and reshaped
//   contours   lists of curves: fitted through ink, written, offset, flattened
//   segments   strokes are cut into pieces of one kind each
//   renderers  a piece becomes an outline: dispatch_table.cpp names who draws which style
//   joints     the outlines of a stroke become one contour
//   pens       ink is drawn while it is being written
#pragma once

#include <cstdint>

#include "base/sent_ink.h"
#include "beautify/engine/records/status.h"

// Binds the block and sets the defaults. What else the block holds stays, the style database included.
int CbInitEngine(void* block);

// Styles are records of eight parameters. The engine works on the image where it lies: record 0 is the working set, the
// records from the first user slot on are for the user's own styles. An image too short for its records is refused.
int CbLoadPDB(uint32_t size, void* image, void* block);
int CbSetStyle(uint32_t style, void* block);
int CbSetStyleParam(uint32_t index, uint16_t value, void* block);
int CbGetStyleParam(int style, uint32_t index, uint16_t* value, void* block);
int CbGetStyleParams(uint32_t style, uint16_t values[8], uint32_t* count, void* block);
int CbAddStyle(uint32_t* style, const uint16_t values[8], void* block);
int CbRemoveStyle(uint32_t style, void* block);

// Settings, read at the start of each call.
int CbSetRect(uint32_t width, uint32_t height, uint32_t density, void* block);
int CbGetRect(uint16_t* width, uint16_t* height, uint16_t* density, void* block);
int CbSetSlantDir(uint8_t direction, void* block);
int CbGetSlantDir(uint8_t* direction, void* block);
int CbSetBeautifyMode(uint8_t mode, void* block);  // 0 all, 1 all with a reference size, 2 smoothing only
int CbGetBeautifyMode(uint8_t* mode, void* block);
int CbSetDistortLevel(uint8_t level, void* block);  // 0 to 4; 2 takes the style as it is
int CbGetDistortLevel(uint8_t* level, void* block);
int CbSetOutContourFlag(uint32_t flag, void* block);
int CbGetOutContourFlag(uint32_t* flag, void* block);
int CbSetDealLittleStrokeFlag(uint32_t flag, void* block);
// 1 to 7: 15 to 45 degrees in steps of 5; else 0. Changes no result: no pen asks for it.
int CbSetPenTipDir(uint32_t direction, void* block);

// `result` has `kCbResultSize` zeroed bytes; `bytes` receives how many were written. The ink may be rescaled in place.
int CbBeautifyHwr(uint16_t* points, int count, void* block, uint16_t* result, uint32_t* bytes);

// Each stage holds what it computes at 0, which would bend a stroke at the edge of the area or lose it. So ink that
// goes over the left or the top edge is drawn this far inside, farther than the widest brush reaches, and its outlines
// are moved back, in their buffer of `kCbResultSize` bytes. They end at the edge then.
constexpr int kCbInkMargin = 0x800;
void CbMoveBack(InkShift inset, uint16_t* result, uint32_t* bytes);

// The older entry. No Java method leads here.
//
// Tools 0 (pen), 1 (writing brush), 2 (crayon), 5 (pen tip) and 8 (zen brush) draw the newest piece of ink that is
// still being written, `width` in percent of the density, for 5 in pixels; with `goOn` the width follows the last
// piece. Tool 7 draws a whole character as above, any other nothing. See pens/tools.h for what each writes.
int CbBeautifyTraj(uint16_t* points, int count, int tool, int width, int goOn, void* block, uint16_t* result,
                   uint32_t* bytes);
// Tool 7 by itself: the answer is that of `CbBeautifyHwr`, whatever the width and `goOn`.
int SimulateHTH(uint16_t* points, int count, int width, int goOn, void* block, uint16_t* result, uint32_t* bytes);
