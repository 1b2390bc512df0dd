#pragma once
// A node in the graph of parents and children: shows and hides its relatives, and lights its object in the picture.
#include "PartDesk/relatives/QORParentChildController.h"
#include "tree/QORNodeExtension.h"

class QORParentChildNode : public QORNodeExtension {
  QOR_CLASS(QORParentChildNode, QORNodeExtension)
  void ProcessAfterSelect() override;
  void ProcessAfterAction() override;
  void ProcessAfterMethod() override;
  void UpdateElem(QORNavigInstance* instance) override;

  // Offered in the menu. Each does nothing once the node has left the graph.
  void ParentsChildren();  // builds the graph anew around this object
  void DisplayParents();
  void DisplayChildren();
  void HideParents();
  void HideChildren();
  void DisplayAllParents();
  void DisplayAllChildren();

 private:
  using Navigs = QORParentChildController::Navigs;

  QORParentChildNavig& Entry() const { return dynamic_cast<QORParentChildNavig&>(*Node().GetReference()); }

  QORParentChildController* Graph();  // null once the node has left it
  bool IsDrawn(QORParentChildNavig& entry);
  void ShowChanges();
  void InitNode();
  void HighlightNode();
  bool CanShowRelatives();
  void CollectParentsToHide(QORParentChildNavig& entry, Navigs& hidden);
  void CollectAllAncestors(QORParentChildNavig& entry, Navigs& tops, Navigs& passed);
  void ExpandAllChildren(QORParentChildNavig& entry, Navigs& passed);
};
