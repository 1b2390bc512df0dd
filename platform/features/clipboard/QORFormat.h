#pragma once
// Formats of the clipboard: registered once per process, found by name.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORFormat {
 public:
  static int OpenSession();                                 // 1: the registry can be used
  static QORFormat* GetRegisteredFormat(const char* name);  // null when unknown

  const char* GetName() const { return name.CastToCharPtr(); }

  const QORUnicodeString& GetUserName() const { return userName; }

  int IsNamed(const char* other) const { return name == other; }

 private:
  friend QORFormat* SpecBindNativeFormat(const char* name, const char* userName);

  QORFormat(const char* name, const char* userName) : name(name), userName(userName) {}

  QORString name;
  QORUnicodeString userName;
};

using QORListPtrQORFormat = QORListPtr<QORFormat*>;

// Registers a format unless it is known already: the first user name stays. Answers the format.
QORFormat* SpecBindNativeFormat(const char* name, const char* userName);
QORFormat* ZALVOBindNativeFormat(const char* name);
