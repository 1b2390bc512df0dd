#pragma once
// What a part depends on outside of it, for the solver: the relays of its imports. Elements of the part that stand on
// imports move with their sources.
#include "PartKernel/interfaces/QORIAncestry.h"

class QORMfPartAncestryExt : public qor::Answers<qor::Object, QORIAncestry> {
  QOR_CLASS(QORMfPartAncestryExt, QORBaseUnknown)

  // While constraints are ordered or solved, only relays that lead to a source product count, and those that carry
  // nothing but a sketch are left out: that sketch is solved apart. The answer is worked out once for each solve.
  QORListValQORBaseUnknown_var GetAncestry() const override;

 private:
  mutable QORListValQORBaseUnknown_var relays, sourcedRelays;
};
