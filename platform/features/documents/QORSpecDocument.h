#pragma once
// The standard persistence of a document, for extensions of document types.
#include "features/QORIPersistent.h"

class QORDocument;

class QORSpecDocument : public qor::Answers<qor::Object, QORIPersistent> {
  QOR_CLASS(QORSpecDocument, QORBaseUnknown)
  int Dirty() override;
  void Save() override;
  void SaveAs(const char* path, unsigned char flag) override;
  void SaveAs_B(_SEQUENCE_octet path, unsigned char flag) override;
  void Load(const char* path, unsigned char flag) override;
  void Load_B(_SEQUENCE_octet path, unsigned char flag) override;

 protected:
  QORDocument& Document() const;
};
