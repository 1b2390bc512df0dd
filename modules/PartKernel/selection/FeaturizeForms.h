#pragma once
// The many forms in which a selection is asked for a B-Rep feature, led back to one for each family. What a form leaves
// out is: no support, and a feature that is there already is taken again. Containers are not looked at: the new feature
// goes where the selection comes from.
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "features/QORISpecObject.h"

class FeaturizeForms : public virtual QORIFeaturize {
  using Feature = QORISpecObject_var;
  using Container = QORIContainer_var;
  static constexpr unsigned long Usual = MfNoDuplicateFeature;

 public:
  Feature FeaturizeF(unsigned long flags) override = 0;

  Feature FeaturizeF(const Container&, const Container&) override { return FeaturizeF(Usual); }

  Feature FeaturizeF() override { return FeaturizeF(Usual); }

  Feature FeaturizeR(const Feature& support, unsigned long flags) override = 0;

  Feature FeaturizeR(const Container&, const Feature& support, const Container&) override {
    return FeaturizeR(support, Usual);
  }

  Feature FeaturizeR(const Container&) override { return FeaturizeR(nullptr, Usual); }

  Feature FeaturizeR(const Feature& support) override { return FeaturizeR(support, Usual); }

  Feature FeaturizeR(unsigned long flags) override { return FeaturizeR(nullptr, flags); }

  Feature FeaturizeR() override { return FeaturizeR(nullptr, Usual); }

  Feature FeaturizeBorder(const Feature& support, unsigned long flags) override = 0;

  Feature FeaturizeBorder(const Container&, const Feature& support) override { return FeaturizeBorder(support, Usual); }

  Feature FeaturizeBorder(const Container&) override { return FeaturizeBorder(nullptr, Usual); }

  Feature FeaturizeBorder(const Feature& support) override { return FeaturizeBorder(support, Usual); }

  Feature FeaturizeBorder(unsigned long flags) override { return FeaturizeBorder(nullptr, flags); }

  Feature FeaturizeBorder() override { return FeaturizeBorder(nullptr, Usual); }

  Feature FeaturizeWire(const Feature& support, unsigned long flags) override = 0;

  Feature FeaturizeWire(const Container&, const Feature& support) override { return FeaturizeWire(support, Usual); }

  Feature FeaturizeWire(const Container&) override { return FeaturizeWire(nullptr, Usual); }

  Feature FeaturizeWire(const Feature& support) override { return FeaturizeWire(support, Usual); }

  Feature FeaturizeWire(unsigned long flags) override { return FeaturizeWire(nullptr, flags); }

  Feature FeaturizeWire() override { return FeaturizeWire(nullptr, Usual); }

  Feature FeaturizeIntersection(const Feature& support, unsigned long flags) override = 0;

  Feature FeaturizeIntersection(const Feature& support) override { return FeaturizeIntersection(support, Usual); }

  Feature FeaturizeIntersection(unsigned long flags) override { return FeaturizeIntersection(nullptr, flags); }

  Feature FeaturizeIntersection() override { return FeaturizeIntersection(nullptr, Usual); }
};
