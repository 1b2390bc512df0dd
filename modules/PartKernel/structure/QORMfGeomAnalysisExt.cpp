// Planes, points, lines, solids, shape features: their attributes do not tell who selects their faces, constrains or
// copies them, nor which sketches they show as their own.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/structure/AnalysisStep.h"
#include "PartKernel/structure/QORMfFeatureAnalysisExt.h"
#include "PartKernel/structure/favorite_sketches.h"
#include "PartKernel/structure/meetings.h"
#include "features/QORIDescendants.h"
#include "products/QORIPrdContextInput.h"

class QORMfGeomAnalysisExt : public QORMfFeatureAnalysisExt {
  QOR_CLASS(QORMfGeomAnalysisExt, QORMfFeatureAnalysisExt)

  void Analyse(const char* interfaceName, QORListValQORBaseUnknown_var& found, int& toChildren,
               int& directOnly) override {
    QORISpecObject_var self = GetImpl();
    AnalysisStep step(self, interfaceName, found, toChildren, directOnly);
    if (!step.Begin()) return step.RefuseCycle();
    for (const QORISpecObject_var& feature : toChildren ? Users(self, step) : Sources(self, step))
      if (feature) step.FollowUnlessBelowRoot(feature);
    if (toChildren) step.Trace(" -> Appel de l implementation par defaut ");
    step.FollowAttributes();
    step.Trace(" Sortie = > analyse des parents dans le feature : ", self);
  }

 private:
  using Features = QORListValQORISpecObject_var;

  static Features OwnersOf(const QORUnicodeString& attribute, const QORISpecObject_var& target) {
    Features owners;
    for (const QORISpecAttribute_var& link : AnalysisStep::LinksTo(target, attribute)) owners.Append(link->GetOwner());
    return owners;
  }

  // What is selected on the shapes of a body that an operation takes in, and found where it meets the other one.
  static void AddMeetings(const QORISpecObject_var& operation, const QORISpecObject_var& taken, Features& users) {
    for (const QORISpecObject_var& shape : qor::ChildrenOf(taken, QORIShapeFeatureBody::ClassName())) {
      QORListPtrQORBaseUnknown selections;
      QORMfBRepAnalyseImpact(QORISpecAttrAccess_var(shape), selections);
      for (QORBaseUnknown* given : selections)
        if (QORISpecObject_var selection = qor::Take(given); FindMeeting(selection, shape) == operation)
          users.Append(selection);
    }
  }

  static Features Users(const QORISpecObject_var& self, const AnalysisStep& step) {
    Features users;
    step.Trace(" -> Traitement particuliers dans le cas de l analyse des enfants // features brep ");
    QORListPtrQORBaseUnknown selections;
    QORMfBRepAnalyseImpact(QORISpecAttrAccess_var(self), selections);
    step.Trace("nb de features brep ;", selections.Size());
    // When the shape before it is deleted, a shape can come to select on itself. That makes it no child of its own.
    for (QORBaseUnknown* given : selections)
      if (QORISpecObject_var selection = qor::Take(given);
          !qor::IsWithin(selection, self) && !ComesAfter(self, selection) && !OnlyEnds(self, selection))
        users.Append(selection);

    if (QORIPrtBooleanOperation_var operation = self)
      if (QORISpecObject_var taken = operation->GetSecondOperand()) AddMeetings(self, taken, users);

    step.Trace(" -> Traitement particuliers dans le cas de l analyse des enfants // contraintes ");
    if (QORIBloc_var bloc = self) {
      QORListValQORBaseUnknown_var others, constraints = bloc->ListExternalCsts(others, nullptr);
      step.Trace("nb de constraintes externes  ;", constraints.Size());
      for (const QORBaseUnknown_var& constraint : constraints) users.Append(constraint);
    }

    for (const QORISpecObject_var& input : OwnersOf(MaPrdInput, self))
      if (QORISpecObject_var import = input->GetFather();
          import && input->GetFeatContainer() == self->GetFeatContainer())
        users.Append(import);

    if (!QORIShapeFeatureBody_var(self) && !self->IsSubTypeOf(MfSolidGeom))
      for (const QORISpecObject_var& shape : OwnersOf(MaResultIN, self))
        if (QORIShapeFeatureBody_var(shape)) users.Append(shape);
    return users;
  }

  static Features Sources(const QORISpecObject_var& self, const AnalysisStep& step) {
    Features sources = FavoriteSketches(self);
    QORISpecAttrAccess_var attributes = self;
    if (QORIMechanicalImport_var(self)) {
      step.Trace(" -> traitement particulier pour les imports ");
      QORISpecAttrAccess_var link =
          attributes->GetSpecObject(QORKeySetMechMod::GetKeyGeometricalElement3DFromExternalSpecification(attributes));
      QORISpecObject_var input = link ? link->GetSpecObject(QORKeySetMechMod::GetKeyMfInputPrdInput(link)) : nullptr;
      if (QORIPrdContextInput_var(input))
        step.Trace(" - > on ne traite pas les donnees relatives a l assemblage ");
      else if (input && !(input->GetFeatContainer() == self->GetFeatContainer()))
        step.Trace(" - > on ne traite pas le cas inter document - inter container ");
      else if (input)
        sources.Append(input);
    }

    // A solid that comes in belongs to the order in the body; an element of a set is something to work on.
    QORISpecAttrKey_var plug = attributes->GetKey(MaResultIN);
    QORISpecObject_var element = plug ? attributes->GetSpecObject(plug) : nullptr;
    if (!element) {
      step.Trace(" pas de valeur dans le ResultIN ");
    } else if (!element->IsSubTypeOf(MfSolidGeom)) {
      step.Trace(" -> n est pas un shape feature : config mixte HSX  ");
      sources.Append(element);
    }
    return sources;
  }
};
QOR_REGISTER(QORMfGeomAnalysisExt, DataExtension, "RidadudovaZavuzaz", "GeometricalElement")
QOR_ANSWERS(QORMfGeomAnalysisExt, QORIMfStructureAnalyse)
