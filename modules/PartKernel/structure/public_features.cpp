// Which features people see: bodies, sets and the part, what lies directly in them, and the sketches that a shape
// feature shows as its own. All others are inside of one of these.
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartFacets/interfaces/QORIRGE.h"
#include "PartKernel/interfaces/QORIMfPublicFeature.h"
#include "PartKernel/structure/AnalysisStep.h"
#include "PartKernel/structure/QORIMfInternalFeature.h"
#include "PartKernel/structure/favorite_sketches.h"

class QORMfPublicFeatureExt : public qor::Answers<qor::Object, QORIMfPublicFeature> {
  QOR_CLASS(QORMfPublicFeatureExt, QORBaseUnknown)
};
QOR_REGISTER(QORMfPublicFeatureExt, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature")

static bool IsToolOrPart(const QORISpecObject_var& feature) {
  return QORIBasicTool_var(feature) || QORIPrtPart_var(feature);
}

extern "C" int QORMfPublicFeaturePreCond(QORBaseUnknown* object, const GUID* interfaceId) {
  if (*interfaceId != QORIMfPublicFeature::ClassId()) return 0;
  QORISpecObject_var feature = object, father = feature ? feature->GetFather() : nullptr;
  return IsToolOrPart(feature) || (father && (IsToolOrPart(father) || FavoriteSketches(father).Locate(feature)));
}
QOR_ANSWERS_IF(QORMfPublicFeatureExt, QORIMfPublicFeature, QORMfPublicFeaturePreCond)

class QORMfInternalFeatureExt : public qor::Answers<qor::Object, QORIMfInternalFeature> {
  QOR_CLASS(QORMfInternalFeatureExt, QORBaseUnknown)

  QORISpecObject_var GetPublicFeature(const QORBaseUnknown_var& stop) override {
    QORISpecObject_var feature = GetImpl();
    if (QORIMfPublicFeature_var(feature)) return feature;
    feature = feature->GetFather();
    for (; feature && !(feature == stop) && !QORIMfPublicFeature_var(feature); feature = feature->GetFather()) {
      if (QORIRGE_var(feature)) return nullptr;  // a tolerated face: the shape that it hangs on does not need it
      AnalysisStep::trace(" -> GetPublicFeature: ", feature);
    }
    return feature;
  }
};
QOR_REGISTER(QORMfInternalFeatureExt, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature")
QOR_ANSWERS(QORMfInternalFeatureExt, QORIMfInternalFeature)
