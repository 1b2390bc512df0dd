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

// Whether constraints between the components hold. The first one may be moved for that, or not.
using Adjust = std::function<bool(const QORBaseUnknown_var& component, const QORBaseUnknown_var& other, bool mayMove)>;

// Components of the reference that went their own way come back to those that they are tied to: who is fixed stays,
// then those that lead. Where a part got another size, constraints between two that are tied say anew how these lie,
// and their joint keeps that.
void PutTogether(const QORIProduct_var& reference, const QORListValQORBaseUnknown_var& leading = {},
                 const Adjust& adjust = {});

void RefuseIfApart(const QORIProduct_var& reference);  // after that: not all joints can hold at once
}  // namespace kinematics
