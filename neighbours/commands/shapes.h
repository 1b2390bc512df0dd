#pragma once
// Makes sketches, shapes and explicit elements, for the texts of scenarios (shape_texts.cpp) and the panels of a window
// (ShapePanel.cpp).
#include <string>
#include <vector>

#include "features/QORISpecObject.h"
#include "neighbours/shapes/ShapeKind.h"
#include "system/lists.h"

namespace neighbours {
// From what something is made. Texts name it, a person selects it.
struct ShapeInputs {
  QORISpecObject_var part;
  QORBaseUnknown_var support;  // a plane, sketch or body
  QORListValQORISpecObject_var edges;
  QORBaseUnknown_var picked = {};  // the support as it was selected
};

struct ShapeValues {
  std::vector<double> numbers;  // in millimetres and radians
  std::string text;
};

QORISpecObject_var MakeShape(const ShapeKind& kind, const ShapeInputs& inputs,
                             const ShapeValues& values);  // not updated yet; after an error, what is half made stays

// Whether the next shape goes into the body, or into something in it.
bool IsBeingBuilt(const QORISpecObject_var& body);

// Where an explicit element is, as it was typed when it was made; and another place for it.
std::string DescribePlace(const ShapeKind& kind, const QORISpecObject_var& element);
void PlaceAnew(const ShapeKind& kind, const QORISpecObject_var& element, const std::string& text);

[[noreturn]] void RefuseInput(const std::string& why);
double ReadTyped(const std::string& word, const std::string& meaning);  // refuses what is not a number to its end

// What is drawn in a sketch, as the text of a scenario says it.
void Draw(const QORISpecObject_var& sketch, const std::string& text);
}  // namespace neighbours
