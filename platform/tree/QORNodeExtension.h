#pragma once
// Base of extensions of nodes. It holds nothing: several extensions of one node see the same selection and marks. A
// derived class says itself what it answers, the plain one answers the rest:
//   class PadNode : public QORNodeExtension { QOR_CLASS(PadNode, QORNodeExtension)  void UpdateElem(…) override; };
//   QOR_REGISTER(PadNode, DataExtension, "Framework", "Pad_node")
//   QOR_ANSWERS(PadNode, QORINavigModify)
#include "tree/QORGraphNode.h"
#include "tree/QORINavigElement.h"
#include "tree/QORINavigModify.h"

class QORNodeExtension : public qor::Answers<qor::Object, QORINavigElement, QORINavigModify> {
  QOR_CLASS(QORNodeExtension, QORBaseUnknown)
  void Update() override;
  void Remove() override;

  QORINavigContainer* GetFatherContainer() override { return Node().GetGraphContainer(); }

  QORNavigController* GetController() override { return Node().GetController(); }

  void ProcessAfterSelect() override;  // picks the object, as a click in the viewer does

  void ProcessAfterExtSelect() override { Select(1); }

  void ProcessAfterAction() override;  // edits it

  void ProcessAfterExpand() override {}

  void ProcessAfterMethod() override;  // opens the contextual menu of the object

  QORNavigInstance* GetAssociatedInstance() override { return &Node(); }

  void SetMarked(int marked) override { Node().SetMarked(marked); }

  int GetMarked() override { return Node().IsMarked(); }

  void UpdateElem(QORNavigInstance* instance) override;  // the icon of the object's type, unless there is one

  void Select(int selected) override { Node().SetSelected(selected); }

  int IsSelected() override { return Node().IsSelected(); }

 protected:
  QORGraphNode& Node() const { return static_cast<QORGraphNode&>(static_cast<qor::Object&>(*GetImpl())); }
};

namespace qor {
struct Pointed;
bool PointAt(QORGraphNode&, Pointed&);  // what a click on the node picks; false when it picks nothing
}  // namespace qor
