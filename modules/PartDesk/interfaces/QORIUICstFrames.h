#pragma once
// The frames of the panel of one constraint.
#include "system/component.h"
#include "system/lists.h"

class QORCommand;
class QORDialog;
class QORDlgFrame;
using QORListPtrQORDlgFrame = QORListPtr<QORDlgFrame*>;

class QORIUICstFrames : public QORBaseUnknown {
  QOR_INTERFACE(QORIUICstFrames, QORBaseUnknown, "d5c415fc-6f24-5212-9176-fa44a6755e01", "RidadudovaZavuzazUI")
  // Neither the context nor the element is read.
  virtual QORDlgFrame* GiveIdentityFrame(QORDialog* parent, QORCommand* command, int context,
                                         const QORBaseUnknown_var& element) = 0;
  virtual QORListPtrQORDlgFrame GivePrimaryFrames(QORDialog* parent, QORCommand* command, int context,
                                                  const QORBaseUnknown_var& element) = 0;
  virtual QORListPtrQORDlgFrame GiveSecondaryFrames(QORDialog* parent, QORCommand* command, int context,
                                                    const QORBaseUnknown_var& element) = 0;
};
QOR_HANDLE(QORIUICstFrames)
