#pragma once
// A node of the tree that stands for no feature: it gathers the reference elements, constraints or parameters of a part
// or body under one entry. Its owner fills it each time that children are asked for.
#include <functional>

#include "PartVerbs/interfaces/QORIIcon.h"
#include "features/QORISpecObject.h"
#include "tree/QORINavigateObject.h"

class VirtualNode : public qor::Answers<qor::Object, QORINavigateObject, QORIIcon> {
  QOR_CLASS(VirtualNode, QORBaseUnknown)

  explicit VirtualNode(const char* name = "") : name(name) {}

  void AddType(const char* type);  // one that no library knows adds nothing
  void ResetChildren();
  int Accept(const QORBaseUnknown_var& object);  // 1: it is gathered here

  int ChildCount() const { return int(children.size()); }

  void RemoveChildrenIf(const std::function<int(QORBaseUnknown*)>& filter);

  QORListValQORUnicodeString* GetIdentificators() override;
  QORListValQORBaseUnknown_var* GetChildren() override;
  HRESULT GetIconName(QORUnicodeString& iconName) override;

  HRESULT SetIconName(const QORUnicodeString&) override { return E_FAIL; }

  // The title of a node of this name, else the name.
  static QORListValQORUnicodeString* MakeTitle(const QORString& name);

 private:
  QORString name;
  std::vector<QORString> types;
  std::vector<QORBaseUnknown*> children, previousChildren;  // features of the part, which lives longer than its tree
};
