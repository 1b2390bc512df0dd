// What families and materials do when they were copied: the pasted ones look for their place among the targets. Without
// targets only a copy is made, for the clipboard.
#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "features/QORIContainer.h"
#include "features/QORIFollower.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/documents/QORDocument.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "knowledge/outside/QORIPositionedMaterial.h"

using materials::Field, materials::Keys;

template <class Interface>
static qor::Var<Interface> TargetOn(const QORBaseUnknown_var& target) {
  QORPathElement_var path = target;
  return path ? QORBaseUnknown_var(path->FindElement(Interface::ClassId())) : target;
}

// The clipboard knows what it copied, also when that is gone by now.
static const char Source[] = "MaterialLink";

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

    if (!PutIntoLibrary(family, *targets)) materials::RemoveFeature(family);  // nobody would ever find it
    return result;
  }

 private:
  static bool PutIntoLibrary(const QORISpecObject_var& family, const QORListValQORBaseUnknown_var& targets) {
    for (auto& target : targets)
      if (QORILibraryFeature_var library = TargetOn<QORILibraryFeature>(target)) {
        library->SetFamily(family, 0);
        return true;
      }
    return false;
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
  static QORIContainer_var HomeOf(const QORBaseUnknown_var& target);
  static bool Place(const QORISpecObject_var& material, const QORBaseUnknown_var& target,
                    const QORIContainer_var& home);

  materials::Lifetime lifetime{"QORMatMaterialCCP"};
};
QOR_REGISTER(QORMatMaterialCCP, DataExtension, "Material", "MaterialFeature")
QOR_ANSWERS(QORMatMaterialCCP, QORICutAndPastable)

int QORMatMaterialCCP::Update(QORBaseUnknown_Associations& associations, QORFormat* format,
                              QORListValQORBaseUnknown_var* targets) {
  bool asLink = format && format->IsNamed("AsMaterialLink"), asCopy = !format || format->IsNamed("QORMaterialCont");
  bool alone = !Self()->GetFather();
  int result = ObjectCCP_SPEC::Update(associations, format, targets);
  if (!targets && (asCopy || (asLink && alone))) RememberSource(associations);  // now: the base leads links to copies
  if (targets && asCopy) Self()->RemoveAttribute(Self()->GetAttribute(Source));
  if (!targets && alone && asCopy) ForgetIconPosition();
  if (!targets || !alone || !(asLink || asCopy)) return result;

  // Back in its library, parts that are closed now still find it.
  if (asCopy) qor::TakePlace(Self(), qor::OriginalOf(associations.WasAssociatedTo(Self())));
  if (asCopy) materials::DefineIdentifier(Self(), {Self(), Keys::GetKeyMaterialLabel});
  QORISpecObject_var linked = asLink ? LinkedMaterial() : nullptr;
  bool used = false;
  for (auto& target : *targets) {
    if (asLink && !linked) break;
    QORIContainer_var home = HomeOf(target);
    if (!home) continue;
    // Each target gets a copy of its own in its document, while links lead to one and the same material.
    bool isOwn = asCopy && !used && home == Self()->GetFeatContainer();
    QORISpecObject_var next = linked;
    if (asCopy) next = isOwn ? Self() : Self()->InstanciateForCopy("", home, QORISpecObject::ClassName());
    bool placed = Place(next, target, home);
    if (isOwn)
      used = placed;
    else if (asCopy && !placed)
      materials::RemoveFeature(next);
  }
  if (asCopy && !used) materials::RemoveFeature(Self());  // nobody would ever find it
  return result;
}

void QORMatMaterialCCP::RememberSource(const QORBaseUnknown_Associations& associations) {
  if (!Field(Self(), Source).IsDefined()) Self()->AddAttribute(Source, tk_external, sp_NEUTRAL);
  Field link(Self(), Source);
  link.access->SetExternal(link.key, associations.WasAssociatedTo(Self()));
}

void QORMatMaterialCCP::ForgetIconPosition() {
  for (auto accessor : {Keys::GetKeyMaterialPixmapX, Keys::GetKeyMaterialPixmapY})
    if (Field position(Self(), accessor); position.IsDefined()) position.access->Unset(position.key);
}

QORISpecObject_var QORMatMaterialCCP::LinkedMaterial() {
  QORISpecObject_var material = Field(Self(), Source).Linked();
  if (!material)
    materials::Tell("errorNotify",
                    materials::Message("PasteAsLinkError",
                                       "Material cannot be paste as link because reference for link has been deleted"),
                    materials::Message("PasteAsLinkProblem", "Paste As Link Error"), 0x10000200);
  return material;
}

// The container in which a family, or the part nearest the leaf, has its materials. Empty for other targets.
QORIContainer_var QORMatMaterialCCP::HomeOf(const QORBaseUnknown_var& target) {
  if (QORISpecObject_var family = TargetOn<QORIFamilyFeature>(target)) return family->GetFeatContainer();
  QORIMaterialSupport_var support = TargetOn<QORIMaterialSupport>(target);
  QORIContainer_var container = support ? materials::MaterialContainer(support) : nullptr;
  if (!support)
    materials::Trace("(QORMatMaterialCCP::Update) Nothing can be pasted on this target\n");
  else if (!container)
    materials::Trace(QORDocument::Of(support) ? "ERROR: 'MaterialDataCont' container not found\n"
                                              : "ERROR: Compound container not found\n");
  return container;
}

// False when the target does not take this material.
bool QORMatMaterialCCP::Place(const QORISpecObject_var& material, const QORBaseUnknown_var& target,
                              const QORIContainer_var& home) {
  QORIFamilyFeature_var family = TargetOn<QORIFamilyFeature>(target);
  if (family) {
    family->SetMaterial(material, 0);
    return true;
  }
  QORIMaterialSupport_var support = TargetOn<QORIMaterialSupport>(target);
  if (!materials::Lay(material, support, home)) return false;
  QORPathElement_var path = target;
  if (path && !support->IsEqual(path->GetLeafElement())) materials::TellWholePart(support);
  return true;
}

// --- What is made of them ---

// A material that was cut and comes to another family, or to another library, is still that of the parts made of it.
class QORMatFollower : public qor::Answers<qor::Object, QORIFollower> {
  QOR_CLASS(QORMatFollower, QORBaseUnknown)

  void Follow(const QORBaseUnknown_var& copy) override {
    if (QORIMaterialFeature_var material = copy; material && materials::IsInLibrary(material))
      QORIPositionedMaterial_var(GetImpl())->SetMaterial(material);
  }
};
QOR_REGISTER(QORMatFollower, DataExtension, "Material", "PositionedMaterial")
QOR_ANSWERS(QORMatFollower, QORIFollower)
