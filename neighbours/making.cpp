#include "neighbours/making.h"

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIDescendants.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/build_step.h"
#include "neighbours/catalog.h"
#include "neighbours/sketch/place/position.h"

// A shape has its place in the body before it adopts selections: these are looked up in what comes into it, whatever
// that is going to be.
namespace neighbours {
// Programs may forget an object, or keep one that is gone.
static void Need(const QORBaseUnknown_var& object, const char* name) {
  if (!object || object->IsNull())
    Refuse(QORUnicodeString("There is no ") + name + ": it was not given, or it is gone.");
}

// Of a kind that has the attribute.
static QORISpecObject_var MakeShape(const char* startUp, const char* attribute, const QORISpecObject_var& beside) {
  QORIContainer_var container = beside->GetFeatContainer();
  QORISpecObject_var start = FindStartUp(startUp, container);
  if (start && !start->GetAttribute(attribute))
    Refuse(QORUnicodeString("A \"") + startUp + "\" is not made like this.");
  return Make(startUp, container);
}

static void PutLast(const QORISpecObject_var& shape) {
  QORIPrtProceduralView_var(shape)->InsertInProceduralView(nullptr);
}

QORISpecObject_var ToolAtWork(const QORISpecObject_var& part) {
  Need(QORIPrtPart_var(part), "part");
  for (QORISpecObject_var at = QORIPrtPart_var(part)->GetCurrentFeature(); at; at = at->GetFather())
    if (QORIBasicTool_var(at)) return at;
  QORISpecObject_var main = QORIPrtPart_var(part)->GetMainTool();
  if (!main) Refuse("The part has no body to work in. Insert one first.");
  return main;
}

QORISketch_var MakeSketch(const QORISpecObject_var& part, const QORBaseUnknown_var& support,
                          const QORBaseUnknown_var& picked) {
  if (support && !PlaneOf(support)) Refuse("A sketch needs a plane.");
  QORIDescendants_var tool = ToolAtWork(part);
  QORISpecObject_var sketch = Make("Sketch", part->GetFeatContainer());
  tool->AppendChild(sketch);
  SupportAxis(AxisOf(sketch), support, picked);
  if (QORISpecObject_var cell = QORIMfBRep_var(support); cell && !cell->GetFather())
    QORIMechanicalFeature_var(cell)->ChangeMechanicalFather(sketch);
  return sketch;
}

QORISpecObject_var MakeAxis(const QORISpecObject_var& sketch, const QORMathPoint2D& from, const QORMathPoint2D& to) {
  Need(QORI2DWFFactory_var(sketch), "sketch");
  QORISpecObject_var axis = QORI2DWFFactory_var(sketch)->CreateLine(from, to);
  axis->GetAttribute("ElementType")->SetInteger(EltType_AXIS);
  axis->GetAttribute("Construction")->SetInteger(1);
  return axis;
}

QORISpecObject_var MakeSwept(const char* startUp, const QORISpecObject_var& sketch) {
  Need(sketch, "sketch");
  QORISpecObject_var shape = MakeShape(startUp, "Profile", sketch);
  shape->GetAttribute("Profile")->SetSpecObject(sketch);
  PutLast(shape);
  if (QORIShapeFeatureBody_var(sketch->GetFather())) return shape;
  QORIMechanicalFeature_var(sketch)->ChangeMechanicalFather(shape);
  QORListValQORISpecObject_var selections;  // such as the face that it is drawn on
  QORIDescendants_var(sketch)->GetAllChildren(QORIMfBRep::ClassName(), selections);
  for (const QORIMfBRep_var selection : selections) selection->RetargetSupport();
  return shape;
}

QORISpecObject_var MakeDressUp(const QORISpecObject_var& part, const char* startUp,
                               const QORListValQORISpecObject_var& edges) {
  Need(QORIPrtPart_var(part), "part");
  for (const QORISpecObject_var& edge : edges) Need(edge, "edge");
  QORISpecObject_var shape = MakeShape(startUp, "Edges", part);
  PutLast(shape);
  for (const QORISpecObject_var& edge : edges) {
    QORMfTakeUndivided(edge);
    shape->GetAttribute("Edges")->SetSpecObject(edge);
    QORIMechanicalFeature_var(edge)->ChangeMechanicalFather(shape);
  }
  return shape;
}

static void RequireOutside(const QORISpecObject_var& body, const QORISpecObject_var& place) {
  if (qor::IsWithin(place, body)) Refuse("A body cannot take itself in.");
}

QORISpecObject_var MakeCombination(const QORISpecObject_var& body, const char* operation) {
  Need(body, "body");
  RequireOutside(body, QORIPrtPart_var(qor::PartOf(body))->GetCurrentFeature());
  QORISpecObject_var shape = Make("BooleanOperation", body->GetFeatContainer());
  shape->GetAttribute("Operation")->SetString(operation);
  PutLast(shape);
  TakeIn(shape, body);
  return shape;
}

void TakeIn(const QORISpecObject_var& operation, const QORISpecObject_var& body) {
  RequireOutside(body, operation);
  QORIMechanicalVisu_var freed = QORIPrtBooleanOperation_var(operation)->GetSecondOperand();
  if (freed) freed->SetVisuOnOff(1);
  operation->GetAttribute("SecondOperand")->Refer(body->GetAttribute("ResultOUT"));
  QORIMechanicalVisu_var(body)->SetVisuOnOff(0);  // it shows below the operation now, no longer in the part
}
}  // namespace neighbours
