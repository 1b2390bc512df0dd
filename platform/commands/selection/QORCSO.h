#pragma once
// The current selection. It shows itself in the highlighted set it is built on.
#include "commands/selection/QORHSO.h"

class QORCSOChangeNotification : public QORXSOChangeNotification {
  QOR_CLASS(QORCSOChangeNotification, QORXSOChangeNotification)
};

class QORCSO : public QORXSO {
  QOR_CLASS(QORCSO, QORXSO)

  explicit QORCSO(QORHSO* highlighted = nullptr) : highlighted(highlighted) {}

  void ShowAlone();  // once others have used the highlighted set for something else

 protected:
  QORNotification* NewChange() const override { return new QORCSOChangeNotification; }

  void Mirror(QORBaseUnknown*, int added, int notify) override;
  void Tell() override;  // for both sets

 private:
  QORHSO_var highlighted;
};
QOR_DECLARE(QORCSO)
