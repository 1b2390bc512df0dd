#pragma once
// An object in the graph of parents and children, and how much of its relatives is shown there.
#include <memory>

#include "PartDesk/interfaces/QORINavigateObjectParentChildren.h"

class QORParentChildNavig : public qor::Answers<qor::Object, QORINavigateObjectParentChildren> {
  QOR_CLASS(QORParentChildNavig, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  // What is known of the children, or parents, of a node.
  enum State {
    Unset,   // the node was reached from there
    Hidden,  // there are some
    Shown,
    None,
    Root,       // of the graph, before it is shown
    Reinserted  // of parents: they were hidden, and the node became a root
  };

  explicit QORParentChildNavig(const QORBaseUnknown_var& object) : object(object->GetImpl()) {}

  int IsNull() const override { return object->IsNull(); }  // its node goes with a deleted object

  QORListValQORUnicodeString* GetIdentificators() override;
  QORListValQORBaseUnknown_var* GetChildren() override;
  int AddChild(const QORBaseUnknown_var& node) override;
  int RemoveChild(const QORBaseUnknown_var& node) override;

  void SetChildrenList(const QORListPtrQORBaseUnknown& given) override { Copy(given, children); }

  QORListPtrQORBaseUnknown* GetChildrenList() override { return children.get(); }

  void SetParentsList(const QORListPtrQORBaseUnknown& given) override { Copy(given, parents); }

  QORListPtrQORBaseUnknown* GetParentsList() override { return parents.get(); }

  int GetChildrenState() override { return childrenState; }

  int GetParentsState() override { return parentsState; }

  void SetChildrenState(int state) override { childrenState = state; }

  void SetParentsState(int state) override { parentsState = state; }

  QORBaseUnknown* GetObject() override { return object; }

  void GetNodeIcon(QORUnicodeString& icon) override;
  void GetNodeMask(QORUnicodeString& mask) override;

  void SetOtherDocument(int other) override { otherDocument = other; }

  int IsOtherDocument() override { return otherDocument; }

  void SetProductContext(const QORBaseUnknown_var& given) override { context = given; }

  QORBaseUnknown_var GetProductContext() override { return context; }

 private:
  using Relatives = std::unique_ptr<QORListPtrQORBaseUnknown>;  // null until known; the controller keeps them alive

  static void Copy(const QORListPtrQORBaseUnknown& given, Relatives& relatives) {
    relatives = std::make_unique<QORListPtrQORBaseUnknown>(given);
  }

  QORBaseUnknown_var object, context;
  int otherDocument = 0;
  Relatives children, parents;
  int childrenState = Unset, parentsState = Unset;
};
