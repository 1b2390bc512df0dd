// The types of products: "ProductModel.feat".
#include "features/startups.h"

namespace {
struct Declared {
  const char* name;
  TCKind kind, element = {};
  QORAttrInOut quality = sp_NEUTRAL;
};

struct Type {
  const char* name;
  std::vector<Declared> attributes;
};

const Type types[] = {
    {"ASMPRODUCT",
     {{"Components", tk_list, tk_component},
      {"PartNumber", tk_string},
      {"Revision", tk_string},
      {"Definition", tk_string},
      {"Nomenclature", tk_string},
      {"DescriptionRef", tk_string},
      {"ShapeTypes", tk_list, tk_string},
      {"ShapePaths", tk_list, tk_string},
      {"ShapeTexts", tk_list, tk_string},
      {"Content", tk_specobject},
      {"Parameters", tk_component},
      {"Contexts", tk_list, tk_component},
      {"Source", tk_external},
      {"Connectors", tk_list, tk_component},
      {"Place", tk_list, tk_double},
      {"OwnConnectors", tk_list, tk_component},
      {"CopiedInputs", tk_list, tk_external},
      {"CopiedSources", tk_list, tk_external}}},
    // When the component is deleted, "Place" tells where the part lies as seen from "StandIn".
    {"PRDCONTEXT",
     {{"Path", tk_list, tk_external},
      {"Inputs", tk_list, tk_component},
      {"StandIn", tk_list, tk_external},
      {"Place", tk_list, tk_double}}},
    // A component of its way that was deleted showed the product "Deleted", at "Place".
    {"CONNECTOR",
     {{"Path", tk_list, tk_external},
      {"Target", tk_external},
      {"_ShapeConnector", tk_octet},
      {"Deleted", tk_specobject},
      {"Place", tk_list, tk_double}}},
    // The name of a published element stands in "_CntrName", where the source stood at the last update in "Place".
    {"PRDCONTEXTINPUT",
     {{"Connector", tk_external, {}, sp_IN}, {"_CntrName", tk_string}, {"Place", tk_list, tk_double}}},
};

void CreateTypes(const QORIContainer_var& container) {
  for (auto& type : types) {
    auto startUp = CreateStartUp(type.name, type.name, "QORISpecObject", container, "", nullptr);
    for (auto& attribute : type.attributes)
      attribute.kind == tk_list ? startUp->AddAttribute(attribute.name, tk_list, attribute.element, attribute.quality)
                                : startUp->AddAttribute(attribute.name, attribute.kind, attribute.quality);
  }
}

const qor::CatalogBuilder products("ProductModel.feat", CreateTypes);
}  // namespace
