// The root of a library and its families.
#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "features/QORIAlias.h"
#include "features/records/QORSpecObjectExt.h"
#include "features/stored_rules.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORILibraryFeature.h"
#include "knowledge/outside/QORIMaterialFeature.h"

using materials::Field, materials::Keys;

// A list of components that pass on to their father what happens to them.
namespace {
struct Members : Field {
  using Field::Field;

  void Set(const QORBaseUnknown_var& member, int index) const {
    if (!IsDefined() || !member) return;
    access->SetSpecObject(key, member, index);
    materials::Connect(access, member);
    QORIModelEvents_var events = access;
    QORCreate notice(member->GetImpl(), access->GetImpl());
    if (events) events->Dispatch(notice);
  }

  void Remove(const QORBaseUnknown_var& member) const {
    materials::Disconnect(access, member);
    if (IsDefined()) access->RemoveValue(key, member);
  }

  // The caller gets one reference of his own.
  template <class Interface>
  Interface* Get(int index) const {
    qor::Var<Interface> member = Feature(index);
    if (member) member->AddRef();
    return member;
  }
};
}  // namespace

// --- Library ---

class QORMatLibraryFeature : public qor::Answers<QORSpecObjectExt, QORILibraryFeature> {
  QOR_CLASS(QORMatLibraryFeature, QORSpecObjectExt)

  QORISpecObject* Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) override {
    QORISpecObject* made = QORSpecObjectExt::Instanciate(name, container, flag);
    Field families(made, Keys::GetKeyRootFamilyList);
    materials::ConnectAll(families);
    for (int i = 1; i <= families.Size(); ++i)
      materials::ConnectAll({families.Feature(i), Keys::GetKeyFamilyMaterialList});
    return made;
  }

  void Dump(int level) override {
    materials::Trace("(QORMatLibraryFeature::Dump) Library='", GetName(), "'\n");
    for (int i = 1; i <= GetFamilyCount(); ++i) Families().Feature(i)->Dump(level);
  }

  void remove(int closing) override {
    materials::DisconnectAll(Families());
    materials::RemoveTold(GetImpl(), closing, [&] { QORSpecObjectExt::remove(closing); });
  }

  int GetFamilyCount() override { return Families().Size(); }

  void SetFamily(const QORIFamilyFeature_var& family, int index) override { Families().Set(family, index); }

  void RemoveFamily(const QORIFamilyFeature_var& family) override { Families().Remove(family); }

  QORIFamilyFeature* GetFamily(int index) override { return Families().Get<QORIFamilyFeature>(index); }

 private:
  Members Families() const { return {GetImpl(), Keys::GetKeyRootFamilyList}; }

  materials::Lifetime lifetime{"QORMatLibraryFeature"};
};
QOR_REGISTER(QORMatLibraryFeature, DataExtension, "Material", "LibraryFeature")
QOR_ANSWERS(QORMatLibraryFeature, QORISpecObject)
QOR_ANSWERS(QORMatLibraryFeature, LifeCycleObject)
QOR_ANSWERS(QORMatLibraryFeature, QORILibraryFeature)

// --- Family ---

class QORMatFamilyFeature : public qor::Answers<QORSpecObjectExt, QORIAlias, QORIFamilyFeature> {
  QOR_CLASS(QORMatFamilyFeature, QORSpecObjectExt)

  QORISpecObject* Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) override {
    QORISpecObject* made = QORSpecObjectExt::Instanciate(name, container, flag);
    materials::DefineIdentifier(made, {made, Keys::GetKeyFamilyLabel});
    Field members(made, Keys::GetKeyFamilyMaterialList);
    for (int i = 1; i <= members.Size(); ++i)
      materials::DefineIdentifier(members.Feature(i), {members.Feature(i), Keys::GetKeyMaterialLabel});
    materials::ConnectAll(members);
    return made;
  }

  void SetName(const QORUnicodeString& name) override {
    materials::Trace("(QORMatFamilyFeature::SetName) '", name, "'\n");
    QORSpecObjectExt::SetName(name);
  }

  void Dump(int level) override {
    materials::Trace("(QORMatFamilyFeature::Dump) Family='", GetName(), "'\n");
    for (int i = 1; i <= GetMaterialCount(); ++i) Materials().Feature(i)->Dump(level);
  }

  void remove(int closing) override {
    materials::RemoveTold(GetImpl(), closing, [&] { QORSpecObjectExt::remove(closing); });
  }

  void SetAlias(const QORUnicodeString& alias) override { SetLabel(alias); }

  QORUnicodeString GetAlias() override { return GetLabel(); }

  QORUnicodeString GetLabel() override { return Field(GetImpl(), Keys::GetKeyFamilyLabel).Text(); }

  void SetLabel(const QORUnicodeString& label) override {
    SetDisplayName(label);
    materials::WriteLabel(GetImpl(), Keys::GetKeyFamilyLabel, label);
  }

  QORILibraryFeature* GetLibrary() override {
    QORILibraryFeature_var library = GetFather();
    if (library) library->AddRef();
    return library;
  }

  int GetMaterialCount() override { return Materials().Size(); }

  void SetMaterial(const QORIMaterialFeature_var& material, int index) override { Materials().Set(material, index); }

  void RemoveMaterial(const QORIMaterialFeature_var& material) override { Materials().Remove(material); }

  QORIMaterialFeature* GetMaterial(int index) override { return Materials().Get<QORIMaterialFeature>(index); }

 private:
  Members Materials() const { return {GetImpl(), Keys::GetKeyFamilyMaterialList}; }

  materials::Lifetime lifetime{"QORMatFamilyFeature"};
};
QOR_REGISTER(QORMatFamilyFeature, DataExtension, "Material", "FamilyFeature")
QOR_ANSWERS(QORMatFamilyFeature, QORISpecObject)
QOR_ANSWERS(QORMatFamilyFeature, LifeCycleObject)
QOR_ANSWERS(QORMatFamilyFeature, QORIAlias)
QOR_ANSWERS(QORMatFamilyFeature, QORIFamilyFeature)

static const qor::StoredRule rules[] = {
    {"LibraryFeature",
     [](const QORISpecObject_var& library) { return qor::HoldsOnly(library, "FamilyList", "FamilyFeature"); }},
    {"FamilyFeature",
     [](const QORISpecObject_var& family) { return qor::HoldsOnly(family, "MaterialList", "MaterialFeature"); }}};
