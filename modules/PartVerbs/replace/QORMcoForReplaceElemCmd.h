#pragma once
// A command that an element may start when it is chosen to take the place of another: it completes what takes part in
// the replacement, and works beside the command that replaces.
#include "commands/dialogs/QORCommand.h"

class QORMcoForReplaceElemCmd : public QORCommand {
  QOR_CLASS(QORMcoForReplaceElemCmd, QORCommand)
  static constexpr bool CreatedByName = false;
  explicit QORMcoForReplaceElemCmd(QORCommand* father);

  virtual QORBaseUnknown* GetResult() = 0;                        // borrowed; null: the element itself is taken
  virtual void SetReplacingElement(QORBaseUnknown* element) = 0;  // the one that was chosen

  virtual HRESULT Reserved3() { return E_NOTIMPL; }  // nobody calls it; it keeps its place
};
