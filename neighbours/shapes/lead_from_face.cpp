#include "neighbours/shapes/lead_from_face.h"

#include <algorithm>
#include <cmath>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/shapes/QORMfSolidGeom.h"
#include "features/QORIProperty.h"
#include "geometry/extent.h"
#include "naming/QORBrpScope.h"
#include "naming/label.h"
#include "neighbours/shapes/makers.h"
#include "neighbours/shapes/parameters.h"
#include "neighbours/sketch/place/position.h"

namespace neighbours {
// Only copies have these.
static constexpr const char *Direction = "PrismDirection", *Inverse = "PrismInverse", *Mouth = "PrismMouth";
static constexpr short Through = 2;  // no end is seen

// Of a pad that begins within the body one end is hidden, and of a pocket one that lies in the air.
static bool IsSeen(const QORISpecObject_var& shape, const QORUnicodeString& end) {
  QORIGeometricalElement_var element = SolidAfter(shape);
  QORBrpScope* scope = element ? element->GetScope() : nullptr;
  if (!scope) return false;
  const int number = QORMfGetDiezele(shape);
  const std::string face = std::to_string(QORMfSyntaxeFsur(shape, end));
  return std::ranges::any_of(scope->Nodes(), [&](const QORBrpObject* node) {
    return node->Name()->tag == number && node->Name()->name == face;
  });
}

// 1 along the normal of its sketch, -1 the other way, 0 when both ends are seen.
static short SeenDirection(const QORISpecObject_var& shape) {
  const bool top = IsSeen(shape, MfKeyTop), bottom = IsSeen(shape, MfKeyBottom);
  return top || bottom ? short(top - bottom) : Through;
}

static double DirectionOf(const QORISpecObject_var& shape) {
  short seen = QORIProperty_var(shape)->get_property_value(Direction).GetShort();
  if (!seen) seen = SeenDirection(shape);
  const bool isKnown = seen && seen != Through;
  return isKnown ? seen : GetParameter(shape, "FirstLength") - GetParameter(shape, "SecondLength");
}

static bool IsPrism(const QORISpecObject_var& feature) {
  return QORIShapeFeatureProperties_var(feature) && feature->IsSubTypeOf("Prism");
}

// In a body that was taken out of another one pads make room there, and pockets leave material.
static bool IsInverse(const QORISpecObject_var& shape) {
  QORIMechanicalTool_var body = shape->GetFather();
  bool isInverse = !body && QORIProperty_var(shape)->get_property_value(Inverse).GetShort();
  while (QORISpecObject_var operation = body ? body->GetBooleanOperation() : nullptr) {
    if (operation->GetAttribute("Operation")->GetString() == "Remove") isInverse = !isInverse;
    body = operation->GetFather();
  }
  return isInverse;
}

bool LeadsAway(const QORISpecObject_var& shape) {
  if (!shape || !IsPrism(shape)) return false;
  const double direction = DirectionOf(shape);
  const bool adds = QORIShapeFeatureProperties_var(shape)->GetPolarity() == PrtAdd;
  return adds != IsInverse(shape) ? direction < 0 : direction > 0;
}

void LeadFromFace(const QORISpecObject_var& shape) { ExchangeParameters(shape, "FirstLength", "SecondLength"); }

double MouthOf(const QORISpecObject_var& shape) {
  if (!shape || !IsPrism(shape)) return 0;
  if (QORIProperty_var properties = shape; properties->is_property_defined(Mouth))
    return properties->get_property_value(Mouth).GetDouble();
  const bool adds = QORIShapeFeatureProperties_var(shape)->GetPolarity() == PrtAdd;
  const short direction = SeenDirection(shape);
  if (adds != IsInverse(shape) || std::abs(direction) != 1) return 0;
  const QORMathTransformation frame = FrameOfAxis(AxisOf(shape->GetAttribute("Profile")->GetSpecObject()));
  QORMathBox extent;
  for (const QORBrpObject* node : SolidAfter(shape)->GetScope()->Nodes())
    if (node->Name()->tag == QORMfGetDiezele(shape))
      extent.AddInside(qor::ExtentOf(node->GetAssociatedObject(1), frame));
  constexpr double AsOne = 1e-3;
  const double height = direction < 0 ? extent.GetEndPoint().GetZ() : -extent.GetStartPoint().GetZ();
  return std::abs(height) > AsOne ? height : 0;
}

void OpenAtSketch(const QORISpecObject_var& shape, double mouth) {
  SetParameter(shape, "FirstLength", GetParameter(shape, "FirstLength") - mouth);
  SetParameter(shape, "SecondLength", GetParameter(shape, "SecondLength") + mouth);
}

void RememberDirection(const QORISpecObject_var& copy, const QORISpecObject_var& original) {
  if (!IsPrism(copy)) return;
  QORIProperty_var properties = copy;
  if (short seen = SeenDirection(original)) properties->define_property(Direction, seen);
  if (IsInverse(original)) properties->define_property(Inverse, short(1));
  if (double mouth = MouthOf(original)) properties->define_property(Mouth, mouth);
}

bool IsCopyOfThrough(const QORISpecObject_var& copy) {
  return IsPrism(copy) && QORIProperty_var(copy)->get_property_value(Direction).GetShort() == Through;
}

void ForgetDirection(const QORISpecObject_var& copy) {
  if (!IsPrism(copy)) return;
  for (const char* remembered : {Direction, Inverse, Mouth}) QORIProperty_var(copy)->delete_property(remembered);
}
}  // namespace neighbours
