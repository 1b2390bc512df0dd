// Cut, copy and paste of components. A copy is one more instance of the same reference.
#include "features/QORISpecObject.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/paths/QORPathElement.h"
#include "features/records/attributes.h"
#include "products/QORIProduct.h"
#include "products/QORPrdTree.h"
#include "products/model.h"

namespace products {
namespace {
using Objects = QORListValQORBaseUnknown_var;

bool IsPart(Feature& product) {
  return features::Read<Feature*>(ReferenceOf(product), Attribute().content, 0) != nullptr;
}

class QORPrdContainerCCP : public ImplementationCCP_SPEC {
  QOR_CLASS(QORPrdContainerCCP, ImplementationCCP_SPEC)

  int BoundaryExtract(Objects& boundary, const Objects* objects, QORFormat* format) override {
    Objects components = ComponentsBehind(objects ? *objects : boundary);
    return ImplementationCCP_SPEC::BoundaryExtract(boundary, &components, format);
  }

  int BoundaryRemove(Objects& boundary, const Objects* objects, QORFormat* format) override {
    Objects components = ComponentsBehind(objects ? *objects : boundary);
    return ImplementationCCP_SPEC::BoundaryRemove(boundary, &components, format);
  }

  // Components go into the product that the first target leads to, or into the nearest one above that may hold them:
  // what was copied is often still selected.
  Objects Paste(const Objects& objects, Objects* targets, QORFormat* format) override {
    QORPathElement_var path = targets ? targets->First() : nullptr;
    Feature* target = path ? RecordOf(qor::Take(path->Search(QORIProduct::ClassId()))) : nullptr;
    Objects others, pasted;
    QORBaseUnknown_Associations made;
    for (const auto& object : objects) {
      Feature* component = RecordOf(object);
      if (!component)
        others.Append(object);
      else if (QORIProduct_var copy = IsLost(*component) ? nullptr : PasteAt(target, *component)) {
        pasted.Append(copy);
        made.AddAssociation(object, copy);
      }
    }
    qor::CopyTrail::Note(made);
    pasted.Append(ImplementationCCP_SPEC::Paste(others, targets, format));
    return pasted;
  }

 private:
  // Its document was closed and cannot be opened again. References in the clipboard only stand for others.
  static bool IsLost(Feature& component) {
    return IsReference(component) || QORSpecIsClipSource(&*ReferenceOf(component).container);
  }

  static QORIProduct_var PasteAt(Feature* product, Feature& component) {
    for (; product; product = FatherOf(*product))
      if (QORIProduct_var copy = IsPart(*product) ? nullptr : QORPrdTree::Of(*product).AddCopy(component)) return copy;
    return nullptr;
  }

  // Who cuts or copies an occurrence means its component.
  static Objects ComponentsBehind(const Objects& objects) {
    Objects components;
    for (const auto& object : objects) {
      QORPathElement_var path = object;
      auto* occurrence = dynamic_cast<Occurrence*>(path ? path->GetLeafElement() : object.Get());
      components.Append(occurrence ? QORBaseUnknown_var(&Behind(*occurrence)) : object);
    }
    return components;
  }
};
QOR_REGISTER(QORPrdContainerCCP, DataExtension, "QORProductStructure1", "QORProdCont")
QOR_ANSWERS(QORPrdContainerCCP, QORICutAndPastable)

class QORPrdProductCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORPrdProductCCP, ObjectCCP_SPEC)

  // Into the clipboard. A whole product becomes a component, to be named where it is pasted.
  int Create(QORBaseUnknown_Associations& associations, QORFormat*) override {
    Feature& component = products::Present(GetImpl());
    auto* clipboard = features::ContainerOf(associations.IsAssociatedTo(&*component.container));
    if (!clipboard) return 0;
    QORUnicodeString name = IsReference(component) ? QORUnicodeString() : component.name;
    associations.AddAssociation(&component, &*CopyComponent(component, name, *clipboard));
    return 1;
  }

  // Into this product.
  Objects Paste(const Objects& objects, Objects*, QORFormat* format) override {
    Objects here{qor::PathOf(GetImpl())};
    QORICutAndPastable_var container = QORISpecObject_var(GetImpl())->GetFeatContainer();
    return container->Paste(objects, &here, format);
  }
};
QOR_REGISTER(QORPrdProductCCP, DataExtension, "QORProductStructure1", "ASMPRODUCT")
QOR_ANSWERS(QORPrdProductCCP, QORICutAndPastable)
}  // namespace
}  // namespace products
