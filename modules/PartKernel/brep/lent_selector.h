#pragma once
// A selector of a selection or of a B-Rep feature, which gets it back however its use ends.
#include <memory>

#include "naming/QORReportSelect.h"

template <class Owner>
auto Lent(const qor::Var<Owner>& owner, QORReportSelect* selector) {
  auto giveBack = [owner](QORReportSelect* used) { owner->ReleaseSelector(used); };
  return std::unique_ptr<QORReportSelect, decltype(giveBack)>(selector, giveBack);
}
