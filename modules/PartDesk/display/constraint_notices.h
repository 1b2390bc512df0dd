#pragma once
// What happened to constraints, told to the displays that show them with their features.
#include "features/notices/notices.h"

// The object is what the new constraint belongs to.
class QORCreateConstraint : public QORModify {
  QOR_CLASS(QORCreateConstraint, QORModify)

  QORCreateConstraint(QORBaseUnknown* object, QORBaseUnknown* constraint)
      : QORModify(object, QORModify::ClassId()), constraint(constraint ? constraint->GetImpl() : nullptr) {}

  QORModelNotification* Clone() const override { return new QORCreateConstraint(*this); }

  QORBaseUnknown* GetChild() const { return constraint; }  // borrowed from the model

 private:
  QORBaseUnknown* constraint;
};

// The constraints of a feature are shown for a while, or no longer.
class QORAppendConstraint : public QORModify {
  QOR_CLASS(QORAppendConstraint, QORModify)

  QORAppendConstraint(QORBaseUnknown* object, QORBaseUnknown* feature, int removal)
      : QORModify(object, QORModify::ClassId()), feature(feature ? feature->GetImpl() : nullptr), removal(removal) {}

  QORModelNotification* Clone() const override { return new QORAppendConstraint(*this); }

  QORBaseUnknown* GetFeature() const { return feature; }  // borrowed from the model

  int IsRemoval() const { return removal; }

 private:
  QORBaseUnknown* feature;
  int removal;
};
