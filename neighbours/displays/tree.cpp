// What the specification tree shows below shapes: the sketch that they are made from, the body that they take in.
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "tree/QORINavigateObject.h"

class QORShpNavigate : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QORShpNavigate, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    return new QORListValQORUnicodeString{QORIAlias_var(GetImpl())->GetAlias()};
  }

  QORListValQORBaseUnknown_var* GetChildren() override {
    auto* below = new QORListValQORBaseUnknown_var;
    if (QORIPrtBooleanOperation_var operation = GetImpl()) {
      if (QORBaseUnknown_var body = operation->GetSecondOperand()) below->Append(body->GetImpl());
    } else if (QORISpecAttribute_var profile = QORISpecObject_var(GetImpl())->GetAttribute("Profile")) {
      if (QORISpecObject_var sketch = profile->GetSpecObject()) below->Append(sketch);
    }
    return below;
  }
};
QOR_REGISTER(QORShpNavigate, DataExtension, "PartDesignInterfaces", "MechanicalFormFeature", "BooleanOperation")
QOR_ANSWERS(QORShpNavigate, QORINavigateObject)
