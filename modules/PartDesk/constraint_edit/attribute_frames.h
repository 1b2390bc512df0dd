#pragma once
// The frames of single attributes of a constraint. Each has controls only when the constraint has the attribute.
#include "PartDesk/constraint_edit/QORCstFrame.h"
#include "system/text.h"

class QORDlgCombo;

// How its elements are turned towards each other, and on which side they lie.
class QORCstOrientationFrame : public QORCstFrame {
 public:
  QORCstOrientationFrame(QORDialog* parent, const QORICst_var& constraint, QORCommand* command);
  void AcceptConstraintModification() override;

 protected:
  void Build() override;

 private:
  void BuildOrientation();
  void OnOrientationCombo(QORCommand*, QORNotification*, void*);
  void OnReverseButton(QORCommand*, QORNotification*, void*);
  void Write(const QORUnicodeString& attribute, const QORUnicodeString& value, bool& changed);

  QORUnicodeString side, orientation;
  bool sideChanged = false, orientationChanged = false;
  QORDlgCombo* combo = nullptr;
};

// Which of the four angles between two lines or planes is meant.
class QORCstSectorFrame : public QORCstFrame {
 public:
  QORCstSectorFrame(QORDialog* parent, const QORICst_var& constraint, QORCommand* command);
  void AcceptConstraintModification() override;

 protected:
  void Build() override;

 private:
  void OnSectorCombo(QORCommand*, QORNotification*, void*);
  void Write(int given);

  int sector = 0;  // 1 to 4; 0: not known yet
  bool sectorChanged = false;
  QORDlgCombo* combo = nullptr;
};

// Lays the elements of a sketch constraint the other way round.
class QORCstChiralityFrame : public QORCstFrame {
 public:
  QORCstChiralityFrame(QORDialog* parent, const QORICst_var& constraint, QORCommand* command);
  void AcceptConstraintModification() override;

 protected:
  void Build() override;

 private:
  void OnSwapButton(QORCommand*, QORNotification*, void*) { AskForChange(); }
};
