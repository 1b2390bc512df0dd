// What scenarios read of solids and constraints.
#include <cstring>

#include "NumKit/QORMathBox.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalPartProperties.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "features/journal/Journal.h"
#include "geometry/QORMassProperties3D.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/QORIParmTolerance.h"
#include "neighbours/commands/find_parameter.h"
#include "neighbours/commands/part_at_work.h"
#include "panels/formulas.h"
#include "system/at_load.h"

namespace neighbours {
// Of a part its main body, of a body its result, of a shape what the body was after it, of an element what it is.
static QORGeometry_var GeometryOf(const QORISpecObject_var& feature) {
  if (QORIPrtPart_var part = feature) return part->GetMainToolBody();
  if (QORIShapeInOutAccess_var shape = feature) {
    QORBody_var after;
    shape->GetBodyOUT(after);
    return after;
  }
  QORISpecAttribute_var result = feature->GetAttribute("ResultOUT");
  QORIGeometricalElement_var element = result ? result->GetSpecObject() : feature;
  if (!element) return nullptr;
  if (QORBody_var body = element->GetBodyResult()) return body;
  return element->GetGeometryResult();
}

static QORGeometry_var ReadGeometry(qor::Driver& driver, const qor::Driver::Words& words) {
  QORISpecObject_var feature = GetPartAtWork();
  if (!words.empty()) feature = driver.ReadPath(words[0])->GetLeafElement();
  QORGeometry_var geometry = feature ? GeometryOf(feature) : nullptr;
  if (!geometry) throw qor::ScriptError("this has no geometry");
  return geometry;
}

static std::string Volume(qor::Driver& driver, const qor::Driver::Words& words) {
  return qor::Driver::Write(QORMassProperties3D(ReadGeometry(driver, words)).volume());
}

static std::string Box(qor::Driver& driver, const qor::Driver::Words& words) {
  double low[3], high[3];
  ReadGeometry(driver, words)->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
  std::string text;
  for (double(&corner)[3] : {std::ref(low), std::ref(high)})
    for (double coordinate : corner) text += (text.empty() ? "" : " ") + qor::Driver::Write(coordinate);
  return text;
}

static QORICst_var ReadConstraint(qor::Driver& driver, const qor::Driver::Words& words) {
  QORICst_var constraint = words.size() == 1 ? driver.ReadPath(words[0])->GetLeafElement() : nullptr;
  if (!constraint) throw qor::ScriptError("this is no constraint");
  return constraint;
}

// Of a constraint "False_Value" when it holds but for its value.
static std::string Status(qor::Driver& driver, const qor::Driver::Words& words) {
  QORIMechanicalImport_var import =
      words.size() == 1 ? QORBaseUnknown_var(driver.ReadPath(words[0])->GetLeafElement()) : nullptr;
  if (import) return import->IsResultSynchronized() ? "synchronised" : "behind";
  return QORFStringCstStatus(ReadConstraint(driver, words)->ReadStatus()).ToUtf8().substr(strlen("CstStatus_"));
}

static std::string Measured(qor::Driver& driver, const qor::Driver::Words& words) {
  QORICst_var constraint = ReadConstraint(driver, words);
  double distance = constraint->ReadDistance();
  return qor::Driver::Write(distance == -1 ? constraint->ReadAngle() : distance);
}

// ---- parameters

static QORICkeParm_var ReadParameter(qor::Driver& driver, const qor::Driver::Words& words) {
  QORISpecObject_var owner = words.size() < 2 ? nullptr : driver.ReadPath(words[0])->GetLeafElement();
  QORICkeParm_var parameter = owner ? FindParameter(owner, words[1]) : nullptr;
  if (!parameter) throw qor::ScriptError("this is no parameter");
  return parameter;
}

// "20mm -0.2 0.1": with its tolerance, if it has one.
static std::string Parameter(qor::Driver& driver, const qor::Driver::Words& words) {
  QORICkeParm_var parameter = ReadParameter(driver, words);
  QORIParmTolerance_var tolerance = parameter;
  std::string text = parameter->AsShown().ToUtf8();
  if (!tolerance || !tolerance->IsInForce()) return text;
  return text + " " + qor::Driver::Write(tolerance->Minimum()) + " " + qor::Driver::Write(tolerance->Maximum());
}

static void SetTolerance(qor::Driver& driver, const qor::Driver::Words& words) {
  QORIParmTolerance_var tolerance = ReadParameter(driver, words);
  if (!tolerance || words.size() != 4) throw qor::ScriptError("a number and its limits are needed");
  qor::Turn::Get().Input([&] {
    tolerance->SetMinimum(qor::Driver::ReadNumber(words[2]));
    tolerance->SetMaximum(qor::Driver::ReadNumber(words[3]));
  });
}

// The body names other parameters of the part as "`MechanicalTool.1\Pad.1\FirstLength`".
static void SetFormula(qor::Driver& driver, const qor::Driver::Words& words) {
  QORICkeParm_var parameter = ReadParameter(driver, words);
  QORISpecObject_var part = GetPartAtWork();
  if (!part || words.size() != 3) throw qor::ScriptError("a parameter and a body are needed");
  qor::Driver::Must(&qor::Turn::Input, [&] { qor::SetFormula(parameter, words[2].c_str(), part); });
}
QOR_READING(parameter, "object parameter: its value and tolerance", Parameter)
QOR_WORD(tolerance, "object parameter minimum maximum: around its value", SetTolerance)
QOR_WORD(formula, "object parameter body: computes it from now on", SetFormula)

// ---- elements

// The edges that a shape is made at and the elements of a constraint can be named below it.
static QORBaseUnknown_var FindElement(QORBaseUnknown* father, const std::string& name) {
  QORISpecObject_var user = QORBaseUnknown_var(father);
  for (const char* list : {"Edges", "elts"}) {
    QORISpecAttribute_var elements = user ? user->GetAttribute(list) : nullptr;
    for (int i = 1; elements && i <= elements->Size(); ++i)
      if (QORISpecObject_var element = elements->GetSpecObject(i); element && element->GetName() == name.c_str())
        return element->GetImpl();
  }
  return nullptr;
}

QOR_AT_LOAD { qor::Driver::EnterPathStep(FindElement); };

// ---- constraints and solids

static std::string Mass(qor::Driver& driver, const qor::Driver::Words& words) {
  QORIPrtPart_var part = words.size() == 1 ? driver.ReadPath(words[0])->GetLeafElement() : nullptr;
  QORIMechanicalPartProperties_var properties = part ? part->GetPartProperties() : nullptr;
  if (!properties) throw qor::ScriptError("this is no part");
  features::Journal::Pause pause;  // the part keeps what is computed, but somebody only looks at it
  return qor::Driver::Write(properties->GetMass());
}

QOR_READING(status, "object: whether a constraint holds, or an import shows the present result of its source", Status)
QOR_READING(measured, "constraint: the distance or angle that there is", Measured)
QOR_READING(volume, "[object]: in cubic millimetres, of the part, a body, or a body after one of its shapes", Volume)
QOR_READING(mass, "part: in kilograms", Mass)
QOR_READING(box, "[object]: the lowest x y z, then the highest", Box)
}  // namespace neighbours
