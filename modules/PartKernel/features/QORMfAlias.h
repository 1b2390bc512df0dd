#pragma once
// The name under which people see a mechanical feature: the one they gave it, else a default.
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"

class QORMfAlias : public qor::Answers<qor::Object, QORIAlias> {
  QOR_CLASS(QORMfAlias, QORBaseUnknown)
  void SetAlias(const QORUnicodeString& alias) override;
  QORUnicodeString GetAlias() override;

 protected:
  // The name given by a person: 0 when there is one, else E_FAIL and the text stays as it is.
  static int ReadStoredAlias(const QORISpecObject_var& feature, QORUnicodeString& alias);
};
