#pragma once
// One showing of an object in a tree or graph: its place there. The node at that place is the same object
// (QORGraphNode).
#include <vector>

#include "system/component.h"

class QORGraphNode;
class QORNavigController;

class QORNavigInstance : public qor::Object {
  QOR_CLASS(QORNavigInstance, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  QORBaseUnknown* GetReference() const { return object; }  // what is shown; borrowed

  // Borrowed, null for a root; of several in a graph the first.
  QORNavigInstance* GetFather() const { return fathers.empty() ? nullptr : fathers.front(); }

  QORNavigController* GetController() const { return controller; }  // null once it has left the tree

  QORNavigInstance(QORNavigController& controller, QORBaseUnknown* object) : object(object), controller(&controller) {}

 protected:
  friend QORNavigController;
  QORBaseUnknown_var object;  // always the implementation
  QORNavigController* controller;
  std::vector<QORNavigInstance*> fathers;
};
