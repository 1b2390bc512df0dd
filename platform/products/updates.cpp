#include "products/updates.h"

#include <algorithm>

#include "features/QORIAlias.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "products/drawn_on.h"
#include "products/services.h"
#include "system/errors.h"

namespace products {
namespace {
using Features = QORListValQORISpecObject_var;
using Places = std::vector<QORMathTransformation>;

bool IsContent(const QORISpecObject_var& feature) { return !RecordOf(feature); }

Features ListBehind(const Features& features) {
  Features behind;
  for (const QORISpecObject_var& feature : features)
    if (!feature->IsUpToDate(nullptr)) behind.Append(feature);
  return behind;
}

Places PlacesIn(const Features& features) {
  Places places;
  for (const QORISpecObject_var& feature : features)
    if (Feature* assembly = RecordOf(feature))
      for (Feature* component : ComponentsOf(*assembly)) places.push_back(OwnPlace(*component));
  return places;
}

// Whether constraints brought something back that no drawing can follow.
bool HasComeBack(Feature& assembly, const Places& before) {
  auto from = before.begin();
  return std::ranges::any_of(ComponentsOf(assembly), [&](Feature* component) {
    return GoesBack(
        {.component = *component, .from = *from++, .to = OwnPlace(*component), .hasLeft = true, .isHeld = true});
  });
}

// Whether the part is there several times, in one assembly or in groups, and others are drawn on one of these.
bool IsDrawnOnAmongCopies(const QORISpecObject_var& part) {
  const auto copies = QORProdListAllVisualizableInstances(VMKGiveDocRootProduct(QORDocument::Of(part)));
  const auto isSource = [](const QORBaseUnknown_var& copy) { return IsSource(Behind(*RecordOf(copy))); };
  return copies.Size() > 1 && std::ranges::any_of(copies, isSource);
}

// The parts stand on each other in a ring, or do not fit between what they are drawn on and what holds them.
QORError* NewLoopError(const Features& behind) {
  QORUnicodeString names;
  for (const QORISpecObject_var& feature : behind)
    if (IsContent(feature)) qor::AddToList(names, qor::AliasOf(feature));
  auto* error = new QORInputError("Loop", "ProductUpdate");
  error->SetNLSParameters(1, &names);
  return error;
}
}  // namespace

void ProductUpdate::Run(const QORIProduct_var& product) {
  if (QORError* error = UpdateAll(PrdListForUpdate(product))) qor::Raise(error);
}

// What fails there has a name that other parts use as well.
void ProductUpdate::UpdatePart(const QORISpecObject_var& part) {
  QORError* failure = qor::Guard([&] { part->Update(nullptr); });
  if (!failure) return;
  const QORUnicodeString told[] = {qor::AliasOf(part), failure->GetNLSMessage()};
  Flush(failure);
  auto* error = new QORInputError("InPart", "ProductUpdate");
  error->SetNLSParameters(2, told);
  qor::Raise(error);
}

// What somebody turned out of its constraints comes back first: else whatever is drawn on it would turn in its own
// part. Where components only shift, drawings follow them, so that waits, unless others show the same drawing. What
// fails with the shapes as they are is tried again with those to come.
void ProductUpdate::TurnBack(const Features& features) {
  const Features behind = ListBehind(features);
  if (std::ranges::none_of(behind, IsContent)) return;
  for (const QORISpecObject_var& assembly : behind) {
    if (IsContent(assembly)) continue;
    Flush(features::Journal::Get().AllOrNothing([&] {
      const Places places = PlacesIn({assembly});
      assembly->Update(nullptr);
      if (!HasComeBack(*RecordOf(assembly), places)) qor::Raise(new QORInputError);
      NoteUpdated(assembly);
    }));
  }
}

// Parts that never come to rest stay as they were, and the others are updated without them.
QORError* ProductUpdate::UpdateAll(const Features& features) {
  QORError* failure = nullptr;
  Features restless, others;
  QORError* refusal = features::Journal::Get().AllOrNothing([&] {
    TurnBack(features);
    failure = UpdateToRest(features, restless);
  });
  if (!refusal) return failure;
  for (const QORISpecObject_var& feature : features)
    if (!IsContent(feature) || !restless.Locate(feature)) others.Append(feature);
  if (others.Size() < features.Size()) Flush(UpdateAll(others));
  return refusal;
}

// Where each stands on the one before, a change takes as many passes as there are parts.
QORError* ProductUpdate::UpdateToRest(const Features& features, Features& restless) {
  for (int pass = 0; pass <= features.Size(); ++pass) {
    const Places places = PlacesIn(features);
    QORError* error = UpdateOnce(features);
    if (std::ranges::equal(places, PlacesIn(features), IsSamePlace) || !ListBehind(features).Size()) return error;
    Flush(error);
  }
  restless = ListBehind(features);
  qor::Raise(NewLoopError(restless));
}

// A part that follows its source shifts in its copies, too. Constraints put these back before others follow them:
// what is drawn on a copy and tied to something else would be torn. Answers the first failure.
QORError* ProductUpdate::UpdateOnce(const Features& features) {
  QORError* first = nullptr;
  for (const QORISpecObject_var& feature : features) {
    if (feature->IsUpToDate(nullptr)) continue;
    QORError* error = qor::Guard([&] { IsContent(feature) ? UpdatePart(feature) : void(feature->Update(nullptr)); });
    if (IsContent(feature) && IsDrawnOnAmongCopies(feature)) TurnBack(features);
    if (!IsContent(feature) && !error) NoteUpdated(feature);
    if (first) Flush(error);
    if (!first) first = error;
  }
  return first;
}
}  // namespace products
