#pragma once
// A product as what joints link.
#include "system/component.h"
#include "system/lists.h"

class QORISiLink : public QORBaseUnknown {
  QOR_INTERFACE(QORISiLink, QORBaseUnknown, "9760f918-2ddf-4de8-b1f6-c07a4ca3b017", "QORKiiKinematicsItf")
};
QOR_HANDLE(QORISiLink)
