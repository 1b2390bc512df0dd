#include "scripting/document_names.h"

#include <algorithm>
#include <filesystem>
#include <iterator>

#include "features/documents/QORDocument.h"
#include "features/records/Session.h"

namespace qor {
static std::string FileNameOf(const QORDocument& document) {
  return std::filesystem::path(document.GetDisplayName().ToUtf8()).filename().string();
}

using Documents = std::vector<QORDocument*>;

// Of that file name: those that are seen from here, else all that are open.
static Documents ListNear(const std::string& name, const Viewpoint& from) {
  Documents named, seen;
  for (features::Document* open : features::Session::Get().documents)
    if (auto* document = static_cast<QORDocument*>(open); !document->IsNull() && FileNameOf(*document) == name)
      named.push_back(document);
  if (named.size() < 2) return named;
  std::ranges::copy_if(named, std::back_inserter(seen), [&](QORDocument* document) {
    return from.shown && (document == from.shown || from.shown->Shows(*document));
  });
  return seen.empty() ? named : seen;
}

static Documents ListByName(const std::string& name, const Viewpoint& from) {
  const bool isMeant = from.worked && FileNameOf(*from.worked) == name;
  return isMeant ? Documents{from.worked} : ListNear(name, from);
}

// Told from the assembly, so that the name leads to the copy in a copied folder.
std::string NameOfDocument(QORDocument& document, const Viewpoint& from) {
  const std::string name = FileNameOf(document), place = document.GetPlace();
  if (!from.shown || place.empty() || ListByName(name, from) == Documents{&document}) return name;
  const std::string way = std::filesystem::path(place).lexically_relative(from.shown->GetFolder()).string();
  return way.empty() ? place : way == name ? "./" + name : way;
}

// As links do, names lead from where the assembly is, else from where it was. It may also be shown in another one now.
Documents FindDocuments(const std::string& name, const Viewpoint& from) {
  if (name.find('/') == std::string::npos) return ListByName(name, from);
  std::vector<std::filesystem::path> folders;
  for (const QORDocument* home : {from.shown, from.worked}) {
    if (!home) continue;
    folders.push_back(home->GetFolder());
    folders.insert(folders.end(), home->folders.begin(), home->folders.end());
  }
  const Documents near = ListNear(std::filesystem::path(name).filename().string(), from);
  for (const std::filesystem::path& folder : folders) {
    auto found = std::ranges::find(near, (folder / name).lexically_normal().string(), &QORDocument::GetPlace);
    if (found != near.end()) return {*found};
  }
  return {};
}
}  // namespace qor
