#pragma once
// What becomes of dimensions when the model changes. Each is built anew at once. While something is dragged, what moved
// is remembered besides and shown anew at the end of the drag, and constraints are not asked again what a drag cannot
// change.
#include "PartDesk/dimensions/drawing/QORCstDimRep.h"

namespace qor {
int TellDimension(const QORBaseUnknown_var& object, QORRep* rep, const QORNotification& notice);  // 1: it was built
void BeginDimensionDrag();  // a second one without an end changes nothing
void EndDimensionDrag();

// Constraints keep their answers as long as one of these lives.
class DimensionBatch {
 public:
  DimensionBatch() { ++depth; }

  DimensionBatch(const DimensionBatch&) = delete;

  ~DimensionBatch() { --depth; }

  static bool IsOn() { return depth > 0; }

 private:
  inline static int depth = 0;
};
}  // namespace qor
