#include "commands/frame/pages.h"

#include <algorithm>
#include <memory>
#include <string>

#include "commands/frame/QORIRootProperties.h"
#include "commands/workshops/QORIGenericFactory.h"
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"

namespace qor {
// Editors come from factories that extend either of the editor managers.
static std::vector<QORIGenericFactory_var> Factories() {
  std::vector<QORIGenericFactory_var> factories;
  std::vector<std::string> known;
  for (const char* manager : {"QOREditorManager", "QOREditorManager2"})
    for (const Extender& extender : FindExtenders(manager, QORIGenericFactory::ClassId())) {
      if (std::find(known.begin(), known.end(), extender.className) != known.end()) continue;
      QORIGenericFactory_var factory = Take(CreateByName(extender.className.c_str()));
      if (!factory) continue;
      known.push_back(extender.className);
      factories.push_back(factory);
    }
  return factories;
}

// The editors that the first selected object names, nearest the leaf.
static std::unique_ptr<QORListValQORUnicodeString> EditorNames(const QORListValQORBaseUnknown_var& selection) {
  if (!selection.Size()) return nullptr;
  auto* path = dynamic_cast<QORPathElement*>(selection[1]->GetImpl());
  QORIRootProperties_var properties = path ? Take(path->SearchObject(QORIRootProperties::ClassName())) : selection[1];
  if (!properties) return nullptr;
  QORBaseUnknown* owner = properties->GetAssociatedObject();
  if (path && owner && !owner->IsEqual(path->GetLeafElement())) return nullptr;
  return std::unique_ptr<QORListValQORUnicodeString>(properties->GetListOfEditors());
}

bool HasPropertyPages(const QORListValQORBaseUnknown_var& selection) {
  auto names = EditorNames(selection);
  return names && names->Size();
}

std::vector<PropertyPage> FindPropertyPages(const QORListValQORBaseUnknown_var& selection) {
  std::vector<PropertyPage> pages;
  auto names = EditorNames(selection);
  if (!names) return pages;
  auto factories = Factories();
  for (const QORUnicodeString& name : *names)
    for (const auto& factory : factories) {
      if (!factory->Support(name)) continue;
      PropertyPage page{Take(factory->Create(QORIEditProperties::ClassName())), {}};
      if (page.editor) page.editor->ExtractFromSelection(page.extracted, selection);
      if (page.extracted.Size()) pages.push_back(page);
      break;
    }
  return pages;
}

template <class Editor>
static std::vector<Editor> FindEditors(const char* interfaceName) {
  std::vector<Editor> editors;
  for (const auto& factory : Factories())
    if (Editor editor = Take(factory->Create(interfaceName)); editor) editors.push_back(editor);
  return editors;
}

std::vector<QORIEditProperties_var> FindPropertyEditors() {
  return FindEditors<QORIEditProperties_var>(QORIEditProperties::ClassName());
}

std::vector<QORIUserSettings_var> FindOptionPages() {
  return FindEditors<QORIUserSettings_var>(QORIUserSettings::ClassName());
}
}  // namespace qor
