#pragma once
// Selects what came out of a move in the place of the element that was moved.
#include "commands/dialogs/QORCommand.h"
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"

class CmdMoveGeom : public QORCommand {
  QOR_CLASS(CmdMoveGeom, QORCommand)
  CmdMoveGeom();

  explicit CmdMoveGeom(const QORISpecObject_var& element) : CmdMoveGeom(element, element) {}

  CmdMoveGeom(const QORISpecObject_var& moved, const QORISpecObject_var& replacing);

  int Activate(QORCommand* from, QORNotification* notification) override;

 private:
  bool IsAbout(const QORPathElement& path) const;

  QORISpecObject_var moved, replacing;
};
