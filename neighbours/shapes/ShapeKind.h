#pragma once
// What people make by commands: sketches, shapes and explicit elements, each by a row of one table. From the row follow
// the start-up of a shape, the parameters that it begins with, the menu item, the panel, and what scenarios write.
#include <vector>

#include "features/QORISpecObject.h"

namespace neighbours {
struct ShapeField {
  const char* name;  // of the attribute, which holds a parameter if it is a length or an angle

  enum { Length, Angle, Operation, Text } kind;

  double start;  // in millimetres or radians
  bool optional = false;
};

struct ShapeKind {
  const char *name, *type;  // of the start-up, whose name is that of the command too, and its late type
  const char* usage;        // the words of a scenario

  enum Support { None, Plane, Sketch, Edges, Body } support;

  std::vector<ShapeField> fields;

  enum Form { Adds, Cuts } form = Adds;  // what becomes of the form that a sketch gives

  bool IsSketch() const { return support == Plane; }

  bool ChangesSolid() const { return support == Sketch || support == Edges || support == Body; }

  // Where its sketch stands on a face, it goes into this, which is against the sketch: the second length comes first.
  bool GoesIntoFace() const {
    auto isLength = [&](std::size_t i) { return i < fields.size() && fields[i].kind == ShapeField::Length; };
    return form == Cuts && isLength(0) && isLength(1);
  }
};

const std::vector<ShapeKind>& GetShapeKinds();
const ShapeKind* FindShapeKind(const QORISpecObject_var& feature);  // that made it; null for all others
}  // namespace neighbours
