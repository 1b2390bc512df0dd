#pragma once
// Features that answer as their geometry, and as one only. Bodies are never answered as.
#include "system/component.h"

QOR_DECLARE(QORGeometry)

class QORMfDelegServices {
 public:
  // 1 when the object refused, else 0.
  static int AddDelegatedGeometry(QORBaseUnknown* object, const QORGeometry_var& geometry);
  static int RemoveDelegatedGeometry(QORBaseUnknown* object, const QORGeometry_var& geometry);  // empty: all
  // From now on the object answers as exactly this geometry; empty: as none.
  static int RestoreDelegatedInterfaces(QORBaseUnknown* object, const QORGeometry_var& geometry);
};
