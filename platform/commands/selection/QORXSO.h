#pragma once
// A set that publishes its changes.
#include "commands/selection/QORSO.h"
#include "system/events.h"

// Event of every set: its class name. The data is the set.
class QORXSOChangeNotification : public QORNotification {
  QOR_CLASS(QORXSOChangeNotification, QORNotification)
};

class QORXSO : public QORSO {
  QOR_CLASS(QORXSO, QORSO)
  QORXSO();
  ~QORXSO() override;
  static void RemoveDeadFromAll();  // objects that were removed or undone leave every set by themselves

 protected:
  virtual QORNotification* NewChange() const { return new QORXSOChangeNotification; }

  void Tell() override;
};
QOR_DECLARE(QORXSO)
