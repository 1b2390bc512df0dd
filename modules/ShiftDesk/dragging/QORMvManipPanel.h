#pragma once
// How a component is dragged: along an axis, in a plane or about an axis, and whether its constraints hold. The choice
// is kept for the next time.
#include <array>

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgRadioButton.h"
#include "panels/QORFrmDialog.h"

class QORMvManipPanel : public QORFrmDialog {
  QOR_CLASS(QORMvManipPanel, QORFrmDialog)
  static constexpr bool CreatedByName = false;
  QORMvManipPanel(QORDialog* parent, const QORString& name, unsigned long style);

  enum Type { AlongAxis, InPlane, AboutAxis };

  Type GetManipType() const;

  // Null when the chosen way has another geometry. What is set was picked, and the way that takes it is chosen for the
  // next time.
  const QORMathDirection* GetTranslationDirection() const { return GetManipType() == AlongAxis ? &direction : nullptr; }

  const QORMathPlane* GetTranslationPlane() const { return GetManipType() == InPlane ? &plane : nullptr; }

  const QORMathLine* GetRotationLine() const { return GetManipType() == AboutAxis ? &line : nullptr; }

  void SetTranslationDirection(const QORMathDirection& picked);
  void SetTranslationPlane(const QORMathPlane& picked);
  void SetRotationLine(const QORMathLine& picked);

  int IsMoveWithRespectToCsts() const { return constrained->IsOn(); }

  QORDlgRadioButton* GetTransAxisButton() const { return modes[3]; }

  QORDlgRadioButton* GetTransPlaneButton() const { return modes[7]; }

  QORDlgRadioButton* GetRotAxisButton() const { return modes[11]; }

 private:
  int GetChecked() const;  // from 0
  void TakeGeometry(int mode);
  void SetEchoButton(const QORDlgRadioButton* chosen);
  void SetManipButtonCB(QORCommand*, QORNotification*, void*);
  void OkCB(QORCommand*, QORNotification*, void*);

  QORDlgLabel* echo;
  QORDlgRadioButton* echoButton;
  std::array<QORDlgRadioButton*, 12> modes;
  QORDlgCheckButton* constrained;
  QORMathDirection direction{1, 0, 0};
  QORMathPlane plane;
  QORMathLine line;
};
