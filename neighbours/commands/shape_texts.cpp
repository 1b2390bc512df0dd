// Commands that make sketches and shapes from a text, for scenarios:
//
//   start Sketch "XY rectangle 0 0 100 60 circle 30 30 10"
//   start Pad "Sketch.1 40"
//   start Chamfer "Pad.1:Top/r2 5"
//   start Plane "0 0 50 0 0 1"
//   start Change "Pad.1 FirstLength 60"
//
// Each works at the end of the body that people work in and updates the part. What it takes stands in the table of
// shapes/ShapeKind.cpp. Without a text they open a panel, for a person. Lengths are in millimetres, angles in degrees,
// features are told by name.
//
//   plane   XY, YZ, ZX, a feature that is a plane, or a flat face as shape:face
//   drawn   rectangle x1 y1 x2 y2 | line x1 y1 x2 y2 | circle x y radius | arc x y radius from to | point x y |
//           axis x1 y1 x2 y2, about which revolutions turn
//   edge    shape:face/face, or shape:face/shape:face: the edge between two faces. A face is Top or Bottom of a prism,
//           Start or End of a revolution, or the side made from an element of the sketch. These are called r1, r2 … in
//           the order drawn; a rectangle has r1 from its first corner along the first side, then the others.
//   length  of a prism along the normal of the sketch, which points out of a face, then the one the other way: a pocket
//           into the face that its sketch stands on takes "Sketch.2 0 20"
#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <sstream>

#include "NumKit/QORMathConstants.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIPrtSolidManagement.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartKernel/selection/face_keywords.h"
#include "commands/history/all_or_nothing.h"
#include "commands/scenarios/driver.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmAsStored.h"
#include "knowledge/literals.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/commands/QORNeighbourHeader.h"
#include "neighbours/commands/ShapePanel.h"
#include "neighbours/commands/find_parameter.h"
#include "neighbours/commands/part_at_work.h"
#include "neighbours/commands/shapes.h"
#include "neighbours/making.h"
#include "neighbours/shapes/idle_shapes.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/settling/join_ends.h"
#include "system/at_load.h"
#include "system/errors.h"

QOR_REGISTER(QORNeighbourHeader, Implementation, "QORShapeDesign")

namespace {
using Feature = QORISpecObject_var;

using neighbours::RefuseInput;

// --- What the text says ---

class Words {
 public:
  Words(const Feature& part, const std::string& text) : part(part), words(text) {}

  const Feature part;

  bool AreLeft() { return bool(words >> std::ws) && words.peek() != EOF; }

  void End() {
    if (AreLeft()) RefuseInput("\"" + Next("") + "\" is too much");
  }

  std::string Next(const char* wanted) {
    std::string word;
    if (!(words >> word)) RefuseInput(std::string("The ") + wanted + " is missing.");
    return word;
  }

  std::string Rest() {
    std::string rest;
    std::getline(words >> std::ws, rest, '\0');
    return rest;
  }

  double Number(const char* wanted) { return neighbours::ReadTyped(Next(wanted), wanted); }

  double Angle() { return Number("angle") * QORDegreeToRadian; }

  // Without a unit, as people say it.
  double Value(const neighbours::ShapeField& field) {
    return field.kind == neighbours::ShapeField::Angle ? Angle() : Number("length");
  }

  QORMathPoint2D Point() {
    double x = Number("x"), y = Number("y");
    return {x, y};
  }

  // Level by level: shapes are found at once, also where sketches with thousands of elements stand before them.
  Feature Named(const std::string& name) const {
    for (std::vector<Feature> level{part}, next; !level.empty(); level = std::exchange(next, {}))
      for (const Feature& father : level)
        for (const Feature& feature : qor::ChildrenOf(father)) {
          if (feature->GetName() == name.c_str() || QORIAlias_var(feature)->GetAlias() == name.c_str()) return feature;
          next.push_back(feature);
        }
    RefuseInput("the part has no \"" + name + "\"");
  }

  Feature NextFeature(const char* wanted) { return Named(Next(wanted)); }

 private:
  std::istringstream words;
};

// --- Faces ---

struct Side {
  Feature shape;
  QORUnicodeString keyword;
  Feature element = {};  // of the sketch that it was made from
};

Side ReadSide(const Feature& shape, const std::string& face) {
  QORIShapeFeatureProperties_var properties = shape;
  if (!properties) RefuseInput("\"" + qor::AliasOf(shape).ToUtf8() + "\" is no shape");
  for (const Feature& sketch : properties->GiveMeYourFavoriteSketches()) {
    for (const Feature& element : qor::ChildrenOf(sketch, QORI2DGeomReport::ClassName()))
      if (QORI2DGeomReport_var(element)->GetReportName() == face.c_str()) return {shape, MfKeyExtrudedFrom, element};
  }
  return {shape, face.c_str()};
}

// From "Pad.1:Top".
Side ReadSide(const Words& words, const std::string& text) {
  size_t colon = text.find(':');
  return ReadSide(words.Named(text.substr(0, colon)), text.substr(colon + 1));
}

// --- Sketches ---

void DrawRectangle(const QORI2DWFFactory_var& sketch, Words& words) {
  QORMathPoint2D a = words.Point(), c = words.Point(), b(c.GetX(), a.GetY()), d(a.GetX(), c.GetY());
  sketch->CreateLine(a, b);
  sketch->CreateLine(b, c);
  sketch->CreateLine(c, d);
  sketch->CreateLine(d, a);
}

void DrawLine(const QORI2DWFFactory_var& sketch, Words& words) {
  QORMathPoint2D start = words.Point(), end = words.Point();
  sketch->CreateLine(start, end);
}

void DrawCircle(const QORI2DWFFactory_var& sketch, Words& words) {
  QORMathPoint2D centre = words.Point();
  sketch->CreateCircle(centre, words.Number("radius"));
}

void DrawArc(const QORI2DWFFactory_var& sketch, Words& words) {
  QORMathPoint2D centre = words.Point();
  double radius = words.Number("radius"), from = words.Angle(), to = words.Angle();
  sketch->CreateArc(centre, radius, from, to);
}

void DrawPoint(const QORI2DWFFactory_var& sketch, Words& words) { sketch->CreatePoint(words.Point()); }

void DrawAxis(const QORI2DWFFactory_var& sketch, Words& words) {
  QORMathPoint2D start = words.Point(), end = words.Point();
  neighbours::MakeAxis(sketch, start, end);
}

const std::map<std::string, void (*)(const QORI2DWFFactory_var&, Words&)> drawing = {
    {"rectangle", DrawRectangle}, {"line", DrawLine}, {"circle", DrawCircle}, {"arc", DrawArc},
    {"point", DrawPoint},         {"axis", DrawAxis}};

Feature ReadPlane(const Words& words, const std::string& text) {
  int position = 0;
  for (const char* reference : {"XY", "YZ", "ZX"})
    if (++position; text == reference) return QORIPrtPart_var(words.part)->GetReferencePlanes()[position];
  size_t colon = text.find(':');
  if (colon == text.npos) return words.Named(text);
  auto [shape, keyword, element] = ReadSide(words, text);
  QORIContainer_var container = words.part->GetFeatContainer();
  return QORIMfBRepFactory_var(container)->CreateFsurOnElement(shape, keyword, element, container);
}

// --- Edges and bodies ---

// One face, or those that meet in an edge or vertex.
std::vector<Side> ReadSides(const Words& words, const std::string& text) {
  std::istringstream faces(text);
  std::vector<Side> sides;
  Feature shape;
  for (std::string face; std::getline(faces, face, '/');) {
    if (size_t colon = face.find(':'); colon != face.npos) {
      shape = words.Named(face.substr(0, colon));
      face.erase(0, colon + 1);
    }
    if (shape) sides.push_back(ReadSide(shape, face));
  }
  return sides;
}

std::array<Side, 2> ReadEdge(const Words& words, const std::string& text) {
  std::vector<Side> sides = ReadSides(words, text);
  if (sides.size() != 2) RefuseInput("\"" + text + "\" is no edge");
  return {sides[0], sides[1]};
}

// Paths of scenarios go on below a shape with the same words: "PartBody\Pad.1\Top", "PartBody\Pad.1\Top/r2". What
// they lead to is selected as a click on the solid would.
QORBaseUnknown_var SelectBelow(QORBaseUnknown* father, const std::string& name) {
  Feature shape = QORBaseUnknown_var(father);
  QORIPrtSolidManagement_var body = QORIShapeFeatureProperties_var(shape) ? shape->GetFather() : nullptr;
  QORISpecAttribute_var result = body ? body->GetResultAttribute() : nullptr;
  if (!result) return nullptr;
  QORListValQORBaseUnknown_var selections;
  Flush(qor::Guard([&] {
    QORListValQORISpecObject_var shapes, elements;
    QORListValQORUnicodeString keywords;
    Words words(qor::PartIn(shape->GetFeatContainer()), "");
    for (const Side& side : ReadSides(words, shape->GetName().ToUtf8() + ":" + name)) {
      shapes.Append(side.shape);
      keywords.Append(side.keyword);
      elements.Append(side.element);
    }
    selections = QORBRepDecode(shapes, keywords, elements, result->GetSpecObject());
  }));
  return selections.First();
}

// Two shapes meet from the later one on, those of two bodies from where these were combined.
Feature FindMeetingShape(const Words& words, const Feature& a, const Feature& b) {
  if (!(a->GetFather() == b->GetFather())) return QORIPrtPart_var(words.part)->GetCurrentFeature();
  return QORIShapeFeatureBody_var(a)->ListPreviousShapeFeatures().Locate(b) ? a : b;
}

Feature SelectEdge(const Words& words, const std::array<Side, 2>& sides) {
  auto& [a, b] = sides;
  QORIContainer_var container = words.part->GetFeatContainer();
  return QORIMfBRepFactory_var(container)->CreateRedgeBetweenFacesWithSupport(
      a.shape, a.keyword, a.element, b.shape, b.keyword, b.element, FindMeetingShape(words, a.shape, b.shape),
      container);
}

// The last word is the size.
QORListValQORISpecObject_var ReadEdges(Words& words, std::string& last) {
  std::vector<std::array<Side, 2>> chosen;
  for (last = words.Next("edge"); words.AreLeft(); last = words.Next("")) chosen.push_back(ReadEdge(words, last));
  QORListValQORISpecObject_var edges;
  for (auto& sides : chosen) edges.Append(SelectEdge(words, sides));
  return edges;
}

Feature ReadBody(const std::string& name, const Words& words) {
  Feature body = words.Named(name);
  if (!QORIBasicTool_var(body)) RefuseInput("\"" + name + "\" is no body");
  return body;
}

QOR_AT_LOAD { qor::Driver::EnterPathStep(SelectBelow); };

// --- Commands ---

using neighbours::ShapeField;
using neighbours::ShapeKind;

void ReadFields(const ShapeKind& kind, Words& words, neighbours::ShapeValues& values) {
  for (const ShapeField& field : kind.fields) {
    if (field.kind == ShapeField::Text) {
      values.text = words.Rest();
    } else if (field.kind == ShapeField::Operation) {
      values.text = words.Next("operation");
      if (values.text != "Add" && values.text != "Remove" && values.text != "Intersect")
        RefuseInput("\"" + values.text + "\" is no operation");
    } else {
      values.numbers.push_back(field.optional && !words.AreLeft() ? field.start : words.Value(field));
    }
  }
  words.End();
}

void MakeFromText(const ShapeKind& kind, Words& words) {
  if (!kind.IsSketch()) neighbours::NeedClosedSketch();
  neighbours::ShapeInputs inputs{words.part, nullptr, {}};
  neighbours::ShapeValues values;
  std::string size;
  if (kind.support == ShapeKind::Plane) inputs.support = ReadPlane(words, words.Next("plane"));
  if (kind.support == ShapeKind::Sketch) inputs.support = words.NextFeature("sketch");
  if (kind.support == ShapeKind::Body) inputs.support = ReadBody(words.Next("body"), words);
  if (kind.support == ShapeKind::Edges) inputs.edges = ReadEdges(words, size);
  Words last(words.part, size);
  ReadFields(kind, kind.support == ShapeKind::Edges ? last : words, values);
  Feature made;
  if (QORError* refusal = qor::AllOrNothing([&] { made = MakeShape(kind, inputs, values); })) qor::Raise(refusal);
  if (kind.ChangesSolid()) neighbours::TellIfIdle(made);
}

// --- Changes ---

// The parameter belongs to a shape, or to the part itself.
void ChangeParameter(Words& words) {
  std::string owner = words.Next("shape");
  Feature shape = words.part->GetName() == owner.c_str() ? words.part : words.Named(owner);
  std::string name = words.Next("parameter");
  QORICkeParm_var found = neighbours::FindParameter(shape, name);
  if (!found) RefuseInput("\"" + qor::AliasOf(shape).ToUtf8() + "\" has no parameter \"" + name + "\"");
  if (std::string why = cke::WhyComputed(found); !why.empty()) RefuseInput(why);
  if (found->UserAccess() < QORCke::ValueAccess) RefuseInput("\"" + name + "\" cannot be changed");
  QORIParmAsStored_var parameter = found;
  if (!parameter) {
    std::string value = words.Rest();
    if (cke::Valuate(found, cke::Read(value.c_str(), found)) < 0)
      RefuseInput("\"" + value + "\" is no value of \"" + name + "\"");
    return;
  }
  double value = words.Number(name.ends_with("Angle") ? "angle" : "length");
  words.End();
  parameter->Set(value);
}

QORUnicodeString TextOf(QORError& error) {
  if (auto* update = dynamic_cast<QORMfErrUpdate*>(&error)) return update->GetDiagnostic();
  auto* told = dynamic_cast<QORMfError*>(&error);
  return told && !told->ErrorString().IsEmpty() ? told->ErrorString() : error.GetNLSMessage();
}
}  // namespace

void neighbours::Draw(const Feature& sketch, const std::string& text) {
  auto elements = [&] { return qor::ChildrenOf(sketch, QORI2DGeomReport::ClassName()); };
  int before = elements().Size();
  Words words(sketch, text);
  while (words.AreLeft()) {
    std::string what = words.Next("");
    auto draw = drawing.find(what);
    if (draw == drawing.end()) RefuseInput("a sketch has no \"" + what + "\"");
    draw->second(sketch, words);
  }
  QORListValQORISpecObject_var all = elements();
  std::vector<Feature> drawn(all.begin() + before, all.end());
  std::vector<neighbours::Drawn> joined;
  for (auto& element : drawn) joined.push_back(neighbours::ReadDrawn(element));
  neighbours::JoinEnds(joined, neighbours::MeantAsOne);
  for (std::size_t i = 0; i < drawn.size(); ++i)
    if (joined[i].numbers != neighbours::ReadDrawn(drawn[i]).numbers)
      neighbours::WriteDrawn(drawn[i], joined[i].numbers);
}

// Its construction is all its work, beside whatever command runs.
class TextCommand : public QORCommand {
 public:
  TextCommand(const char* name, const char* usage, const QORString& text, const std::function<void(Words&)>& work)
      : QORCommand(nullptr, name) {
    RequestDelayedDestruction();
    QORError* error = qor::Guard([&] {
      Feature part = neighbours::GetPartAtWork();
      if (!part) RefuseInput("No part is being edited.");
      Words words(part, text.Characters());
      work(words);
      neighbours::UpdateIfAutomatic(part);
    });
    if (!error) return;
    std::string told = std::string(name) + " (" + usage + "): " + TextOf(*error).ToUtf8();
    Flush(error);
    RefuseInput(told);
  }
};

static QORCommand* StartShape(const ShapeKind& kind, void* text) {
  if (!text) return neighbours::NewShapePanel(kind);
  return new TextCommand(kind.name, kind.usage, *static_cast<QORString*>(text),
                         [&](Words& words) { MakeFromText(kind, words); });
}

class QORShapeHeader : public QORNeighbourHeader {
  QOR_CLASS(QORShapeHeader, QORNeighbourHeader)
  static constexpr bool CreatedByName = false;

  explicit QORShapeHeader(const ShapeKind& kind) : QORNeighbourHeader(kind.name, "", ""), kind(kind) {}

  QORCommandHeader* Clone() override { return new QORShapeHeader(*this); }

  bool TakesText() override { return true; }

 private:
  QORCommand* NewCommand() override { return StartShape(kind, GetArgument()); }

  const ShapeKind& kind;
};
QOR_REGISTER(QORShapeHeader, Implementation, "QORShapeDesign")

class QORChangeCommand : public TextCommand {
 public:
  explicit QORChangeCommand(const QORString* text)
      : TextCommand("Change", "shape parameter value", text ? *text : "", ChangeParameter) {}
};
QOR_COMMAND(QORChangeCommand, QORString*)

// The headers are there as soon as this library is: a part has planes of this library before anybody edits it.
QOR_AT_LOAD {
  for (const ShapeKind& kind : neighbours::GetShapeKinds()) new QORShapeHeader(kind);
  new QORNeighbourHeader("Change");
};

// What the workshop of parts calls the sketcher.
extern "C" QORCommand* fctCreateQORComDYSInitForPRT(void* text) {
  return StartShape(*std::ranges::find(neighbours::GetShapeKinds(), std::string_view("Sketch"), &ShapeKind::name),
                    text);
}

static const QORFillDictionary sketcher("QORComDYSInitForPRT", fctCreateQORComDYSInitForPRT);
static const qor::ArgumentKind sketcherArgument("QORComDYSInitForPRT", true);
