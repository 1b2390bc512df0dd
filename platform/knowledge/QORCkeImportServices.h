#pragma once
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORIParmPublisher)

class QORCkeImportServices {
 public:
  // One parameter a line: its name, a tab or "=", its value with an optional unit, then optionally a tab and a formula.
  // Names in back-quotes keep them. The parameters go into the set with the given user access.
  static HRESULT CreateParmAndFormulasFromFile(const QORUnicodeString& path, const QORIParmPublisher_var& set,
                                               int userAccess);
};
