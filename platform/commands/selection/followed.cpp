#include "commands/selection/followed.h"

#include <algorithm>
#include <unordered_map>

#include "features/CORBAAny.h"
#include "features/QORILinkableObject.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "system/errors.h"

namespace {
class Followed {
 public:
  explicit Followed(const QORPathElement_var& path) : path(path) { Remember(); }

  bool HasNames() const { return bool(context); }

  bool IsKept() const;
  bool Renew();

 private:
  void Remember();
  QORBaseUnknown_var Find(const _SEQUENCE_octet& name) const;

  QORPathElement_var path;
  const QORBaseUnknown* named = nullptr;  // the leaf that the names are for: only compared
  QORINamingContext_var context;
  std::vector<_SEQUENCE_octet> names;  // of the leaf and of what stands beside it, such as the axis of a round face
};
}  // namespace

// It is never freed: at the end of the program, what it holds may be gone before it.
static std::unordered_map<QORPathElement*, Followed>& AllFollowed() {
  static auto& all = *new std::unordered_map<QORPathElement*, Followed>;
  return all;
}

// A feature stays the same object as long as it exists.
void Followed::Remember() {
  QORILinkableObject_var leaf = path->GetLeafElement();
  if (!leaf || QORISpecObject_var(leaf)) return;
  named = path->GetLeafElement();
  context = leaf->GetNamingContext(QORINamingContext::ClassName());
  names.clear();
  for (const QORILinkableObject_var object : path->ListAtLeaf()) {
    names.emplace_back();
    if (object) Flush(qor::Guard([&] { object->GetIdentifier(names.back()); }));
  }
}

QORBaseUnknown_var Followed::Find(const _SEQUENCE_octet& name) const {
  QORBaseUnknown_var found;
  Flush(qor::Guard([&] {
    found = qor::Take(context->ResolveConnector(name, ResolveMode::Exact, QORILinkableObject::ClassName()));
  }));
  return found;
}

bool Followed::Renew() {
  if (!context || path->GetLeafElement() != named || QORILinkableObject_var(path->GetLeafElement())) return false;
  QORBaseUnknown_var leaf = Find(names[0]);
  if (!leaf) return false;
  std::vector<QORBaseUnknown_var> former = path->ListAtLeaf(), now{leaf};
  for (std::size_t i = 1; i < std::min(former.size(), names.size()); ++i)
    if (QORBaseUnknown_var beside = names[i].empty() ? former[i] : Find(names[i])) now.push_back(beside);
  path->ReplaceAtLeaf(now);
  Remember();
  return true;
}

bool Followed::IsKept() const {
  path->AddRef();
  return path->Release() > 1;
}

void qor::Follow(QORPathElement* picked) {
  if (!picked || AllFollowed().count(picked)) return;
  if (Followed followed(picked); followed.HasNames()) AllFollowed().emplace(picked, followed);
}

bool qor::RenewFollowed() {
  std::erase_if(AllFollowed(), [](const auto& one) { return !one.second.IsKept(); });
  bool any = false;
  for (auto& [path, followed] : AllFollowed()) any |= followed.Renew();
  return any;
}
