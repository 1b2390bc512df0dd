// What a part was drawn on stands in two files: the part knows the way to itself, and the assembly has the connectors
// to the others. Copies take over both. When the assembly is closed without saving, its half is as it was saved again,
// while the part may stay open in another window: then its half has to go back, too.
#include <algorithm>
#include <map>
#include <memory>

#include "features/documents/QORDocument.h"
#include "features/documents/links.h"
#include "features/journal/Journal.h"
#include "features/records/attributes.h"
#include "features/records/copy.h"
#include "products/model.h"
#include "system/events.h"

namespace products {
namespace {
// A link to the same feature, or to what has its name once its document is open again.
features::LinkPtr CopyOf(const features::LinkPtr& link) {
  auto copy = std::make_unique<features::Link>(*link);
  if (link->Get()) copy->name = features::ExternalName(*link->target);
  return copy;
}

features::Value CopyOf(const features::Value& value) {
  if (auto* single = std::get_if<features::LinkPtr>(&value)) return CopyOf(*single);
  if (auto* numbers = std::get_if<features::Doubles>(&value)) return *numbers;
  features::Links copies;
  if (auto* list = std::get_if<features::Links>(&value))
    for (const features::LinkPtr& link : *list) copies.push_back(CopyOf(link));
  return copies.empty() ? features::Value() : features::Value(std::move(copies));
}

struct Held {
  features::Ref<Feature> feature;
  Name attribute;
  features::Value value;
};

// The ways of a context and of its inputs.
std::vector<Held> ListWays(Feature& context) {
  std::vector<Held> ways;
  for (Name name : {Attribute().path, Attribute().standIn, Attribute().place})
    ways.push_back({&context, name, CopyOf(context.Read(name))});
  for (Feature* input : features::Components(context))
    ways.push_back({input, Attribute().connector, CopyOf(input->Read(Attribute().connector))});
  return ways;
}

QORDocument* AssemblyOf(Feature& context) {
  auto* path = std::get_if<features::Links>(&context.Read(Attribute().path));
  Feature* root = path && !path->empty() ? path->front()->target : nullptr;
  return root ? static_cast<QORDocument*>(root->container->document) : nullptr;
}

class SavedWays : public QOREventSubscriber {
 public:
  explicit SavedWays(QORDocument& assembly) : assembly(&assembly) {
    AddCallback(&assembly, QORDocument::Closing, &SavedWays::OnClosing);
  }

  static SavedWays& Of(QORDocument& assembly) {
    auto& ways = All()[&assembly];
    if (!ways) ways = std::make_unique<SavedWays>(assembly);
    return *ways;
  }

  void Keep(Feature& context) {
    if (std::exchange(saved, assembly->savedContent) != assembly->savedContent) contexts.clear();
    if (!contexts.contains(&context)) contexts[&context] = ListWays(context);
  }

 private:
  static std::map<QORDocument*, std::unique_ptr<SavedWays>>& All() {
    static auto& all = *new std::map<QORDocument*, std::unique_ptr<SavedWays>>;
    return all;
  }

  void OnClosing(const char*, void*, QORNotification*, void*, long) {
    const auto self = All().extract(assembly);
    if (!assembly->IsChanged() || saved != assembly->savedContent) return;
    for (auto& [context, ways] : contexts)
      if (!context->IsNull() && !LeadsElsewhere(*context)) Restore(*context, ways);
  }

  // To an assembly that is still open.
  bool LeadsElsewhere(Feature& context) const {
    const QORDocument* now = AssemblyOf(context);
    return now && now != assembly;
  }

  static void Restore(Feature& context, std::vector<Held>& ways) {
    features::Journal::Pause pause;
    for (auto& [feature, attribute, value] : ways)
      if (!feature->IsNull()) feature->Write(attribute, std::move(value));
    context.container->document->SetChanged();
  }

  QORDocument* const assembly;
  std::uint64_t saved = 0;
  std::map<features::Ref<Feature>, std::vector<Held>> contexts;
};
}  // namespace

void KeepAsSaved(Feature& context) {
  QORDocument* assembly = context.IsAKindOf("PRDCONTEXT") ? AssemblyOf(context) : nullptr;
  if (assembly && assembly != context.container->document && !assembly->IsNull())
    SavedWays::Of(*assembly).Keep(context);
}
}  // namespace products
