#pragma once
// What materials and positioned materials have in common: both carry what other applications say of them, and publish
// the parameters of that. The identifiers stand in one list, the features at the same places in another one.
#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "features/records/QORSpecObjectExt.h"
#include "knowledge/QORIParmPublisher.h"

template <class Interface>
class MaterialCarrier : public qor::Answers<QORSpecObjectExt, Interface, QORIParmPublisher> {
 public:
  void AddApplicativeSpec(const QORUnicodeString& identifier, const QORISpecObject_var& spec) override {
    materials::Field names = Names(), specs = Specs();
    if (!names.IsDefined() || !specs.IsDefined() || !spec) return;
    specs.access->Append(specs.key, spec);
    names.access->SetString(names.key, identifier);
    materials::Connect(this->GetImpl(), spec);
  }

  QORISpecObject* GetApplicativeSpec(const QORUnicodeString& identifier) override {
    QORISpecObject_var found = Specs().Feature(Find(identifier));
    if (!found)
      materials::Trace("(", this->GetMetaObject()->name.c_str(), "::GetApplicativeSpec) WARNING: Spec NOT found!\n");
    if (found) found->AddRef();
    return found;
  }

  void RemoveApplicativeSpec(const QORUnicodeString& identifier) override {
    int position = Find(identifier);
    if (position < 0) return;
    materials::Field names = Names(), specs = Specs();
    materials::Disconnect(this->GetImpl(), specs.Feature(position));
    names.access->RemovePosition(names.key, position);
    specs.access->RemovePosition(specs.key, position);
  }

  QORListValQORISpecObject_var* ListApplicativeSpec() override {
    materials::Field specs = Specs();
    if (!specs.IsDefined()) return nullptr;
    auto* list = new QORListValQORISpecObject_var;
    for (int i = 1; i <= specs.Size(); ++i) list->Append(specs.Feature(i));
    return list;
  }

  // It has no parameters of its own.
  void Append(const QORISpecObject_var&) override {}

  void RemoveChild(const QORISpecObject_var&) override {}

  void GetDirectChildren(const char*, QORListValQORISpecObject_var&) override {}

  void GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) override {
    materials::Field specs = Specs();
    for (int i = 1; i <= specs.Size(); ++i)
      if (QORIParmPublisher_var publisher = specs.Feature(i)) publisher->GetAllChildren(interfaceName, children);
  }

  void Synchronize(const QORListValQORISpecAttribute_var* attributes) override {
    QORSpecObjectExt::Synchronize(attributes);
    materials::TellModified(this->GetImpl());
  }

  void SynchronizeAllInstances() override {
    QORSpecObjectExt::SynchronizeAllInstances();
    materials::TellModified(this->GetImpl());
  }

 protected:
  materials::Field Names() const { return {this->GetImpl(), materials::Keys::GetKeyMaterialApplicativeNameList}; }

  materials::Field Specs() const { return {this->GetImpl(), materials::Keys::GetKeyMaterialApplicativeSpecList}; }

 private:
  // The first place of the identifier; -1 when it has none, which no list has either.
  int Find(const QORUnicodeString& identifier) const {
    materials::Field names = Names();
    for (int i = 1; i <= names.Size(); ++i)
      if (names.Text(i) == identifier) return i;
    return -1;
  }
};
