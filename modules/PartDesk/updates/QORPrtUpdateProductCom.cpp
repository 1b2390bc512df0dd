// Update of a product: its parts follow their sources, then the constraints move its components. What was drawn on one
// that moved is behind again, so this goes on until all is at rest. What fails in a part is told as in that part's own
// window, and keeps nobody else from being updated. One panel lists the imports of all of them that cannot follow.
#include <cmath>

#include "NumKit/QORMathTransformation.h"
#include "PartDesk/services/updating.h"
#include "PartDesk/updates/QORMMUILinkStatusPanel.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/workshops/factory.h"
#include "features/QORIAlias.h"
#include "features/stored_values.h"
#include "products/QORIAProduct.h"
#include "products/QORIMovable.h"
#include "products/services.h"
#include "system/catalogs.h"
#include "system/errors.h"

namespace {
using Features = QORListValQORISpecObject_var;

Features ListBehind(const Features& features) {
  Features behind;
  for (const QORISpecObject_var& feature : features)
    if (!feature->IsUpToDate(nullptr)) behind.Append(feature);
  return behind;
}

std::vector<double> PlacesIn(const Features& features) {
  std::vector<double> places;
  for (const QORIAProduct_var product : features)
    for (const QORIMovable_var component : product ? product->ListProducts() : QORListValQORBaseUnknown_var()) {
      if (!component) continue;  // a damaged assembly lists something that is no product
      places.resize(places.size() + 12);
      component->WorldPlace().GetCoef(&places.back() - 11, 12);
    }
  return places;
}

// Less comes from rounding.
bool AreSamePlaces(const std::vector<double>& a, const std::vector<double>& b) {
  return std::ranges::equal(a, b, [](double x, double y) { return std::abs(x - y) < 1e-9; });
}

// The parts stand on each other in a ring, or do not fit between what they are drawn on and what holds them.
QORError* NewLoopError(const Features& behind) {
  QORUnicodeString names;
  for (const QORISpecObject_var& feature : behind)
    if (QORIPrtPart_var(feature)) names += (names.IsEmpty() ? "" : ", ") + qor::AliasOf(feature);
  auto* error = new QORInputError("Update.Loop", "PartDesk");
  error->SetNLSParameters(1, &names);
  return error;
}

// Constraints whose face or component is gone wait for people, not for an update.
void TellHoldingNothing(const Features& features) {
  QORUnicodeString names;
  for (const QORISpecObject_var& feature : features) {
    QORIBloc_var assembly = QORIPrtPart_var(feature) ? QORISpecObject_var() : feature;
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
  // Where each stands on the one before, a change takes as many passes as there are parts.
  QORError* UpdateAll(const Features& features) {
    QORMMUILinkStatusPanel::Together together;
    for (int pass = 0; pass <= features.Size(); ++pass) {
      const std::vector<double> places = PlacesIn(features);
      QORError* error = UpdateOnce(features);
      if (AreSamePlaces(places, PlacesIn(features)) || !ListBehind(features).Size()) return error;
      Flush(error);
    }
    return NewLoopError(ListBehind(features));
  }

  // Answers the first failure of constraints.
  QORError* UpdateOnce(const Features& features) {
    QORError* first = nullptr;
    for (const QORISpecObject_var& feature : features) {
      if (feature->IsUpToDate(nullptr)) continue;
      if (QORIPrtPart_var(feature)) {
        UpdateFeature(feature);
        parts.AppendOnce(feature);
        continue;
      }
      QORError* error = qor::Guard([&] { feature->Update(nullptr); });
      if (!error) JournalUpdate(feature, QORBaseUnknown_var(QORAsmGetUIActivePrd()));
      if (first) Flush(error);
      if (!first) first = error;
    }
    return first;
  }

  Features parts;  // that were updated
};
QOR_COMMAND(QORPrtUpdateProductCom)
