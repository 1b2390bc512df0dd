// Cut, copy and paste in containers of materials: the root container of a library, and where a part keeps its
// materials. A material that is pasted on a part lies there as a copy, or as a link to the library it comes from.
#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "FinishModel/support/QORMatSupportExt.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIContainer.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "knowledge/outside/QORIPositionedMaterial.h"
#include "system/errors.h"

using Objects = QORListValQORBaseUnknown_var;

class QORMatContainerCCP : public ImplementationCCP_SPEC {
  QOR_CLASS(QORMatContainerCCP, ImplementationCCP_SPEC)
  QORListPtrQORFormat ListExtractFormats() override;
  int BoundaryExtract(Objects& boundary, const Objects* objects, QORFormat* format) override;
  QORListPtrQORFormat ListPasteFormats() override;
  Objects Paste(const Objects& objects, Objects* targets, QORFormat* format) override;
  int BoundaryRemove(Objects& boundary, const Objects* objects, QORFormat* format) override;
  int Remove(Objects& boundary, QORFormat* format) override;

 private:
  QORListPtrQORFormat Registered(std::initializer_list<const char*> names);
  materials::Lifetime lifetime{"QORMatContainerCCP"};
};
QOR_REGISTER(QORMatContainerCCP, DataExtension, "Material", "QORMaterialCont")
QOR_ANSWERS(QORMatContainerCCP, QORICutAndPastable)

// --- Formats ---

// These formats follow the container's own one. Nobody can use a format that is not registered.
QORListPtrQORFormat QORMatContainerCCP::Registered(std::initializer_list<const char*> names) {
  QORListPtrQORFormat formats = ImplementationCCP_SPEC::ListExtractFormats();
  for (const char* name : names)
    if (QORFormat* format = QORFormat::GetRegisteredFormat(name)) formats.Append(format);
  return formats;
}

QORListPtrQORFormat QORMatContainerCCP::ListExtractFormats() { return Registered({"AsMaterialLink", "QORDrwCont"}); }

QORListPtrQORFormat QORMatContainerCCP::ListPasteFormats() {
  return materials::IsInLibrary(GetImpl()) ? Registered({"ZALVO_SPEC", "ZALVO_RESULT"})
                                           : Registered({"AsMaterialLink", "ZALVO_SPEC", "ZALVO_RESULT"});
}

static bool IsOfMaterials(QORFormat* format) {
  return !format || format->IsNamed("QORMaterialCont") || format->IsNamed("AsMaterialLink");
}

// --- Paths ---

// The interface on the object of the path that is nearest the leaf, with the cursor there.
template <class Interface>
static qor::Var<Interface> On(QORPathElement* path) {
  return path ? QORBaseUnknown_var(path->FindElement(Interface::ClassId())) : nullptr;
}

// With the positioned material between a part and its material. A part alone stands for what lies on it.
static QORPathElement_var Completed(const QORPathElement_var& selected) {
  QORIMaterialSupport_var support = On<QORIMaterialSupport>(selected);
  QORIPositionedMaterial_var positioned = On<QORIPositionedMaterial>(selected);
  if (!support || (positioned && On<QORIMaterialFeature>(selected))) return selected;
  bool isMissing = !positioned;
  if (isMissing) positioned = qor::Take(support->GetMaterial());
  if (!positioned) return selected;

  QORPathElement_var path = qor::Take(new QORPathElement);
  QORPathElement walk(static_cast<QORPathElement*>(selected));
  walk.InitToTopElement();
  while (QORBaseUnknown* object = walk.NextChildElement()) {
    if (isMissing && QORIMaterialFeature_var(object)) path->AddChildElement(positioned->GetImpl());
    path->AddChildElement(object);
  }
  if (On<QORIMaterialFeature>(path)) return path;
  if (isMissing) path->AddChildElement(positioned->GetImpl());
  if (QORIMaterialFeature_var lying = qor::Take(positioned->GetMaterial())) path->AddChildElement(lying->GetImpl());
  return path;
}

// The path leads from the first library above the object down to it.
static QORPathElement_var PathFromLibrary(const QORISpecObject_var& object) {
  QORPathElement_var path = qor::Take(new QORPathElement(object->GetImpl()));
  path->InitToTopElement();
  path->NextChildElement();
  for (QORISpecObject_var father = object; father && !QORILibraryFeature_var(father);) {
    father = father->GetFather();
    if (father) path->AddFatherElement(father->GetImpl());
  }
  return path;
}

// --- Copying ---

int QORMatContainerCCP::BoundaryExtract(Objects& boundary, const Objects* objects, QORFormat* format) {
  if (IsOfMaterials(format)) {
    Objects completed;
    for (auto& object : objects ? *objects : boundary)
      if (QORPathElement_var path = object)
        completed.Append(Completed(path));
      else
        completed.Append(object);
    return ImplementationCCP_SPEC::BoundaryExtract(boundary, &completed, format);
  }
  if (!format->IsNamed("QORDrwCont") || !objects)
    return ImplementationCCP_SPEC::BoundaryExtract(boundary, objects, format);
  int found = 0;
  for (QORPathElement_var path : *objects)
    if (QORIMaterialFeature_var material = On<QORIMaterialFeature>(path))
      if (QORISpecObject_var drafting = qor::Take(material->GetApplicativeSpec("Drafting"))) {
        boundary.Append(drafting);
        found = 1;
      }
  return found;
}

// --- Pasting ---

// Who selected nothing pastes where he works: on the part, or on the page of a library that he sees.
static Objects ActivePlace() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  return editor && editor->GetActivePath().Size() ? Objects{qor::Take(new QORPathElement(editor->GetActivePath()))}
                                                  : Objects();
}

// The target with a part on which materials can lie.
static QORPathElement_var FindSupport(const Objects* targets) {
  if (targets)
    for (QORPathElement_var path : *targets)
      if (On<QORIMaterialSupport>(path)) return path;
  return nullptr;
}

// Each family and part once, whatever was selected in it, without the parts whose material a formula says.
static Objects Unlocked(const Objects* targets) {
  Objects open, places;
  if (targets)
    for (auto& target : *targets) {
      QORIMaterialSupport_var support = On<QORIMaterialSupport>(QORPathElement_var(target));
      QORBaseUnknown_var place =
          support ? QORBaseUnknown_var(support) : On<QORIFamilyFeature>(QORPathElement_var(target));
      if (place && places.Locate(place->GetImpl())) continue;
      if (place) places.Append(place->GetImpl());
      if (!QORMatSupportExt::IsLocked(support)) open.Append(target);
    }
  return open;
}

// A click in the tree picks the material of a part without the part.
static bool IsMaterialOnPart(const Objects* targets) {
  if (targets)
    for (QORPathElement_var path : *targets)
      if (On<QORIMaterialFeature>(path) && (On<QORIMaterialSupport>(path) || On<QORIPositionedMaterial>(path)))
        return true;
  return false;
}

// Families, or without any all that was pasted.
static Objects ShownInLibrary(const Objects& pasted) {
  Objects families, all;
  for (auto& object : pasted) {
    if (!object) continue;
    (QORIFamilyFeature_var(object) ? families : all).Append(PathFromLibrary(object));
  }
  return families.Size() ? families : all;
}

Objects QORMatContainerCCP::Paste(const Objects& objects, Objects* targets, QORFormat* format) {
  // Nobody converts objects of the previous generation.
  if (format && (format->IsNamed("ZALVO_SPEC") || format->IsNamed("ZALVO_RESULT"))) return {};
  if (!IsOfMaterials(format)) return ImplementationCCP_SPEC::Paste(objects, targets, format);
  Objects active;
  if (targets && !targets->Size()) targets = &(active = ActivePlace());
  if (IsMaterialOnPart(targets)) {
    materials::Tell("errNotify", materials::Message("PasteOnMaterialError"), materials::Message("ErrorStr"));
    return {};
  }
  Objects open = Unlocked(targets);
  if (targets && targets->Size() && !open.Size()) return {};
  if (targets) targets = &open;
  QORPathElement_var target = FindSupport(targets);
  QORIMaterialSupport_var support = On<QORIMaterialSupport>(target);
  Objects others = support ? materials::MakeWayOn(support) : Objects();
  Objects pasted = ImplementationCCP_SPEC::Paste(objects, targets, format);
  if (!targets) return pasted;
  if (!support) return ShownInLibrary(pasted);

  QORPathElement_var shown = qor::Take(target->GetSubPath(QORIMaterialSupport::ClassName()));
  Objects result;
  for (auto& object : pasted) {
    if (format && format->IsNamed("AsMaterialLink"))
      materials::RemoveFeature(object);  // the part links to the material of the library, if that is still there
    result.Append(shown);
  }
  for (auto& other : others) materials::Refresh(other);
  return result;
}

// --- Removing ---

// The selection may be older than the material that lies on the part now.
static bool HasLeftPart(const QORPathElement_var& selected, const QORIPositionedMaterial_var& positioned,
                        const QORBaseUnknown_var& material) {
  if (!On<QORIMaterialSupport>(selected)) return false;
  return !positioned || !(material == QORBaseUnknown_var(qor::Take(positioned->GetMaterial())));
}

// A material on a part goes with what positions it. One of a library stays there.
int QORMatContainerCCP::BoundaryRemove(Objects& boundary, const Objects* objects, QORFormat* format) {
  if (!IsOfMaterials(format) || !objects) return ImplementationCCP_SPEC::BoundaryRemove(boundary, objects, format);
  for (QORPathElement_var selected : *objects) {
    if (!selected) continue;
    QORPathElement_var path = Completed(selected);
    path->InitToLeafElement();
    QORBaseUnknown_var leaf = path->NextFatherElement();
    QORIPositionedMaterial_var positioned = QORBaseUnknown_var(path->NextFatherElement());
    if (QORIFamilyFeature_var(leaf)) {
      boundary.Append(leaf);
    } else if (QORIMaterialFeature_var(leaf) && !HasLeftPart(selected, positioned, leaf)) {
      if (positioned) boundary.Append(positioned->GetImpl());
      if (!positioned || QORDocument::Of(positioned) == QORDocument::Of(leaf)) boundary.Append(leaf);
    }
  }
  return boundary.Size();
}

int QORMatContainerCCP::Remove(Objects& boundary, QORFormat* format) {
  if (!IsOfMaterials(format)) return ImplementationCCP_SPEC::Remove(boundary, format);
  Objects parents, supports;
  for (auto& object : boundary) {
    QORIMaterialFeature_var material = object;
    if (QORIPositionedMaterial_var positioned = object) {
      parents.Append(QORISpecObject_var(object)->GetFather());
      if (auto* support = QORMatSupportExt::Of(parents[parents.Size()]); support && support->IsDriven())
        qor::Raise(new QORInputError("QORListParamFormula.Warning_.Text", "QORListParamFormula"));
      material = qor::Take(positioned->GetMaterial());
    }
    if (material) supports.Append(materials::SupportsOf(material));
  }
  parents.RemoveDuplicates();
  supports.RemoveDuplicates();
  int result = ImplementationCCP_SPEC::Remove(boundary, format);
  for (auto& parent : parents) materials::Redraw(parent);
  for (auto& support : supports) materials::Refresh(support);
  return result;
}
