#pragma once
// Saves and loads a document. A failure is an error, and leaves the file, or the document, as it was.
#include "system/component.h"

class _SEQUENCE_octet;

class QORIPersistent : public QORBaseUnknown {
  QOR_INTERFACE(QORIPersistent, QORBaseUnknown, "a6e1cb32-5222-54af-8db1-53c098c50b2b", "QORObjectModelerBase")
  virtual int Dirty() = 0;
  virtual void Save() = 0;
  virtual void SaveAs(const char* path, unsigned char flag) = 0;
  virtual void SaveAs_B(_SEQUENCE_octet path, unsigned char flag) = 0;
  virtual void Load(const char* path, unsigned char flag) = 0;
  virtual void Load_B(_SEQUENCE_octet path, unsigned char flag) = 0;
};
QOR_HANDLE(QORIPersistent)
