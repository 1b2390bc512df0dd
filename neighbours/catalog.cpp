// The feature catalog "WF3D.feat": explicit elements, sketches and what they consist of, and the shapes of
// shapes/ShapeKind.cpp. Documents store instances of these types, so names, kinds and qualities are a file format.
#include "neighbours/catalog.h"

#include <algorithm>
#include <string_view>
#include <vector>

#include "features/QORICatalogManager.h"
#include "features/startups.h"
#include "neighbours/build_step.h"
#include "neighbours/shapes/ShapeKind.h"

namespace {
using neighbours::GetShapeKinds, neighbours::ShapeField, neighbours::ShapeKind;

constexpr const char *Catalog = "WF3D.feat", *Below = "MechMod.feat";

struct Attribute {
  const char* name;
  TCKind kind;
  QORAttrInOut quality = sp_NEUTRAL;
  TCKind elements = {};
  const char* start = nullptr;  // text that new instances have
};

struct Type {
  const char *startUp, *type, *above;  // above: the start-up that it inherits from
  std::vector<Attribute> attributes = {};
};

// A sketch is made anew when any of its components changes.
const Attribute componentsAsInput{"_FtrList", tk_list, sp_IN, tk_component};

const std::vector<Attribute> drawn = {{"Numbers", tk_list, sp_IN, tk_double},
                                      {"ReportName", tk_string},
                                      {"Corners", tk_list, sp_NEUTRAL, tk_integer},
                                      {"ElementType", tk_integer},
                                      {"Construction", tk_integer, sp_IN}};

const std::vector<Type> types = {
    {"HSXGeom", "HSXGeom", "GeometricalElement3D"},
    {"Point", "HSXPoint", "HSXGeom"},
    {"Line", "HSXLine", "HSXGeom"},
    {"Plane", "HSXPlane", "HSXGeom"},

    {"WireframeFeature", "WireframeFeature", "MechanicalFeature"},
    {"Sketch",
     "Sketch",
     "WireframeFeature",
     {componentsAsInput,
      {"SolveManager", tk_specobject},
      {"AbsoluteAxis", tk_specobject, sp_IN},
      {"LastReportName", tk_integer}}},
    {"SolveManager", "SolveManager", "MechanicalFeature", {{"ImportedGeometries", tk_list, sp_IN, tk_specobject}}},
    {"Projection",
     "Projection",
     "WireframeFeature",
     {{"ImportedGeometry", tk_specobject, sp_IN}, {"RunsBack", tk_integer}}},
    {"SketchSupport",
     "SketchSupport",
     "Geometrical2DWireFrame",
     {{"GenerElts", tk_specobject, sp_IN},
      {"Position", tk_list, sp_IN, tk_double},
      {"Displacement", tk_list, sp_NEUTRAL, tk_double},
      {"Awaited", tk_list, sp_NEUTRAL, tk_double},
      {"WallLine", tk_list, sp_NEUTRAL, tk_double},
      {"IsResettled", tk_integer},
      {"Turns", tk_integer}}},
    {"2DAxis_Origin", "2DAxis_Origin", "Geometrical2DWireFrame"},
    {"2DAxis_HDirection", "2DAxis_HDirection", "Geometrical2DWireFrame"},
    {"2DAxis_VDirection", "2DAxis_VDirection", "Geometrical2DWireFrame"},
    {"2DPoint", "2DPoint", "Geometrical2DWireFrame", drawn},
    {"2DLine", "2DLine", "Geometrical2DWireFrame", drawn},
    {"2DCircle", "2DCircle", "Geometrical2DWireFrame", drawn},
};

void CreateType(const Type& type, const QORIContainer_var& catalog) {
  auto made = CreateStartUp(type.startUp, type.type, QORISpecObject::ClassName(), catalog, "",
                            FindStartUp(QORISpecObject::ClassName(), type.above, "", catalog));
  for (auto& [name, kind, quality, elements, start] : type.attributes) {
    QORISpecAttribute_var attribute =
        kind == tk_list ? made->AddAttribute(name, kind, elements, quality) : made->AddAttribute(name, kind, quality);
    if (start) attribute->SetString(start);
  }
}

// --- Shapes ---

Attribute SourceOf(const ShapeKind& kind) {
  if (kind.support == ShapeKind::Sketch) return {"Profile", tk_specobject, sp_IN};
  if (kind.support == ShapeKind::Edges) return {"Edges", tk_list, sp_IN, tk_specobject};
  return {"SecondOperand", tk_specobject, sp_IN};
}

// What it is made from, then its fields. One that shares its late type with an earlier kind inherits all from that.
Type TypeOf(const ShapeKind& kind) {
  bool isSketched = kind.support == ShapeKind::Sketch;
  Type type{kind.name, kind.type, isSketched ? "MechanicalFormFeature" : "MechanicalContextualFeature"};
  const ShapeKind& first = *std::ranges::find(GetShapeKinds(), std::string_view(kind.type), &ShapeKind::type);
  if (&first != &kind) {
    type.above = first.name;
  } else {
    type.attributes.push_back(SourceOf(kind));
    if (kind.support != ShapeKind::Body) type.attributes.push_back({neighbours::SteadyFaces, tk_integer});
    if (isSketched) type.attributes.push_back({"FaceFrame", tk_list, sp_IN, tk_double});
    for (const ShapeField& field : kind.fields)
      type.attributes.push_back(field.kind == ShapeField::Operation ? Attribute{field.name, tk_string, sp_IN, {}, "Add"}
                                                                    : Attribute{field.name, tk_specobject, sp_IN});
  }
  if (isSketched)
    type.attributes.push_back(
        {"Polarity", tk_string, sp_IN, {}, kind.form == ShapeKind::Cuts ? "PrtRemove" : "PrtAdd"});
  return type;
}

const qor::CatalogBuilder builder(Catalog, [](const QORIContainer_var& catalog) {
  QORICatalogManager_var(catalog)->OpenCatalog(Below, QORIContainer::ClassName());
  for (const Type& type : types) CreateType(type, catalog);
  for (const ShapeKind& kind : GetShapeKinds())
    if (kind.ChangesSolid()) CreateType(TypeOf(kind), catalog);
});
}  // namespace

namespace neighbours {
// Looks in this catalog alone: others of the container have start-ups of these names too, "Plane" for example.
QORISpecObject_var FindStartUp(const QORUnicodeString& name, const QORIContainer_var& container) {
  QORIContainer_var catalog = QORICatalogManager_var(container)->OpenCatalog(Catalog, QORIContainer::ClassName());
  return ::FindStartUp(QORISpecObject::ClassName(), name, "", catalog);
}

QORISpecObject_var Make(const QORUnicodeString& startUp, const QORIContainer_var& container,
                        const QORUnicodeString& name) {
  if (!container) Refuse("There is nothing to make it in: that was deleted, or its document is closed.");
  QORISpecObject_var start = FindStartUp(startUp, container);
  if (!start) Refuse("There is no \"" + startUp + "\" to make.");
  QORISpecObject_var made = qor::Take(start->Instanciate(name, container, 0));
  if (QORISpecAttribute_var mark = made->GetAttribute(SteadyFaces)) mark->SetInteger(GoingWithCopies);
  return made;
}
}  // namespace neighbours
