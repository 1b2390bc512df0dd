#pragma once
// Shapes with an interface of their own in scripts. What all shapes answer alike is asked of the object that every
// shape has.
#include "PartFacets/interfaces/ZALVOSolidShape.h"
#include "scripting/QORBaseObject.h"

namespace neighbours {
template <class Face>
class ShapeScript : public qor::Answers<QORBaseObject, Face> {
 public:
  HRESULT get_Parent(QORBaseDispatch*& parent) override {
    ZALVOSolidShape_var shape = this->GetImpl();
    return shape ? shape->get_Parent(parent) : QORBaseObject::get_Parent(parent);
  }

  HRESULT GetItem(BSTR name, QORBaseDispatch*& item) override {
    ZALVOSolidShape_var shape = this->GetImpl();
    return shape ? shape->GetItem(name, item) : QORBaseObject::GetItem(name, item);
  }
};
}  // namespace neighbours
