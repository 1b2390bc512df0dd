#include "PartKernel/part/QORMfRootDescendants.h"

#include <memory>

#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "features/QORIDocRoots.h"
#include "features/QORIProperty.h"
#include "features/documents/QORDocument.h"
#include "products/QORIProduct.h"

QOR_REGISTER(QORMfRootDescendants, DataExtension, "RidadudovaZavuzaz", "MechanicalRoot", "Bloc", "Constraint",
             "WireframeFeature", "Geometrical2DWireFrame", "Geometrical3DWireFrame", "MechanicalPartProperties",
             "GeometricalSubElement", "FeatureAXIS", "FeatureEXTREMITY", "FeaturePOINTONEDGE", "FeaturePropagation",
             "FeatureSuperBRep", "FeaturePLANARSUBELEMENT")
QOR_ANSWERS(QORMfRootDescendants, QORIDescendants)
QOR_ANSWERS(QORMfRootDescendants, QORINewDescendants)

QORBaseUnknown_var QORMfRootDescendants::GetNamingFather() {
  if (!namingFather) {
    QORBaseUnknown_var root = QORSpecDescendants::GetNamingFather();
    QORIProperty_var properties = root;
    QORIProduct_var product = root;
    namingFather = product && properties && properties->is_property_defined("FromQORPart")
                       ? QORBaseUnknown_var(product->ReferenceOf())
                       : root;
  }
  return static_cast<const QORISpecObject_var&>(namingFather);
}

void QORMfRootDescendants::OnAdded(const QORISpecObject_var& child) {
  if (QORIMMNotifier_var notifier = GetImpl()) notifier->NotifyNewFather(child);
}

void QORMfRootDescendants::OnRemoved(const QORISpecObject_var& child) {
  if (QORIMMNotifier_var notifier = GetImpl()) notifier->NotifyOldFather(child);
}

void QORMfRootDescendants::OnMoved(const QORISpecObject_var&) {
  int childrenReordered = NodeEvent::ChildrenReordered;
  if (QORIMMNotifier_var notifier = GetImpl()) notifier->SendEvent(&childrenReordered);
}

void QORMfRootDescendants::Fail(const char* text) { qor::Raise(new QORMfErrInternalError(text)); }
