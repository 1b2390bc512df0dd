#pragma once
// Names a parameter after another object; defaults in QORCkeNaming.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORICkeType)

class QORICkeNaming : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeNaming, QORBaseUnknown, "d0ff5df6-5102-54a7-a487-1c0577de2502", "KnowledgeItf")
  virtual QORUnicodeString Name() = 0;
  virtual void Rename(const QORUnicodeString& name) = 0;
  virtual QORUnicodeString Show() = 0;
  virtual QORICkeType_var Type() = 0;
  virtual QORUnicodeString Comment() = 0;
  virtual void SetComment(const QORUnicodeString& comment) = 0;
  virtual int UserAccess() = 0;
  virtual void SetUserAccess(int level) = 0;
};
QOR_HANDLE(QORICkeNaming)
