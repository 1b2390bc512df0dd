#pragma once
// As VirtualNode, for the tree that follows the order in which the part was built. What it gathers hangs in a chain, as
// the features of a body do, when the tree stands upright.
#include "PartDesk/interfaces/QORIPartNavigate.h"
#include "PartVerbs/interfaces/QORIIcon.h"
#include "system/text.h"

class QORPartNavigateVirtual : public qor::Answers<qor::Object, QORIPartNavigate, QORIIcon> {
  QOR_CLASS(QORPartNavigateVirtual, QORBaseUnknown)

  explicit QORPartNavigateVirtual(const char* name = "") : name(name) {}

  void AddType(const QORUnicodeString& type) { types.Append(type); }

  void ResetChildren() { children.RemoveAll(); }

  // 1: it is gathered here. Where users show what they use, a used element stays with them unless it is forced.
  int Accept(const QORBaseUnknown_var& object, int force);

  int ChildCount() const { return children.Size(); }

  void ClearChainOfChildren();

  QORListValQORUnicodeString* GetIdentificators() override;
  QORListValQORBaseUnknown_var* GetChildren() override;
  HRESULT GetIconName(QORUnicodeString& iconName) override;

  HRESULT SetIconName(const QORUnicodeString&) override { return E_FAIL; }

 private:
  QORString name;
  QORListValQORUnicodeString types;
  QORListValQORBaseUnknown_var children;
};
