#pragma once
// Chooses the mechanism that receives what a command creates, or makes a new one.
#include "neighbours/kinematics/QORISiMechanism.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgFrame.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORDlgSeparator.h"

class QORSiCurrentMechFrame : public QORDlgFrame {
 public:
  QORSiCurrentMechFrame(QORDialog* parent, const QORString& name);

  const char* GetResourceFilename(int level) override;

  QORISiMechanism_var GetMechanism() const { return current; }  // empty when there is none

  void UpdateMechanismList();  // for undo and redo: selects the last one and keeps the current one
  void SelectCurrentLine();    // shows again what was chosen before an undo

  // Whoever becomes the father of the combo gets its notification in place of this frame, and calls the method below.
  void GetComboNotification(QORCommand*& sender, QORNotification*& notification);
  void evt_ComboMecaSelected(QORCommand*, QORNotification*, void*);

  void RemoveCreatedMechanisms();  // those made with the button

 private:
  void evt_NewMechButtonPushed(QORCommand*, QORNotification*, void*);

  void evt_ComboListDropped(QORCommand*, QORNotification*, void*) {}

  QORDlgPushButton* newMechanism;
  QORDlgLabel* label;
  QORDlgCombo* combo;
  QORDlgSeparator* separator;
  QORISiMechanism_var current;
  QORListValQORBaseUnknown_var mechanisms;  // as the combo shows them
  QORListValQORBaseUnknown_var created;
};
