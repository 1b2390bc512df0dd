#include "system/dictionary.h"

#include <dlfcn.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <list>
#include <map>
#include <set>
#include <sstream>
#include <unordered_map>

#include "system/QORICreateInstance.h"
#include "system/environment.h"
#include "system/places.h"
#include "system/whole_files.h"

namespace fs = std::filesystem;

namespace {
// One line of an index: this class of a library that is not loaded yet extends the type with the interface.
struct Promise {
  std::string type, className, library;
};

struct Index {
  std::multimap<GUID, Promise> answers;
  std::map<std::string, GUID> interfaces;
  std::map<std::string, std::string> classes, commands;  // name -> library
  std::multimap<std::string, std::string> catalogs;
};

struct Key {
  QORMetaClass* type;
  GUID id;
  bool operator==(const Key&) const = default;
};

struct Hash {
  size_t operator()(const Key& key) const {
    std::uint64_t half;
    std::memcpy(&half, &key.id, sizeof half);
    return (reinterpret_cast<std::uintptr_t>(key.type) >> 4 ^ half) * 0x9E3779B97F4A7C15u >> 16;
  }
};

struct Dictionary {
  std::map<std::string, QORMetaClass*, std::less<>> classes;
  std::map<std::string, std::vector<QORMetaClass*>> extensions;  // by the type extended
  std::map<GUID, QORMetaClass*> identifiers;
  std::map<QORMetaClass*, std::list<qor::Pair>> pairs;  // candidates point to them
  std::map<std::string, qor::CommandFactory> commands;
  std::multimap<std::string, const void*> catalogs;
  std::unordered_map<Key, std::shared_ptr<const qor::Candidates>, Hash> found;
};

// Made on first use and never destroyed: libraries register while they are loaded, in any order.
Dictionary& dict() {
  static auto* d = new Dictionary;
  return *d;
}

void ReadIndex(Index& index, const fs::path& file) {
  std::string library = file.parent_path() / ("lib" + file.stem().string() + ".so");
  if (!fs::exists(library) || dlopen(library.c_str(), RTLD_LAZY | RTLD_NOLOAD)) return;  // linked: registers itself
  std::ifstream lines(file);
  for (std::string line; std::getline(lines, line);) {
    std::istringstream words(line);
    std::string kind, name, type, className;
    words >> kind >> name;
    if (kind == "class") index.classes.emplace(name, library);
    if (kind == "command") index.commands.emplace(name, library);
    if (kind == "catalog") index.catalogs.emplace(name, library);
    if (kind != "answers") continue;
    GUID id{};
    unsigned byte = 0;
    for (size_t i = 0; i < sizeof id && std::sscanf(name.c_str() + 2 * i, "%2x", &byte) == 1; ++i)
      reinterpret_cast<unsigned char*>(&id)[i] = (unsigned char)byte;
    words >> name >> type >> className;
    index.interfaces.emplace(name, id);
    index.answers.emplace(id, Promise{type, className, library});
  }
}

Index& index() {
  static auto* all = [] {
    auto* made = new Index;
    const char* further = QORGetEnv("QORLibraryPath");
    for (const std::string& folder : {qor::LibraryFolder(), std::string(further ? further : "")}) {
      std::error_code ignored;
      std::set<fs::path> files;  // a folder lists them in any order
      for (auto& entry : fs::directory_iterator(folder, ignored))
        if (entry.path().extension() == ".dic") files.insert(entry.path());
      for (const fs::path& file : files) ReadIndex(*made, file);
    }
    return made;
  }();
  return *all;
}

// Never unloaded: objects and the dictionary point into its code.
void Load(const std::string& library) {
  if (!dlopen(library.c_str(), RTLD_NOW | RTLD_GLOBAL | RTLD_NODELETE)) std::fprintf(stderr, "%s\n", dlerror());
}

// Takes the library that a name stands for out of a table of the index and loads it.
bool LoadFor(std::map<std::string, std::string>& table, const std::string& name) {
  auto entry = table.find(name);
  if (entry == table.end()) return false;
  std::string library = entry->second;
  table.erase(entry);
  Load(library);
  return true;
}

// Every library that could answer is loaded before the choice: one that is there already may only know a general class.
template <class Concerns>
void LoadAnswers(const GUID& id, Concerns&& concerns) {
  auto& answers = index().answers;
  for (auto [i, end] = answers.equal_range(id); i != end;) {
    if (!concerns(i->second.type)) {
      ++i;
      continue;
    }
    std::string library = i->second.library;
    answers.erase(i);
    Load(library);
    std::tie(i, end) = answers.equal_range(id);  // loading may have changed the table
  }
}

bool DerivesFrom(const QORMetaClass* m, const GUID& id) {
  while (m && m->id != id) m = m->base;
  return m;
}

// The object's types from the most specific one to the root; at each the extensions registered on it, with their bases,
// then the type's own class. What a class answers itself, perhaps on a condition, its bases do not answer for it. A
// second round takes interfaces that derive from the one asked.
qor::Candidates Search(QORMetaClass* object, const GUID& id) {
  auto& d = dict();
  qor::Candidates out;
  int step = 0;
  for (bool exact : {true, false})
    for (auto* type = object; type; type = type->base, ++step) {
      auto add = [&](QORMetaClass* extension, QORMetaClass* from) {
        auto before = out.size();
        if (auto pairs = d.pairs.find(from); pairs != d.pairs.end())
          for (auto& pair : pairs->second)
            if (exact ? pair.itf->id == id : pair.itf->id != id && DerivesFrom(pair.itf, id))
              out.push_back({extension, &pair, step});
        return out.size() > before;
      };
      if (auto extensions = d.extensions.find(type->name); extensions != d.extensions.end())
        for (auto* extension : extensions->second)
          for (auto* c = extension; c && !add(extension, c);) c = c->base;
      add(nullptr, type);
    }
  return out;
}
}  // namespace

QORMetaClass* fct_RetrieveMetaObject(const char* name, ENUMTypeOfClass kind, QORMetaClass* base,
                                     std::vector<const char*> types, const char* framework, GUID id,
                                     qor::Object* (*create)()) {
  auto& m = dict().classes[name];
  if (std::uint64_t h[2] = {std::hash<std::string>{}(name), 1}; id == GUID{})
    std::memcpy(&id, h, sizeof id);  // classes have identifiers too
  if (!m) m = new QORMetaClass{name, framework, kind, base, id, create};
  if (auto* other = dict().identifiers.emplace(m->id, m).first->second; other != m) {
    std::fprintf(stderr, "%s has the identifier of %s\n", name, other->name.c_str());
    std::abort();  // one of the two would answer for the other; the build of the library fails here
  }
  if (!m->create) m->create = create;  // a type may be known before the library that has its class
  QORMetaClass* known = m;
  for (auto* type : types) known->SetExtensionOf(type);
  return known;
}

QORMetaClass* fct_FindMetaObject(const char* name) {
  auto& classes = dict().classes;
  auto found = classes.find(std::string_view(name));
  if (found == classes.end() && LoadFor(index().classes, name)) found = classes.find(std::string_view(name));
  return found == classes.end() ? nullptr : found->second;
}

void QORMetaClass::SetExtensionOf(const char* type) {
  auto& extensions = dict().extensions[type];
  if (std::count(extensions.begin(), extensions.end(), this)) return;
  extensions.push_back(this);
  dict().found.clear();
}

QORMetaClass* QORBaseUnknown::MetaObject() {
  static auto* m = fct_RetrieveMetaObject("QORBaseUnknown", Interface, nullptr, {}, "SysKernel");
  return m;
}

QORFillDictionary::QORFillDictionary(QORMetaClass* c, QORMetaClass* i, qor::Face f, qor::Condition k) {
  dict().pairs[c].push_back({i, f, k});
  dict().found.clear();
}

QORFillDictionary::QORFillDictionary(const char* commandClass, qor::CommandFactory factory) {
  dict().commands[commandClass] = factory;
}

namespace qor {
const std::shared_ptr<const Candidates>& FindCandidates(QORMetaClass* type, const GUID& id) {
  auto& found = dict().found;
  if (auto known = found.find({type, id}); known != found.end()) return known->second;
  LoadAnswers(id, [type](const std::string& extended) {
    const QORMetaClass* m = type;
    while (m && m->name != extended) m = m->base;
    return m;
  });
  return found[{type, id}] = std::make_shared<const Candidates>(Search(type, id));
}

QORMetaClass* TypeByName(const std::string& name, QORMetaClass* base) {
  static auto* types = new std::map<std::pair<QORMetaClass*, std::string>, QORMetaClass>;
  QORMetaClass type{name, base->framework, Implementation, base, {}, nullptr};
  return &types->try_emplace({base, name}, type).first->second;
}

const GUID* FindInterface(const char* name) {
  auto& classes = dict().classes;
  if (auto found = classes.find(std::string_view(name)); found != classes.end()) return &found->second->id;
  auto promised = index().interfaces.find(name);
  return promised == index().interfaces.end() ? nullptr : &promised->second;
}

QORMetaClass* FindMetaObject(const GUID& id) {
  auto found = dict().identifiers.find(id);
  return found == dict().identifiers.end() ? nullptr : found->second;
}

// An extension of exactly this type that makes its instances goes before the class's own way.
QORBaseUnknown* CreateByName(const char* type) {
  const GUID& id = QORICreateInstance::ClassId();
  LoadAnswers(id, [type](const std::string& extended) { return extended == type; });
  for (auto* extension : std::vector(dict().extensions[type]))
    for (auto* c = extension; c; c = c->base)
      for (auto& pair : dict().pairs[c])
        if (pair.itf->id == id)
          if (Object* maker = extension->create()) {
            void* made = nullptr;
            HRESULT result = static_cast<QORICreateInstance*>(pair.face(maker))->CreateInstance(&made);
            maker->Release();
            return result == S_OK ? static_cast<QORBaseUnknown*>(made) : nullptr;
          }
  QORMetaClass* own = fct_FindMetaObject(type);
  return own && own->create ? own->create() : nullptr;
}

CommandFactory FindCommandFactory(const char* commandClass) {
  auto& commands = dict().commands;
  auto found = commands.find(commandClass);
  if (found == commands.end() && LoadFor(index().commands, commandClass)) found = commands.find(commandClass);
  return found == commands.end() ? nullptr : found->second;
}

bool HasCommandFactory(const char* commandClass) {
  return dict().commands.count(commandClass) || index().commands.count(commandClass);
}

void ForgetIndexes() { index() = {}; }

void EnterCatalog(const char* file, const void* function) { dict().catalogs.emplace(file, function); }

void LoadCatalog(const std::string& file) {
  while (auto entry = index().catalogs.extract(file)) Load(entry.mapped());
}

void LoadAllLibraries() {
  std::set<std::string> libraries;
  const Index& all = index();
  for (auto* table : {&all.classes, &all.commands})
    for (auto& [name, library] : *table) libraries.insert(library);
  for (auto& [id, promise] : all.answers) libraries.insert(promise.library);
  for (const std::string& library : libraries) Load(library);
}

static std::string HomeOf(const Extender& extender) {
  Dl_info place{};
  const bool isLoaded =
      extender.library.empty() && dladdr((const void*)dict().classes[extender.className]->create, &place);
  return fs::path(isLoaded ? place.dli_fname : extender.library).filename();
}

// Menus and toolbars stand in this order: by libraries, whichever of them are loaded by now.
std::vector<Extender> FindExtenders(const char* type, const GUID& id) {
  std::vector<Extender> out;
  auto add = [&](const std::string& name, const std::string& library) {
    if (std::none_of(out.begin(), out.end(), [&](auto& known) { return known.className == name; }))
      out.push_back({name, library});
  };
  for (auto* extension : dict().extensions[type])
    for (auto* c = extension; c; c = c->base)
      for (auto& pair : dict().pairs[c])
        if (DerivesFrom(pair.itf, id)) add(extension->name, "");
  for (auto [i, end] = index().answers.equal_range(id); i != end; ++i)
    if (i->second.type == type) add(i->second.className, i->second.library);
  std::ranges::sort(out, {}, [](const Extender& one) { return std::pair(HomeOf(one), one.className); });
  return out;
}

std::set<std::string> FindExtendedTypes(const GUID& id) {
  std::set<std::string> types;
  for (auto& [type, extensions] : dict().extensions)
    for (auto* extension : extensions)
      for (auto& pair : dict().pairs[extension])
        if (pair.itf->id == id) types.insert(type);
  for (auto [i, end] = index().answers.equal_range(id); i != end; ++i) types.insert(i->second.type);
  return types;
}

// What a library registers is known by the place of its functions; libraries that it links have an index of their own.
bool WriteIndex(const char* path) {
  void* library = dlopen(path, RTLD_NOW | RTLD_GLOBAL);
  if (!library) {
    std::fprintf(stderr, "%s\n", dlerror());
    return false;
  }
  auto isHere = [file = fs::canonical(path)](auto* function) {
    Dl_info place{};
    std::error_code failed;
    return function && dladdr((const void*)function, &place) && fs::canonical(place.dli_fname, failed) == file;
  };
  std::set<std::string> lines;
  auto& d = dict();
  for (auto& [name, m] : d.classes)
    if (isHere(m->create)) lines.insert("class " + name);
  for (auto& [name, factory] : d.commands)
    if (isHere(factory)) lines.insert("command " + name);
  for (auto& [file, function] : d.catalogs)
    if (isHere(function)) lines.insert("catalog " + file);
  auto answers = [&](const QORMetaClass* i, const std::string& type, const std::string& className) {
    for (; i && i != QORBaseUnknown::MetaObject(); i = i->base) {
      std::string id;
      char digits[3];
      for (size_t byte = 0; byte < sizeof i->id; ++byte) {
        std::snprintf(digits, sizeof digits, "%02x", reinterpret_cast<const unsigned char*>(&i->id)[byte]);
        id += digits;
      }
      lines.insert("answers " + id + " " + i->name + " " + type + " " + className);
    }
  };
  for (auto& [type, extensions] : d.extensions)
    for (auto* extension : extensions)
      for (auto* c = extension; c; c = c->base)
        for (auto& pair : d.pairs[c])
          if (isHere(extension->create) || isHere(pair.face)) answers(pair.itf, type, extension->name);
  for (auto& [c, pairs] : d.pairs)  // an interface that this library adds to a class of another one
    for (auto& pair : pairs)
      if (isHere(pair.face) && !isHere(c->create)) answers(pair.itf, c->name, c->name);

  fs::path index = fs::path(path).parent_path() / (fs::path(path).stem().string().substr(3) + ".dic");
  std::string text;
  for (auto& line : lines) text += line + '\n';
  return ReplaceFile(index, {text});  // programs that start meanwhile read the old one
}
}  // namespace qor
