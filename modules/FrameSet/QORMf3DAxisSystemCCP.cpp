// Copy and paste of axis systems. They lie in the part itself. One that is pasted onto an element takes it as its
// origin, or else along its first axis; a copy of the current one is current.
#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "FrameSet/trace.h"
#include "NumKit/QORMathAxis.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/clipboard/QORMf3DGeometricalElementCCP.h"
#include "PartKernel/import/factory/paths.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "features/LifeCycleObject.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/notices/local_axis_system.h"

class QORMf3DAxisSystemCCP : public QORMf3DGeometricalElementCCP {
  QOR_CLASS(QORMf3DAxisSystemCCP, QORMf3DGeometricalElementCCP)
  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override;
};
QOR_REGISTER(QORMf3DAxisSystemCCP, DataExtension, "RidadudovaZavuzaz", "AxisSystem")
QOR_ANSWERS(QORMf3DAxisSystemCCP, QORICutAndPastable)

static bool StandOn(const QORIMf3DAxisSystem_var& system, const QORISpecObject_var& element) {
  if (system->SetOriginPoint(element) >= 0) {
    system->SetOriginType(QORAxisSystemElementPoint);
    return true;
  }
  if (system->SetAxisDirection(1, element) < 0) return false;
  system->SetAxisType(1, QORAxisSystemElementDirection);
  for (int axis : {2, 3}) {  // their coordinates suited the former direction: they are computed now
    QORBaseUnknown_var other;
    system->GetAxisDirection(axis, other);
    if (!other) system->SetAxisType(axis, QORAxisSystemElementDirection);
  }
  return true;
}

// A picked edge or vertex becomes a feature first, which goes again when it does not suit.
static void StandOnPointed(const QORIMf3DAxisSystem_var& system, const QORPathElement* path) {
  QORIFeaturize_var picked = FindOn<QORIBRepAccess>(path);
  QORISpecObject_var element = picked ? picked->FeaturizeR() : FindOn<QORISpecObject>(path);
  axisSystemTrace("Pasted onto ", element);
  if (element && !StandOn(system, element) && picked) LifeCycleObject_var(element)->remove(0);
}

static bool IsElsewhere(const QORISpecObject_var& element, const QORBaseUnknown_var& container) {
  QORIMfBRep_var picked = element;
  QORISpecObject_var source = picked ? picked->GetSupport() : element;
  return source && !(source->GetFeatContainer() == container);
}

// In another part it stays where it was, and no longer follows what it stood on.
static void LeaveElements(const QORIMf3DAxisSystem_var& system, const QORBaseUnknown_var& container) {
  QORBaseUnknown_var element;
  system->GetOriginPoint(element);
  if (IsElsewhere(element, container)) system->SetOriginType(QORAxisSystemCoordinatesPoint);
  for (int axis = 1; axis <= 3; ++axis) {
    element = nullptr;
    system->GetAxisDirection(axis, element);
    if (IsElsewhere(element, container)) system->SetAxisType(axis, QORAxisSystemCoordinatesDirection);
  }
}

static void BecomeCurrent(const QORIMf3DAxisSystem_var& system, const QORIMf3DAxisSystemManager_var& manager) {
  bool isCurrent = false;
  system->IsCurrent(isCurrent);
  if (!isCurrent || !manager) return;
  manager->SetCurrentAxisSystem(system);
  QORMathAxis axis;
  system->GetMathAxis(axis);
  qor::SetLocalAxisSystem(axis);
}

int QORMf3DAxisSystemCCP::Update(QORBaseUnknown_Associations& associations, QORFormat* format,
                                 QORListValQORBaseUnknown_var* targets) {
  int result = ObjectCCP_SPEC::Update(associations, format, targets);
  QORISpecObject_var system = GetImpl();
  QORIPrtContainer_var container = system->GetFeatContainer();
  if (QORSpecIsClipSource(container) || !container) return result;
  LeaveElements(system, container);
  if (targets && targets->Size()) StandOnPointed(system, dynamic_cast<QORPathElement*>((*targets)[1]->GetImpl()));
  BecomeCurrent(system, container);
  QORIDescendants_var part = container->GetPart();
  if (part && !system->GetFather()) part->AppendChild(system);
  return result;
}
