// Selected faces, edges and vertices use what it takes to find them again, and serve the feature that holds them.
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/structure/AnalysisStep.h"
#include "PartKernel/structure/QORMfFeatureAnalysisExt.h"
#include "PartKernel/structure/meetings.h"
#include "features/QORIDescendants.h"
#include "features/QORIProperty.h"
#include "system/errors.h"

class QORMfBrepAnalysisExt : public QORMfFeatureAnalysisExt {
  QOR_CLASS(QORMfBrepAnalysisExt, QORMfFeatureAnalysisExt)

  void Analyse(const char* interfaceName, QORListValQORBaseUnknown_var& found, int& toChildren,
               int& directOnly) override {
    QORISpecObject_var self = GetImpl();
    AnalysisStep step(self, interfaceName, found, toChildren, directOnly);
    if (!step.Begin()) return;
    if (toChildren) {
      step.Trace(" -> Traitement particuliers dans le cas de l analyse des enfants // pere geniteur  ");
      QORISpecObject_var father = self->GetFather();
      if (father && !QORIProperty_var(self)->is_property_defined("FeatureForColor")) step.Follow(father);
      return;
    }
    step.Trace(
        " -> Traitement particuliers dans le cas de l analyse des parents // features necessaires a la resolution du "
        "Brep  ");
    QORListValQORISpecObject_var necessary;
    if (QORIMfBRep_var brep = self) Flush(qor::Guard([&] { necessary = brep->GetNecessaryFeatures(); }));
    step.Trace(" nb de features necessaires :", necessary.Size());
    step.ending = " -> analyse termineee  ";
    for (const QORISpecObject_var& feature : necessary) {
      if (!feature) continue;
      QORISpecObject_var maker = MakerOf(feature, self);
      if (ComesAfter(maker, self) || OnlyEnds(feature, self)) continue;
      step.Follow(maker);
      if (QORISpecObject_var operation = FindMeeting(self, maker)) step.Follow(operation);
    }
  }

 private:
  // A result knows nothing of what it was made from: the shape does that gives it out. A shape can come to select on
  // itself, which makes it no parent of its own.
  static QORISpecObject_var MakerOf(const QORISpecObject_var& feature, const QORISpecObject_var& selection) {
    QORISpecObject_var shape = feature->IsSubTypeOf(MfSolidGeom) ? feature->GetFather() : nullptr;
    return QORIShapeFeatureBody_var(shape) && !qor::IsWithin(selection, shape) ? shape : feature;
  }
};
QOR_REGISTER(QORMfBrepAnalysisExt, DataExtension, "RidadudovaZavuzaz", "GeometricalSubElement")
QOR_ANSWERS(QORMfBrepAnalysisExt, QORIMfStructureAnalyse)
