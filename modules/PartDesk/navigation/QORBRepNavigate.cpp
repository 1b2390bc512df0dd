// Picked faces, edges and vertices as panels name them: "Pad.1 / Edge".
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "tree/QORINavigateObject.h"

class QORBRepNavigate : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QORBRepNavigate, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    QORIAlias_var shape = QORIBRepAccess_var(GetImpl())->GetLastFeature();
    QORUnicodeString text = qor::AliasOf(GetImpl());
    return new QORListValQORUnicodeString{shape ? shape->GetAlias() + " / " + text : text};
  }

  QORListValQORBaseUnknown_var* GetChildren() override { return nullptr; }
};
QOR_REGISTER(QORBRepNavigate, DataExtension, "PartDesignInterfaces", "QORBrpObject", "QORBRepAccessImpl",
             "QORBRepAccessSubElemImpl")
QOR_ANSWERS(QORBRepNavigate, QORINavigateObject)
