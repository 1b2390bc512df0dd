#include "neighbours/testing/Workpiece.h"

#include <cmath>

#include "NumKit/QORMathBox.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIAlias.h"
#include "geometry/QORPlane.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORReportSelect.h"
#include "neighbours/sketch/settling/Relation.h"

using Feature = QORISpecObject_var;

Feature Workpiece::Rectangle(double x1, double y1, double x2, double y2) {
  return DrawRectangle(NewSketch(), x1, y1, x2, y2);
}

Feature Workpiece::DrawRectangle(const Feature& sketch, double x1, double y1, double x2, double y2) {
  QORI2DWFFactory_var draw = sketch;
  QORMathPoint2D corners[] = {{x1, y1}, {x2, y1}, {x2, y2}, {x1, y2}};
  for (int i = 0; i < 4; ++i) draw->CreateLine(corners[i], corners[(i + 1) % 4]);
  return sketch;
}

Feature Workpiece::Circle(double x, double y, double radius) {
  Feature sketch = NewSketch();
  QORI2DWFFactory_var(sketch)->CreateCircle({x, y}, radius);
  return sketch;
}

Feature Workpiece::Shape(const char* startUp, const Feature& sketch, double first, double second) {
  Feature shape = neighbours::MakeSwept(startUp, sketch);
  neighbours::SetParameter(shape, "FirstLength", first);
  neighbours::SetParameter(shape, "SecondLength", second);
  return shape;
}

Feature Workpiece::DressUp(const char* startUp, const Feature& on, const std::string& edge, double size) {
  Feature selected = QORIMfBRepFactory_var(model.container)->CreateRedgeFromLabel(edge.c_str(), on, model.container),
          shape = neighbours::MakeDressUp(part, startUp, {selected});
  neighbours::SetParameter(shape, startUp == std::string("Fillet") ? "Radius" : "Length", size);
  return shape;
}

static Feature FindElement(const PartModel& model, const std::string& name) {
  size_t colon = name.find(':');
  Feature named;
  for (const QORIAlias_var feature : model.container->ListMembers(QORIAlias::ClassName()))
    if (feature->GetAlias() == name.substr(0, colon).c_str()) named = feature;
  if (colon == name.npos) return named;
  return QORIMfBRepFactory_var(model.container)
      ->CreateFsurOnKeyword(named, name.substr(colon + 1).c_str(), model.container);
}

Feature Workpiece::Constrain(const std::string& type, const std::string& first, const std::string& second,
                             std::optional<double> value) {
  Feature element1 = FindElement(model, first), element2 = second.empty() ? nullptr : FindElement(model, second);
  QORUnicodeString name("CstType_" + type);
  if (QORI2DWFGeometry_var drawn = element1)
    return QORI2DWFFactory_var(drawn->GetSketch())
        ->CreateConstraint(element1, element2, nullptr, neighbours::FindRelation(name)->type, 0, 1);
  Feature made =
      QORICstFactory_var(model.container)
          ->CreateUserConstraint(FindStartUp("QORICstData", name, name, model.container), element1, element2,
                                 value.value_or(0), value ? QORCstVal_Mode_Constrained : QORCstVal_Mode_Measured);
  if (made && !value) made->Update(nullptr);  // the part itself is up to date
  return made;
}

std::string Workpiece::Update() {
  std::string error = TextOfError<QORMfErrUpdate>([&] { part->Update(nullptr); });
  std::map<int, std::string> built;
  for (const Feature feature : model.container->ListMembers("QORISpecObject")) {
    if (!feature->IsSubTypeOf("MechanicalShapeFeature") && !feature->IsSubTypeOf("Sketch")) continue;
    int& known = stamps[feature->GetName().ToUtf8()];
    if (known != feature->GetUpdateStamp()) built[feature->GetUpdateStamp()] = feature->GetName().ToUtf8();
    known = feature->GetUpdateStamp();
  }
  std::string text;
  for (auto& [stamp, name] : built) text += (text.empty() ? "" : " ") + name;
  return error == "no error" ? text : text + " ! " + error;
}

std::string Workpiece::ErrorOn(const Feature& feature) const {
  QORIUpdateError_var errors = feature;
  for (auto* error : {errors->GetUpdateError(), errors->GetFormUpdateError()})
    if (error) return error->GetDiagnostic().ToUtf8();
  return "";
}

std::string Workpiece::FaceOf(const Feature& shape, int number, const Feature& element) {
  std::string label = "F(" + std::to_string(QORMfGetDiezele(shape)) + "," + std::to_string(number);
  if (!element) return label + ")";
  Feature sketch = QORI2DWFGeometry_var(element)->GetSketch();
  return label + ",F(" + std::to_string(QORMfGetDiezele(sketch)) + "," +
         QORI2DGeomReport_var(element)->GetReportName().Characters() + "))";
}

// Empty, or why there is no such cell.
static std::string FindExtent(const PartModel& model, const std::string& label, const Feature& shape, double (&low)[3],
                              double (&high)[3]) {
  QORString text(label);
  std::unique_ptr<QORReportSelect> selector(QORReportSelect::GetSelect(&text));
  QORBody_var result;
  QORIShapeInOutAccess_var(shape)->GetBodyOUT(result);
  QORBrpGraph* graph = model.Graph();
  std::unique_ptr<QORListValQORBaseUnknown_var> cells;
  if (QORError* error =
          qor::Guard([&] { cells.reset(selector->GetBrep(graph->FindScopeAssociatedTo(result), graph)); })) {
    std::string name = error->IsA();
    Flush(error);
    return name;
  }
  if (cells->Size() != 1) return std::to_string(cells->Size()) + " cells";
  QORGeometry_var((*cells)[1])->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
  return "";
}

std::string Workpiece::Where(const std::string& label, const Feature& shape) const {
  double low[3], high[3];
  std::string where = FindExtent(model, label, shape, low, high);
  if (!where.empty()) return where;
  for (double value : {low[0], low[1], low[2], high[0], high[1], high[2]})
    where += (where.empty() ? "" : " ") + std::to_string(std::lround(value));
  return where;
}

QORMathPoint Workpiece::MiddleOf(const std::string& label, const Feature& shape) const {
  double low[3], high[3];
  EXPECT_EQ(FindExtent(model, label, shape, low, high), "");
  return {(low[0] + high[0]) / 2, (low[1] + high[1]) / 2, (low[2] + high[2]) / 2};
}
