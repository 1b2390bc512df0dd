// Update of a product: its components go where they belong, its parts follow their sources, then the constraints move
// the components. What was drawn on one that moved is behind again, so this goes on until all is at rest. What fails in
// a part is told as in that part's own window, and keeps nobody else from being updated. One panel lists the imports of
// all of them that cannot follow.
#include <cmath>

#include "NumKit/QORMathTransformation.h"
#include "PartDesk/services/updating.h"
#include "PartDesk/updates/QORMMUILinkStatusPanel.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/all_or_nothing.h"
#include "commands/history/turn.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/stored_values.h"
#include "products/QORIAProduct.h"
#include "products/QORIMovable.h"
#include "products/model.h"
#include "products/services.h"
#include "system/catalogs.h"
#include "system/errors.h"

namespace {
using Features = QORListValQORISpecObject_var;

bool IsPart(const QORISpecObject_var& feature) { return bool(QORIPrtPart_var(feature)); }

Features ListBehind(const Features& features) {
  Features behind;
  for (const QORISpecObject_var& feature : features)
    if (!feature->IsUpToDate(nullptr)) behind.Append(feature);
  return behind;
}

QORListValQORBaseUnknown_var ComponentsOf(const QORIAProduct_var& assembly) {
  QORListValQORBaseUnknown_var components;
  for (const QORIMovable_var component : assembly->ListProducts())
    if (component) components.Append(component);  // a damaged assembly lists something that is no product
  return components;
}

std::vector<double> PlacesIn(const Features& features) {
  std::vector<double> places;
  for (const QORIAProduct_var product : features)
    for (const QORIMovable_var component : product ? ComponentsOf(product) : QORListValQORBaseUnknown_var()) {
      places.resize(places.size() + 12);
      component->WorldPlace().GetCoef(&places.back() - 11, 12);
    }
  return places;
}

// Less comes from rounding.
bool AreSamePlaces(const std::vector<double>& a, const std::vector<double>& b) {
  return std::ranges::equal(a, b, [](double x, double y) { return std::abs(x - y) < 1e-9; });
}

bool HaveTurned(const std::vector<double>& before, const std::vector<double>& after) {
  for (std::size_t i = 0; i < after.size(); ++i)
    if (i % 12 < 9 && std::abs(after[i] - before[i]) > 1e-9) return true;
  return false;
}

// Whether a part moved that is there several times: what is drawn in it is the same in all of them.
bool HasTwinMoved(const QORIAProduct_var& assembly, const std::vector<double>& before,
                  const std::vector<double>& after) {
  QORListValQORBaseUnknown_var references;
  for (const QORIProduct_var component : ComponentsOf(assembly)) references.Append(component->ReferenceOf());
  for (int i = 0; i < references.Size(); ++i)
    if (std::ranges::count(references, references[i + 1]) > 1 &&
        !std::equal(&before[std::size_t(12 * i)], &before[std::size_t(12 * i)] + 12, &after[std::size_t(12 * i)]))
      return true;
  return false;
}

// Whether the part is there several times, in one assembly or in groups, and others are drawn on one of these.
bool IsDrawnOnAmongCopies(const QORIPrtPart_var& part) {
  const QORListValQORBaseUnknown_var copies = QORProdListAllVisualizableInstances(part->GetRootProduct());
  return copies.Size() > 1 && std::ranges::any_of(copies, [](const QORBaseUnknown_var& copy) {
           products::Feature& component = products::Behind(*products::RecordOf(copy));
           return std::ranges::any_of(component.pointing, [](const features::Link* link) {
             return link->slot == products::Attribute().path && products::IsDrawnOn(*link->owner);
           });
         });
}

// The parts stand on each other in a ring, or do not fit between what they are drawn on and what holds them.
QORError* NewLoopError(const Features& behind) {
  QORUnicodeString names;
  for (const QORISpecObject_var& feature : behind)
    if (IsPart(feature)) names += (names.IsEmpty() ? "" : ", ") + qor::AliasOf(feature);
  auto* error = new QORInputError("Update.Loop", "PartDesk");
  error->SetNLSParameters(1, &names);
  return error;
}

// Constraints whose face or component is gone wait for people, not for an update.
void TellHoldingNothing(const Features& features) {
  QORUnicodeString names;
  for (const QORISpecObject_var& feature : features) {
    QORIBloc_var assembly = IsPart(feature) ? QORISpecObject_var() : feature;
    for (const QORICst_var constraint : assembly ? assembly->ListCsts() : QORListValQORBaseUnknown_var())
      if (constraint && !qor::IsInactive(constraint) && constraint->ReadStatus() == CstStatus_False_Broken)
        names += (names.IsEmpty() ? "" : ", ") + qor::AliasOf(constraint);
  }
  if (!names.IsEmpty()) qor::TellUser(QORMsgCatalog::BuildMessage("PartVerbs", "Delete.HoldingNothing", &names, 1));
}
}  // namespace

class QORPrtUpdateProductCom : public QORCommand {
 public:
  QORPrtUpdateProductCom() : QORCommand(nullptr, "QORPrtUpdateProductCom") {
    RequestDelayedDestruction();
    const Features features = PrdListForUpdate(QORAsmGetUIActivePrd());
    QORError* error = UpdateAll(features);
    QORMMUILinkStatusPanel::ShowFailuresOf(parts);
    if (error) qor::Raise(error);
    TellHoldingNothing(features);
  }

 private:
  // What somebody turned out of its constraints comes back first: else whatever is drawn on it would turn in its own
  // part. Where components only shift, drawings follow them, so that waits, unless others show the same drawing. What
  // fails with the shapes as they are is tried again with those to come.
  static void TurnBack(const Features& features) {
    const Features behind = ListBehind(features);
    if (std::ranges::none_of(behind, IsPart)) return;
    for (const QORISpecObject_var& assembly : behind) {
      if (IsPart(assembly)) continue;
      Flush(qor::AllOrNothing([&] {
        const std::vector<double> places = PlacesIn({assembly});
        assembly->Update(nullptr);
        const std::vector<double> now = PlacesIn({assembly});
        if (!HaveTurned(places, now) && !HasTwinMoved(assembly, places, now)) qor::Raise(new QORInputError);
        JournalAssembly(assembly);
      }));
    }
  }

  static void JournalAssembly(const QORISpecObject_var& assembly) {
    JournalUpdate(assembly, QORBaseUnknown_var(QORAsmGetUIActivePrd()));
  }

  // Parts that never come to rest stay as they were, and the others are updated without them.
  QORError* UpdateAll(const Features& features) {
    QORMMUILinkStatusPanel::Together together;
    QORError* failure = nullptr;
    Features restless, others;
    QORError* refusal = qor::AllOrNothing([&] {
      TurnBack(features);
      failure = UpdateToRest(features, restless);
    });
    if (!refusal) return failure;
    for (const QORISpecObject_var& feature : features)
      if (!IsPart(feature) || !restless.Locate(feature)) others.Append(feature);
    if (others.Size() < features.Size()) Flush(UpdateAll(others));
    return refusal;
  }

  // Where each stands on the one before, a change takes as many passes as there are parts.
  QORError* UpdateToRest(const Features& features, Features& restless) {
    LinkFailures failures;
    for (int pass = 0; pass <= features.Size(); ++pass) {
      const std::vector<double> places = PlacesIn(features);
      QORError* error = UpdateOnce(features);
      failures.Note(parts);
      if (AreSamePlaces(places, PlacesIn(features)) || !ListBehind(features).Size()) {
        failures.Restore();
        return error;
      }
      Flush(error);
    }
    restless = ListBehind(features);
    qor::Raise(NewLoopError(restless));
  }

  // A part that follows its source shifts in its copies, too. Constraints put these back before others follow them:
  // what is drawn on a copy and tied to something else would be torn. Answers the first failure of constraints.
  QORError* UpdateOnce(const Features& features) {
    QORError* first = nullptr;
    for (const QORISpecObject_var& feature : features) {
      if (feature->IsUpToDate(nullptr)) continue;
      if (IsPart(feature)) {
        UpdateFeature(feature);
        parts.AppendOnce(feature);
        if (IsDrawnOnAmongCopies(feature)) TurnBack(features);
        continue;
      }
      QORError* error = qor::Guard([&] { feature->Update(nullptr); });
      if (!error) JournalAssembly(feature);
      if (first) Flush(error);
      if (!first) first = error;
    }
    return first;
  }

  Features parts;  // that were updated
};
QOR_COMMAND(QORPrtUpdateProductCom)
