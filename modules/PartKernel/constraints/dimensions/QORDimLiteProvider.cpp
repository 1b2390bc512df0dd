#include "PartKernel/constraints/dimensions/QORDimLiteProvider.h"

#include "PartFacets/interfaces/QORIDimCst.h"
#include "PartFacets/interfaces/QORIDimDimensionStyle.h"
#include "PartFacets/interfaces/QORIDimFilter.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttribute.h"
#include "knowledge/QORICkeParm.h"

QOR_REGISTER(QORDimLiteProvider, Implementation, "RidadudovaZavuzaz", "QORNull")
QOR_ANSWERS(QORDimLiteProvider, QORIDimProvider)

QORDimFeatHook& QORDimLiteProvider::Do(QORISpecObject_var feature) {
  current = feature;
  return hook;
}

QORIDimFilter_var QORDimLiteProvider::GetFilterObject() { return nullptr; }

// --- Dimensions ---

QORIDimCst_var QORDimLiteProvider::LocateParameter(const QORISpecObject_var& feature,
                                                   const QORICkeParm_var& parameter) {
  QORISpecObject_var held = parameter;
  if (!held) return nullptr;
  QORListValQORISpecAttribute_var links = qor::LinksTo(held, QORIDimCst::ClassName(), "MAvalue");
  for (int i = 1; i <= links.Size(); ++i) {
    QORISpecObject_var dimension = links[i]->GetOwner();
    if (dimension->GetFather() == feature) return dimension;
  }
  return nullptr;
}

QORIDimCst_var QORDimLiteProvider::InternalCreateParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) {
  QORISpecObject_var held = parameter;
  if (!held || !feature) return nullptr;
  if (QORIDimCst_var found = LocateParameter(feature, parameter)) return found;
  if (QORISpecAttribute_var own = held->GetAttribute("Madimension3d")) return own->GetSpecObject();
  QORIDimCst_var dimension = factory->CreateParameterDimension(parameter);
  QORIDescendants_var(feature)->AppendChild(dimension);
  CreateStyle(dimension);
  return dimension;
}

QORIDimCst_var QORDimLiteProvider::CreateParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) {
  return InternalCreateParameter(feature, parameter);
}

void QORDimLiteProvider::CreateParameter(QORDimFeatHook&, QORICkeParm_var& parameter) {
  InternalCreateParameter(current, parameter);
}

void QORDimLiteProvider::RemoveParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) {
  QORISpecObject_var dimension = LocateParameter(feature, parameter);
  if (QORISpecObject_var father = dimension ? dimension->GetFather() : nullptr) father->Remove(dimension);
}

// --- Styles ---

QORIDimDimensionStyle_var QORDimLiteProvider::Look(QORIDimCst_var dimension) { return dimension->GetDimensionStyle(); }

QORIDimDimensionStyle_var QORDimLiteProvider::CreateStyle(int) { return factory->CreateDimensionStyle(); }

QORIDimDimensionStyle_var QORDimLiteProvider::CreateStyle(QORIDimCst_var dimension) {
  QORIDimDimensionStyle_var style = factory->CreateDimensionStyle();
  QORIDescendants_var(dimension)->AppendChild(style);
  return style;
}
