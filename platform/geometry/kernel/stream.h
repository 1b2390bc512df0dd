#pragma once
// How the objects of a container are saved: what the kernel can rebuild from the shape is left out, only tags are kept.
#include <TopoDS_Shape.hxx>
#include <vector>

#include "geometry/kernel/QORZRKObject.h"

namespace qor::kernel {
enum class Kind {  // in the order of reading, for later ones refer to earlier ones; the numbers stand in documents
  None,            // saved with the object that it belongs to
  Surface,
  Curve,
  Vertex,
  Edge,
  Face,
  Volume,
  Domain,
  Body,
  Point,
  PointOnCurve,
  PointOnSurface,
  PCurve
};

struct Record {
  Kind kind = Kind::None;
  int tag = 0;
  bool kept = false;
  TopoDS_Shape shape;
  std::vector<int> links;  // tags
  std::vector<double> values;
};

// Makes the objects of the records anew, in the way they were made first, and gives them their tags back. Those of new
// objects are above the last tag.
void MakeObjects(QORZRKContainer&, int lastTag, const std::vector<Record>&);

inline int TagOf(const QORBaseUnknown_var& handle) {
  auto* object = Behind<QORZRKObject>(handle);
  return object ? object->number : 0;
}
}  // namespace qor::kernel
