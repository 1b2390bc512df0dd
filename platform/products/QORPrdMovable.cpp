// The places of products.
#include <optional>

#include "features/QORIModelEvents.h"
#include "features/notices/notices.h"
#include "products/QORIMovable.h"
#include "products/QORIPrdTurnWatch.h"
#include "products/occurrences.h"
#include "products/services.h"
#include "products/successors.h"
#include "scripting/ExecutionLog.h"
#include "system/errors.h"

using products::Feature;

// Rotations with rounded numbers, such as people type, would add up to something that is none.
static QORMathTransformation Exact(const QORMathTransformation& given) {
  return PrdIsRigid(given) ? PrdNormalizeMatrix(given) : given;
}

class QORPrdMovable : public qor::Answers<qor::Object, QORIMovable> {
  QOR_CLASS(QORPrdMovable, QORBaseUnknown)

  QORMathTransformation WorldPlace() override { return products::WorldPlace(Record()); }

  QORMathTransformation PlaceIn(const QORIMovable_var& context, int& status, int) override {
    status = 0;
    return context ? context->WorldPlace().Inverse() * WorldPlace() : WorldPlace();
  }

  int PutAt(const QORMathTransformation& place, const QORIMovable_var& context, int) override {
    return Put(context ? context->WorldPlace() * Exact(place) : Exact(place));
  }

  void MoveBy(const QORMathTransformation& motion, const QORIMovable_var& context, int& status, int) override {
    if (!context) return void(status = Put(Exact(motion) * WorldPlace()));
    QORMathTransformation frame = context->WorldPlace();
    status = Put(frame * Exact(motion) * frame.Inverse() * WorldPlace());
  }

 private:
  Feature& Record() const { return *static_cast<Feature*>(GetImpl()); }

  int Put(const QORMathTransformation& world) {
    Feature* father = products::FatherOf(Record());
    if (!father) return E_FAIL;
    Feature& component = products::Behind(Record());
    const QORMathTransformation place = products::WorldPlace(*father).Inverse() * world;
    if (!products::IsPlace(place)) return E_INVALIDARG;
    products::FindSuccessorsFor(component);
    if (products::IsTurned(products::OwnPlace(component), place)) TellBeforeTurn(component);
    std::optional<qor::ExecutionLog::Silence> isNoted;
    if (products::NoteDragged(component)) isNoted.emplace(&component);
    products::SetOwnPlace(component, place);
    Tell(component);
    for (auto* occurrence : products::Occurrence::Of(component)) Tell(*occurrence);
    products::SucceedDeleted(Record());
    return S_OK;
  }

  // Whoever stands on something in it, also from an assembly further up.
  static void TellBeforeTurn(const Feature& component) {
    for (const features::Link* way : std::vector(component.pointing)) {
      if (way->slot != products::Attribute().path || !way->owner->IsAKindOf("CONNECTOR")) continue;
      for (const features::Link* link : std::vector(way->owner->pointing))
        if (QORIPrdTurnWatch_var watch = QORBaseUnknown_var(link->owner)) watch->BeforeTurn(way->owner);
    }
  }

  static void Tell(Feature& moved) {
    QORModify notice(&moved, IID_QORIMovable);
    QORIModelEvents_var(QORBaseUnknown_var(&moved))->Dispatch(notice);
  }
};
QOR_REGISTER(QORPrdMovable, DataExtension, "QORProductStructure1", "ASMPRODUCT")
QOR_ANSWERS(QORPrdMovable, QORIMovable)
