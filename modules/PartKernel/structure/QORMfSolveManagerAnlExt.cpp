// A solve manager and an axis serve the sketch that holds them. Its own links to them say only that it holds them.
#include "PartKernel/structure/AnalysisStep.h"
#include "PartKernel/structure/QORMfFeatureAnalysisExt.h"

class QORMfSolveManagerAnlExt : public QORMfFeatureAnalysisExt {
  QOR_CLASS(QORMfSolveManagerAnlExt, QORMfFeatureAnalysisExt)

  void Analyse(const char* interfaceName, QORListValQORBaseUnknown_var& found, int& toChildren,
               int& directOnly) override {
    QORISpecObject_var self = GetImpl();
    AnalysisStep step(self, interfaceName, found, toChildren, directOnly);
    if (!step.Begin()) return step.RefuseCycle();
    step.Trace(" -> Appel de l implementation par defaut ");
    step.FollowAttributes();
    step.ending = " - > analyse terminee ";
    if (QORISpecObject_var sketch = toChildren ? self->GetFather() : nullptr) step.Follow(sketch);
  }
};
QOR_REGISTER(QORMfSolveManagerAnlExt, DataExtension, "RidadudovaZavuzaz", "SolveManager", "SketchSupport")
QOR_ANSWERS(QORMfSolveManagerAnlExt, QORIStructureAnalyse)
QOR_ANSWERS(QORMfSolveManagerAnlExt, QORIMfStructureAnalyse)
QOR_ANSWERS(QORMfSolveManagerAnlExt, QORIMfInOutCycle)
