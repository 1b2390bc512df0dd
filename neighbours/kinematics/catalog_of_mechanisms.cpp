// The feature catalog "QORSiMuStUpDocument.feat": mechanisms with their lists of joints and commands. Documents store
// instances of these types, so names and kinds are a file format.
#include "features/startups.h"

namespace {
struct MechanismAttribute {
  const char* name;
  TCKind kind, elements = {};
};

struct MechanismType {
  const char* name;
  std::vector<MechanismAttribute> attributes;
};

const MechanismType mechanismTypes[] = {
    {"MechanismFeat", {{"_jointList", tk_component}, {"_cmdList", tk_component}, {"_fix", tk_specobject}}},
    {"JointList", {{"_joints", tk_list, tk_component}}},
    {"CmdList", {{"_commands", tk_list, tk_component}}},
    // The two parts are connectors, which find products at any depth again.
    {"Joint",
     {{"_type", tk_integer},
      {"_part1", tk_specobject},
      {"_part2", tk_specobject},
      {"_constraints", tk_list, tk_specobject}}},
    {"Command", {{"_type", tk_integer}, {"_joint", tk_specobject}}},
};

const qor::CatalogBuilder mechanisms("QORSiMuStUpDocument.feat", [](const QORIContainer_var& catalog) {
  for (auto& [name, attributes] : mechanismTypes) {
    QORISpecObject_var startUp = CreateStartUp(name, name, QORISpecObject::ClassName(), catalog, "", nullptr);
    for (auto& [attribute, kind, elements] : attributes)
      kind == tk_list ? startUp->AddAttribute(attribute, kind, elements, sp_NEUTRAL)
                      : startUp->AddAttribute(attribute, kind, sp_NEUTRAL);
  }
});
}  // namespace
