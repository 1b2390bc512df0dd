#include "neighbours/assembly/AssemblyNews.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/documents.h"
#include "commands/history/turn.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "neighbours/assembly/carriers.h"
#include "neighbours/assembly/held_places.h"
#include "neighbours/assembly/left_behind.h"
#include "products/model.h"
#include "products/services.h"
#include "system/catalogs.h"

// What it holds comes back with a file that is missing. People are told of that.
static bool WaitsForFile(const QORICst_var& constraint) {
  for (const QORBaseUnknown_var& element : constraint->GetElements()) {
    products::Feature& connector = *features::FeatureOf(element);
    for (int i = 1, count = features::Size(connector, products::Attribute().path); i <= count; ++i)
      if (products::Feature* step = features::ReadExternal(connector, products::Attribute().path, i);
          step && !products::MissingFileOf(*step).empty())
        return true;
  }
  return false;
}

static bool IsBroken(const QORICst_var& constraint) {
  return !qor::IsInactive(constraint) && constraint->ReadStatus() == CstStatus_False_Broken &&
         !WaitsForFile(constraint);
}

// The product and all below it, but for those whose file is gone.
static QORListValQORBaseUnknown_var ListAssemblies(const QORIProduct_var& product) {
  QORListValQORBaseUnknown_var found;
  for (products::Feature* reference : products::ListReferences(*products::RecordOf(product)))
    if (QORIBloc_var(QORBaseUnknown_var(reference))) found.Append(reference);
  return found;
}

static QORListValQORBaseUnknown_var ListConstraints(const QORIProduct_var& product,
                                                    const std::function<bool(const QORICst_var&)>& isMeant) {
  QORListValQORBaseUnknown_var found;
  for (const QORIBloc_var assembly : ListAssemblies(product))
    for (const QORICst_var constraint : assembly->ListCsts())
      if (constraint && isMeant(constraint)) found.Append(constraint);
  return found;
}

// All of them, when one is new.
static void TellNew(QORListValQORBaseUnknown_var& told, const QORListValQORBaseUnknown_var& now, const char* catalog,
                    const char* key) {
  const QORListValQORBaseUnknown_var before = std::exchange(told, now);
  if (std::ranges::all_of(now, [&](const auto& one) { return before.Locate(one) > 0; })) return;
  const QORUnicodeString names = neighbours::ListNames(now);
  qor::TellUser(QORMsgCatalog::BuildMessage(catalog, key, &names, 1));
}

void AssemblyNews::NoteBroken() { broken = ListConstraints(product, IsBroken); }

// Constraints whose face or component is gone, and parts that cannot follow others here, wait for people, not for an
// update: these hear of it when there is none to wait for.
void AssemblyNews::Look() {
  const QORIProduct_var active = QORAsmGetUIActivePrd();
  if (!active || !(active == product)) return;
  for (const QORISpecObject_var assembly : ListAssemblies(product))
    if (assembly->IsUpToDate(nullptr)) neighbours::NoteHeldPlaces(*products::RecordOf(assembly));
  const bool isBehind = !PrdIsUpToDate(product);
  TellNew(waiting, isBehind ? ListConstraints(product, neighbours::IsViolated) : QORListValQORBaseUnknown_var(),
          "PRDWorkshop", "Waiting");
  if (isBehind) return;
  TellNew(broken, ListConstraints(product, IsBroken), "PartVerbs", "Delete.HoldingNothing");
  TellStrangers();
}

// What follows others than those around it.
void AssemblyNews::TellStrangers() {
  auto before = std::exchange(astray, PrdListAstray(product));
  if (!std::ranges::includes(before, astray))
    qor::TellLeftBehind(*QORDocument::Of(QORIProduct_var(product)->ReferenceOf()), astray);
  before = std::exchange(unfit, PrdListUnfit(product));
  if (std::ranges::includes(before, unfit)) return;
  QORUnicodeString names;
  for (const std::string& name : unfit) names = names + (names.IsEmpty() ? "" : ", ") + name.c_str();
  qor::TellUser(QORMsgCatalog::BuildMessage("PRDWorkshop", "Unfit", &names, 1));
}
