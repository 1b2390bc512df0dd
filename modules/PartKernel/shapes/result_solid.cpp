#include "PartKernel/shapes/result_solid.h"

#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "features/QORIContainer.h"
#include "features/startups.h"

QORISpecObject_var MakeResultSolid(const QORISpecObject_var& shape) {
  QORIContainer_var container = shape->GetFeatContainer();
  QORISpecObject_var startUp = FindStartUp(QORISpecObject::ClassName(), MfSolidGeom, MfSolidGeom, container);
  if (!startUp) return nullptr;
  QORISpecObject_var solid = qor::Take(startUp->Instanciate("", container, 0));
  shape->AddAttribute(MaFtrList, tk_list, tk_component, sp_NEUTRAL)->SetSpecObject(solid);
  if (QORISpecAttribute_var output = shape->GetAttribute(MaResultOUT)) output->SetSpecObject(solid);
  return solid;
}

void ClearResult(const QORISpecObject_var& result) {
  QORIGeometricalElement_var element = result;
  if (!element) return;
  QORMfGeometricalElement::FormerResults former(element->GetScope());
  element->DeleteScope();
  former.RemoveUnused();
}
