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
    QORListValQORISpecObject_var elements;
    auto take = [&](const char* role, const QORISpecObject_var& element) {
      if (!element) return;
      step.Trace(role, element);
      elements.Append(element);
    };
    take(" elt1 contraint :", constraint->GetElement1());
    take(" elt2 contraint :", constraint->GetElement2());
    take(" elt3 contraint :", constraint->GetElement3());
    if (toChildren) return step.Trace(" pour les contraintes pas d enfants ");

    step.Trace(" -> Traitement particuliers dans le cas des contraintes ");
    step.Trace(" nb d elements contraints : ", elements.Size());
    step.ending = " -> analyse terminee ";
    for (const QORISpecObject_var& element : elements) {
      step.Trace(" nom de l objet contraint:", element);
      step.Follow(element);
    }
  }
};
QOR_REGISTER(QORMfCstAnalysisExt, DataExtension, "RidadudovaZavuzaz", "ConstraintPRT", "ConstraintASM")
QOR_ANSWERS(QORMfCstAnalysisExt, QORIMfStructureAnalyse)
