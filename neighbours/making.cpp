#include "neighbours/making.h"

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIDescendants.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/build_step.h"
#include "neighbours/catalog.h"
#include "neighbours/sketch/position.h"

// A shape has its place in the body before it adopts selections: these are looked up in what comes into it, whatever
// that is going to be.
namespace neighbours {
static QORISpecObject_var MakeShape(const char* startUp, const QORISpecObject_var& beside) {
  return Make(startUp, beside->GetFeatContainer());
}

static void PutLast(const QORISpecObject_var& shape) {
  QORIPrtProceduralView_var(shape)->InsertInProceduralView(nullptr);
}

QORISpecObject_var ToolAtWork(const QORISpecObject_var& part) {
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
  QORISpecObject_var sketch = MakeShape("Sketch", part);
  tool->AppendChild(sketch);
  SupportAxis(AxisOf(sketch), support, picked);
  if (QORISpecObject_var cell = QORIMfBRep_var(support); cell && !cell->GetFather())
    QORIMechanicalFeature_var(cell)->ChangeMechanicalFather(sketch);
  return sketch;
}

QORISpecObject_var MakeSwept(const char* startUp, const QORISpecObject_var& sketch) {
  QORISpecObject_var shape = MakeShape(startUp, sketch);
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
  QORISpecObject_var shape = MakeShape(startUp, part);
  PutLast(shape);
  for (const QORISpecObject_var& edge : edges) {
    shape->GetAttribute("Edges")->SetSpecObject(edge);
    QORIMechanicalFeature_var(edge)->ChangeMechanicalFather(shape);
  }
  return shape;
}

QORISpecObject_var MakeCombination(const QORISpecObject_var& body, const char* operation) {
  QORISpecObject_var shape = MakeShape("BooleanOperation", body);
  shape->GetAttribute("SecondOperand")->Refer(body->GetAttribute("ResultOUT"));
  shape->GetAttribute("Operation")->SetString(operation);
  PutLast(shape);
  QORIMechanicalVisu_var(body)->SetVisuOnOff(0);  // it shows below the operation now, no longer in the part
  return shape;
}
}  // namespace neighbours
