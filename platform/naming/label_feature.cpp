#include "naming/label_feature.h"

#include <algorithm>
#include <map>
#include <memory>

#include "features/QORICatalogManager.h"
#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecAttrAccess.h"
#include "features/startups.h"
#include "naming/QORBrpAnalyseImpact.h"
#include "naming/QORReportErrors.h"
#include "naming/identifiers.h"

namespace {
constexpr const char *Catalog = "Naming.feat", *Type = "NamingLabel", *TextOfLabel = "Text", *Features = "Features";
constexpr int Gone = -1;  // number of a feature that does not exist any more

const qor::CatalogBuilder builder(Catalog, [](const QORIContainer_var& catalog) {
  auto startup = CreateStartUp(Type, Type, QORISpecObject::ClassName(), catalog, "", {});
  startup->AddAttribute(TextOfLabel, tk_string, sp_NEUTRAL);
  startup->AddAttribute(Features, tk_list, tk_specobject, sp_NEUTRAL);
});

QORISpecObject_var StartUpFor(const QORIContainer_var& container) {
  QORICatalogManager_var catalogs = container;
  if (catalogs) catalogs->OpenCatalog(Catalog, QORIContainer::ClassName());
  auto startup = FindStartUp(QORISpecObject::ClassName(), Type, Type, container);
  if (!startup) qor::Raise(new QORReportInternalError("no start-up for labels"));
  return startup;
}
}  // namespace

namespace qor::naming {
QORISpecObject_var CreateLabelFeature(const Label* label, const QORIContainer_var& container) {
  auto feature = Take(StartUpFor(container)->Instanciate("", container, 0));
  QORINamingContext_var context = container;
  auto links = feature->GetAttribute(Features);
  std::map<int, int> positions;
  auto* stored = WithTags(label, [&](int number) {
    auto [known, isNew] = positions.emplace(number, int(positions.size()) + 1);
    if (isNew) links->SetSpecObject(FindFeature(number, context), known->second);
    return known->second;
  });
  feature->GetAttribute(TextOfLabel)->SetString(Text(stored).CastToCharPtr());
  return feature;
}

const Label* ReadLabelFeature(const QORISpecObject_var& labelFeature) {
  if (!labelFeature || !labelFeature->IsSubTypeOf(Type)) return nullptr;
  auto* stored = Parse(labelFeature->GetAttribute(TextOfLabel)->GetString().ToUtf8());
  auto links = labelFeature->GetAttribute(Features);
  return stored
             ? WithTags(stored,
                        [&](int position) {
                          int number =
                              position >= 1 && position <= links->Size() ? NumberOf(links->GetSpecObject(position)) : 0;
                          return number ? number : Gone;
                        })
             : nullptr;
}
}  // namespace qor::naming

void QORBrpAnalyseImpact(const QORISpecObject_var& feature, QORListPtrQORISpecObject& impacted, void*) {
  using Attributes = std::unique_ptr<QORListValQORISpecAttribute_var>;
  Attributes labels(feature->InverseAttrLink(QORISpecObject::ClassName(), Features));
  for (auto& attribute : *labels) {
    auto label = attribute->GetOwner();
    if (!label->IsSubTypeOf(Type)) continue;
    Attributes owners(label->InverseAttrLink(QORISpecObject::ClassName(), ""));
    for (auto& held : *owners) {
      QORISpecObject* owner = held->GetOwner();
      auto isKnown = [&](QORISpecObject* known) { return known->IsEqual(owner); };
      if (std::any_of(impacted.begin(), impacted.end(), isKnown)) continue;
      owner->AddRef();
      impacted.Append(owner);
    }
  }
}
