// A body that takes another one in: added, removed or intersected.
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/shapes/QORMfContextualFeatureExt.h"
#include "geometry/QORBodyOperations.h"
#include "neighbours/build_step.h"
#include "neighbours/shapes/ShapeBuild.h"

class QORShpCombination : public qor::Answers<QORMfContextualFeatureExt, QORIPrtBooleanOperation> {
  QOR_CLASS(QORShpCombination, QORMfContextualFeatureExt)
  QORIBasicTool_var GetSecondOperand() override;
  int Build() override;

  int IsAContextualFeature() const override { return 1; }
};
QOR_REGISTER(QORShpCombination, DataExtension, "PartDesignInterfaces", "BooleanOperation")
QOR_ANSWERS(QORShpCombination, QORISpecObject)
QOR_ANSWERS(QORShpCombination, QORIPrtBooleanOperation)

// The attribute follows what the other body gives out.
static constexpr const char* SecondOperand = "SecondOperand";

QORIBasicTool_var QORShpCombination::GetSecondOperand() {
  QORISpecAttribute_var output = GetAttribute(SecondOperand)->GetReferred();
  return output ? output->GetOwner() : nullptr;
}

static qor::Combination CombinationFor(const QORUnicodeString& operation) {
  if (operation == "Add") return qor::Combination::Add;
  if (operation == "Remove") return qor::Combination::Remove;
  return qor::Combination::Intersect;
}

int QORShpCombination::Build() {
  neighbours::ShapeBuild build(GetImpl());
  neighbours::BuildStep(GetImpl(), "The bodies cannot be combined.", [&] {
    QORISpecObject_var result = GetAttribute(SecondOperand)->GetSpecObject();
    QORBody_var other = result ? QORIGeometricalElement_var(result)->GetBodyResult() : nullptr;
    if (!build.Input() || !other) neighbours::Refuse("One of them is empty.");
    build.MakeResult({result}, [&](auto* journal) {
      auto how = CombinationFor(GetAttribute("Operation")->GetString());
      return qor::CombineBodies(build.Factory(), how, build.Input(), other, journal);
    });
  });
  return 0;
}
