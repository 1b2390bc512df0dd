#include <memory>

#include "PartDesk/display/BodyMembers.h"
#include "PartDesk/display/QORMechFeatNotifier.h"
#include "PartDesk/display/QORMechGeomVisu.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/change_notices.h"
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/structure/QORMmSpecRelations.h"
#include "features/QORIModelEvents.h"
#include "features/QORIRedrawEvent.h"
#include "knowledge/outside/QORISketch.h"
#include "tree/QORNavigController.h"
#include "tree/QORNavigInstance.h"

QOR_REGISTER(QORMechFeatNotifier, CodeExtension, "RidadudovaZavuzazUI", "MechanicalFeature")
QOR_ANSWERS(QORMechFeatNotifier, QORIMMNotifier)

using Feature = QORISpecObject_var;

static int RedrawNodes(const QORBaseUnknown_var& object) {
  QORIRedrawEvent_var trees = object;
  if (!trees) return E_NOINTERFACE;
  trees->Redraw();
  return S_OK;
}

static int Tell(QORBaseUnknown* object, QORNotification&& notice) {
  QORIModelEvents_var events(object);
  return events ? events->Dispatch(notice) : E_NOINTERFACE;
}

static QORModify Changed(QORBaseUnknown* object) { return {object, QORModify::ClassId()}; }

// --- Features ---

static int TellModification(QORBaseUnknown* feature) {
  if (QORIMfBRep_var(feature)) return S_OK;
  if (QORICst_var(feature)) {
    Feature part = QORMMUIServices(feature).Part();
    int result = Tell(part ? part->GetImpl() : feature, Changed(feature));  // parts spare the display repeated ones
    return part ? S_OK : result;
  }
  if (QORI3DGeometricalElement_var(feature)) Tell(feature, QORMuiModifyGeom(feature));
  return S_OK;
}

int QORMechFeatNotifier::SendEvent(int* kind) {
  switch (*kind) {
    case NodeEvent::Modified:
      return TellModification(GetImpl());
    case NodeEvent::Redraw:
      return RedrawNodes(GetImpl());
    case NodeEvent::ModifyNow:
      return Tell(GetImpl(), QORMuiModifyNow(GetImpl()));
  }
  return S_OK;
}

// It still stands in its place. A tree that is asked reads at once what is to be redrawn, so all are asked before.
int QORMechFeatNotifier::NotifyDelete() {
  QORListValQORBaseUnknown_var above;
  for (QORNavigController* controller : QORNavigController::ControllerList())
    for (const QORBaseUnknown_var& node : controller->GetAssociatedElements(GetImpl())) {
      auto* instance = dynamic_cast<QORNavigInstance*>(node->GetImpl());
      if (instance && instance->GetFather()) above.Append(instance->GetFather()->GetReference());
    }
  for (const QORBaseUnknown_var& object : above) RedrawNodes(object);
  if (QORIPrtBooleanOperation_var(GetImpl())) RedrawNodes(QORMMUIServices(GetImpl()).Part());
  return Tell(GetImpl(), QORDelete(GetImpl()));
}

int QORMechFeatNotifier::NotifyActivity(int*) {
  RedrawNodes(GetImpl());
  return Tell(GetImpl(), Changed(GetImpl()));
}

int QORMechFeatNotifier::NotifyShow(int* hidden) {
  RedrawNodes(GetImpl());
  return Tell(GetImpl(), QORModifyShowAttribut(GetImpl(), !(hidden && *hidden)));
}

int QORMechFeatNotifier::NotifyVisu(int* shown) {
  Feature father = QORIMechanicalTool_var(GetImpl()) ? Feature(GetImpl())->GetFather() : nullptr;
  if (!father) return S_OK;
  if (!*shown) return Tell(GetImpl(), QORMuiRemove(father, GetImpl()));
  Tell(GetImpl(), QORMuiAppend(father, GetImpl()));
  return Tell(GetImpl(), QORMuiModifySolid(GetImpl()));
}

int QORMechFeatNotifier::NotifyUpdateError(int*) {
  RedrawNodes(GetImpl());
  if (QORMuiGeometryOwner(GetImpl()).IsSolid()) Tell(GetImpl(), Changed(GetImpl()));
  return S_OK;
}

// --- The current feature ---

static Feature BodyOrSetOf(const Feature& place) {
  return QORIBasicTool_var(place) ? place : Feature(QORMMUIServices(place).VisuFather(QORIBasicTool::ClassId()));
}

// The solid of a body ends at the current feature.
static QORListValQORISpecObject_var ListBodiesBetween(const Feature& before, const Feature& after) {
  QORListValQORISpecObject_var bodies;
  auto add = [&](const Feature& body) {
    if (body) bodies.Append(body);
  };
  Feature first = BodyOrSetOf(before), second = BodyOrSetOf(after);
  if (first && first == second) {
    add(QORIMechanicalTool_var(first) ? first : nullptr);
  } else {
    for (const Feature& place : {before, after}) add(FindOutermostBody(place));
  }
  for (const Feature& place : {before, after}) {
    if (!QORISketch_var(place)) continue;
    std::unique_ptr<QORListValQORBaseUnknown_var> shapes(
        QORMmSpecRelations(place).GetPointingElements(QORIShapeFeatureBody::ClassId(), MmInputLinks));
    if (!shapes) continue;
    for (const QORBaseUnknown_var& shape : *shapes) add(QORMMUIServices(shape).Father(QORIMechanicalTool::ClassId()));
  }
  bodies.RemoveDuplicates();
  return bodies;
}

int QORMechFeatNotifier::NotifyChange(QORBaseUnknown* before, QORBaseUnknown* after) {
  for (QORBaseUnknown* place : {before, after}) RedrawNodes(place);
  for (const Feature& body : ListBodiesBetween(before, after)) Tell(body, QORMuiModifySolid(body));
  GetDefaultCallbackManager(GetImpl())->DispatchCallbacks(QORMuiNotifierCommandAvailabilityEvt::ClassName());
  return S_OK;
}

// --- Solids, and what holds features ---

class QORMechShapeNotifier : public QORMechFeatNotifier {
  QOR_CLASS(QORMechShapeNotifier, QORMechFeatNotifier)
};
QOR_REGISTER(QORMechShapeNotifier, CodeExtension, "RidadudovaZavuzazUI", "Solid")

class QORMechToolNotifier : public QORMechFeatNotifier {
  QOR_CLASS(QORMechToolNotifier, QORMechFeatNotifier)

  int SendEvent(int* kind) override {
    if (*kind == NodeEvent::ChildrenReordered) RedrawNodes(GetImpl());
    return S_OK;
  }

  int NotifyNewFather(QORBaseUnknown* child) override {
    RedrawNodes(GetImpl());
    if (QORMuiGeometryOwner(child).IsSolid())
      Tell(GetImpl(), QORMuiModifySolid(GetImpl()));
    else
      Tell(GetImpl(), QORMuiAppend(GetImpl(), child));
    if (QORMechGeomVisu* display = QORMechGeomVisu::Of(child)) display->TakeVisuFather();
    return S_OK;
  }

  int NotifyOldFather(QORBaseUnknown* child) override {
    RedrawNodes(GetImpl());
    if (QORMuiGeometryOwner(child).IsSolid()) return Tell(GetImpl(), QORMuiModifySolid(GetImpl()));
    return Tell(GetImpl(), QORMuiRemove(GetImpl(), child));
  }
};
QOR_REGISTER(QORMechToolNotifier, CodeExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool", "MechanicalPart")
QOR_ANSWERS(QORMechToolNotifier, QORIMMNotifier)

// The body or set of a constraint lists its constraints.
class QORCstNotifier : public QORMechFeatNotifier {
  QOR_CLASS(QORCstNotifier, QORMechFeatNotifier)

  int NotifyDelete() override {
    const int result = QORMechFeatNotifier::NotifyDelete();
    if (QORIBasicTool_var father = Feature(GetImpl())->GetFather()) RedrawNodes(father);
    return result;
  }
};
QOR_REGISTER(QORCstNotifier, CodeExtension, "RidadudovaZavuzazUI", "ConstraintPRT")
QOR_ANSWERS(QORCstNotifier, QORIMMNotifier)
