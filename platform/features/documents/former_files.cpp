#include "features/documents/former_files.h"

#include <algorithm>
#include <filesystem>
#include <map>

#include "features/documents/QORDocument.h"
#include "features/documents/files.h"
#include "features/documents/links.h"
#include "features/records/Session.h"
#include "system/errors.h"
#include "system/files.h"

namespace features {
bool IsThere(const std::string& file) {
  return QORDocument::FindOpen(file) || !QORFileAccess(file.c_str(), QORFileReadable);
}

std::string MoveAlong(const std::string& file, const std::string& from, const QORDocument& document) {
  auto way = std::filesystem::path(file).lexically_relative(from);
  return way.empty() ? file : (std::filesystem::path(document.GetFolder()) / way).lexically_normal().string();
}

// Each file is read once for this, as pictures and trees ask for the same links again and again.
static const std::vector<std::string>& FoldersIn(const std::string& file) {
  static auto* known = new std::map<std::string, std::pair<std::string, std::vector<std::string>>>;
  auto& [head, folders] = (*known)[file];
  if (const std::string now = ReadHead(file); head != now) {
    head = now;
    folders.clear();
    Flush(qor::Guard([&] { folders = ReadFolders(ReadDocumentFile(file)); }));
  }
  return folders;
}

bool WasSavedAt(const std::string& file, const std::string& place) {
  const std::string folder = std::filesystem::path(place).parent_path();
  const QORDocument* open = QORDocument::FindOpen(file);
  return std::ranges::count(open ? open->folders : FoldersIn(file), folder) > 0;
}

// Null when the document never stood there, nor in a folder that moved there with it.
static const FormerFile* FindFormer(const QORDocument& document, const std::string& file) {
  auto stoodThere = [&](const FormerFile& former) {
    return former.place == file || std::ranges::any_of(document.folders, [&](const std::string& from) {
             return MoveAlong(former.place, from, document) == file;
           });
  };
  auto found = std::ranges::find_if(document.formerFiles, stoodThere);
  return found == document.formerFiles.end() ? nullptr : &*found;
}

// Where a file, which was made from these, and the document went different ways: as each of them tells. Empty when they
// have nothing in common.
using Parting = std::vector<const FormerFile*>;

static Parting FindParting(const std::string& file, const std::vector<FormerFile>& formers,
                           const QORDocument& document) {
  if (const FormerFile* former = FindFormer(document, file)) return {former};
  for (const FormerFile& former : formers) {
    if (const FormerFile* common = FindFormer(document, former.place)) return {&former, common};
    if (former.place == document.GetPlace()) return {&former};
  }
  return {};
}

static Parting FindParting(const QORDocument& one, const QORDocument& other) {
  return FindParting(one.GetPlace(), one.formerFiles, other);
}

bool AreCopies(const QORDocument& one, const QORDocument& other) { return !FindParting(one, other).empty(); }

// It was made before.
static bool WasThere(const Feature& feature, const Parting& parting) {
  return !parting.empty() && std::ranges::all_of(parting, [&](const FormerFile* former) {
    auto last = former->lastNumbers.find(feature.container->id);
    return last != former->lastNumbers.end() && feature.number <= last->second;
  });
}

// Of an assembly in which the document follows others. It may be gone: then the document remembers what it was made
// from.
static Parting FindPartingOf(const std::string& assembly, const Document& document, const QORDocument& copy) {
  if (QORDocument* open = QORDocument::FindOpen(assembly)) return FindParting(*open, copy);
  for (const std::vector<FormerFile>& formers : document.assemblies)
    if (formers.front().place == assembly) return FindParting(assembly, formers, copy);
  // Both may have been copied to where the document was saved since, and the assembly from there without being saved.
  for (const std::string& from : document.folders) {
    const auto way = std::filesystem::path(assembly).lexically_relative(document.folders.front());
    const std::string former = (from / way).lexically_normal();
    if (Parting parting = FindParting(former, {}, copy); !parting.empty()) return parting;
  }
  return FindParting(assembly, {}, copy);
}

bool WasForgotten(const QORDocument& copy, const std::string& file) {
  if (copy.folders.empty() || copy.formerFiles.size() < 2) return false;
  if (!IsThere(copy.formerFiles[1].place)) return false;  // the document was moved
  const auto way = std::filesystem::path(file).lexically_relative(copy.folders.front());
  const auto here = copy.GetFolder() / way;
  return !way.empty() && *way.begin() != ".." && std::filesystem::is_directory(here.parent_path()) &&
         !IsThere(here.string());
}

bool WasIn(const std::string& assembly, const Feature& feature, const Document& document) {
  auto& copy = *static_cast<const QORDocument*>(feature.container->document);
  return WasThere(feature, FindPartingOf(assembly, document, copy));
}

Feature* FindTwin(const Feature& feature, const QORDocument& other) {
  auto* home = static_cast<const QORDocument*>(feature.container->document);
  if (!home || home == &other || !WasThere(feature, FindParting(*home, other))) return nullptr;
  return FindNamesake(ExternalName(feature), other);
}

std::vector<QORDocument*> ListCopiesAround(const QORDocument& document, const std::string& file) {
  std::vector<QORDocument*> copies;
  for (Document* open : Session::Get().documents)
    if (auto* copy = static_cast<QORDocument*>(open); copy->undoable && copy->GetPlace() != file &&
                                                      !FindPartingOf(file, document, *copy).empty() &&
                                                      copy->Shows(document))
      copies.push_back(copy);
  return copies;
}
}  // namespace features
