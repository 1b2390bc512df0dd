#include "PartDesk/moving/MoveGroup.h"

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathTransformation.h"
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIModelEvents.h"
#include "features/notices/notices.h"
#include "geometry/QORBody.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIMove.h"
#include "scene/QOR3DRep.h"
#include "scene/QORI3DGeoVisu.h"
#include "system/environment.h"

bool AreBodiesMoved() { return QORGetEnvValue("MOVE_BODY"); }

QORPathElement_var PathInEditor(const QORBaseUnknown_var& element) {
  QORPathElement context = QORMMUIServices::UIActivePath(), *path = nullptr;
  QORMMUIPathAnalyse::FromElemToPath(element, &context, path);
  return path ? qor::Take(path) : nullptr;
}

MoveGroup& MoveGroup::Get() {
  static MoveGroup group;
  return group;
}

// The compass of another window still holds what was moved there, which stays.
void MoveGroup::Join(QORBaseUnknown* element) {
  const QORISpecObject_var part = QORMMUIServices(element).Part();
  for (int i = elements.Size(); i > 0; --i)
    if (!(QORMMUIServices(elements[i]).Part() == part)) elements.RemovePosition(i);
  elements.AppendOnce(element);
}

bool MoveGroup::TakeStep() {
  if (++taken < elements.Size()) return false;
  taken = 0;
  return true;
}

void MoveGroup::Clear() { *this = MoveGroup(); }

// ---- what belongs to it

static bool IsFixed(const QORBaseUnknown_var& element) {
  QORIBloc_var bloc = element;
  return bloc && bloc->IsFixed() == Fixed;
}

void MoveGroup::CollectFrom(const QORBaseUnknown_var& element) {
  if (::IsFixed(element)) fixed.Append(element);
  QORIExtBloc_var bloc = element;
  if (!bloc) return;
  constexpr int plain = 0, onReferencePlanes = 3;
  bloc->StoreMovableAncestries(element, QORGetEnvValue("SLIDE_ON_REFPLANE") ? onReferencePlanes : plain, 1, 0);
  displayed.Append(bloc->ListMovableAncestries());
  moved.Append(bloc->ListAncestriesToMove());
  QORBaseUnknown_var child;
  if (bloc->HasNoExternalLinks(child) != S_OK && child) externalChildren.Append(child);
  for (int plane = 1; plane <= 3; ++plane) {
    Objects lying;
    bloc->ListPlaneAncestries(plane, lying);
    sketches[plane - 1].Append(lying);
  }
  bloc->CleanMoveData();
}

// The axis of a sketch keeps its place on what the sketch lies on. When that moves, the axis has moved already.
static bool IsCarried(const QORBaseUnknown_var& element, const QORListValQORBaseUnknown_var& carriers) {
  QORISpecObject_var axis = element->GetImpl()->IsAKindOf("SketchSupport") ? element : nullptr;
  QORISketch_var sketch = axis ? axis->GetFather() : nullptr;
  if (!sketch || sketch->GetSupport() == QORBaseUnknown_var(sketch->GetAxis())) return false;
  QORIMove_var support = sketch->GetSupport();
  for (const QORBaseUnknown_var& movable : support ? support->GetMovable() : QORListValQORBaseUnknown_var())
    if (carriers.Locate(movable)) return true;
  return false;
}

void MoveGroup::Collect() {
  for (Objects* list : {&displayed, &moved, &fixed, &externalChildren, &sketches[0], &sketches[1], &sketches[2]})
    list->RemoveAll();
  for (const QORBaseUnknown_var& element : elements) CollectFrom(element);
  for (const QORBaseUnknown_var& element : moved)
    if (::IsFixed(element)) fixed.Append(element);
  for (Objects* list : {&displayed, &moved, &fixed, &externalChildren, &sketches[0], &sketches[1], &sketches[2]})
    list->RemoveDuplicates();
  for (int i = moved.Size(); i > 0; --i)
    if (IsCarried(moved[i], displayed)) moved.RemovePosition(i);
}

MoveGroup::Objects MoveGroup::SketchesLeftBy(const QORMathTransformation& motion) const {
  QORMathPoint origin = motion * QORMathPoint(0, 0, 0);
  const double heights[] = {origin.GetZ(), origin.GetX(), origin.GetY()};
  const QORMathVector normals[] = {{0, 0, 1}, {1, 0, 0}, {0, 1, 0}};
  Objects left;
  for (int plane = 0; plane < 3; ++plane) {
    bool isKept = heights[plane] == 0 && normals[plane].GetAngleTo(motion * normals[plane]) == 0;
    if (!isKept) left.Append(sketches[plane]);
  }
  return left;
}

// ---- its picture

// Sketches go without one, and a shape shows the solid that it makes.
static QORRep* RepresentationOf(const QORBaseUnknown_var& element) {
  QORISpecObject_var feature = element;
  if (!feature || feature->IsSubTypeOf("Sketch") || feature->IsSubTypeOf("SketchSupport")) return nullptr;
  QORI3DGeoVisu_var display = element;
  QORIShapeFeatureBody_var shape = feature->IsSubTypeOf("MechanicalFormFeature") ? element : nullptr;
  if (shape) {
    QORListValQORBaseUnknown_var* results = feature->GetImplementationValue(QORBody::ClassName());
    if (results && results->Size()) display = (*results)[1];
    delete results;
  }
  return display ? display->GiveRep() : nullptr;
}

void MoveGroup::Display() {
  if (bag) return;
  Objects shown = displayed;
  shown.Append(elements);
  shown.RemoveDuplicates();
  for (const QORBaseUnknown_var& element : shown) {
    auto* rep = dynamic_cast<QOR3DRep*>(RepresentationOf(element));
    if (!rep) continue;
    if (!bag) bag = qor::Take(new BagForMove3D);
    bag->Add(rep);
  }
  if (!bag) return;
  for (const QORBaseUnknown_var& element : elements) {
    QORCreate notice(bag, QORMMUIServices(element).Part());
    if (QORIModelEvents_var events = element) events->Dispatch(notice);
  }
}

void MoveGroup::Move(const QORMathTransformation& motion) {
  for (const QORBaseUnknown_var& element : moved)
    if (QORIMove_var movable = element) movable->Move(motion);
}
