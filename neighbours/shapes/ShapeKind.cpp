#include "neighbours/shapes/ShapeKind.h"

#include <algorithm>

#include "NumKit/QORMathConstants.h"

namespace neighbours {
// Documents store names and types. The order is that of the menu.
const std::vector<ShapeKind>& GetShapeKinds() {
  constexpr auto Length = ShapeField::Length, Angle = ShapeField::Angle, Text = ShapeField::Text;
  static const std::vector<ShapeField> lengths = {{"FirstLength", Length, 20}, {"SecondLength", Length, 0, true}},
                                       angles = {{"FirstAngle", Angle, QOR2PI, true}, {"SecondAngle", Angle, 0, true}};
  static const char *const byLengths = "sketch length [length the other way]",
                           *const byAngles = "sketch [angle [angle the other way]]";
  static const std::vector<ShapeKind> kinds = {
      {"Sketch", "Sketch", "plane drawn…", ShapeKind::Plane, {{"Drawn", Text, 0}}},
      {"Pad", "Prism", byLengths, ShapeKind::Sketch, lengths},
      {"Pocket", "Prism", byLengths, ShapeKind::Sketch, lengths, ShapeKind::Cuts},
      {"Revolution", "Revol", byAngles, ShapeKind::Sketch, angles},
      {"Chamfer", "Chamfer", "edge… length", ShapeKind::Edges, {{"Length", Length, 1}}},
      {"Fillet", "Fillet", "edge… radius", ShapeKind::Edges, {{"Radius", Length, 5}}},
      {"BooleanOperation",
       "BooleanOperation",
       "body Add|Remove|Intersect",
       ShapeKind::Body,
       {{"Operation", ShapeField::Operation, 0}}},
      {"Point", "HSXPoint", "x y z", ShapeKind::None, {{"Place", Text, 0}}},
      {"Line", "HSXLine", "x y z, then those of its end", ShapeKind::None, {{"Ends", Text, 0}}},
      {"Plane", "HSXPlane", "x y z, then its normal", ShapeKind::None, {{"Place", Text, 0}}},
  };
  return kinds;
}

const ShapeKind* FindShapeKind(const QORISpecObject_var& feature) {
  QORISpecObject_var startUp = feature->GetStartUp();
  if (!startUp) return nullptr;
  auto made = std::ranges::find_if(GetShapeKinds(), [name = startUp->GetName(), type = feature->GetType()](auto& kind) {
    return name == kind.name && type == kind.type;
  });
  return made == GetShapeKinds().end() ? nullptr : &*made;
}
}  // namespace neighbours
