// Cut, copy and paste of components. A copy is one more instance of the same reference. Within one tree it stays where
// it stands in space, whatever product it goes to.
#include <filesystem>

#include "features/QORISpecObject.h"
#include "features/QORISuccession.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/paths/QORPathElement.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "products/QORIProduct.h"
#include "products/QORPrdTree.h"
#include "products/belongings.h"
#include "products/successors.h"
#include "system/errors.h"

namespace products {
namespace {
using Objects = QORListValQORBaseUnknown_var;

// Of a component in the clipboard. It may be gone by now.
Feature* OriginalOf(Feature& component) { return dynamic_cast<Feature*>(qor::OriginalOf(&component).Get()); }

class QORPrdProductCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORPrdProductCCP, ObjectCCP_SPEC)

  // Into the clipboard. A whole product becomes a component, to be named where it is pasted.
  int Create(QORBaseUnknown_Associations& associations, QORFormat*) override {
    Feature& component = products::Present(GetImpl());
    auto* clipboard = features::ContainerOf(associations.IsAssociatedTo(&*component.container));
    if (!clipboard) return 0;
    QORUnicodeString name = IsReference(component) ? QORUnicodeString() : Behind(component).name;
    auto copy = CopyComponent(component, name, *clipboard);
    Of(*copy).RememberOrigin(component);
    associations.AddAssociation(&component, &*copy);
    return 1;
  }

  // Into this product.
  Objects Paste(const Objects& objects, Objects* targets, QORFormat* format) override {
    Objects here{qor::PathOf(GetImpl())};
    if (targets) here.Append(*targets);
    QORICutAndPastable_var container = QORISpecObject_var(GetImpl())->GetFeatContainer();
    return container->Paste(objects, &here, format);
  }

  // Where a component of the clipboard will stand in the product. In another tree nothing tells where it stood, and
  // whoever puts it back into the same product wants it at the same place there.
  static QORMathTransformation PlaceIn(Feature& product, Feature& component) {
    const QORPrdProductCCP& copied = Of(component);
    bool isKnown = copied.root == &RootOf(product) && copied.father != &ReferenceOf(product);
    QORMathTransformation place = OwnPlace(component);
    return isKnown ? WorldPlace(product).Inverse() * copied.placeOfFather * place : place;
  }

  // What belonged to a component that was cut follows it to where it is pasted first, as when it is dragged there.
  static void LeadOver(Feature& component, const QORIProduct_var& pasted) {
    Feature* original = OriginalOf(component);
    if (!original || !original->IsNull()) return;
    if (QORISuccession_var belongings = &*original->container) belongings->LeadOver({original}, {pasted});
    if (Feature* assembly = Of(component).father) LeadBelongings(*assembly, *RecordOf(pasted));
  }

 private:
  static QORPrdProductCCP& Of(Feature& product) {
    QORICutAndPastable_var face = QORBaseUnknown_var(&product);
    return dynamic_cast<QORPrdProductCCP&>(*static_cast<QORICutAndPastable*>(face));
  }

  void RememberOrigin(Feature& component) {
    original = &Behind(component);
    Feature* above = FatherOf(component);
    if (!above) return;
    root = &RootOf(*above);
    father = &ReferenceOf(*above);
    placeOfFather = WorldPlace(*above);
  }

  features::Ref<Feature> root, father;  // where the original stood
  QORMathTransformation placeOfFather;
};
QOR_REGISTER(QORPrdProductCCP, DataExtension, "QORProductStructure1", "ASMPRODUCT")
QOR_ANSWERS(QORPrdProductCCP, QORICutAndPastable)

class QORPrdContainerCCP : public ImplementationCCP_SPEC {
  QOR_CLASS(QORPrdContainerCCP, ImplementationCCP_SPEC)

  int BoundaryExtract(Objects& boundary, const Objects* objects, QORFormat* format) override {
    Objects others;
    for (const auto& object : Objects(objects ? *objects : boundary))
      if (auto* occurrence = OccurrenceOf(object))
        boundary.AppendOnce(occurrence);  // it knows where it stands
      else
        others.Append(object);
    return ImplementationCCP_SPEC::BoundaryExtract(boundary, &others, format);
  }

  int BoundaryRemove(Objects& boundary, const Objects* objects, QORFormat* format) override {
    FindSuccessors();
    Objects components;  // who cuts an occurrence means its component
    for (const auto& object : objects ? *objects : boundary) {
      Occurrence* occurrence = OccurrenceOf(object);
      components.Append(occurrence ? QORBaseUnknown_var(&Behind(*occurrence)) : object);
    }
    return ImplementationCCP_SPEC::BoundaryRemove(boundary, &components, format);
  }

  // Each component goes beside its original where that is a target: what was copied is often still selected. Else it
  // goes to the product that the first target leads to.
  Objects Paste(const Objects& objects, Objects* targets, QORFormat* format) override {
    std::vector<Feature*> products, copies;
    std::vector<std::pair<Feature*, Feature*>> withOriginals;
    for (const QORPathElement_var path : targets ? *targets : Objects())
      products.push_back(path ? RecordOf(qor::Take(path->Search(QORIProduct::ClassId()))) : nullptr);
    Objects others, pasted;
    QORBaseUnknown_Associations made;
    for (const auto& object : objects) {
      Feature* component = RecordOf(object);
      if (component && IsReference(*component)) continue;  // in the clipboard it only stands for others
      if (!component) {
        others.Append(object);
        continue;
      }
      QORIProduct_var copy = PasteAt(TargetOf(*component, products), *component);
      pasted.Append(copy);
      made.AddAssociation(object, copy);
      copies.push_back(RecordOf(copy));
      if (Feature* original = OriginalOf(*component)) withOriginals.emplace_back(original, &Behind(*copies.back()));
      QORPrdProductCCP::LeadOver(*component, copy);
    }
    TieCopies(withOriginals);
    FindSuccessors(copies);
    for (Feature* copy : copies) SucceedDeleted(*copy);
    qor::CopyTrail::Note(made);
    pasted.Append(ImplementationCCP_SPEC::Paste(others, targets, format));
    return pasted;
  }

 private:
  // All or nothing: what was cut would be lost if it were left out.
  [[noreturn]] static void Refuse(const char* reason, const QORUnicodeString& name) {
    auto* error = new QORInputError(reason, "QORProductClipboard");
    error->SetNLSParameters(1, &name);
    qor::Raise(error);
  }

  static Feature* TargetOf(Feature& component, const std::vector<Feature*>& targets) {
    const Feature* original = OriginalOf(component);
    for (Feature* target : targets)
      if (target && &Behind(*target) == original) return FatherOf(*target);
    return targets.empty() ? nullptr : targets.front();
  }

  static QORIProduct_var PasteAt(Feature* target, Feature& component) {
    Feature& reference = ReferenceOf(component);
    if (QORSpecIsClipSource(&*reference.container))  // its document was closed and cannot be opened again
      Refuse("Lost", std::filesystem::path(MissingFileOf(component)).filename().c_str());
    Feature* holder = target ? FindAssemblyFor(&component, *target) : nullptr;
    if (!holder) Refuse("InItself", features::Read<QORUnicodeString>(reference, Attribute().partNumber, 0));
    return QORPrdTree::Of(*holder).AddCopy(component, QORPrdProductCCP::PlaceIn(*holder, component));
  }

  static Occurrence* OccurrenceOf(const QORBaseUnknown_var& object) {
    QORPathElement_var path = object;
    return dynamic_cast<Occurrence*>(path ? path->GetLeafElement() : object.Get());
  }
};
QOR_REGISTER(QORPrdContainerCCP, DataExtension, "QORProductStructure1", "QORProdCont")
QOR_ANSWERS(QORPrdContainerCCP, QORICutAndPastable)

}  // namespace
}  // namespace products
