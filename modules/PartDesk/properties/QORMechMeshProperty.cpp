#include "PartDesk/properties/QORMechMeshProperty.h"

#include "PartDesk/services/MMUITrace.h"
#include "features/QORISpecObject.h"

QORMechMeshProperty::QORMechMeshProperty() {
  propertyTrace("QORMechMeshProperty::QORMechMeshProperty ", QORISpecObject_var(GetImpl()),
                " Co: ", Get(qor::Look::HasColor), " Op: ", Get(qor::Look::HasOpacity));
}

int QORMechMeshProperty::GetColor(int& red, int& green, int& blue) {
  bool isOwn = HasOwnColor();
  propertyTrace(isOwn ? "read stored color on " : "read father color on ", QORISpecObject_var(GetImpl()));
  return isOwn ? QORExtIMeshGraphicProperties::GetColor(red, green, blue) : GetFatherColor(red, green, blue);
}

int QORMechMeshProperty::GetOpacity() {
  bool isOwn = HasOwnOpacity();
  int opacity = isOwn ? QORExtIMeshGraphicProperties::GetOpacity() : GetFatherOpacity();
  propertyTrace(isOwn ? "read stored opacity on " : "read father opacity on ", QORISpecObject_var(GetImpl()), " ",
                opacity);
  return opacity;
}
