#pragma once
// Base of the styles.
#include "system/component.h"

class QORIDimStyle : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimStyle, QORBaseUnknown, "81df198d-a27b-1020-8679-08006909900e", "MecModInterfaces")
};
QOR_HANDLE(QORIDimStyle)
