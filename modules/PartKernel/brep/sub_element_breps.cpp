// The features for an axis, a centre or apex, and a plane.
#include "PartKernel/brep/QORMfBRepSubElem.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/interfaces/QORICharacteristicAxis.h"
#include "PartKernel/interfaces/QORICharacteristicExtremity.h"
#include "PartKernel/interfaces/QORICharacteristicPlanarSubElement.h"
#include "PartKernel/interfaces/QORIMfAxis.h"
#include "PartKernel/interfaces/QORIMfExtremity.h"
#include "PartKernel/interfaces/QORIMfPlanarSubElement.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/reference_words.h"
#include "geometry/QORGeoFactory.h"

using Services = QORMfTopoServices;
using Utils = QORMfBRepUtils;

template <class Interface, class Characteristic>
class SubElementBRep : public qor::Answers<QORMfBRepSubElem, Interface> {
 public:
  QORISpecObject_var GetSubElementSupport() override { return this->NeedFace(); }

 protected:
  static QORBaseUnknown_var FaceOf(const QORBaseUnknown_var& other) {
    if (qor::Var<Interface> feature = other) return feature->GetSubElementSupport();
    if (qor::Var<Characteristic> selection = other) return selection->GetSupportRSur();
    return nullptr;
  }
};

class QORMfAxis : public SubElementBRep<QORIMfAxis, QORICharacteristicAxis> {
  QOR_CLASS(QORMfAxis, QORMfBRepSubElem)

  const Kind& GetKind() const override {
    static const Kind kind{MfLabelAxisExtension, "--- Dump MfAxis ---", Services::CreateAxis, Utils::CreateAxisAccess,
                           FaceOf};
    return kind;
  }
};
QOR_REGISTER_BREP(QORMfAxis, "FeatureAXIS")
QOR_ANSWERS(QORMfAxis, QORIMfAxis)

class QORMfExtremity : public SubElementBRep<QORIMfExtremity, QORICharacteristicExtremity> {
  QOR_CLASS(QORMfExtremity, QORMfBRepSubElem)

  const Kind& GetKind() const override {
    static const Kind kind{MfLabelExtremityExtension, "--- Dump MfExtremity ---", Services::CreateExtremity,
                           Utils::CreateExtremityAccess, FaceOf};
    return kind;
  }
};
QOR_REGISTER_BREP(QORMfExtremity, "FeatureEXTREMITY")
QOR_ANSWERS(QORMfExtremity, QORIMfExtremity)

class QORMfPlanarSubElement : public SubElementBRep<QORIMfPlanarSubElement, QORICharacteristicPlanarSubElement> {
  QOR_CLASS(QORMfPlanarSubElement, QORMfBRepSubElem)

  const Kind& GetKind() const override {
    static const Kind kind{MfLabelPlanarSubElementExtension, "--- Dump MfPlanarSubElem ---",
                           Services::CreatePlanarSubElem, Utils::CreatePlanarSubElementAccess, FaceOf};
    return kind;
  }
};
QOR_REGISTER_BREP(QORMfPlanarSubElement, "FeaturePLANARSUBELEMENT")
QOR_ANSWERS(QORMfPlanarSubElement, QORIMfPlanarSubElement)
