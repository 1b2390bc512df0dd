// A sketch uses the geometry that was brought into it, and what its axis lies on.
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/structure/AnalysisStep.h"
#include "PartKernel/structure/QORMfFeatureAnalysisExt.h"

// The features at the end of a way along attributes.
static QORListValQORISpecObject_var Along(const QORISpecObject_var& start, std::initializer_list<const char*> way) {
  QORListValQORISpecObject_var features{start};
  for (const char* attribute : way) {
    QORListValQORISpecObject_var next;
    for (const QORISpecAttrAccess_var feature : features)
      if (QORISpecAttrKey_var key = feature->GetKey(attribute)) next.Append(AnalysisStep::Values(feature, key));
    features = next;
  }
  return features;
}

class QORMfSketchAnalysisExt : public QORMfFeatureAnalysisExt {
  QOR_CLASS(QORMfSketchAnalysisExt, QORMfFeatureAnalysisExt)

  void Analyse(const char* interfaceName, QORListValQORBaseUnknown_var& found, int& toChildren,
               int& directOnly) override {
    QORISpecObject_var self = GetImpl();
    AnalysisStep step(self, interfaceName, found, toChildren, directOnly);
    if (!step.Begin()) return step.RefuseCycle();
    if (toChildren)
      step.FollowPointing(AnalysisStep::AnyContainer);
    else
      FollowSources(self, step);
    step.Trace(" Sortie => analyse des parents dans le feature : ", self);
  }

 private:
  // Selected geometry is asked in turn even when only the first level is wanted: what people know stands behind it.
  static void FollowSources(const QORISpecObject_var& self, AnalysisStep& step) {
    step.ending = " - > analyse terminee ";
    for (const QORISpecObject_var& element : Along(self, {"SolveManager", "ImportedGeometries", "ImportedGeometry"})) {
      step.Descend(element);
      step.Append(element);
    }
    for (const QORISpecObject_var& support : Along(self, {"AbsoluteAxis", "GenerElts"})) {
      if (QORIMfBRep_var(support)) {
        step.Descend(support);
        step.Append(support);
      } else {
        step.Follow(support);
      }
    }
  }
};
QOR_REGISTER(QORMfSketchAnalysisExt, DataExtension, "RidadudovaZavuzaz", "Sketch")
QOR_ANSWERS(QORMfSketchAnalysisExt, QORIStructureAnalyse)
QOR_ANSWERS(QORMfSketchAnalysisExt, QORIMfStructureAnalyse)
QOR_ANSWERS(QORMfSketchAnalysisExt, QORIMfInOutCycle)
