#pragma once
// The name under which the user sees an object.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORIContainer)

class QORIAlias : public QORBaseUnknown {
  QOR_INTERFACE(QORIAlias, QORBaseUnknown, "da616975-c021-5fba-b9a8-8bc04a4bc31d", "QORObjectModelerBase")
  virtual void SetAlias(const QORUnicodeString& alias) = 0;
  virtual QORUnicodeString GetAlias() = 0;  // of a feature, unless a type says otherwise: the display name
};
QOR_HANDLE(QORIAlias)

namespace qor {
inline QORUnicodeString AliasOf(const QORBaseUnknown_var& object) {  // empty when it has none
  QORIAlias_var named = object;
  return named ? named->GetAlias() : QORUnicodeString();
}
}  // namespace qor

// The features of the container that have this alias, in a new list for the caller.
QORListValQORBaseUnknown_var* InstanceByAlias(const QORUnicodeString& alias, const QORIContainer_var& container);
