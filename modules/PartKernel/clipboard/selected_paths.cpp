#include "PartKernel/clipboard/selected_paths.h"

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "features/QORIPathAccess.h"
#include "features/notices/edited_object.h"
#include "geometry/QORPlane.h"
#include "system/errors.h"

// What was selected last counts first.
template <class Suits>
static QORPathElement_var FindSelected(Suits&& suits) {
  QORListValQORBaseUnknown_var selection = qor::GetSelection();
  for (int i = selection.Size(); i; --i)
    if (QORPathElement_var path = selection[i])
      if (suits(path)) return path;
  return nullptr;
}

QORPathElement* FirstPathOf(const QORListValQORBaseUnknown_var* targets) {
  return targets && targets->Size() ? dynamic_cast<QORPathElement*>((*targets)[1]->GetImpl()) : nullptr;
}

QORPathElement_var PathOfCopied(const QORISpecObject_var& feature, const char* interfaceName) {
  QORPathElement_var selected = FindSelected(
      [&](const QORPathElement_var& path) { return feature == qor::Take(path->SearchObject(interfaceName)); });
  return selected ? qor::Take(selected->GetSubPath(interfaceName)) : qor::PathOf(feature);
}

QORPathElement_var PathOfPaste(const QORISpecObject_var& part) {
  QORPathElement_var selected = FindSelected(
      [&](const QORPathElement_var& path) { return part == qor::Take(path->SearchObject(QORIPrtPart::ClassName())); });
  return selected ? selected : qor::PathOf(part);
}

bool PointsAtCurvedFace(const QORPathElement* path) {
  QORIRSur_var face = path ? qor::Take(path->SearchObject(QORIRSur::ClassName())) : nullptr;
  return face && !QORPlane_var(QORMfTopoServices::GetCellGeometry(face->GetSelectingCell()));
}

QORISpecObject_var PlaneForSketch(const QORPathElement* path, const QORBaseUnknown_var& container) {
  if (PointsAtCurvedFace(path)) qor::Raise(new QORInputError("NotFlat", "MechModNLS"));
  if (QORIRSur_var face = qor::Take(path->SearchObject(QORIRSur::ClassName())))
    return QORIMfBRepFactory_var(container)->CreateFsur(face, 0);
  // The feature itself: what answers for its geometry may be another object.
  QORPathElement_var plane = qor::Take(path->GetSubPath(QORPlane::ClassName()));
  return plane ? QORISpecObject_var(plane->GetLeafElement()) : nullptr;
}
