#pragma once
// Rigid joints have no constraints. They keep how their second part lies to the first, and whatever moves the one
// moves the other.
#include <vector>

#include "products/QORIProduct.h"

QOR_DECLARE(QORISpecObject)

namespace kinematics {
void KeepPresentPlace(const QORISpecObject_var& joint);
bool HasPlace(const QORISpecObject_var& joint);

// The components that rigid joints tie to this one, over any number of others. Without itself.
QORListValQORBaseUnknown_var ListJoinedTo(const QORBaseUnknown_var& component);

bool AreTogether(const QORIProduct_var& reference);  // else there is work for the next one

// Components that joints tie to one body, first the one that leads them: who is fixed, or else who was asked for. Each
// has the one before it to which a joint ties it.
struct Joined {
  QORBaseUnknown_var component, from;
};

using Body = std::vector<Joined>;

// Components of the reference that went their own way come back to those that they are joined to: who is fixed stays,
// then those that lead.
std::vector<Body> PutTogether(const QORIProduct_var& reference, const QORListValQORBaseUnknown_var& leading = {});

// While it lives, joints tie nothing.
class Loose {
 public:
  explicit Loose(const QORIProduct_var& reference);
  Loose(const Loose&) = delete;
  ~Loose();

  // Of the joints that held before, those that hold no longer.
  void KeepNewPlaces() const;
  QORUnicodeString ListBroken() const;

 private:
  QORListValQORBaseUnknown_var held;
};

void RefuseIfApart(const QORIProduct_var& reference);  // after that: not all joints can hold at once
}  // namespace kinematics
