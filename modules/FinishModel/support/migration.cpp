// Parts of the first release kept their positioned material among their own features, with an attribute "Material" in
// place of the link. Some parts also have several material parameters, or stand-ins for lost materials.

#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "NumKit/QORMathTransformation.h"
#include "features/QORIContainer.h"
#include "features/journal/Journal.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeRelation.h"
#include "knowledge/QORIParmPublisher.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "knowledge/outside/QORIMigrate.h"
#include "knowledge/outside/QORIPositionedMaterial.h"

using materials::Field, materials::Keys;

class QORMatPositionedMaterialMigrate : public qor::Answers<qor::Object, QORIMigrate> {
  QOR_CLASS(QORMatPositionedMaterialMigrate, QORBaseUnknown)

  void UpdateSpec() override {
    Field older(GetImpl(), "Material");
    if (!older.IsDefined()) return Say("Key of 'Material' attribute not found");
    if (!older.IsValued()) return Say("ERROR: Attribute 'Material' not set");
    Field link(GetImpl(), Keys::GetKeyPositionedMaterialMaterialLink);
    if (QORISpecObject_var material = older.Feature())
      link.access->SetExternal(link.key, material);
    else
      Say("ERROR: No material attached to feature");
    QORISpecObject_var positioned = GetImpl();
    positioned->RemoveAttribute(positioned->GetAttribute("Material"));
  }

 private:
  static void Say(const char* what) { materials::Trace("(QORMatPositionedMaterialMigrate::UpdateSpec) ", what, "\n"); }

  materials::Lifetime lifetime{"QORMatPositionedMaterialMigrate"};
};
QOR_REGISTER(QORMatPositionedMaterialMigrate, DataExtension, "Material", "PositionedMaterial")
QOR_ANSWERS(QORMatPositionedMaterialMigrate, QORIMigrate)

class QORMatPartMigrate : public qor::Answers<qor::Object, QORIMigrate> {
  QOR_CLASS(QORMatPartMigrate, QORBaseUnknown)

  void UpdateSpec() override {
    RemoveStandIns();
    KeepOneParameter();
    if (MovePositionedMaterial()) CleanUp();
  }

 private:
  static void Say(const char* what) { materials::Trace("(QORMatPartMigrate::UpdateSpec) ", what, "\n"); }

  QORISpecObject_var Part() const { return GetImpl(); }

  void RemoveStandIns();
  void KeepOneParameter();
  bool MovePositionedMaterial();
  void CleanUp();

  materials::Lifetime lifetime{"QORMatPartMigrate"};
};
QOR_REGISTER(QORMatPartMigrate, DataExtension, "Material", "MechanicalPart")
QOR_ANSWERS(QORMatPartMigrate, QORIMigrate)

void QORMatPartMigrate::RemoveStandIns() {
  QORIContainer_var container = materials::MaterialContainer(GetImpl(), false);
  if (!container) return;
  features::Journal::Pause pause;
  for (QORISpecObject_var member : container->ListMembers(QORISpecObject::ClassName()))
    if (member->GetType() == "MaterialFeature" && member->GetName() == "LostMaterial") materials::RemoveFeature(member);
}

// The last one stays, also in the formulas that read the others.
void QORMatPartMigrate::KeepOneParameter() {
  Field sets(GetImpl(), "UserParameters");
  if (!sets.IsDefined()) return;
  QORIParmPublisher_var set = sets.Feature();
  if (!set) return Say("Warning: Unable to get parameter publisher ??");
  QORListValQORISpecObject_var parameters, ofMaterial;
  set->GetDirectChildren(QORICkeParm::ClassName(), parameters);
  for (auto& parameter : parameters)
    if (QORICkeParm_var(parameter)->Kind() == QORICkeParm::PartMaterial) ofMaterial.Append(parameter);
  for (int i = 1; i < ofMaterial.Size(); ++i) {
    QORICkeParm_var extra = ofMaterial[i], kept = ofMaterial[ofMaterial.Size()];
    for (QORICkeRelation_var reader : extra->Relations(QORICkeParm::Readers))
      if (reader) reader->ReplaceInput(extra, kept);
    set->RemoveChild(extra);
  }
}

bool QORMatPartMigrate::MovePositionedMaterial() {
  Field lying(GetImpl(), "PositionedMaterial");
  QORISpecObject_var older = lying.IsValued() ? lying.Feature() : nullptr;
  if (!older) return false;
  if (!(older->GetFeatContainer() == Part()->GetFeatContainer())) {
    Say("PositionedMaterial does NOT need to be migrated (JWR2+ model)");
    return false;
  }
  if (QORIMigrate_var own = older) own->UpdateSpec();
  QORIPositionedMaterial_var from = older;
  QORIMaterialFeature_var material = from ? qor::Take(from->GetMaterial()) : nullptr;
  if (!material) {
    Say("ERROR: No material found on positioned material");
    materials::Disconnect(GetImpl(), older);
    lying.access->Unset(lying.key);
    return false;
  }
  if (!materials::HasIcon(material)) return false;  // it could not be applied again, and would be lost
  if (!materials::MaterialContainer(GetImpl(), false)) Say("ERROR: Material container does not exist!");
  QORIContainer_var container = materials::MaterialContainer(GetImpl());
  QORISpecObject_var made = materials::MakePositioned(container), own(material);
  QORIPositionedMaterial_var to = made;
  if (!to) return false;
  // What lies among the features of the part goes with the older layout: a material there would be lost.
  if (own->GetFeatContainer() == Part()->GetFeatContainer())
    material = own->InstanciateForCopy("", container, QORISpecObject::ClassName());
  to->SetMaterial(material);
  to->SetPosition(from->GetPosition());
  materials::Disconnect(GetImpl(), older);
  lying.access->SetSpecObject(lying.key, made);
  return true;
}

// A positioned material that others point to stays; they forget it.
static void RemoveOlder(const QORISpecObject_var& positioned) {
  QORListValQORISpecAttribute_var pointing = qor::LinksTo(positioned, QORISpecObject::ClassName());
  if (!pointing.Size()) {
    materials::Trace("WARNING WARNING WARNING: Removing feature of type '", positioned->GetType(),
                     "' from Part container\n");
    return materials::RemoveFeature(positioned);
  }
  for (auto& attribute : pointing) {
    QORISpecObject_var owner = attribute->GetOwner();
    materials::Trace("WARNING WARNING WARNING: Removing attribute '", attribute->GetName(), "' from feature (type '",
                     owner->GetType(), "')\n");
    owner->RemoveAttribute(attribute);
    materials::Redraw(owner);
  }
}

void QORMatPartMigrate::CleanUp() {
  for (QORISpecObject_var member : Part()->GetFeatContainer()->ListMembers(QORISpecObject::ClassName())) {
    if (!member) continue;  // it went with another one
    if (member->GetType() == "PositionedMaterial") {
      RemoveOlder(member);
    } else if (member->GetType() == "MaterialFeature") {
      materials::Trace("WARNING WARNING WARNING: Removing feature of type 'MaterialFeature' from Part container\n");
      materials::RemoveFeature(member);
    }
  }
}
