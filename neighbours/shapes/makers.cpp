#include "neighbours/shapes/makers.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "naming/QORBrpScope.h"
#include "naming/label.h"
#include "system/errors.h"

namespace neighbours {
std::set<int> MakersBeside(const QORCell_var& cell, const QORIGeometricalElement_var& solid) {
  std::set<int> makers;
  for (const QORBoundedCell& beside : cell->bounded(solid->GetBodyResult())) {
    if (beside.cell->GetDimension() < 2) {
      makers.merge(MakersBeside(beside.cell, solid));
      continue;
    }
    QORListPtrQORBrpObject nodes;
    solid->GetScope()->FindNodesAssociatedToObject(beside.cell, nodes);
    for (const QORBrpObject* node : nodes)
      for (int maker : qor::naming::Tags(node->Name())) makers.insert(maker);
  }
  return makers;
}

QORIGeometricalElement_var SolidAfter(const QORISpecObject_var& shape) {
  QORBaseUnknown_var result;
  if (shape->IsUpToDate(nullptr)) QORIShapeInOutAccess_var(shape)->GetResultOUTFeature(result);
  return result;
}

bool Reaches(const QORISpecObject_var& shape, const QORIMfBRep_var& face) {
  QORIGeometricalElement_var solid = SolidAfter(shape);
  bool reaches = false;
  if (!face || !solid || !solid->GetBodyResult()) return false;
  Flush(qor::Guard([&] {
    for (QORCell* owned : face->ListFaces(solid, 0))
      for (const QORCell_var& edge : qor::Take(owned)->boundary())
        reaches |= MakersBeside(edge, solid).contains(QORMfGetDiezele(shape));
  }));
  return reaches;
}
}  // namespace neighbours
