#pragma once
// Scripting objects of features that stand in the tree of a part.
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartScript/answers.h"
#include "PartScript/trace.h"
#include "scripting/QORIGenTrac.h"

namespace scripts {
// Siblings is the collection of the father that holds the feature.
template <class Face, class Siblings, class... Other>
class TreeObject : public qor::Answers<QORBaseObject, Face, Other...> {
 public:
  HRESULT get_Parent(QORBaseDispatch*& parent) override {
    Trace(ClassOf(this), "::get_Parent");
    parent = nullptr;
    QORIMechanicalFeature_var feature = this->GetImpl();
    QORIMechanicalFeature_var father = feature ? feature->GetMechanicalFather() : nullptr;
    if (!father) return E_FAIL;
    HRESULT status = HandOut<Siblings>(father, parent);
    if (status == S_OK) Trace(ClassOf(this), "::get_Parent Ok");
    return status;
  }

  HRESULT get_Name(BSTR& name) override {
    Trace(ClassOf(this), "::get_Name");
    HRESULT status = QORBaseObject::get_Name(name);
    if (status == S_OK) Trace(TextOf(name));
    return status;
  }

 protected:
  template <class Collection>
  HRESULT Own(const char* operation, Collection*& collection) const {
    Trace(ClassOf(this), "::", operation);
    return HandOut<Collection>(this->GetImpl(), collection);
  }
};
}  // namespace scripts
