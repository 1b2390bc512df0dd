#include "PartKernel/import/links/QORMfPartAncestryExt.h"

#include <algorithm>
#include <vector>

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/import/links/QORMfContextualPartExt.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/partition/QORMfPartition.h"
#include "PartKernel/solving/partition/partition_table.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORISketch.h"
#include "products/QORIProduct.h"

QOR_REGISTER(QORMfPartAncestryExt, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfPartAncestryExt, QORIAncestry)

namespace {
using Objects = QORListValQORBaseUnknown_var;

void AppendOnce(Objects& list, const QORBaseUnknown_var& object) { list.AppendOnce(object); }

// What the features of a part depend on. Sketches need their support and their axis; what else they need ties them to
// other elements.
struct Dependencies {
  struct Tie {
    QORBaseUnknown_var element, sketch;
  };

  explicit Dependencies(const QORIDescendants_var& part) {
    QORListValQORISpecObject_var family;
    part->GetAllChildren(QORISpecObject::ClassName(), family);
    for (const QORISpecObject_var& feature : family) {
      QORISketch_var sketch = feature;
      if (sketch) {
        sketches.Append(sketch);
        supports.Append(sketch->GetSupport());
      }
      if (QORIAncestry_var ancestry = feature) {
        Objects needed = ancestry->GetAncestry();
        elements.Append(needed);
        if (sketch) AddTies(sketch, needed);
      }
      if (QORIMechanicalImport_var(feature)) elements.Append(feature);
    }
    elements.RemoveDuplicates();
  }

  void DropTiesTo(const QORBaseUnknown_var& element) {
    std::erase_if(ties, [&](const Tie& tie) { return tie.element == element; });
  }

  bool StandsApart(const QORBaseUnknown_var& sketch) const {
    return standalone.Locate(sketch) || std::ranges::any_of(ties, [&](auto& tie) { return tie.sketch == sketch; });
  }

  Objects elements, sketches, supports;  // the last two in step

 private:
  void AddTies(const QORISketch_var& sketch, const Objects& needed) {
    constexpr int SupportAndAxis = 2;
    if (needed.Size() <= SupportAndAxis) return standalone.Append(sketch);
    for (const QORBaseUnknown_var& element : needed)
      if (!(element == sketch->GetSupport()) && !(element == sketch->GetAxis())) ties.push_back({element, sketch});
  }

  Objects standalone;
  std::vector<Tie> ties;
};
}  // namespace

Objects QORMfPartAncestryExt::GetAncestry() const {
  QORBaseUnknown_var self = GetImpl();
  QORIPartition_var partition = self;
  if (QORIBloc_var bloc = QORMfPartitionGetCurrentBloc())
    return partition ? partition->GetSubAncestry(bloc) : Objects();
  bool solves = QORMfMovableAncestryFlag == 1;
  QORIExtBloc_var own = self, solve = own ? own->GetOrderedBloc() : nullptr;
  if (solve && solve->IsIsolatedElement(self)) return solves ? sourcedRelays : relays;

  relays.RemoveAll();
  sourcedRelays.RemoveAll();
  QORIProduct_var product = QORIPrtPart_var(self)->GetRootProduct();
  if (!product || !product->CurrentContext()) return {};

  Objects ancestry;
  Dependencies needs(self);
  for (const QORBaseUnknown_var& element : needs.elements) {
    QORIMechanicalImport_var import = ImportBehind(element);
    QORBaseUnknown_var relay = import ? import->GetRelayFeature() : nullptr;
    if (!relay) continue;
    if (!needs.supports.Locate(element)) {
      if (QORBaseUnknown_var source = import->GetSourceProduct()) {
        if (solves) ancestry.Append(relay);
        if (solves && partition) partition->AddImport(source);
        AppendOnce(sourcedRelays, relay);
      }
      needs.DropTiesTo(element);
    }
    if (!solves) ancestry.Append(relay);
    AppendOnce(relays, relay);
  }
  for (int i = 1; solves && solve && i <= needs.sketches.Size(); ++i)
    if (QORIMechanicalImport_var support = ImportBehind(needs.supports[i]))
      if (needs.StandsApart(needs.sketches[i])) solve->StoreIsolatedSketch(needs.sketches[i], support);
  if (solve) solve->StoreIsolatedElement(self);
  return ancestry;
}

// --- The part as it is split for solving ---

class QORMfPartPartitionExt : public QORMfPartition {
  QOR_CLASS(QORMfPartPartitionExt, QORMfPartition)

  HRESULT GetPartition(QORBaseUnknown_var element, QORListValQORIBloc_var& blocs) override {
    if (!AlreadyDone(blocs)) blocs = Create(element, {});
    return S_OK;
  }
};
QOR_REGISTER(QORMfPartPartitionExt, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS_IF(QORMfPartPartitionExt, QORIPartition, QORMfContextualPartPreCond)
