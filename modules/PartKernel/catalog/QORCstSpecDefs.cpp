#include "PartKernel/catalog/QORCstSpecDefs.h"

#include <vector>

#include "features/startups.h"

struct DisplayType {
  const char *name, *above;
  std::vector<QORCstSpecDefsTable> attributes;
};

// The rows stand in the order of QORCstSpecDefs::Type.
static const DisplayType types[] = {
    {"style3d", "MechanicalFeature", {}},
    {"dimension3d",
     "style3d",
     {{"vertical_offset", tk_double, 0}, {"center_offset", tk_double, 0}, {"vertical_callout_offset", tk_double, 0}}},
    {"iconicDimension3d", "style3d", {}},
    {"MFstaticConstraint", "MechanicalRoot", {}},
    {"MFparameter", "MFstaticConstraint", {{"MAvalue", tk_specobject, 0}}},
    {"MFconstraint",
     "MFstaticConstraint",
     {{"MAvalue", tk_specobject, 0}, {"elts", tk_specobject, 1}, {"type", tk_specobject, 0}, {"mode", tk_string, 0}}},
    {"MFiconsPlug",
     "MFstaticConstraint",
     {{"elt", tk_specobject, 0}, {"coords", tk_double, 1}, {"count", tk_integer, 0}}},
    {"MFdimension",
     "MFstaticConstraint",
     {{"MADvalue", tk_component, 1},
      {"MADmath", tk_double, 1},
      {"MADtype", tk_specobject, 0},
      {"MADflags", tk_integer, 0},
      {"MADmode", tk_string, 0}}},
};

// Declares what is missing; numbers start at zero.
static void Initialize(const QORISpecObject_var& startUp, const std::vector<QORCstSpecDefsTable>& attributes) {
  for (auto& [name, kind, list] : attributes) {
    if (startUp->GetAttribute(name)) continue;
    if (list) {
      startUp->AddAttribute(name, tk_list, TCKind(kind), sp_NEUTRAL);
      continue;
    }
    QORISpecAttribute_var attribute = startUp->AddAttribute(name, TCKind(kind), sp_NEUTRAL);
    if (kind == tk_double) attribute->SetDouble(0);
    if (kind == tk_integer) attribute->SetInteger(0);
    if (kind == tk_boolean) attribute->SetBoolean(0);
  }
}

void QORCstSpecDefs::MapAllAttributes(QORBaseUnknown* object) {
  if (mapped) return;
  create = 0;
  CreateAllStartup(object);
  create = 1;
  mapped = 1;
}

void QORCstSpecDefs::CreateAllStartup(QORBaseUnknown* object) {
  container = object;
  for (int i = 0; i < Count; ++i) {
    auto& [name, above, attributes] = types[i];
    startUps[i] = FindStartUp(name);
    if (!create) continue;
    if (!startUps[i])
      startUps[i] = CreateStartUp(name, name, QORISpecObject::ClassName(), container, above, FindStartUp(above));
    Initialize(startUps[i], attributes);
  }
}

QORISpecObject_var QORCstSpecDefs::FindStartUp(const QORUnicodeString& name) const {
  return ::FindStartUp(QORISpecObject::ClassName(), name, name, container);
}

QORISpecObject_var QORCstSpecDefs::Instanciate(Type type, const QORIContainer_var& in) const {
  return startUps[type] ? qor::Take(startUps[type]->Instanciate("", in, 0)) : nullptr;
}

QORUnicodeString QORFStringBlocFix(QORIBloc_var bloc) {
  switch (bloc->IsFixed()) {
    case Fixed:
      return " **";
    case Unfixed:
      return "  ";
    case ForNextUpdate:
      return "* ";
    default:
      return "? ";
  }
}
