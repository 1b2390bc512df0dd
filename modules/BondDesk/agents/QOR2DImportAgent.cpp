#include "BondDesk/agents/QOR2DImportAgent.h"

#include "NumKit/QORMathPlane.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "commands/history/turn.h"
#include "features/LifeCycleObject.h"
#include "geometry/QORBody.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/sketch_plane.h"
#include "neighbours/sketch/feature/QORSktEditorToolbox.h"
#include "products/services.h"
#include "system/errors.h"

QOR_REGISTER(QOR2DImportAgent, Implementation, "RidadudovaZavuzazUI")

QOR2DImportAgent::QOR2DImportAgent(const QORISketch_var& given, const QORString& name, const char* elementType,
                                   unsigned long long behavior, unsigned long featurizationMode,
                                   const QORBaseUnknown_var& referenceObject)
    : QORFeatureImportAgent(name, elementType, behavior, featurizationMode, referenceObject, 0), sketch(given) {
  if (!sketch) {
    QORBaseUnknown_var active;
    QORSktEditorToolbox::GetUIActiveObject(QORISketch::ClassId(), active);
    sketch = active;
  }
  drawing = sketch;
  analysis = sketch;
}

bool QOR2DImportAgent::IsInSketch(const QORBaseUnknown_var& element) const {
  QORI2DWFGeometry_var drawn = element;
  return drawn && drawn->GetSketch() == sketch;
}

// The flat face beside an edge, where it lies square to the sketch: seen in that, both are one line.
QORPathElement_var QOR2DImportAgent::FindFaceSeenAsLine(const QORPathElement& path) const {
  QORIREdge_var edge = QORBaseUnknown_var(path.GetLeafElement());
  if (!edge || !sketch) return nullptr;
  QORMathVector across = QORMMUIServices::UIActivePlace() * qor::PlaneOf(sketch).GetNormal();
  for (const QORBaseUnknown_var& face : edge->ResolveAccessesOfDimension(2)) {
    QORPlane_var plane = face;
    if (!plane) continue;
    QORMathVector normal = ComputeTransfo(path) * plane->GetMathPlane().GetNormal();
    if (std::abs(normal * across) > QOREpsg) continue;
    auto* graphic = dynamic_cast<const QORGraphicPathElement*>(&path);
    QORPathElement_var beside = qor::Take(graphic ? new QORGraphicPathElement(*graphic) : new QORPathElement(path));
    beside->InitToLeafElement();
    beside->NextFatherElement();
    beside->RemoveElement();
    beside->AddChildElement(face);
    return beside;
  }
  return nullptr;
}

// The end of a shaft that is seen from the side is a line to people, though its edge is round.
QORPathElement* QOR2DImportAgent::CheckPath(QORPathElement* path, int position) {
  QORPathElement* taken = QORFeatureImportAgent::CheckPath(path, position);
  if (taken || !path || errorCode != No2DConversion) return taken;
  QORPathElement_var face = FindFaceSeenAsLine(*path);
  return face ? Return(Receive(QORFeatureImportAgent::CheckPath(face, position), face), path) : nullptr;
}

// Geometry of another part is looked at as it would lie in this one.
QORPathElement* QOR2DImportAgent::ExtraCheckPath(QORPathElement* path, int position) {
  unsigned char reroutedNow = 0;
  QORBaseUnknown_var element = GiveSelectedElement(path, position, 1, reroutedNow);
  if (!inContext && IsInSketch(element)) return suitable(element) ? path : nullptr;
  if (!IsInSketch(element)) inContext |= OutsideSketch;

  QORBody_var placed;
  if ((inContext & 1) && importFactory)
    Flush(qor::Guard([&] { placed = importFactory->CreateTemporaryBody(path, activePath); }));
  if (placed) element = placed;
  bool follows = analysis && drawing && analysis->GetImportResult(element) == QORI2DConstraintAnalysis::Follows &&
                 suitable(element);
  if (LifeCycleObject_var temporary = placed) temporary->remove(0);
  if (follows) return path;
  errorCode = No2DConversion;
  return nullptr;
}

QORPathElement* QOR2DImportAgent::ExtraProcessPath(QORPathElement* path, int, const QORBaseUnknown_var& element) {
  if (IsInSketch(element)) return path;
  inContext |= OutsideSketch;
  QORBaseUnknown_var drawn;
  QORError* refusal = drawing ? qor::Guard([&] { drawn = drawing->ImportGeometry(element); }) : nullptr;
  if (refusal) qor::TellUser(refusal->GetNLSMessage());  // the click may serve something else then
  Flush(refusal);
  if (drawn) return Return(PathSubstitution(path, drawn), path);
  errorCode = No2DConversion;
  return nullptr;
}

// What was picked lights up, such as a face: what is made of it in the sketch has no picture.
void QOR2DImportAgent::ShowInHSO() {
  std::swap(value.paths, value.picked);
  PutIntoHSO();
  std::swap(value.paths, value.picked);
}

bool QOR2DImportAgent::SelectionPointOnSketch(double (&uv)[2]) { return SelectionPointOnSketch(GetValue(), uv); }

bool QOR2DImportAgent::SelectionPointOnSketch(QORPathElement* path, double (&uv)[2]) {
  uv[0] = uv[1] = 0;
  auto* graphic = dynamic_cast<QORGraphicPathElement*>(path);
  QORGraphicElementIntersection_var picked =
      graphic ? qor::Take(graphic->Search(QORGraphicElementIntersection::ClassId())) : nullptr;
  if (!picked || !sketch) return false;
  QORMathPoint point = QORMMUIServices::UIActivePlace().Inverse() * picked->GetIntersection();
  qor::PlaneOf(sketch).Project(point, uv[0], uv[1]);
  return true;
}

// ---- for libraries that cannot link this one

extern "C" QORPathElementAgent* NewQOR2DImportAgent(const QORISketch_var& sketch, const char* name) {
  return new QOR2DImportAgent(sketch, name, nullptr, 0, MfNoFeaturization, nullptr);
}
