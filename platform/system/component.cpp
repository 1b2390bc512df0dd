// How objects find their answers: extensions live as long as their object, delegates are asked last.
#include "system/component.h"

#include <algorithm>

#include "system/dictionary.h"

namespace qor {
HRESULT Object::QueryInterface(const GUID& id, void** out) {
  if (impl) return impl->QueryInterface(id, out);
  auto give = [out](QORBaseUnknown* face) {
    face->AddRef();
    *out = face;
    return S_OK;
  };
  static const GUID root = MetaObject()->id;
  if (id == root) return give(this);
  const auto& found = FindCandidates(GetMetaObject(), id);
  if (found->size() && !found->front().pair->condition)  // no foreign code runs: nothing can change the candidates
    if (Object* answers = Existing(found->front().extension)) return give(found->front().pair->face(answers));

  auto candidates = found;  // a condition or a constructor may register more classes
  int refused = -1;
  for (const Candidate& candidate : *candidates) {
    if (refused >= 0 && candidate.step != refused) break;  // no less specific type may answer instead
    const Pair& pair = *candidate.pair;
    if (pair.condition && !pair.condition(this, &pair.itf->id))
      refused = candidate.step;
    else if (Object* answers = Extension(candidate.extension))
      return give(pair.face(answers));
  }
  if (refused < 0)
    for (auto* o : delegates)
      if (!o->IsNull() && o->QueryInterface(id, out) == S_OK) return S_OK;
  *out = nullptr;
  return E_NOINTERFACE;
}

QORBaseUnknown* Object::QueryInterface(const char* name) {
  void* p = nullptr;
  if (const GUID* id = name ? FindInterface(name) : nullptr) QueryInterface(*id, &p);
  return static_cast<QORBaseUnknown*>(p);
}

int Object::IsAKindOf(const char* n) const {  // of an extension: its own class, then its object's
  for (auto* m = GetMetaObject(); m; m = m->base)
    if (m->name == n) return 1;
  return impl && impl->IsAKindOf(n);
}

thread_local Object* Object::extended = nullptr;

Object* Object::Existing(QORMetaClass* m) {
  if (!m) return this;
  for (auto& [k, e] : extensions)
    if (k == m) return e;
  return nullptr;
}

// Its constructor may lead to others who ask for it in their turn. They get no answer yet: there must not be two.
Object* Object::Extension(QORMetaClass* m) {
  if (Object* existing = Existing(m)) return existing;
  auto entry = [&] { return std::ranges::find(extensions, m, [](auto& extension) { return extension.first; }); };
  if (dying || !m->create || entry() != extensions.end()) return nullptr;
  extensions.emplace_back(m, nullptr);
  extended = this;
  Object* made = nullptr;
  try {
    made = m->create();
  } catch (...) {
    extended = nullptr;
    extensions.erase(entry());
    throw;
  }
  extended = nullptr;
  extensions.erase(entry());
  if (made) extensions.emplace_back(m, made);  // last, so it goes before what its constructor needed
  return made;
}

unsigned long Object::Release() {
  if (impl) return impl->Release();
  if (--count) return count;
  count = 1 << 30;
  Drop();
  delete this;
  return 0;  // handles taken while dying do no harm
}

void Object::Drop() {
  dying = true;
  DropEvents();
  while (!extensions.empty()) {
    delete extensions.back().second;
    extensions.pop_back();
  }
  for (auto* s : std::exchange(sides, {})) delete s;
  for (auto* o : std::exchange(delegates, {})) o->Release();
}
}  // namespace qor

int QORBaseUnknown::AddDelegatedInterface(QORBaseUnknown* o) {
  auto* me = dynamic_cast<qor::Object*>(GetImpl());
  o = o ? o->GetImpl() : nullptr;
  if (!me || !o || o == me || std::count(me->delegates.begin(), me->delegates.end(), o)) return 1;
  o->AddRef();
  me->delegates.push_back(o);
  return 0;
}

int QORBaseUnknown::RemoveDelegatedInterface(QORBaseUnknown* o, int) {
  auto* me = dynamic_cast<qor::Object*>(GetImpl());
  if (!me || !o || !std::erase(me->delegates, o->GetImpl())) return 1;
  o->Release();
  return 0;
}

QORDelegatedInterface* QORBaseUnknown::ListDelegatedInterface() const {
  auto* me = dynamic_cast<qor::Object*>(GetImpl());
  QORDelegatedInterface* first = nullptr;
  for (size_t i = me ? me->delegates.size() : 0; i-- > 0;) first = new QORDelegatedInterface{me->delegates[i], first};
  return first;
}
