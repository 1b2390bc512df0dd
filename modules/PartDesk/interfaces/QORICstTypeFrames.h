#pragma once
// The frames in which the panel of a constraint edits what its type has.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORICst)
class QORCommand;
class QORDialog;
class QORDlgFrame;
using QORListPtrQORDlgFrame = QORListPtr<QORDlgFrame*>;

class QORICstTypeFrames : public QORBaseUnknown {
  QOR_INTERFACE(QORICstTypeFrames, QORBaseUnknown, "df9a36e1-57c0-5226-919a-1b0bde0a057c", "RidadudovaZavuzazUI")
  // Comes first. Neither the context nor the element is read.
  virtual void Init(const QORICst_var& constraint, QORCommand* command, int context, QORBaseUnknown_var& element) = 0;
  virtual QORListPtrQORDlgFrame GetListOfPrimaryFrames(QORDialog* parent) = 0;
  virtual QORListPtrQORDlgFrame GetListOfSecondaryFrames(QORDialog* parent) = 0;
};
QOR_HANDLE(QORICstTypeFrames)
