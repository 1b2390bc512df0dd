#include "PartKernel/brep/QORMfDelegServices.h"

#include <memory>

#include "PartKernel/dumps/QORMfBRepDump.h"
#include "geometry/QORBody.h"

namespace {
struct Captions {
  const char *done, *refused;
};

constexpr Captions adding{">>> Add Delegation OK <<< ", "*** WARNING *** Add Delegation KO *** "},
    removing{">>> Remove Delegation OK <<< ", "*** WARNING *** Remove Delegation KO *** "};

int Traced(int refused, const Captions& captions, QORBaseUnknown* object, const QORBaseUnknown_var& geometry) {
  if (QORMfBRepDump::Debug(MFDebug_Delegation))
    QORMfBRepDump::DumpDeleg(refused ? captions.refused : captions.done, object, geometry);
  return refused;
}

int Remove(QORBaseUnknown* object, const QORBaseUnknown_var& geometry) {
  return Traced(object->RemoveDelegatedInterface(geometry, 0), removing, object, geometry);
}
}  // namespace

int QORMfDelegServices::AddDelegatedGeometry(QORBaseUnknown* object, const QORGeometry_var& geometry) {
  return QORBody_var(geometry) ? 0 : Traced(object->AddDelegatedInterface(geometry), adding, object, geometry);
}

// Also finds what undo or an update took out of its container: it may come back, and must not answer then.
static QORGeometry* GeometryBehind(QORBaseUnknown* object) { return QORGeometry_var(object); }

int QORMfDelegServices::RemoveDelegatedGeometry(QORBaseUnknown* object, const QORGeometry_var& geometry) {
  if (geometry) return GeometryBehind(object) ? Remove(object, geometry) : 0;
  for (QORDelegatedInterface* node = object->ListDelegatedInterface(); node;) {
    std::unique_ptr<QORDelegatedInterface> current(node);
    node = node->next;
    if (GeometryBehind(current->object)) Remove(object, current->object);
  }
  return 0;
}

int QORMfDelegServices::RestoreDelegatedInterfaces(QORBaseUnknown* object, const QORGeometry_var& geometry) {
  if (geometry && QORGeometry_var(object) == geometry) return 0;
  RemoveDelegatedGeometry(object, nullptr);
  return geometry ? AddDelegatedGeometry(object, geometry) : 0;
}
