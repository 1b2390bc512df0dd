// The feature catalog "WF3D.feat": explicit elements, sketches and what they consist of, shapes made from sketches,
// edges cut or rounded, combined bodies. Documents store instances of these types, so names, kinds and qualities are a
// file format.
#include "neighbours/catalog.h"

#include <vector>

#include "features/QORICatalogManager.h"
#include "features/startups.h"
#include "neighbours/build_step.h"

namespace {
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
    {"Projection", "Projection", "WireframeFeature", {{"ImportedGeometry", tk_specobject, sp_IN}}},
    {"SketchSupport",
     "SketchSupport",
     "Geometrical2DWireFrame",
     {{"GenerElts", tk_specobject, sp_IN}, {"Position", tk_list, sp_IN, tk_double}}},
    {"2DAxis_Origin", "2DAxis_Origin", "Geometrical2DWireFrame"},
    {"2DAxis_HDirection", "2DAxis_HDirection", "Geometrical2DWireFrame"},
    {"2DAxis_VDirection", "2DAxis_VDirection", "Geometrical2DWireFrame"},
    {"2DPoint", "2DPoint", "Geometrical2DWireFrame", drawn},
    {"2DLine", "2DLine", "Geometrical2DWireFrame", drawn},
    {"2DCircle", "2DCircle", "Geometrical2DWireFrame", drawn},

    {"Pad",
     "Prism",
     "MechanicalFormFeature",
     {{"Profile", tk_specobject, sp_IN},
      {"FirstLength", tk_specobject, sp_IN},
      {"SecondLength", tk_specobject, sp_IN},
      {"Polarity", tk_string, sp_IN, {}, "PrtAdd"}}},
    {"Pocket", "Prism", "Pad", {{"Polarity", tk_string, sp_IN, {}, "PrtRemove"}}},
    {"Revolution",
     "Revol",
     "MechanicalFormFeature",
     {{"Profile", tk_specobject, sp_IN},
      {"FirstAngle", tk_specobject, sp_IN},
      {"SecondAngle", tk_specobject, sp_IN},
      {"Polarity", tk_string, sp_IN, {}, "PrtAdd"}}},
    {"Chamfer",
     "Chamfer",
     "MechanicalContextualFeature",
     {{"Edges", tk_list, sp_IN, tk_specobject}, {"Length", tk_specobject, sp_IN}}},
    {"Fillet",
     "Fillet",
     "MechanicalContextualFeature",
     {{"Edges", tk_list, sp_IN, tk_specobject}, {"Radius", tk_specobject, sp_IN}}},
    {"BooleanOperation",
     "BooleanOperation",
     "MechanicalContextualFeature",
     {{"SecondOperand", tk_specobject, sp_IN}, {"Operation", tk_string, sp_IN, {}, "Add"}}},
};

const qor::CatalogBuilder builder(Catalog, [](const QORIContainer_var& catalog) {
  QORICatalogManager_var(catalog)->OpenCatalog(Below, QORIContainer::ClassName());
  for (auto& [startUp, type, above, attributes] : types) {
    auto made = CreateStartUp(startUp, type, QORISpecObject::ClassName(), catalog, "",
                              FindStartUp(QORISpecObject::ClassName(), above, "", catalog));
    for (auto& [name, kind, quality, elements, start] : attributes) {
      QORISpecAttribute_var attribute =
          kind == tk_list ? made->AddAttribute(name, kind, elements, quality) : made->AddAttribute(name, kind, quality);
      if (start) attribute->SetString(start);
    }
  }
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
  QORISpecObject_var start = FindStartUp(startUp, container);
  if (!start) Refuse("There is no \"" + startUp + "\" to make.");
  return qor::Take(start->Instanciate(name, container, 0));
}
}  // namespace neighbours
