#pragma once
// Test hook of a container.
#include "system/component.h"

QOR_DECLARE(QORIDimProvider)

class QORIDimTest : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimTest, QORBaseUnknown, "81df1995-a27b-1020-8679-08006909900e", "MecModInterfaces")
  virtual void SetProvider(QORIDimProvider_var provider) = 0;
};
QOR_HANDLE(QORIDimTest)
