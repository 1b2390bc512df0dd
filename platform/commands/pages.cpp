#include "commands/pages.h"

#include <algorithm>
#include <memory>
#include <string>

#include "commands/QORIGenericFactory.h"
#include "commands/QORIRootProperties.h"
#include "features/QORPathElement.h"

namespace qor {
// Editors come from factories that extend either of the editor managers.
static std::vector<QORIGenericFactory_var> Factories(std::vector<std::string>* names = nullptr) {
  std::vector<QORIGenericFactory_var> factories;
  std::vector<std::string> known;
  for (const char* manager : {"QOREditorManager", "QOREditorManager2"})
    for (const Extender& extender : FindExtenders(manager, QORIGenericFactory::ClassId())) {
      if (std::find(known.begin(), known.end(), extender.className) != known.end()) continue;
      QORBaseUnknown* made = CreateByName(extender.className.c_str());
      QORIGenericFactory_var factory = QORBaseUnknown_var(made);
      if (made) made->Release();
      if (!factory) continue;
      known.push_back(extender.className);
      factories.push_back(factory);
    }
  if (names) *names = known;
  return factories;
}

static QORBaseUnknown_var Make(const QORIGenericFactory_var& factory, const char* interfaceName) {
  QORBaseUnknown* made = factory->Create(interfaceName);
  QORBaseUnknown_var answer(made);
  if (made) made->Release();
  return answer;
}

// The editors that the first selected object names, nearest the leaf.
static std::unique_ptr<QORListValQORUnicodeString> EditorNames(const QORListValQORBaseUnknown_var& selection) {
  if (!selection.Size()) return nullptr;
  auto* path = dynamic_cast<QORPathElement*>(selection[1]->GetImpl());
  QORBaseUnknown* found = path ? path->SearchObject(QORIRootProperties::ClassName()) : nullptr;
  QORIRootProperties_var properties = path ? QORBaseUnknown_var(found) : selection[1];
  if (found) found->Release();
  return std::unique_ptr<QORListValQORUnicodeString>(properties ? properties->GetListOfEditors() : nullptr);
}

std::vector<PropertyPage> FindPropertyPages(const QORListValQORBaseUnknown_var& selection) {
  std::vector<PropertyPage> pages;
  auto names = EditorNames(selection);
  if (!names) return pages;
  auto factories = Factories();
  for (const QORUnicodeString& name : *names)
    for (const auto& factory : factories) {
      if (!factory->Support(name)) continue;
      PropertyPage page{Make(factory, QORIEditProperties::ClassName()), {}};
      if (page.editor) page.editor->ExtractFromSelection(page.extracted, selection);
      if (page.extracted.Size()) pages.push_back(page);
      break;
    }
  return pages;
}

std::vector<QORIUserSettings_var> FindOptionPages() {
  std::vector<QORIUserSettings_var> pages;
  for (const auto& factory : Factories())
    if (QORIUserSettings_var page = Make(factory, QORIUserSettings::ClassName()); page) pages.push_back(page);
  return pages;
}
}  // namespace qor
