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

// The nearest ones: what is worked in, else what is seen with it, else all that are open.
static std::vector<QORDocument*> ListNamed(const std::string& name, const Viewpoint& from) {
  std::vector<QORDocument*> named, seen;
  for (features::Document* open : features::Session::Get().documents)
    if (auto* document = static_cast<QORDocument*>(open); !document->IsNull() && FileNameOf(*document) == name)
      named.push_back(document);
  if (named.size() < 2) return named;
  if (std::ranges::count(named, from.worked)) return {from.worked};
  std::ranges::copy_if(named, std::back_inserter(seen), [&](QORDocument* document) {
    return from.shown && (document == from.shown || from.shown->Shows(*document));
  });
  return seen.empty() ? named : seen;
}

// A folder is told as links tell it, so that the name leads to the copy in a copied folder.
std::string NameOfDocument(QORDocument& document, const Viewpoint& from) {
  std::string name = FileNameOf(document);
  if (!from.shown || document.GetPlace().empty() || ListNamed(name, from) == std::vector{&document}) return name;
  std::string way = from.shown->NameFromHere(document.GetPlace());
  return way.find('/') == std::string::npos ? "./" + way : way;
}

std::vector<QORDocument*> FindDocuments(const std::string& name, const Viewpoint& from) {
  if (name.find('/') == std::string::npos) return ListNamed(name, from);
  std::filesystem::path folder = from.shown ? from.shown->GetFolder() : "";
  QORDocument* document = QORDocument::FindOpen((folder / name).lexically_normal().string());
  return document ? std::vector{document} : std::vector<QORDocument*>();
}
}  // namespace qor
