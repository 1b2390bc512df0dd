// People hear which constraints a paste left behind.
#include "PartKernel/clipboard/unheld_constraints.h"
#include "commands/history/turn.h"
#include "neighbours/shapes/idle_shapes.h"
#include "system/at_load.h"
#include "system/catalogs.h"

QOR_AT_LOAD {
  GetConstraintsLeft() = [](const QORUnicodeString& names) {
    if (qor::Turn::Get().ServesUser())
      neighbours::TellTogether(
          [names] { return QORMsgCatalog::BuildMessage("ShapeCommands", "LeavesConstraints", &names, 1); });
  };
};
