#pragma once
// A scope: one result of a feature, with a node for each cell that bears a name.
#include <array>
#include <memory>

#include "naming/QORBrpObject.h"
#include "naming/joints.h"
class QORBrpScope;
using QORListPtrQORBrpScope = QORListPtr<QORBrpScope*>;

namespace qor::naming {
class ScopeIndex;
}  // namespace qor::naming

class QORBrpScope : public QORBrpRoot {
  QOR_CLASS(QORBrpScope, QORBrpRoot)

 public:
  // Active is the current result of its feature, passive one that was replaced or taken back by undo.
  enum State : char { Passive, Active, Deleted };

  int IsDeleted() const override { return state == Deleted; }

  int IsPassive() const { return state == Passive; }

  int GetAssociatedFeature() const { return IsDeleted() ? 0 : feature; }  // its number, 0 when there is none

  int Size() const { return IsDeleted() ? 0 : int(nodes.size()); }  // in the order of the body

  int GetNbNodes() const { return Size(); }

  QORBrpObject* GetNode(int position) const { return nodes[position - 1]; }

  QORBrpObject* CreateNode();  // a generation, listed here
  // Lists a node of another scope; with the check only when it is not listed yet.
  void AddToScope(QORBrpObject* node, int checkDuplicates = 1);
  void AddAssociatedObject(const QORBaseUnknown_var& object);
  void FindNodesAssociatedToObject(const QORBaseUnknown_var& object, QORListPtrQORBrpObject& nodes) const;

  ~QORBrpScope() override;

  // What the other sources of this library use:
  const qor::naming::ScopeIndex& Index() const;

  const std::vector<QORBrpObject*>& Nodes() const { return nodes; }

  int Has(const QORBrpObject* node) const;

  const std::vector<qor::naming::Joint>& Joints() const { return joints.Get(); }

 private:
  bool IsCurrent() const override { return state == Active; }

  friend QORBrpGraph;
  friend QORBrpObject;
  friend qor::naming::Recorder;

  struct Lists {  // all that a scope holds
    std::vector<QORBrpObject*> nodes;
    qor::naming::Joints joints;
    std::vector<qor::naming::Associated> objects;
    void Swap(QORBrpScope& scope);
  };

  QORBrpScope(QORBrpGraph* graph, unsigned long element, int feature);
  QORBrpGraph& Edit();

  State state = Passive;
  int feature;
  int savedIn = 0;  // the transaction that can restore it as it was before
  std::vector<QORBrpObject*> nodes;
  qor::naming::Joints joints;
  mutable std::unique_ptr<qor::naming::ScopeIndex> index;  // made at the first resolution
};

// The nodes of a later scope that are nodes of an earlier one or descend from them, in the order of the later scope.
void QORBrpTraceInScope(const QORBrpScope* from, const QORBrpScope* to, QORListPtrQORBrpObject& nodes);
