// The start-ups of parameters, relations and their sets: the catalog "Literals.feat".
#include "features/startups.h"
#include "knowledge/literals.h"

namespace {
struct Declaration {
  const char* name;
  TCKind kind, elements;
  QORAttrInOut quality;
};

constexpr TCKind single = TCKind(0);
constexpr int everything = 4;  // what a user may do with a new parameter or relation

QORISpecObject_var Create(const char* type, const QORISpecObject_var& superType, const QORIContainer_var& container,
                          std::initializer_list<Declaration> declarations) {
  QORISpecObject_var startUp = CreateStartUp(type, type, QORISpecObject::ClassName(), container,
                                             !superType ? QORUnicodeString() : superType->GetType(), superType);
  for (auto& [name, kind, elements, quality] : declarations)
    elements == single ? startUp->AddAttribute(name, kind, quality)
                       : startUp->AddAttribute(name, kind, elements, quality);
  return startUp;
}

void CreateLiterals(const QORIContainer_var& container) {
  QORISpecObject_var literal = Create("Literal", nullptr, container, {});
  for (int slot = 0; slot < int(cke::Slot::Count); ++slot) {
    auto& [name, kind, quality] = cke::RecordOf(cke::Slot(slot));
    literal->AddAttribute(name, kind, quality);
  }
  literal->GetAttribute("UserAccess")->SetInteger(everything);

  QORISpecObject_var relation = Create("Relation", nullptr, container,
                                       {{"Inputs", tk_list, tk_specobject, sp_IN},
                                        {"Outputs", tk_list, tk_specobject, sp_NEUTRAL},
                                        {"Activity", tk_component, single, sp_IN},
                                        {"UserAccess", tk_integer, single, sp_NEUTRAL},
                                        {"Comment", tk_string, single, sp_NEUTRAL}});
  relation->GetAttribute("UserAccess")->SetInteger(everything);
  Create("Formula", relation, container, {{"Body", tk_string, single, sp_IN}});
  Create("DesignTable", relation, container,
         {{"SheetFile", tk_string, single, sp_IN},
          {"Columns", tk_list, tk_string, sp_IN},
          {"Current", tk_integer, single, sp_IN}});

  for (const char* set : {"ParameterSet", "RelationSet"})
    Create(set, nullptr, container, {{"_FtrList", tk_list, tk_component, sp_IN}});
}

const qor::CatalogBuilder literals("Literals.feat", CreateLiterals);
}  // namespace
