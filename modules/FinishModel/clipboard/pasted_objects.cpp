// What families and materials do when they were copied: the pasted ones look for their place among the targets. Without
// targets only a copy is made, for the clipboard.
#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIContainer.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "knowledge/outside/QORIMaterialFeature.h"

using materials::Field, materials::Keys;

template <class Interface>
static qor::Var<Interface> TargetOn(const QORBaseUnknown_var& target) {
  QORPathElement_var path = target;
  return path ? QORBaseUnknown_var(path->FindElement(Interface::ClassId())) : target;
}

// --- Families ---

class QORMatFamilyCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORMatFamilyCCP, ObjectCCP_SPEC)

  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override {
    int result = ObjectCCP_SPEC::Update(associations, format, targets);
    QORISpecObject_var family = GetImpl();
    if (family->GetFather()) return result;
    materials::DefineIdentifier(family, {family, Keys::GetKeyFamilyLabel});
    Field members(family, Keys::GetKeyFamilyMaterialList);
    for (int i = 1; i <= members.Size(); ++i)
      materials::DefineIdentifier(members.Feature(i), {members.Feature(i), Keys::GetKeyMaterialLabel});
    if (!targets) return result;

    bool placed = false;
    for (auto& target : *targets)
      if (QORILibraryFeature_var library = TargetOn<QORILibraryFeature>(target)) {
        library->SetFamily(family, 0);
        placed = true;
      }
    if (!placed) PutIntoCurrentLibrary(family);
    return result;
  }

 private:
  static void PutIntoCurrentLibrary(const QORISpecObject_var& family) {
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    QORIMaterialDocument_var document = editor ? QORBaseUnknown_var(editor->GetDocument()) : nullptr;
    QORILibraryFeature_var library = document ? qor::Take(document->GetRootFeature()) : nullptr;
    if (library) library->SetFamily(family, 0);
  }

  materials::Lifetime lifetime{"QORMatFamilyCCP"};
};
QOR_REGISTER(QORMatFamilyCCP, DataExtension, "Material", "FamilyFeature")
QOR_ANSWERS(QORMatFamilyCCP, QORICutAndPastable)

// --- Materials ---

class QORMatMaterialCCP : public ObjectCCP_SPEC {
  QOR_CLASS(QORMatMaterialCCP, ObjectCCP_SPEC)
  int Update(QORBaseUnknown_Associations& associations, QORFormat* format,
             QORListValQORBaseUnknown_var* targets) override;

 private:
  QORISpecObject_var Self() const { return GetImpl(); }

  void RememberSource(const QORBaseUnknown_Associations& associations);
  void ForgetIconPosition();
  QORISpecObject_var LinkedMaterial();
  bool Place(const QORISpecObject_var& material, const QORBaseUnknown_var& target);

  materials::Lifetime lifetime{"QORMatMaterialCCP"};
};
QOR_REGISTER(QORMatMaterialCCP, DataExtension, "Material", "MaterialFeature")
QOR_ANSWERS(QORMatMaterialCCP, QORICutAndPastable)

int QORMatMaterialCCP::Update(QORBaseUnknown_Associations& associations, QORFormat* format,
                              QORListValQORBaseUnknown_var* targets) {
  bool asLink = format && format->IsNamed("AsMaterialLink"), asCopy = !format || format->IsNamed("QORMaterialCont");
  bool alone = !Self()->GetFather();
  int result = ObjectCCP_SPEC::Update(associations, format, targets);
  if (asLink && !targets && alone) RememberSource(associations);  // now: the base leads links to copies
  if (!targets && alone && asCopy) ForgetIconPosition();
  if (!targets || !alone || !(asLink || asCopy)) return result;

  if (asCopy) materials::DefineIdentifier(Self(), {Self(), Keys::GetKeyMaterialLabel});
  QORISpecObject_var inHand = asLink ? LinkedMaterial() : Self();
  bool used = false;
  for (auto& target : *targets) {
    if (!inHand) break;
    // Each target gets a copy of its own, while links lead to one and the same material.
    QORISpecObject_var next =
        used && asCopy ? Self()->InstanciateForCopy("", nullptr, QORISpecObject::ClassName()) : inHand;
    if (Place(next, target))
      used = true;
    else if (asCopy && !(next == Self()))
      materials::RemoveFeature(next);
  }
  if (asCopy && !used) materials::RemoveFeature(Self());  // nobody would ever find it
  return result;
}

void QORMatMaterialCCP::RememberSource(const QORBaseUnknown_Associations& associations) {
  if (!Field(Self(), "MaterialLink").IsDefined()) Self()->AddAttribute("MaterialLink", tk_external, sp_NEUTRAL);
  Field link(Self(), "MaterialLink");
  link.access->SetExternal(link.key, associations.WasAssociatedTo(Self()));
}

void QORMatMaterialCCP::ForgetIconPosition() {
  for (auto accessor : {Keys::GetKeyMaterialPixmapX, Keys::GetKeyMaterialPixmapY})
    if (Field position(Self(), accessor); position.IsDefined()) position.access->Unset(position.key);
}

QORISpecObject_var QORMatMaterialCCP::LinkedMaterial() {
  QORISpecObject_var material = Field(Self(), "MaterialLink").Linked();
  if (!material)
    materials::Tell("errorNotify",
                    materials::Message("PasteAsLinkError",
                                       "Material cannot be paste as link because reference for link has been deleted"),
                    materials::Message("PasteAsLinkProblem", "Paste As Link Error"), 0x10000200);
  return material;
}

// In a family, or on the part nearest the leaf. False when the target takes no materials, or not this one.
bool QORMatMaterialCCP::Place(const QORISpecObject_var& material, const QORBaseUnknown_var& target) {
  if (QORIFamilyFeature_var family = TargetOn<QORIFamilyFeature>(target)) {
    family->SetMaterial(material, 0);
    return true;
  }
  QORIMaterialSupport_var support = TargetOn<QORIMaterialSupport>(target);
  if (!support) {
    materials::Trace("(QORMatMaterialCCP::Update) Nothing can be pasted on this target\n");
    return false;
  }
  QORIContainer_var container = materials::MaterialContainer(support, false);
  if (!container) {
    materials::Trace(QORDocument::Of(support) ? "ERROR: 'MaterialDataCont' container not found\n"
                                              : "ERROR: Compound container not found\n");
    return false;
  }
  return materials::Lay(material, support, container);
}
