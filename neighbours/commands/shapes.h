#pragma once
// What people make by commands: sketches, shapes and explicit elements. The same table serves the texts of scenarios
// (shape_texts.cpp) and the panels of a window (ShapePanel.cpp).
#include <string>
#include <vector>

#include "features/QORISpecObject.h"
#include "system/lists.h"

namespace neighbours {
// From what something is made. Texts name it, a person selects it.
struct ShapeInputs {
  QORISpecObject_var part;
  QORBaseUnknown_var support;  // a plane, sketch or body
  QORListValQORISpecObject_var edges;
  QORBaseUnknown_var picked = {};  // the support as it was selected
};

struct ShapeField {
  const char* name;  // of the parameter, if it is one

  enum { Length, Angle, Operation, Text } kind;

  double start;  // in millimetres or radians
  bool optional = false;
};

struct ShapeValues {
  std::vector<double> numbers;  // in millimetres and radians
  std::string text;
};

struct ShapeKind {
  const char *name, *usage;

  enum Support { None, Plane, Sketch, Edges, Body } support;

  std::vector<ShapeField> fields;
  QORISpecObject_var (*make)(const ShapeKind&, const ShapeInputs&, const ShapeValues&);  // not updated yet

  bool ChangesSolid() const { return support == Sketch || support == Edges || support == Body; }
};

const std::vector<ShapeKind>& GetShapeKinds();
const ShapeKind* FindShapeKind(const QORISpecObject_var& feature);  // that made it; null for all others

// Where an explicit element is, as it was typed when it was made; and another place for it.
std::string DescribePlace(const ShapeKind& kind, const QORISpecObject_var& element);
void PlaceAnew(const ShapeKind& kind, const QORISpecObject_var& element, const std::string& text);

[[noreturn]] void RefuseInput(const std::string& why);

// What is drawn in a sketch, as the text of a scenario says it.
void Draw(const QORISpecObject_var& sketch, const std::string& text);
}  // namespace neighbours
