#pragma once
// The widget that holds a tree. It is there without a screen too.
#include "features/QORPathElement.h"
#include "panels/QORDlgControl.h"
#include "tree/QORNavigController.h"

class QORDlgContextualMenu;
class QORINavigElement;
class QORSO;

class QORNavigBox : public QORDlgControl {
  QOR_CLASS(QORNavigBox, QORCommand)
  static constexpr bool CreatedByName = false;
  explicit QORNavigBox(QORDialog* parent, const QORString& name = "", unsigned long style = 0,
                       const QORString& navigationIdentifier = "");
  ~QORNavigBox() override;
  QORNavigController* GetController() const { return controller; }
  QORINavigContainer* GetContainer() const { return controller; }

  // What a user does with a node. The modifier is that of qor::Pointed.
  void UserClick(QORGraphNode& node, int modifier = 0);
  void UserDoubleClick(QORGraphNode& node);
  void UserOpenMenu(QORGraphNode& node);
  void UserExpand(QORGraphNode& node, int open);
  int GetModifier() const { return modifier; }  // of the click that is being seen to

  QORDlgContextualMenu* GetContextualMenu();  // of its nodes

  // Opens all nodes above it, and windows bring it into the middle.
  void Center(QORGraphNode& node);
  QORGraphNode* GetCenter() const;  // null when there is none, or it left the tree

  QORGraphNode* FindPlace(QORPathElement path);  // of its leaf; null when that is not shown
  // Nodes of selected objects are selected.
  void ShowSelection(QORSO& selection);
  void Repaint() { Touch(); }

 private:
  void Act(QORGraphNode& node, void (QORINavigElement::*process)());
  QORNavigController* const controller;
  QORDlgContextualMenu* menu = nullptr;
  features::Ref<QORGraphNode> center;
  int modifier = 0;
};
