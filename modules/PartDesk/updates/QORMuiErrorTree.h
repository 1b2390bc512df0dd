#pragma once
// The features that failed an update, each above those whose failure caused its own. An object stands in it once, where
// it was added first; what a later error of it names is added there.
#include <memory>
#include <vector>

#include "PartDesk/services/QORMuiInterfaceFilter.h"
#include "system/text.h"

class QORMuiErrorTree {
 public:
  int AddError(const QORBaseUnknown_var& object);

  // Depth first; what the filter refuses (null: nothing) is left out, and what lies below it moves up.
  int Flatten(QORListValQORBaseUnknown_var& objects, std::vector<int>& depths,
              const QORMuiInterfaceFilter* filter) const;
  // Labels are aliases, two blanks further in for each level.
  int FlattenWithLabels(QORListValQORBaseUnknown_var& objects, QORListValQORUnicodeString& labels,
                        const QORMuiInterfaceFilter* filter) const;
  int DumpTree() const;

 private:
  struct Node {
    QORBaseUnknown_var object;
    std::vector<Node*> children;
    bool isGrowing = false;
  };

  void AddNode(const QORBaseUnknown_var& object, Node& parent);
  Node* FindNode(const QORBaseUnknown_var& object) const;

  std::vector<std::unique_ptr<Node>> nodes;
  Node root;
};
