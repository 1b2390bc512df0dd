#pragma once
// Products below a component. They are made when somebody looks there, and are neither saved nor undone.
#include <vector>

#include "features/records/Feature.h"

namespace products {
using features::Feature;

class Occurrence : public Feature {
 public:
  Occurrence(Feature& father, Feature& component);
  ~Occurrence() override;
  int IsNull() const override;
  void Leave();  // the tree

  // Where else than in its own place the component is shown.
  static std::vector<Occurrence*> Of(const Feature& component);

  const features::Ref<Feature> component;
};

// The occurrences below one product. The same place always gives the same object.
class Occurrences {
 public:
  ~Occurrences();
  Feature& Get(Feature& father, Feature& component);

 private:
  std::vector<features::Ref<Occurrence>> made;
};
}  // namespace products
