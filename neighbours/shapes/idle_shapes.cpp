#include "neighbours/shapes/idle_shapes.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <utility>
#include <vector>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "commands/history/turn.h"
#include "features/QORIAlias.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORPrimitives.h"
#include "geometry/extent.h"
#include "neighbours/commands/part_at_work.h"
#include "neighbours/shapes/ShapeKind.h"
#include "neighbours/shapes/parameters.h"
#include "neighbours/sketch/place/position.h"
#include "system/catalogs.h"

namespace neighbours {
// As they were built last. Some may be gone by now: they are only compared.
static std::set<const void*>& IdleShapes() {
  static std::set<const void*> shapes;
  return shapes;
}

// A shape that only touches the body may cut its faces anew. The volume tells whether anything came or went.
static bool IsSame(const QORBody_var& before, const QORBody_var& after) {
  constexpr double Rounding = 1e-9;
  double volume = qor::QuickVolumeOf(before);
  return std::abs(qor::QuickVolumeOf(after) - volume) < Rounding * volume;
}

// Whether the sketch, drawn along its normal or against it as far as the body goes, would take anything away.
static bool IsMaterialThere(const QORISpecObject_var& sketch, const QORBody_var& body, bool isAgainst) {
  const QORMathTransformation frame = FrameOfAxis(AxisOf(sketch));
  const QORMathBox extent = qor::ExtentOf(body, frame);
  const double way = isAgainst ? extent.GetStartPoint().GetZ() : extent.GetEndPoint().GetZ();
  constexpr double Least = 1e-3;  // a face in which the sketch lies is no material
  if ((isAgainst ? -way : way) < Least) return false;
  bool isThere = true;  // as when nothing would be left
  Flush(qor::Guard([&] {
    const QORGeoFactory_var factory = qor::CreateGeoFactory();
    const QORBody_var profile = QORIGeometricalElement_var(sketch)->GetBodyResult();
    const QORBody_var column = qor::CreatePrism(factory, profile, frame * QORMathVector(0, 0, way));
    isThere = !IsSame(body, qor::CombineBodies(factory, qor::Combination::Remove, body, column));
  }));
  return isThere;
}

// What helps a pocket that goes away from the material: the other one of its lengths. In its panel, the first of them
// leads into the face that its sketch stands on.
static const char* FindOtherWay(const QORISpecObject_var& shape) {
  const QORISpecObject_var sketch = shape->GetAttribute("Profile")->GetSpecObject();
  QORBody_var body;
  QORIShapeInOutAccess_var(shape)->GetBodyIN(body);
  if (!sketch || !body) return nullptr;
  for (bool isAgainst : {false, true})
    if (!(GetParameter(shape, isAgainst ? "SecondLength" : "FirstLength") > 0) &&
        IsMaterialThere(sketch, body, isAgainst))
      return isAgainst == StandsOnFace(sketch) ? "LengthHelps" : "OtherWayHelps";
  return nullptr;
}

// By what it does to its body, which stands in one of these attributes.
static const char* TextFor(const QORISpecObject_var& shape) {
  const ShapeKind* kind = FindShapeKind(shape);
  if (const char* helps = kind && kind->GoesIntoFace() ? FindOtherWay(shape) : nullptr) return helps;
  for (const char* attribute : {"Polarity", "Operation"}) {
    QORISpecAttribute_var found = shape->GetAttribute(attribute);
    QORUnicodeString deed = found ? found->GetString() : QORUnicodeString();
    if (deed == "PrtRemove" || deed == "Remove") return "RemovesNothing";
    if (deed == "Intersect") return "CutsNothingOff";
  }
  return "AddsNothing";
}

// The shapes of other parts have the same names.
static QORUnicodeString Describe(const QORISpecObject_var& shape) {
  const QORUnicodeString name = shape->GetDisplayName();
  const QORUnicodeString text = QORMsgCatalog::BuildMessage("ShapeCommands", TextFor(shape), &name, 1);
  const QORISpecObject_var part = qor::PartOf(shape);
  if (part == GetPartAtWork()) return text;
  const QORUnicodeString told[] = {qor::AliasOf(part), text};
  return QORMsgCatalog::BuildMessage("ProductUpdate", "InPart", told, 2);
}

void TellIfIdle(const QORISpecObject_var& shape) {
  static std::vector<QORISpecObject_var> asked;
  if (!qor::Turn::Get().ServesUser() || !shape || std::ranges::count(asked, shape)) return;
  asked.push_back(shape);
  if (asked.size() > 1) return;
  qor::TellTogether([] {
    QORUnicodeString text;
    for (const QORISpecObject_var& one : std::exchange(asked, {}))
      if (one->IsUpToDate(nullptr) && IdleShapes().count(one->GetImpl()))
        text += (text.IsEmpty() ? "" : "; ") + Describe(one);
    return text;
  });
}

bool NoteIdle(const QORISpecObject_var& shape, bool isIdle) {
  if (isIdle) return IdleShapes().insert(shape->GetImpl()).second;
  IdleShapes().erase(shape->GetImpl());
  return false;
}

void Compare(const QORISpecObject_var& shape, const QORBody_var& before, const QORBody_var& after) {
  if (NoteIdle(shape, IsSame(before, after))) TellIfIdle(shape);
}
}  // namespace neighbours
