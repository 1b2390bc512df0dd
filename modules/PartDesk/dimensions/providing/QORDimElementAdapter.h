#pragma once
// What the ends of dimensions ask all elements alike. Elements whose shape matters override the first two.
#include "NumKit/QORMathPoint.h"
#include "PartFacets/interfaces/QORIDimElementExtension.h"

class QORDimElementAdapter : public qor::Answers<qor::Object, QORIDimElementExtension> {
 public:
  QORMathPoint AdjustPoint(const QORMathPoint& point, const QORMathPoint&) override { return point; }

  QORGraphicPrimitive** GetExtensionPrimitives(const QORDimMath&, int, int& count) override {
    count = 0;
    return nullptr;
  }

  QORIDimIconPlug_var GetIconPlug() override;  // made at the first question

  void Reserved(int) override {}
};
