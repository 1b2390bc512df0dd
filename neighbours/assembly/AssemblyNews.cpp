#include "neighbours/assembly/AssemblyNews.h"

#include <algorithm>
#include <utility>

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/constraints/feature/holding_nothing.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "commands/dialogs/engine.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/documents.h"
#include "commands/history/turn.h"
#include "features/QORIAlias.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/records/Session.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "neighbours/assembly/carriers.h"
#include "neighbours/assembly/held_places.h"
#include "products/model.h"
#include "products/services.h"
#include "system/catalogs.h"

// The product and all below it, but for those whose file is gone.
static QORListValQORBaseUnknown_var ListAssemblies(const QORIProduct_var& product) {
  QORListValQORBaseUnknown_var found;
  for (products::Feature* reference : products::ListReferences(*products::RecordOf(product)))
    if (QORIBloc_var(QORBaseUnknown_var(reference))) found.Append(reference);
  return found;
}

void AssemblyNews::Troubled::Note(const QORBaseUnknown_var& constraint, bool isOne) {
  const int known = constraints.Locate(constraint);
  if (isOne == (known > 0)) return;
  areNews |= isOne;
  isOne ? constraints.Append(constraint) : constraints.RemovePosition(known);
}

void AssemblyNews::Troubled::KeepThoseIn(const QORListValQORBaseUnknown_var& assemblies) {
  for (int i = constraints.Size(); i; --i)
    if (constraints[i]->IsNull() || !assemblies.Locate(QORISpecObject_var(constraints[i])->GetFather()))
      constraints.RemovePosition(i);
}

// Told after each change, also when nothing is left of it: people may still be reading how it was before.
static void TellAnew(const void* subject, bool isNews, const char* catalog, const char* key,
                     const QORUnicodeString& names) {
  const auto describe = [=] { return names.IsEmpty() ? names : QORMsgCatalog::BuildMessage(catalog, key, &names, 1); };
  qor::TellTogether(describe, subject, isNews);
}

void AssemblyNews::Troubled::Tell(const char* catalog, const char* key) {
  const QORDocument* shown = QORFrmEditor::GetCurrentEditor()->GetDocument();
  TellAnew(this, std::exchange(areNews, false), catalog, key, qor::NameConstraints(constraints, shown));
}

// Another update would not help one that failed.
static bool IsWaiting(const QORICst_var& constraint) {
  return neighbours::IsViolated(constraint) && !QORIUpdateError_var(constraint)->TestExistingUpdateError();
}

// What they hold may change in another document, and come back with one that was missing.
void AssemblyNews::LookAtConstraints() {
  const features::Session& session = features::Session::Get();
  const bool isLoaded = std::exchange(documents, session.documents.size()) != session.documents.size();
  const QORListValQORBaseUnknown_var assemblies = ListAssemblies(product);
  for (const QORBaseUnknown_var& assembly : assemblies)
    for (const auto& changed : neighbours::ListChanged(*products::RecordOf(assembly), isLoaded ? 0 : seen)) {
      const QORICst_var constraint = changed.feature;
      waiting.Note(constraint, IsWaiting(constraint));
      broken.Note(constraint, qor::HoldsNothing(constraint));
      if (QORIRedrawEvent_var trees = constraint) trees->Redraw();
    }
  for (Troubled* troubled : {&waiting, &broken}) troubled->KeepThoseIn(assemblies);
  seen = session.changes;
}

// Constraints whose face or component is gone, and parts that cannot follow others here, wait for people, not for an
// update: these hear of it when there is none to wait for. What a panel may still take back is no news yet.
void AssemblyNews::Look() {
  if (product->IsNull()) return;
  LookAtConstraints();
  TellWayBack();
  const QORIProduct_var active = QORAsmGetUIActivePrd();
  if (!active || !(active == product)) return;
  for (const QORBaseUnknown_var& assembly : ListAssemblies(product)) {
    products::Feature& reference = *products::RecordOf(assembly);
    if (neighbours::CountConstraints(reference) && QORISpecObject_var(assembly)->IsUpToDate(nullptr))
      neighbours::NoteHeldPlaces(reference);
  }
  if (!qor::StateEngine::ListRevocable().empty()) return;
  waiting.Tell("PRDWorkshop", "Waiting");
  if (!PrdIsUpToDate(product)) return;
  broken.Tell("PartVerbs", "Delete.HoldingNothing");
  TellStrangers();
}

// What follows others than those around it.
void AssemblyNews::TellStrangers() {
  auto before = std::exchange(astray, PrdListAstray(product));
  if (!std::ranges::includes(before, astray))
    qor::TellLeftBehind(*QORDocument::Of(QORIProduct_var(product)->ReferenceOf()), astray);
  before = std::exchange(unfit, PrdListUnfit(product));
  QORUnicodeString names;
  for (const std::string& name : unfit) qor::AddToList(names, name.c_str());
  TellAnew(&unfit, !std::ranges::includes(before, unfit), "PRDWorkshop", "Unfit", names);
}

// A double click on a face enters its part, and people may not have meant that. They hear of it once the panel of the
// shape has closed: whatever they press there ends a message.
void AssemblyNews::TellWayBack() {
  const QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor || !(editor->GetActivePath() == editor->GetUIActiveObject())) return;
  QORPathElement path = editor->GetUIActiveObject();
  path.InitToTopElement();
  const QORBaseUnknown_var top = path.NextChildElement(), inside = path.GetLeafElement();
  if (!(top == product) || std::exchange(entered, inside.Get()) == inside.Get() || !QORIPrtPart_var(inside)) return;
  const QORUnicodeString names[] = {qor::AliasOf(inside), qor::AliasOf(top)};
  qor::TellTogether([text = QORMsgCatalog::BuildMessage("ShapeCommands", "IsOpen", names, 2)] { return text; });
}
