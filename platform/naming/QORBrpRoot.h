#pragma once
// What scopes and nodes of a naming graph have in common.
#include <vector>

#include "naming/associated.h"
#include "system/component.h"
#include "system/lists.h"
class QORBrpGraph;

// The graph frees none of its objects before it dies itself: selections keep plain pointers to them and ask whether
// they are still good. A deleted object looks empty and belongs to no graph.
class QORBrpRoot : public qor::Object {
  QOR_CLASS(QORBrpRoot, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

 public:
  QORBrpGraph* GetGraph() const { return IsDeleted() ? nullptr : graph; }

  unsigned long GetBrpEle() const { return element; }  // unique in the graph and never used again

  virtual int IsDeleted() const = 0;

  int IsNull() const override { return IsDeleted(); }

  int GetNbAssociatedObjects() const { return IsDeleted() ? 0 : int(objects.size()); }

  // The body or geometry of a scope; of a node its cell first. Empty when its container does not hold it any more.
  QORBaseUnknown_var GetAssociatedObject(int position) const;

 protected:
  friend QORBrpGraph;

  QORBrpRoot(QORBrpGraph* graph, unsigned long element) : graph(graph), element(element) {}

  // Only what is a current result holds its cells and bodies. They go as soon as they are replaced, unless undo can
  // bring them back: then they are found again by their tags.
  virtual bool IsCurrent() const = 0;
  void LetGo();

  QORBrpGraph* graph;  // null once the graph is dead
  unsigned long element;
  std::vector<qor::naming::Associated> objects;
};
