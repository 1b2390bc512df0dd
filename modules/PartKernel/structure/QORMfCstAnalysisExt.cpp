// A constraint uses the elements that it holds together; nothing uses a constraint.
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/structure/AnalysisStep.h"
#include "PartKernel/structure/QORMfFeatureAnalysisExt.h"

class QORMfCstAnalysisExt : public QORMfFeatureAnalysisExt {
  QOR_CLASS(QORMfCstAnalysisExt, QORMfFeatureAnalysisExt)

  void Analyse(const char* interfaceName, QORListValQORBaseUnknown_var& found, int& toChildren,
               int& directOnly) override {
    QORISpecObject_var self = GetImpl();
    QORICst_var constraint = self;
    AnalysisStep step(self, interfaceName, found, toChildren, directOnly);
    if (!step.Begin() || !constraint || self->IsSubTypeOf("ConstraintDYS")) return;
    if (toChildren) return step.Trace(" pour les contraintes pas d enfants ");

    step.Trace(" -> Traitement particuliers dans le cas des contraintes ");
    for (const QORISpecObject_var element :
         {constraint->GetElement1(), constraint->GetElement2(), constraint->GetElement3()}) {
      if (!element) continue;
      step.Trace(" nom de l objet contraint:", element);
      step.Follow(element);
    }
  }
};
QOR_REGISTER(QORMfCstAnalysisExt, DataExtension, "RidadudovaZavuzaz", "ConstraintPRT", "ConstraintASM")
QOR_ANSWERS(QORMfCstAnalysisExt, QORIMfStructureAnalyse)
