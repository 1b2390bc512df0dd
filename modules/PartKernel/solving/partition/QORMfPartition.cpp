#include "PartKernel/solving/partition/QORMfPartition.h"

#include <algorithm>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIBlocFactory.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/solving/ordering/QORMfMFBlocExt.h"
#include "PartKernel/solving/partition/partition_table.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "features/QORISpecObject.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIConnector.h"
#include "products/QORIMove.h"

QOR_REGISTER(QORMfPartition, Implementation, "RidadudovaZavuzaz", "QORNull")

using Objects = QORListValQORBaseUnknown_var;

// --- The blocs ---

QORListValQORIBloc_var QORMfPartition::Create(const QORBaseUnknown_var& element, const Objects& wanted) {
  TracedCall call("Create", element, GetImpl());
  QORIBloc_var owner = GetImpl();
  QORIAncestry_var ancestry = GetImpl();
  elements = wanted.Size() || !ancestry ? wanted : ancestry->GetAncestry();
  QORIBlocFactory_var factory = GetImpl();
  QORListValQORIBloc_var made;
  // Elements of one source share a bloc.
  for (int i = 0; elements.Size() && i <= elements.Size(); ++i) {
    int first = i && i <= imports.Size() ? imports.Locate(imports[i]) : i;
    bool isShared = first < i;
    QORIBloc_var bloc = isShared ? blocs[first + 1] : factory ? factory->CreateBloc() : nullptr;
    if (!bloc) return {};
    blocs.Append(bloc);
    made.Append(bloc);
    if (!i)
      QORMfPartitionAddBloc(element, owner, bloc);
    else if (!isShared)
      QORMfPartitionAddBlocPair(owner, bloc);
  }
  done = true;
  return made;
}

int QORMfPartition::AlreadyDone(QORListValQORIBloc_var& found) {
  found = done ? blocs : QORListValQORIBloc_var();
  return done;
}

void QORMfPartition::AddImport(QORBaseUnknown_var& source) { imports.Append(source); }

HRESULT QORMfPartition::ResetPartition() {
  TracedCall call("ResetPartition", GetImpl());
  done = false;
  elements.RemoveAll();
  if (!blocs.Size()) return S_OK;
  QORMfPartitionRemove(GetImpl());
  blocs.RemoveAll();
  imports.RemoveAll();
  analysed.clear();
  return S_OK;
}

void QORMfPartition::EmptyPartition(const Objects& newElements) {
  done = true;
  imports.RemoveAll();
  blocs.RemoveAll();
  analysed.clear();
  if (newElements.Size()) elements = newElements;
}

int QORMfPartition::IsAPartition(QORIBloc_var& sourceBloc, QORBaseUnknown_var& element) {
  sourceBloc = nullptr;
  element = nullptr;
  return 0;
}

Objects QORMfPartition::GetSubAncestry(QORIBloc_var& bloc) {
  Objects found;
  for (int i = 2; i <= blocs.Size(); ++i)
    if (blocs[i] == bloc) found.Append(elements[i - 1]);
  return found;
}

// --- The bloc of an element ---

const QORMfPartition::Analysed* QORMfPartition::FindAnalysed(const QORBaseUnknown_var& object) const {
  auto at = std::ranges::find_if(analysed, [&](auto& known) { return known.object == object; });
  return at == analysed.end() ? nullptr : &*at;
}

// What moves the element, or what a connector selects.
Objects QORMfPartition::ListCarriers(const QORBaseUnknown_var& element) const {
  Objects selected, carriers;
  QORIConnector_var connector = element;
  Flush(qor::Guard([&] {
    QORMathTransformation identity;
    if (connector) selected = connector->Evaluate(QORIBRepAccess::ClassName(), &identity);
    if (!selected.Size()) return;
    QORIMove_var move = selected[1];
    if (!move) qor::Raise(new QORMfErrInternalError("objet de selection nadhere pas a QORIMove"));
    carriers = move->GetMovable();
  }));
  QORIMove_var own = selected.Size() || ImportBehind(element) ? nullptr : element;
  return own ? own->GetMovable() : carriers;
}

// Empty when no import carries it.
QORIBloc_var QORMfPartition::FindImportedBloc(const QORBaseUnknown_var& carrier) const {
  QORIExtBloc_var extension = carrier;
  if (!extension) return nullptr;
  extension->StoreMovableAncestries(carrier, AncestryMode::ForSolve, 0, 2);
  Objects family = extension->ListMovableAncestries();
  family.Append(extension);
  QORIExtBloc_var ordered = extension->GetOrderedBloc();
  QORIBloc_var found;
  for (const QORBaseUnknown_var& ancestry : family) {
    QORIMechanicalImport_var import = ImportBehind(ancestry);
    if (!import || (ordered && (ordered->IsInIsolatedSketches(ancestry) || ordered->IsIsolatedSketch(ancestry))))
      continue;
    int position = elements.Locate(import->GetRelayFeature());
    if (!position) continue;
    found = blocs[position + 1];
    break;
  }
  extension->CleanMoveData();
  return found;
}

HRESULT QORMfPartition::GetPartitionOfElement(QORBaseUnknown_var element, QORIBloc_var& bloc) {
  TracedCall call("GetPartitionOfElement", element);
  bloc = nullptr;
  if (!done) return E_FAIL;
  if (!blocs.Size()) return S_OK;
  if (auto* known = FindAnalysed(element)) {
    bloc = known->bloc;
    return S_OK;
  }
  bloc = blocs[1];
  bool isImported = false;
  for (const QORBaseUnknown_var& carrier : ListCarriers(element)) {
    if (auto* known = FindAnalysed(carrier)) {
      isImported |= known->isImported;
      continue;
    }
    QORIBloc_var imported = FindImportedBloc(carrier);
    if (imported) bloc = imported;
    isImported |= bool(imported);
    analysed.push_back({carrier, bloc, bool(imported)});
  }
  analysed.push_back({element, bloc, isImported});
  return S_OK;
}
