#include "neighbours/assembly/held_places.h"

#include "features/QORISpecObject.h"
#include "features/records/Session.h"
#include "features/records/attributes.h"
#include "features/stored_values.h"
#include "products/services.h"

static constexpr char HeldPlace[] = "HeldPlace";

// Not a step of its own, and nothing to save a document for.
void neighbours::NoteHeldPlaces(products::Feature& reference) {
  static const features::Name held = features::NameOf(HeldPlace);
  features::Session::Quiet quiet;
  for (products::Feature* component : products::ComponentsOf(reference)) {
    const auto* noted = std::get_if<features::Doubles>(&component->Read(held));
    const auto* place = std::get_if<features::Doubles>(&component->Read(products::Attribute().place));
    if (noted && place && *noted == *place) continue;  // mostly
    if (!component->Declared(held)) component->Declare({held, tk_list, tk_double, sp_NEUTRAL, {}});
    features::Doubles numbers(12);
    products::OwnPlace(*component).GetCoef(numbers.data(), 12);
    component->Write(held, std::move(numbers));
  }
}

std::optional<QORMathTransformation> neighbours::FindWayBack(products::Feature& component) {
  const QORMathTransformation now = products::OwnPlace(component);
  const QORISpecAttribute_var place = QORISpecObject_var(&component)->GetAttribute(HeldPlace);
  if (!place) return QORMathTransformation();
  const QORMathTransformation before = qor::ReadTransformation(place);
  if (products::IsSamePlace(before, now)) return {};
  const QORMathTransformation back = before * now.Inverse();
  const bool isMotion = products::IsPlace(back) && PrdIsRigid(back);  // a file may hold anything
  return isMotion ? back : QORMathTransformation();
}
