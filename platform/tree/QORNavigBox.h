#pragma once
// The widget that holds a tree. It is there without a screen too.
#include "commands/selection/QORCSO.h"
#include "features/paths/QORPathElement.h"
#include "panels/QORDlgControl.h"
#include "tree/QORNavigController.h"

class QORDlgContextualMenu;
class QORFrmEditor;
class QORINavigElement;

class QORNavigBox : public QORDlgControl {
  QOR_CLASS(QORNavigBox, QORCommand)
  static constexpr bool CreatedByName = false;
  explicit QORNavigBox(QORDialog* parent, const QORString& name = "", unsigned long style = 0,
                       const QORString& navigationIdentifier = "");
  ~QORNavigBox() override;
  static QORNavigBox* GetCurrentNavigBox();  // of the current window; null without one

  QORNavigController* GetController() const { return controller; }

  QORINavigContainer* GetContainer() const { return controller; }

  // What a user does with a node. The modifier is that of qor::Pointed.
  void UserClick(QORGraphNode& node, int modifier = 0);
  void UserDoubleClick(QORGraphNode& node);
  void UserOpenMenu(QORGraphNode& node);
  void UserExpand(QORGraphNode& node, int open);
  bool UserStartDrag(QORGraphNode& node, int modifier = 0);  // false when it cannot be dragged
  unsigned UserDrag(QORGraphNode* node, bool drops);  // over a node or none; answers the effect, as QORDropEffect

  int GetModifier() const { return modifier; }  // of the click that is being seen to

  QORDlgContextualMenu* GetContextualMenu();  // of its nodes

  // Opens all nodes above the one that shows the leaf, or the object nearest it, and windows bring it into the middle.
  void Center(QORPathElement path);
  QORGraphNode* TakeCenter();  // for the window, once: after that people scroll as they like. Null when there is none

  QORGraphNode* FindPlace(QORPathElement path);    // of its leaf; null when that is not shown
  QORGraphNode* FindNearest(QORPathElement path);  // of its leaf, or of what lies nearest above
  // From now on nodes of objects in the set are selected, and rows that are the nearest to others are marked.
  void FollowSelection(QORCSO* set);
  // From now on it shows where people work: within an assembly, what they entered stands out.
  void FollowWork(QORFrmEditor* editor);
  QORPathElement GetWorkInAssembly() const;  // empty in other documents

  static constexpr int ColorOfWork = 245;  // the ground of what people entered

  void Update();  // after the model and the selection; done whenever no input waits

  void Repaint() { Touch(); }

 private:
  void OnSelection(const char*, void*, QORNotification*, void*, long) { reselect = true; }

  void OnWork(const char*, void*, QORNotification*, void*, long);
  void OpenPart(QORPathElement path);  // in an assembly: what lies there has no nodes before
  void ShowSelection();
  void Act(QORGraphNode& node, void (QORINavigElement::*process)());
  QORNavigController* const controller;
  QORDlgContextualMenu* menu = nullptr;
  features::Ref<QORGraphNode> center;
  qor::Var<QORCSO> selection;
  QORFrmEditor* editor = nullptr;
  QORPathElement work;  // where people work in it
  bool reselect = false;
  int modifier = 0;
};
