#pragma once
// Shape features: members of a body's chain. Each takes the solid that the one before it gives out and gives out its
// own. A concrete feature derives from this class, or from QORMfFormFeatureExt or QORMfContextualFeatureExt, and
// overrides Build:
//   class PadExt : public QORMfFormFeatureExt { QOR_CLASS(PadExt, QORMfFormFeatureExt) int Build() override; };
//   QOR_REGISTER(PadExt, DataExtension, "Framework", "Prism")
// and says what it is by the operations of QORIShapeFeatureProperties and QORIMechanicalCCP. Its build takes the old
// result away (ClearResult in result_solid.h), reads the input through QORIShapeInOutAccess and stores the new result
// through QORIMfProcReport. All interfaces of the bases come along.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "PartKernel/shapes/QORMfSolidGeom.h"

class QORMfShapeFeature : public qor::Answers<QORMfSolidGeom, QORIMechanicalCCP> {
  QOR_CLASS(QORMfShapeFeature, QORMfSolidGeom)
  // With the solid that it gives out and the parameter that switches it off.
  QORISpecObject* Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) override;

  int Build() override { return 0; }

  // The selections that it works on belong to the feature, though not to its family.
  void GetFamily(QORListValQORISpecObject_var& family) override;
  void GetExternalSpecifications(QORListValQORISpecObject_var& family,
                                 QORListValQORISpecObject_var& externals) override;

  QORBrpScope* GetScope() override { return QORMfGeometricalElement::GetScope(); }  // its own, also when inactive

  QORListValQORBaseUnknown_var GetAncestry() const override;  // none
  void Move(const QORMathTransformation& motion) override;    // by what it was made from

  QORUnicodeString GetPolarity() const override { return "None"; }

  // Copy and paste.
  QORListValQORISpecObject_var GiveMeYourFavoriteSpecifications() const override;

  int IsElementValidForPaste(QORPathElement*) const override { return 0; }

  QORMathPoint GetAnchorPoint() const override;          // where its first sketch lies
  QORMathDirection GetReferenceNormal() const override;  // and the normal there

  int CanBeDeleted(QORListValQORISpecObject_var) const override { return 1; }

  int CanBeCopied() const override { return 1; }
};
