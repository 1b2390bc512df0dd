// Hiding and showing: for a while while a sketch is edited, and which object is meant when the user hides what he
// selected.
#include <memory>

#include "PartDesk/display/QORMechGeomVisu.h"
#include "PartDesk/interfaces/QORI3DToolVisu.h"
#include "PartDesk/interfaces/QORIMmuShowManage.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/services/hierarchies.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/structure/QORMmSpecRelations.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/selection/QORIPiece.h"
#include "commands/selection/QORISelectShow.h"
#include "features/QORIGraphicProperties.h"
#include "knowledge/outside/QORISketch.h"

using Feature = QORISpecObject_var;

// --- For a while ---

class QORMechFeatShowManage : public qor::Answers<qor::Object, QORIMmuShowManage> {
  QOR_CLASS(QORMechFeatShowManage, QORBaseUnknown)
  int ForceShow(int showMode, int notify) override;
  int RestoreShow() override;
  int IsShownByFather() override;
  int IsChildShown(const QORBaseUnknown_var& child) override;

 private:
  enum State { Busy = -1, Idle, Forced };  // a request during another one is refused

  void Show(int showMode, bool notifies);

  int savedShow = 1, forcedShow = 1;
  int forceState = Idle;
};
QOR_REGISTER(QORMechFeatShowManage, DataExtension, "RidadudovaZavuzazUI", "MechanicalFeature")
QOR_ANSWERS(QORMechFeatShowManage, QORIMmuShowManage)

void QORMechFeatShowManage::Show(int showMode, bool notifies) {
  QORIGraphicProperties_var properties = GetImpl();
  if (!properties || properties->GetShowAttribut() == showMode) return;
  properties->SetShowAttribut(showMode);
  QORIMMNotifier_var notifier = notifies && (showMode == 0 || showMode == 1) ? GetImpl() : nullptr;
  int hidden = !showMode;
  if (notifier) notifier->NotifyShow(&hidden);
}

int QORMechFeatShowManage::ForceShow(int showMode, int notify) {
  if (forceState != Idle) return E_FAIL;
  forceState = Busy;
  if (QORIGraphicProperties_var properties = GetImpl()) savedShow = properties->GetShowAttribut();
  Show(showMode, notify);
  forcedShow = showMode;
  forceState = Forced;
  return S_OK;
}

// What people hid meanwhile stays hidden.
int QORMechFeatShowManage::RestoreShow() {
  if (forceState != Forced) return E_FAIL;
  forceState = Busy;
  QORIGraphicProperties_var properties = GetImpl();
  if (!properties || properties->GetShowAttribut() == forcedShow) Show(savedShow, true);
  forceState = Idle;
  return S_OK;
}

int QORMechFeatShowManage::IsShownByFather() {
  Feature father = QORISketch_var(GetImpl()) ? Feature(GetImpl())->GetFather() : nullptr;
  if (!father) return 1;
  if (!qor::FindDisplay(father, QORI3DGeoVisu::ClassId())) return 0;
  QORMechGeomVisu* display = QORMechGeomVisu::Of(father);
  return !display || display->IsUpdateWatched();
}

int QORMechFeatShowManage::IsChildShown(const QORBaseUnknown_var& child) {
  if (QORICst_var(child)) return 0;
  if (!QORIMechanicalTool_var(GetImpl()) || !QORISketch_var(child)) return 1;
  std::unique_ptr<QORListValQORBaseUnknown_var> shapes(
      QORMmSpecRelations(Feature(child))
          .GetPointingElements(QORIShapeFeatureBody::ClassId(), MmInputLinks | MmOutputLinks));
  if (shapes)
    for (const Feature shape : *shapes)
      if (shape->GetFather() == GetImpl()) return 0;
  return 1;
}

// --- What is meant by a selection ---

class QORSketchPiece : public qor::Answers<qor::Object, QORIPiece> {
  QOR_CLASS(QORSketchPiece, QORBaseUnknown)

  int StandsForWhole() override { return 1; }
};
QOR_REGISTER(QORSketchPiece, DataExtension, "RidadudovaZavuzazUI", "Geometrical2DWireFrame")
QOR_ANSWERS(QORSketchPiece, QORIPiece)

// The edge of a line or the vertex of a point is all that people see of it. Those of a solid stand for themselves.
class QORBRepPiece : public qor::Answers<qor::Object, QORIPiece> {
  QOR_CLASS(QORBRepPiece, QORBaseUnknown)

  int StandsForWhole() override {
    QORIBRepAccess_var selection = GetImpl();
    return !QORMuiGeometryOwner(selection->GetInitialFeature()).IsSolid();
  }
};
QOR_REGISTER(QORBRepPiece, DataExtension, "RidadudovaZavuzazUI", "QORBrpObject")
QOR_ANSWERS(QORBRepPiece, QORIPiece)

namespace {
class SelectShow : public qor::Answers<qor::Object, QORISelectShow> {
 public:
  GUID GetIdentifier() override { return QORISelectShow::ClassId(); }

  QORBaseUnknown_var GetSelectedObject(QORPathElement* path) override {
    QORBaseUnknown_var found = path ? Find(*path) : nullptr;
    visuTrace("GetSelectedObject: ", found ? found->GetImpl()->IsA() : "none");
    return found;
  }

 protected:
  virtual QORBaseUnknown_var Find(QORPathElement& path) = 0;
};
}  // namespace

class QORMechPartSelectShow : public SelectShow {
  QOR_CLASS(QORMechPartSelectShow, QORBaseUnknown)

 protected:
  // What lies below the part; the part itself is hidden as its product.
  QORBaseUnknown_var Find(QORPathElement& path) override {
    if (!path.FindElement(GetImpl())) return GetImpl();
    if (QORBaseUnknown* next = path.GetFollowingElement()) return next;
    QORISelectShow_var above = path.NextFatherElement();
    return above ? above->GetSelectedObject(&path) : QORBaseUnknown_var(GetImpl());
  }
};
QOR_REGISTER(QORMechPartSelectShow, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPartSelectShow, QORISelectShow)

class QORMechToolSelectShow : public SelectShow {
  QOR_CLASS(QORMechToolSelectShow, QORBaseUnknown)

 protected:
  QORBaseUnknown_var Find(QORPathElement& path) override;

 private:
  QORBaseUnknown_var FindInActivePart(const QORPathElement& path);
  QORBaseUnknown_var FindAbovePart(const QORPathElement& path);
};
QOR_REGISTER(QORMechToolSelectShow, DataExtension, "RidadudovaZavuzazUI", "MechanicalTool", "HSXTool")
QOR_ANSWERS(QORMechToolSelectShow, QORISelectShow)

QORBaseUnknown_var QORMechToolSelectShow::Find(QORPathElement& path) {
  if (!QORMMUIServices::Editor()) return GetImpl();
  QORIPrtPart_var part = QORMMUIServices(GetImpl()).Part();
  bool isPartActive = part && QORMMUIServices::UIActivePath().FindElement(part->GetImpl());
  return isPartActive ? FindInActivePart(path) : FindAbovePart(path);
}

// One that an operation takes in shows its solid in the body of that operation.
static QORISpecObject_var FindBodyInPicture(const QORISpecObject_var& body) {
  const QORISpecObject_var father = GetVisuFather(body);
  const QORI3DToolVisu_var display = body;
  const bool isElsewhere = QORIPrtBooleanOperation_var(father) && !(display && display->GetCurrentSolid());
  return isElsewhere ? FindBodyInPicture(GetVisuFather(father)) : body;
}

// All that belongs to the solid is hidden with its body, everything else by itself.
QORBaseUnknown_var QORMechToolSelectShow::FindInActivePart(const QORPathElement& path) {
  QORBaseUnknown_var meant = qor::MeantBy(path).GetLeafElement();
  bool isOfSolid = QORIBRepAccess_var(meant) || QORIMechanicalTool_var(meant) || QORMuiGeometryOwner(meant).IsSolid();
  return isOfSolid ? FindBodyInPicture(GetImpl()) : meant;
}

// From outside, a part is one thing: whoever holds it answers.
QORBaseUnknown_var QORMechToolSelectShow::FindAbovePart(const QORPathElement& path) {
  QORPathElement above(path);
  if (!above.FindElement(QORIPrtPart::ClassId()) && !above.FindElement(GetImpl())) return nullptr;
  QORBaseUnknown* last = above.GetCurrentElement();
  for (bool done = false; !done;) {
    above.InitToLeafElement();
    done = above.NextFatherElement() == last;
    above.RemoveElement();
  }
  above.InitToLeafElement();
  while (QORBaseUnknown* next = above.NextFatherElement())
    if (QORISelectShow_var answers = next) return answers->GetSelectedObject(&above);
  return nullptr;
}

// Told to developers only.
class QORMechPartSelect : public qor::Object {
  QOR_CLASS(QORMechPartSelect, QORBaseUnknown)

  QORMechPartSelect() { partSelectTrace("QORMechPartSelect::QORMechPartSelect"); }

  ~QORMechPartSelect() override { partSelectTrace("QORMechPartSelect::~QORMechPartSelect"); }
};
QOR_REGISTER(QORMechPartSelect, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
