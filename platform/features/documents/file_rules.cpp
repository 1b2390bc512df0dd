#include "features/documents/file_rules.h"

#include <algorithm>

#include "features/QORIDocRoots.h"
#include "features/documents/former_files.h"
#include "features/records/Session.h"

namespace features {
using Documents = QORDocument::Documents;

bool IsAmong(const QORDocument& document, const Documents& all) {
  return std::ranges::any_of(all, [&](auto& one) { return one == &document; });
}

// Only a library may have no roots: those are its families.
bool IsUnmade(QORDocument& document) {
  return QORIDocRoots_var(QORBaseUnknown_var(&document)) && std::string_view(document.IsA()) != "QORMaterial" &&
         !qor::RootsOf(&document).Size();
}

// Foreign files are only looked at: who shows them lets go of them.
Documents ListLeaving(const DocumentSet& needed) {
  Documents leaving;
  for (Document* open : Session::Get().documents)
    if (auto* document = static_cast<QORDocument*>(open);
        open->undoable && !document->IsForeign() && !needed.contains(open))
      leaving.emplace_back(document);
  std::ranges::stable_sort(leaving, std::ranges::greater(), [](auto& one) { return one->ListShown().size(); });
  return leaving;
}

// --- 1 ---

// Nobody could find a new document that nothing leads to.
static bool IsWithinReach(const QORDocument& made, const Documents& leaving, const Documents& closing) {
  return std::ranges::any_of(leaving, [&](auto& one) {
    if (!one->HasFile() && !IsAmong(*one, closing)) return false;
    return IsAmong(made, one->ListBelow());
  });
}

Documents ListLosing(const Documents& closing, const DocumentSet& needed) {
  Documents losing = closing;
  const Documents leaving = ListLeaving(needed);
  std::ranges::copy_if(leaving, std::back_inserter(losing), [&](auto& one) { return !IsAmong(*one, closing); });
  std::erase_if(losing, [&](auto& one) {
    if (!one->IsChanged() || IsUnmade(*one)) return true;
    return !one->HasFile() && !IsAmong(*one, closing) && !IsWithinReach(*one, leaving, closing);
  });
  return losing;
}

// --- 2 and 3 ---

Documents ListSavedWith(QORDocument& document) {
  Documents below = document.ListBelow();
  std::erase_if(below, [](auto& one) { return one->IsForeign() || (one->HasFile() && !one->IsChanged()); });
  return below;
}

Documents ListNewBelow(QORDocument& document, const Documents& left) {
  Documents below = document.ListBelow(left);
  std::erase_if(below, [](auto& one) { return one->IsForeign() || one->HasFile(); });
  return below;
}

// --- 4 ---

Documents ListWithoutFile(const DocumentSet& needed) {
  Documents leaving = ListLeaving(needed);
  std::erase_if(leaving, [](auto& one) { return !one->IsFileGone() || IsUnmade(*one); });
  return leaving;
}

// --- 5 ---

std::string FindFile(const std::string& named, const QORDocument& linking) {
  for (const std::string& from : linking.folders) {
    const std::string moved = MoveAlong(named, from, linking);
    const bool isNearest = from == linking.folders.front();
    if (IsThere(moved) && (moved == named || isNearest || WasSavedAt(moved, named))) return moved;
    if (IsThere(named)) return named;
  }
  return named;
}

// --- 6 ---

bool MayReadAgain(const QORDocument& document, const DocumentSet& atWork) {
  return !document.IsChanged() && !document.IsLocked() && !atWork.contains(&document);
}
}  // namespace features
