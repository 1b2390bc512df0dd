#pragma once
// The panel in which people edit a constraint: what they need most, and behind a button "More" the rest. Which frames
// there are is up to the constraint's type, see QORICstTypeFrames.
#include "PartKernel/interfaces/QORICst.h"
#include "panels/QORFrmDialog.h"

class QORCstIdentityFrame;
class QORPathElement;

class QORPanelEdit2D3DConstraint : public QORFrmDialog {
 public:
  // The number, where the command was started, changes nothing here.
  QORPanelEdit2D3DConstraint(QORDialog* parent, QORCommand* command, int, const QORString& name,
                             const QORICst_var& constraint, QORPathElement* path);
  void Build();

  QORCstIdentityFrame* GetIdentityEditor() const { return identity; }

  QORListPtrQORDlgFrame GetListOfFrames() const { return frames; }  // without that of the identity

 private:
  void PlacePrimaryFrames();
  void BuildMoreButton();
  void OnMoreButton(QORCommand*, QORNotification*, void*);
  void ShowSecondaryFrame(int position, QORDlgFrame* frame);
  void HideSecondaryFrame(int position, QORDlgFrame* frame);

  QORICst_var constraint;
  QORPathElement* path;  // belongs to the command
  QORCommand* command;
  QORDlgFrame* mainFrame = nullptr;
  QORListPtrQORDlgFrame frames, primaryFrames, secondaryFrames;
  QORCstIdentityFrame* identity = nullptr;
  QORDlgFrame* moreFrame = nullptr;  // that owns the button
  QORDlgPushButton* moreButton = nullptr;
  int expanded = 0;
};
