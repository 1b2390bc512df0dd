#pragma once
// A header whose availability follows the selection.
#include "commands/headers/QORCommandHeader.h"

class QORCSO;

class QORCommandHeaderWithCSO : public QORCommandHeader {
  QOR_CLASS(QORCommandHeaderWithCSO, QORCommandHeader)
  using QORCommandHeader::QORCommandHeader;

  QORCommandHeader* Clone() override { return new QORCommandHeaderWithCSO(*this); }

  // Called at each change of the selection or of the editor; null without an editor.
  virtual void CheckCSO(QORCSO*) {}

  static void CheckAll();  // every header, with the current selection

 protected:
  // For commands that need something of the document: available while the one that is edited answers the interface.
  void OfferWhereDocumentIs(const char* interfaceName);
};
