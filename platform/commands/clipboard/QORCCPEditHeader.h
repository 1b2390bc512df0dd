#pragma once
// Header of a command on the clipboard: available when the selected object and the UI-active object allow it.
#include "commands/headers/QORCommandHeaderWithCSO.h"

class QORCCPEditHeader : public QORCommandHeaderWithCSO {
  QOR_CLASS(QORCCPEditHeader, QORCommandHeaderWithCSO)

  enum Mode { Cut = 0, Copy = 1, Paste = 2, PasteSpecial = 3, Delete = 4 };

  QORCCPEditHeader(const QORString& identifier, const QORString& deliverable, const QORString& commandClass,
                   void* argument, int mode);

  // The frame has Cut, Copy and Paste of its own; workshops add "Delete", whichever is opened first.
  static void DeclareDelete();

  QORCommandHeader* Clone() override { return new QORCCPEditHeader(*this); }

  void CheckCSO(QORCSO*) override;

 private:
  int mode;
};
