#include "PartDesk/navigation/QORPrtGraphNavig.h"

#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "system/errors.h"

QOR_REGISTER(QORPrtGraphNavigId, DataExtension, "RidadudovaZavuzazUI")
QOR_REGISTER(QORPrtGraphNavig, DataExtension, "RidadudovaZavuzazUI", "MechanicalFeature", "ConstraintPRT")
QOR_ANSWERS(QORPrtGraphNavig, QORINavigateObject)

// An element without inner structure, whatever belongs to it.
class QORMechDatumNavigObject : public QORPrtGraphNavig {
  QOR_CLASS(QORMechDatumNavigObject, QORPrtGraphNavig)
};
QOR_REGISTER(QORMechDatumNavigObject, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement")
QOR_ANSWERS(QORMechDatumNavigObject, QORINavigateObject)

QORListValQORUnicodeString* QORPrtGraphNavigId::GetIdentificators() {
  return new QORListValQORUnicodeString{qor::AliasOf(GetImpl())};
}

void QORPrtGraphNavig::AddSpecAttribute(QORListValQORBaseUnknown_var& children, const QORUnicodeString& name) const {
  Flush(qor::Guard([&] {
    QORISpecAttribute_var attribute = QORISpecObject_var(GetImpl())->GetAttribute(name);
    if (QORISpecObject_var held = attribute ? attribute->GetSpecObject() : nullptr) children.Append(held);
  }));
}

void QORPrtGraphNavig::AddAggregatedElement(QORListValQORBaseUnknown_var& children, const char* type) const {
  Flush(qor::Guard([&] {
    for (auto& child : qor::ChildrenOf(GetImpl()))
      if (child->IsSubTypeOf(type)) children.Append(child);
  }));
}

bool qor::IsShownInTree(const QORBaseUnknown_var& object) {
  QORIMechanicalVisu_var status = object;
  return status && status->GetVisuOnOff();
}

bool qor::IsInnerFeature(const QORISpecObject_var& feature, std::initializer_list<const char*> types) {
  if (QORIMfBRep_var(feature)) return true;
  return std::ranges::any_of(types, [&](const char* type) { return feature->IsSubTypeOf(type) != 0; });
}
