#include "system/component.h"
#include <dlfcn.h>
#include <algorithm>
#include <cstring>
#include <list>
#include <map>
struct Pair {
  QORMetaClass* itf;
  qor::Face face;
  qor::Condition condition;
};
struct Dictionary {
  std::map<std::string, QORMetaClass*> classes;
  std::map<std::string, std::vector<QORMetaClass*>> extensions;  // by the type extended
  std::map<QORMetaClass*, std::list<Pair>> pairs;                // a condition may load more while they are walked
  std::multimap<GUID, std::string> index;                        // interface -> deliverables not loaded yet
};
static Dictionary& dict() {
  static auto* d = new Dictionary;
  return *d;
}  // made on first use, never destroyed

QORMetaClass* fct_RetrieveMetaObject(const char* name, ENUMTypeOfClass kind, QORMetaClass* base,
                                     std::vector<const char*> types, const char* framework, GUID id,
                                     qor::Object* (*create)()) {
  auto& m = dict().classes[name];
  if (std::uint64_t h[2] = {std::hash<std::string>{}(name), 1}; id == GUID{})
    std::memcpy(&id, h, sizeof id);  // classes have identifiers too
  if (!m) {
    m = new QORMetaClass{name, framework, kind, base, id, create};
    for (auto* t : types) m->SetExtensionOf(t);
  }
  return m;
}
QORMetaClass* fct_FindMetaObject(const char* name) {
  auto found = dict().classes.find(name);
  return found == dict().classes.end() ? nullptr : found->second;
}
void QORMetaClass::SetExtensionOf(const char* type) { dict().extensions[type].push_back(this); }
QORMetaClass* QORBaseUnknown::MetaObject() {
  static auto* m = fct_RetrieveMetaObject("QORBaseUnknown", Interface, nullptr, {}, "SysKernel");
  return m;
}
QORFillDictionary::QORFillDictionary(QORMetaClass* c, QORMetaClass* i, qor::Face f, qor::Condition k) {
  dict().pairs[c].push_back({i, f, k});
}

namespace qor {
void Index(const GUID& interfaceId, const char* library) { dict().index.emplace(interfaceId, library); }

HRESULT Object::QueryInterface(const GUID& id, void** out) {
  if (impl) return impl->QueryInterface(id, out);
  if (id == MetaObject()->id) return AddRef(), *out = this, S_OK;
  auto& d = dict();
  for (auto i = d.index.find(id); i != d.index.end();
       i = d.index.find(id)) {  // load before the search, not after a miss
    auto library = i->second;
    d.index.erase(i);
    dlopen(library.c_str(), RTLD_NOW | RTLD_GLOBAL | RTLD_NODELETE);
  }
  for (bool exact : {true, false})  // second round: a derived interface answers for its base
    for (auto* type = GetMetaObject(); type; type = type->base) {  // late types, then classes: most specific first
      auto here = d.extensions[type->name];
      here.push_back(type);
      bool refused = false;
      for (auto* m : here)
        for (auto* c = m; c; c = m == type ? nullptr : c->base)
          for (auto& p : d.pairs[c]) {
            auto* i = exact ? p.itf : p.itf->base;
            while (!exact && i && i->id != id) i = i->base;
            if (!i || i->id != id) continue;
            if (p.condition && !p.condition(this, &p.itf->id)) {
              refused = true;
              continue;
            }
            if (auto* e = m == type ? this : Extension(m)) {
              auto* face = p.face(e);
              face->AddRef();
              *out = face;
              return S_OK;
            }
          }
      if (refused) return *out = nullptr, E_NOINTERFACE;  // no less specific type may answer instead
    }
  for (auto* o : delegates)
    if (!o->IsNull() && o->QueryInterface(id, out) == S_OK) return S_OK;
  return *out = nullptr, E_NOINTERFACE;
}
QORBaseUnknown* Object::QueryInterface(const char* name) {
  void* p = nullptr;
  if (auto* c = dict().classes[name]) QueryInterface(c->id, &p);
  return static_cast<QORBaseUnknown*>(p);
}
int Object::IsAKindOf(const char* n) const {  // of an extension: its own class, then its object's
  for (auto* m = GetMetaObject(); m; m = m->base)
    if (m->name == n) return 1;
  return impl && impl->IsAKindOf(n);
}
thread_local Object* Object::extended = nullptr;
Object* Object::Extension(QORMetaClass* m) {
  for (auto& [k, e] : extensions)
    if (k == m) return e;
  if (dying || !m->create) return nullptr;
  extended = this;
  auto* e = m->create();
  extended = nullptr;
  if (e) extensions.emplace_back(m, e);
  return e;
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
