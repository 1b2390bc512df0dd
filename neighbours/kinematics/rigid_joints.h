#pragma once
// Rigid joints have no constraints. They keep how their second part lies to the first, and whatever moves the one
// moves the other.
#include <functional>

#include "products/QORIProduct.h"

QOR_DECLARE(QORISpecObject)

namespace kinematics {
void KeepPresentPlace(const QORISpecObject_var& joint);

// The components that rigid joints tie to this one, over any number of others. Without itself.
QORListValQORBaseUnknown_var ListTiedTo(const QORBaseUnknown_var& component);

bool AreTogether(const QORIProduct_var& reference);  // else there is work for the next one

// Components of the reference that went their own way come back to those that they are tied to: who is fixed stays,
// then those that lead.
void PutTogether(const QORIProduct_var& reference, const QORListValQORBaseUnknown_var& leading = {});

// Who joins components rigidly wants them not to move against each other, wherever they lie. Constraints between the
// two that hold no longer, as a part got another size, say so anew: meanwhile these joints tie nothing.
class GivingWay {
 public:
  using Pair = std::function<bool(const QORBaseUnknown_var& component, const QORBaseUnknown_var& other)>;

  GivingWay(const QORIProduct_var& reference, const Pair& areMovedApart);
  GivingWay(const GivingWay&) = delete;
  ~GivingWay();

  void KeepNewPlaces();  // once the constraints hold
};

void RefuseIfApart(const QORIProduct_var& reference);  // after that: not all joints can hold at once
}  // namespace kinematics
