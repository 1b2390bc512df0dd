// Makes the features behind dimensions: those of parameters, those that hold a dimension of their own, styles, and the
// palettes in which elements gather their icons.
#include "PartDesk/dimensions/placing/element_geometry.h"
#include "PartFacets/interfaces/QORIDimConstraint.h"
#include "PartFacets/interfaces/QORIDimDimensionStyle.h"
#include "PartFacets/interfaces/QORIDimElementExtension.h"
#include "PartFacets/interfaces/QORIDimFactory.h"
#include "PartFacets/interfaces/QORIDimIconPlug.h"
#include "PartKernel/catalog/QORCstSpecDefs.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"
#include "features/journal/Journal.h"
#include "knowledge/QORICkeParm.h"

class QORDimFactory : public qor::Answers<qor::Object, QORIDimFactory> {
  QOR_CLASS(QORDimFactory, QORBaseUnknown)

  void Init() override { StartUps(); }

  QORIDimCst_var CreateDimension(const QORISpecObject_var& type) override;
  QORIDimCst_var CreateParameterDimension(const QORICkeParm_var& parameter) override;

  QORIDimDimensionStyle_var CreateDimensionStyle() override { return StartUps().dimension3dInstanciate(); }

  QORIDimDimensionStyle_var CreateIconicStyle(const QORIDimCst_var& dimension, int, int) override;
  QORISpecObject_var GetIconPlug(const QORBaseUnknown_var& element) override;
  QORISpecObject_var CreateIconPlug(const QORBaseUnknown_var& father, const QORISpecObject_var& element) override;

 private:
  using FindKey = QORISpecAttrKey* (*)(QORISpecAttrAccess*);

  static QORISpecObject_var With(const QORISpecObject_var& made, FindKey key, const QORBaseUnknown_var& value);

  // They are looked for once, when the first of them is needed.
  QORCstSpecDefs& StartUps() {
    startUps.MapAllAttributes(GetImpl());
    return startUps;
  }

  QORCstSpecDefs startUps;
};
QOR_REGISTER(QORDimFactory, DataExtension, "RidadudovaZavuzazUI", "QORFeatCont")
QOR_ANSWERS(QORDimFactory, QORIDimFactory)

QORISpecObject_var QORDimFactory::With(const QORISpecObject_var& made, FindKey key, const QORBaseUnknown_var& value) {
  if (QORISpecAttrAccess_var attributes = made) attributes->SetSpecObject(key(attributes), value);
  return made;
}

QORIDimCst_var QORDimFactory::CreateDimension(const QORISpecObject_var& type) {
  return With(StartUps().MFdimensionInstanciate(), QORKeySetMechMod::GetKeyMFdimensionMADtype, type);
}

QORIDimCst_var QORDimFactory::CreateParameterDimension(const QORICkeParm_var& parameter) {
  return With(StartUps().MFparameterInstanciate(), QORKeySetMechMod::GetKeyMFparameterMAvalue, parameter);
}

// The icons stand at the elements, save at the directions of a sketch.
QORIDimDimensionStyle_var QORDimFactory::CreateIconicStyle(const QORIDimCst_var& dimension, int, int) {
  QORBaseUnknown_var elements[3];
  int count = 0;
  dimension->GetElements(nullptr, count, elements);
  for (const QORISpecObject_var element : elements)
    if (element && !qor::IsSketchDirection(element) && !GetIconPlug(element))
      CreateIconPlug(element->GetFather(), element);
  return StartUps().iconicDimension3dInstanciate();
}

QORISpecObject_var QORDimFactory::GetIconPlug(const QORBaseUnknown_var& element) {
  QORIDimElementExtension_var extension = element;
  return extension ? extension->GetIconPlug() : nullptr;
}

QORISpecObject_var QORDimFactory::CreateIconPlug(const QORBaseUnknown_var& father, const QORISpecObject_var& element) {
  features::Journal::OfUpdate byItself;  // with the constraint that people make
  QORIContainer_var container = element->GetFeatContainer();
  QORISpecObject_var plug =
      With(StartUps().MFiconsPlugInstanciate(container), QORKeySetMechMod::GetKeyMFiconsPlugelt, element);
  QORISpecObject_var holder = father;
  while (holder && !QORIDescendants_var(holder)) holder = holder->GetFather();
  if (holder && plug) QORIDescendants_var(holder)->AppendChild(plug);
  return plug;
}
