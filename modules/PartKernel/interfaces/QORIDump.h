#pragma once
// Writes an object to the modeler trace.
#include "system/component.h"

// How much a selection or a B-Rep feature tells. To the latter both blocks are alike, and so are both summaries. What
// dumps its face within its own dump asks for -1 and less: that leaves out the title.
namespace DumpLevel {
inline constexpr int Block = 0, BlockWithoutLabel = 1, Line = 2, LineWithLabel = 3, Summary = 10, OtherSummary = 11,
                     BlockWithoutTitle = -1, OtherLine = -3, OtherLineWithLabel = -4;

constexpr bool IsLine(int level) {
  return level == Line || level == LineWithLabel || level == OtherLine || level == OtherLineWithLabel;
}
}  // namespace DumpLevel

class QORIDump : public QORBaseUnknown {
  QOR_INTERFACE(QORIDump, QORBaseUnknown, "810081bd-7bef-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual void Dump(int level) = 0;
};
QOR_HANDLE(QORIDump)
