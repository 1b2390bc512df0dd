// Documents store instances of these types, so names and kinds are a file format.
#include "TagCore/model/catalog.h"

#include <vector>

#include "commands/frame/QORFrmEditor.h"
#include "features/QORICatalogManager.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"

namespace {
constexpr const char *Catalog = "QORVMKMarkerStUp.feat", *StartUps = "MarkerStartupContainer";

struct Attribute {
  const char* name;
  TCKind kind;
  TCKind elements = {};
};

struct Type {
  const char* name;
  std::vector<Attribute> attributes;
};

const std::vector<Type> types = {
    {"QOR2DMarker",
     {{"MarkerType", tk_integer},
      {"MarkerCamera", tk_string},
      {"MarkerPoint", tk_integer},
      {"MarkerPosition", tk_list, tk_double},
      {"MarkerText", tk_string},
      {"MarkerFather", tk_specobject},
      {"MarkerRoot", tk_external}}},
    {"QOR3DMarker",
     {{"MarkerName", tk_string},
      {"MarkerType", tk_integer},
      {"MarkerPosition", tk_list, tk_double},
      {"MarkerText", tk_string},
      {"MarkerBSphere", tk_double},
      {"MarkerRoot", tk_external}}},
    {"QORVMKUrlFeat",
     {{"VMKUrlElement", tk_external},
      {"VMKUrlLink", tk_list, tk_external},
      {"VMKUrlFriendlyName", tk_string},
      {"VMKUrlMessage", tk_string},
      {"VMKUrlPosition", tk_list, tk_double}}},
};

void Declare(const QORISpecObject_var& startUp, const Attribute& attribute) {
  if (attribute.kind == tk_list)
    startUp->AddAttribute(attribute.name, tk_list, attribute.elements, sp_NEUTRAL);
  else
    startUp->AddAttribute(attribute.name, attribute.kind, sp_NEUTRAL);
}

QORISpecObject_var MakeStartUp(const QORUnicodeString& name, const Type& type, const QORIContainer_var& container) {
  QORISpecObject_var made = CreateStartUp(name, type.name, QORISpecObject::ClassName(), container, "", nullptr);
  for (auto& attribute : type.attributes) Declare(made, attribute);
  return made;
}

const Type& TypeNamed(std::string_view name) {
  return *std::ranges::find_if(types, [&](auto& type) { return type.name == name; });
}

// Keys of attributes are found only through start-ups of the catalog itself.
const qor::CatalogBuilder builder(Catalog, [](const QORIContainer_var& catalog) {
  for (auto& type : types) MakeStartUp(type.name, type, catalog);
});
}  // namespace

QORBaseUnknown_var markers::GetEditedDocument() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  return editor ? editor->GetDocument() : nullptr;
}

QORBaseUnknown_var markers::GetCompoundContainer(const QORBaseUnknown_var& object) {
  QORDocument* document = QORDocument::Of(object);
  return document ? document->GetCompoundContainer() : nullptr;
}

QORIContainer_var GetMarkerStartupContainer() {
  QORBaseUnknown_var compound = markers::GetCompoundContainer(markers::GetEditedDocument());
  if (!compound) return nullptr;
  for (const auto& member : QORIContainer_var(compound)->ListMembers(QORIContainer::ClassName()))
    if (member->GetImpl()->IsAKindOf(StartUps)) return member;
  QORIFactoryOfContainers_var factory = compound;
  return factory ? factory->CreateContainer(StartUps, QORIContainer::ClassName(), "QORFeatCont") : nullptr;
}

void QORMarkerInitCatalog() {
  if (QORICatalogManager_var manager = GetMarkerStartupContainer())
    manager->OpenCatalog(Catalog, QORIContainer::ClassName());
}

QORISpecObject_var markers::NeedStartUp(const QORUnicodeString& name, const char* type, const char* interfaceName,
                                        const std::initializer_list<const char*>& addedLater) {
  QORIContainer_var container = GetMarkerStartupContainer();
  if (!container) return nullptr;
  QORMarkerInitCatalog();
  QORISpecObject_var startUp = FindStartUp(interfaceName, name, type, container);
  if (!startUp) return MakeStartUp(name, TypeNamed(type), container);
  for (const char* later : addedLater)
    for (auto& attribute : TypeNamed(type).attributes)
      if (std::string_view(attribute.name) == later && !startUp->GetAttribute(later)) Declare(startUp, attribute);
  return startUp;
}
