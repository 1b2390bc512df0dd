#pragma once
// What a feature was built from, as one number.
//
// Each value of an attribute has a version, and each result a stamp. Undo and redo bring both back together with what
// they stand for. So a feature is as it was built when the sum of all that it reads is what it was then: whoever asks
// after steps were turned needs no record of what has happened in between, in whatever window and by whatever program.
#include <cstdint>
#include <vector>

#include "features/records/Feature.h"

namespace features {
std::uint64_t BasisOf(const Feature&);  // as things are now
// Holds only for one that is switched off. It makes nothing of what it reads, so that may be built after it.
std::uint64_t BasisOfInactive(const Feature&);

// While one lives, the attributes of the feature become inputs, or no longer are. That is no reason to build it again.
class KeepBasis {
 public:
  explicit KeepBasis(Feature&);
  ~KeepBasis();
  KeepBasis(const KeepBasis&) = delete;

 private:
  Feature& feature;
  std::uint64_t before;
};

// After loading, and before steps are turned: what counts as up to date agrees with what there is, whoever said so and
// whatever document it reads has been opened since.
void TrustState(Feature&);
// Finds out anew which of them are up to date. Who follows those whose state changes is told.
void FindStates(const std::vector<Ref<Feature>>&);
}  // namespace features
