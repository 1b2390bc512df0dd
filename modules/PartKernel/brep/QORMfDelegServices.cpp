#include "PartKernel/brep/QORMfDelegServices.h"

#include <memory>

#include "geometry/QORBody.h"

int QORMfDelegServices::AddDelegatedGeometry(QORBaseUnknown* object, const QORGeometry_var& geometry) {
  return QORBody_var(geometry) ? 0 : object->AddDelegatedInterface(geometry);
}

// Also when undo or an update took it out of its container: it may come back, and must not answer then.
static QORGeometry* GeometryBehind(QORBaseUnknown* object) { return QORGeometry_var(object); }

int QORMfDelegServices::RemoveDelegatedGeometry(QORBaseUnknown* object, const QORGeometry_var& geometry) {
  if (geometry) return GeometryBehind(object) ? object->RemoveDelegatedInterface(geometry, 0) : 0;
  for (QORDelegatedInterface* node = object->ListDelegatedInterface(); node;) {
    std::unique_ptr<QORDelegatedInterface> current(node);
    node = node->next;
    if (GeometryBehind(current->object)) object->RemoveDelegatedInterface(current->object, 0);
  }
  return 0;
}

int QORMfDelegServices::RestoreDelegatedInterfaces(QORBaseUnknown* object, const QORGeometry_var& geometry) {
  if (geometry && QORGeometry_var(object) == geometry) return 0;
  RemoveDelegatedGeometry(object, nullptr);
  return geometry ? AddDelegatedGeometry(object, geometry) : 0;
}
