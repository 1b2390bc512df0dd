// Picked faces, edges and vertices as panels name them, with the shape that they are from: "Pad.1 / Edge".
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "tree/QORINavigateObject.h"

class QORBRepNavigate : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QORBRepNavigate, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    QORISpecObject_var feature = QORIBRepAccess_var(GetImpl())->GetReferenceInitialFeature();
    if (QORISlaveGeometry_var result = feature; result && result->IsSlave()) feature = result->IsSlaveTo();
    QORUnicodeString shape = qor::AliasOf(feature), text = qor::AliasOf(GetImpl());
    return new QORListValQORUnicodeString{shape.IsEmpty() ? text : shape + " / " + text};
  }

  QORListValQORBaseUnknown_var* GetChildren() override { return nullptr; }
};
QOR_REGISTER(QORBRepNavigate, DataExtension, "PartDesignInterfaces", "QORBrpObject", "QORBRepAccessImpl",
             "QORBRepAccessSubElemImpl")
QOR_ANSWERS(QORBRepNavigate, QORINavigateObject)
