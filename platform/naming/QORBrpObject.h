#pragma once
// A node: one face, border edge, wire edge or border vertex of a result, and where it came from.
#include <memory>

#include "naming/QORBrpRoot.h"
#include "system/text.h"
class QORBrpObject;
class QORBrpScope;
class QORNamingReference;
QOR_DECLARE(QORINamingContext)
using QORListPtrQORBrpObject = QORListPtr<QORBrpObject*>;

namespace qor::naming {
class Recorder;
struct Label;
}  // namespace qor::naming

// Gives a node its short name: the number of a face in its feature, or the name of a sketch element.
class QORBrpInfo {
 public:
  explicit QORBrpInfo(QORBrpObject& node) : node(node) {}

  void SetLabel(const QORString& name);

 private:
  QORBrpObject& node;
};

// Says where a node is to be found, in words that hold in a script.
class QORBrpLocation {
 public:
  explicit QORBrpLocation(QORBrpObject& node) : node(node) {}

  QORBrpObject* GetNode() const { return &node; }

  QORNamingReference* GetNamingReference(const QORINamingContext_var& context) const;  // new

 private:
  QORBrpObject& node;
};

class QORBrpObject : public QORBrpRoot {
  QOR_CLASS(QORBrpObject, QORBrpRoot)

 public:
  // A modification inherits the names of its parents, a generation has a name of its own made from its fathers' names,
  // a covering stands for one parent under a name of its own.
  enum Kind : char { Modification = 0, Generation = 1, Covering = 2 };

  int IsDeleted() const override { return !uses; }  // no scope lists this node nor one made from it

  QORBrpScope* GetCreatingScope() const { return creator; }

  int GetNbParents() const { return int(Known().parents.size()); }

  QORBrpObject* GetParent(int position) const { return Known().parents[std::size_t(position - 1)]; }

  int GetNbChildren() const;
  QORBrpObject* GetChild(int position) const;
  int IsDescendantOf(const QORBrpObject* ancestor) const;  // along any chain of parents

  void SetFather(const QORListPtrQORBrpObject& nodes);
  void SetModificationNode(int modification);  // 0 makes a generation
  void SetAssociatedObjects(const QORListValQORBaseUnknown_var& cells);

  QORBrpInfo* CreateInfo() { return &Known().info; }  // stays with the node

  const QORString* GetLabel() const;      // the short name, null when there is none and on modifications
  const QORString* GetEtiquette() const;  // the label that names the node, null when it is deleted

  QORBrpLocation* GetLocation() { return &Known().location; }  // stays with the node

  // What the other sources of this library use:
  Kind GetKind() const { return kind; }

  const qor::naming::Label* Name() const;             // of several names the one with the smallest tag, then text
  const std::vector<QORBrpObject*>& Origins() const;  // the generations and coverings whose names it bears

 private:
  friend QORBrpGraph;
  friend QORBrpScope;
  friend QORBrpInfo;

  bool IsCurrent() const override { return active > 0; }

  friend qor::naming::Recorder;
  QORBrpObject(QORBrpGraph* graph, unsigned long element, QORBrpScope* creator, int tag);
  void SetParents(std::vector<QORBrpObject*> nodes);
  void Use(int change);
  void Changed();

  // What it knows goes when nobody can come back to it: thousands of nodes stay behind a long day's work.
  struct Knowledge {
    explicit Knowledge(QORBrpObject& node) : info(node), location(node) {}

    QORBrpInfo info;
    QORBrpLocation location;
    QORString shortName;
    std::vector<QORBrpObject*> parents, children;
    const qor::naming::Label* name = nullptr;
    std::vector<QORBrpObject*> origins;
  };

  Knowledge& Known() const {
    if (!known) known = std::make_unique<Knowledge>(const_cast<QORBrpObject&>(*this));
    return *known;
  }

  QORBrpScope* creator;
  mutable std::unique_ptr<Knowledge> known;
  int tag;  // the feature of the creating scope
  Kind kind = Generation;
  bool named = false;
  int uses = 0;    // scopes that list this node, and children that are in use themselves
  int active = 0;  // active scopes that list it
};
