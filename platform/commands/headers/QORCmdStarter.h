#pragma once
// Starts the command of a header: the one given, else the header of its own name.
#include "commands/headers/QORCmdAccess.h"

class QORCmdStarter : public QORCmdAccess {
 public:
  using QORCmdAccess::QORCmdAccess;

  void SetCommand(const QORString& headerIdentifier, int = 0) { Change(header, headerIdentifier); }

  QORCommandHeader* GetHeader() const;  // null when the frame does not know it

  // What shows it in a menu, made and deleted by its header.
  void SetRep(QORCommand* given) { rep = given; }

  QORCommand* GetRep() const { return rep; }

 private:
  QORString header;
  QORCommand* rep = nullptr;
};
