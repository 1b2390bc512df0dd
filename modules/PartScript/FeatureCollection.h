#pragma once
// Collections of what lies below a feature, at any depth, and answers an interface.
#include <vector>

#include "PartFacets/script_references.h"
#include "PartScript/answers.h"
#include "PartScript/trace.h"
#include "features/QORIDescendants.h"

namespace scripts {
// Element is the interface that scripts get, Filter the one that the members answer.
template <class Collection, class Element, class Filter = Element>
class FeatureCollection : public qor::Answers<QORBaseCollection, Collection> {
 public:
  HRESULT get_Count(long& count) override {
    Trace(ClassOf(this), "::get_Count");
    count = 0;
    QORListValQORISpecObject_var members;
    if (HRESULT status = List(members)) return status;
    count = members.Size();
    Trace("Nb children : ", int(count));
    return S_OK;
  }

  HRESULT get_Name(BSTR& name) override {
    Trace(ClassOf(this), "::get_Name");
    return QORBaseCollection::get_Name(name);
  }

  HRESULT get__NewEnum(IEnumVARIANT*& enumerator) override {
    Trace(ClassOf(this), "::get__NewEnum");
    QORListValQORISpecObject_var members;
    if (HRESULT status = ListForEnumeration(members)) return status;
    std::vector<QORBaseUnknown*> plain;
    for (const QORISpecObject_var& member : members) plain.push_back(member);
    enumerator = (new QOREnumDisp(plain.data(), Element::ClassId(), int(plain.size()), 0))->As<IEnumVARIANT>();
    return S_OK;
  }

  HRESULT GetItem(BSTR name, QORBaseDispatch*& item) override {
    Trace(ClassOf(this), "::GetItem");
    QORListValQORISpecObject_var named;
    if (HRESULT status = ListNamed(named)) return status;
    for (const QORISpecObject_var& member : named)
      if (member->GetName() == TextOf(name)) return Give(member, item);
    return qor::FailByName(name);
  }

 protected:
  // The first of these interfaces that the owner answers.
  template <class... Owner>
  HRESULT GiveOwner(QORBaseDispatch*& parent) const {
    Trace(ClassOf(this), "::get_Parent");
    parent = nullptr;
    return HandOut<Owner...>(this->GetImpl(), parent);
  }

  // Members in the order by which they are counted.
  virtual HRESULT List(QORListValQORISpecObject_var& members) const {
    QORIDescendants_var owner = this->GetImpl();
    if (!owner) return E_FAIL;
    owner->GetAllChildren(Filter::ClassName(), members);
    return S_OK;
  }

  virtual HRESULT ListForEnumeration(QORListValQORISpecObject_var& members) const { return List(members); }

  // GetItem finds only these: names are clear only among the children themselves.
  virtual HRESULT ListNamed(QORListValQORISpecObject_var& members) const {
    QORListValQORISpecObject_var children;
    if (HRESULT status = ListChildren(children)) return status;
    for (const QORISpecObject_var& child : children)
      if (qor::Var<Element>(child)) members.Append(child);
    return S_OK;
  }

  virtual HRESULT Give(const QORISpecObject_var& member, QORBaseDispatch*& item) const {
    return HandOut<Element>(member, item);
  }

  HRESULT ListChildren(QORListValQORISpecObject_var& children) const {
    QORIDescendants_var owner = this->GetImpl();
    if (!owner) return E_FAIL;
    for (int i = 1; i <= owner->GetNumberOfChildren(); ++i)
      if (QORISpecObject_var child = owner->GetChild(i)) children.Append(child);
    return S_OK;
  }

  // The member that an index picks: a position from 1, or a name.
  HRESULT Find(const VARIANT& index, QORISpecObject_var& member) const {
    Trace(ClassOf(this), "::Item");
    QORListValQORISpecObject_var members;
    if (HRESULT status = List(members)) return status;
    long position = 0;
    if (HRESULT status = GetSpecObjectByVariantIndex(&members, index, position)) return status;
    member = members[int(position)];
    return S_OK;
  }
};
}  // namespace scripts
