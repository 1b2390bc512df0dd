// How people see constraints and the values that they measure.
#include "PartKernel/features/QORMfAlias.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "knowledge/QORCkeNaming.h"
#include "knowledge/QORICkeType.h"
#include "knowledge/QORParmDictionary.h"
#include "system/catalogs.h"
#include "system/errors.h"

// "ConstraintPRT.3" is seen as "Distance.3".
class QORMfCstAlias : public QORMfAlias {
  QOR_CLASS(QORMfCstAlias, QORMfAlias)
  QORUnicodeString GetAlias() override;

 private:
  static QORUnicodeString UserNameOfType(const QORICst_var& constraint);
  QORUnicodeString byDefault;
};
QOR_REGISTER(QORMfCstAlias, DataExtension, "RidadudovaZavuzaz", "ConstraintPRT")
QOR_ANSWERS(QORMfCstAlias, QORIAlias)

// Types that people don't choose by themselves have no messages: they are seen under the name in the catalog.
QORUnicodeString QORMfCstAlias::UserNameOfType(const QORICst_var& constraint) {
  QORISpecObject_var type = constraint->GetCstObjectType();
  QORUnicodeString name = type->GetType();
  name.ReplaceSubString("CstType_", "");
  QORIUsrCstType_var shown = type;
  if (!shown) return name;
  return QORMsgCatalog::BuildMessage(shown->GetResourceName(), "UsualName", nullptr, 0, name.ConvertToChar());
}

QORUnicodeString QORMfCstAlias::GetAlias() {
  TracedCall call("GetAlias", GetImpl());
  QORISpecObject_var self = GetImpl();
  QORUnicodeString alias;
  QORError* error = qor::Guard([&] {
    if (ReadStoredAlias(self, alias) == 0) return;
    if (byDefault.IsEmpty()) {
      QORUnicodeString name = self->GetName();
      name.ReplaceSubString(self->GetStartUp()->GetName(), UserNameOfType(self));
      byDefault = name;
    }
    alias = byDefault;
  });
  if (error) Flush(error);
  return call.Answer(alias);
}

class QORMfCstCkePRT : public QORCkeFeature {
  QOR_CLASS(QORMfCstCkePRT, QORCkeFeature)

  QORICkeType_var GetType() override { return QORParmDictionary::FindType("Constraint"); }
};
QOR_REGISTER(QORMfCstCkePRT, DataExtension, "RidadudovaZavuzaz", "ConstraintPRT")
QOR_ANSWERS(QORMfCstCkePRT, QORICkeFeature)

class QORMfCstNaming : public QORCkeNaming {
  QOR_CLASS(QORMfCstNaming, QORCkeNaming)

  QORUnicodeString Show() override {
    TracedCall call("Show", GetImpl());
    QORUnicodeString shown = QORMsgCatalog::BuildMessage("MechModNLS", "MeasuredBy");
    if (QORIAlias_var constraint = GetImpl()) shown += " " + constraint->GetAlias();
    return call.Answer(shown);
  }
};
QOR_REGISTER(QORMfCstNaming, DataExtension, "RidadudovaZavuzaz", "Constraint")
QOR_ANSWERS(QORMfCstNaming, QORICkeNaming)
