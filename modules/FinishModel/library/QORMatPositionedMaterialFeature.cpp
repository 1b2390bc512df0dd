// A material as it lies on a part. It links to the material of a library, or to a copy in the document of the part.
#include <optional>

#include "FinishModel/shared/MaterialCarrier.h"
#include "NumKit/QORMathTransformation.h"
#include "features/QORIAlias.h"
#include "features/QORILinkableObject.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "knowledge/outside/QORIPositionedMaterial.h"

using materials::Field, materials::Keys;

class QORMatPositionedMaterialFeature : public MaterialCarrier<QORIPositionedMaterial> {
  QOR_CLASS(QORMatPositionedMaterialFeature, QORSpecObjectExt)
  QORUnicodeString GetDisplayName() const override;
  void SetMaterial(QORIMaterialFeature* material) override;
  QORIMaterialFeature* GetMaterial() override;
  void SetPosition(const QORMathTransformation& position) override;

  void ApplyTransformation(const QORMathTransformation& move) override { SetPosition(move * GetPosition()); }

  QORMathTransformation GetPosition() override;
  void GetAllChildren(const char* interfaceName, QORListValQORISpecObject_var& children) override;
  QORISpecObject* Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) override;
  int Update(QORIDomain_var domain) override;
  void remove(int closing) override;

 private:
  Field Link() const { return {GetImpl(), Keys::GetKeyPositionedMaterialMaterialLink}; }

  void RemoveUnusedCopy(const QORISpecObject_var& material);
  QORUnicodeString removedLabel;  // a copy goes before this does, and then somebody still asks for its name
  materials::Lifetime lifetime{"QORMatPositionedMaterialFeature"};
};
QOR_REGISTER(QORMatPositionedMaterialFeature, DataExtension, "Material", "PositionedMaterial")
QOR_ANSWERS(QORMatPositionedMaterialFeature, QORISpecObject)
QOR_ANSWERS(QORMatPositionedMaterialFeature, LifeCycleObject)
QOR_ANSWERS(QORMatPositionedMaterialFeature, QORIPositionedMaterial)
QOR_ANSWERS(QORMatPositionedMaterialFeature, QORIParmPublisher)

// --- The material ---

// People see the material, and never what lays it on the part. Paths name both, so the alias is its own.
QORUnicodeString QORMatPositionedMaterialFeature::GetDisplayName() const {
  QORUnicodeString label = qor::AliasOf(Link().Linked());
  if (label.IsEmpty()) label = removedLabel;
  return label.IsEmpty() ? MaterialCarrier::GetDisplayName() : label;
}

QORIMaterialFeature* QORMatPositionedMaterialFeature::GetMaterial() {
  Field link = Link();
  if (!link.IsValued()) return nullptr;
  QORIMaterialFeature_var material = link.Linked();
  if (!material)
    materials::Trace("(QORMatPositionedMaterialFeature::GetMaterial) ERROR: Broken link\n");
  else
    material->AddRef();
  return material;
}

// The new material is looked at first: when it cannot be taken, or is the one that lies here, the old one stays.
void QORMatPositionedMaterialFeature::SetMaterial(QORIMaterialFeature* given) {
  Field link = Link();
  if (!link.IsDefined()) return;
  QORISpecObject_var previous = link.Linked(), next(given);
  if (next && !materials::HasIcon(next)) {
    materials::Trace(
        "(QORMatPositionedMaterialFeature::SetMaterial) WARNING: Icon image not found. Link must be broken\n");
  } else {
    if (next)
      link.access->SetExternal(link.key, next);
    else
      link.access->Unset(link.key);
    if (previous && !(previous == next)) {
      materials::Disconnect(GetImpl(), previous);
      RemoveUnusedCopy(previous);
    }
    materials::Connect(GetImpl(), next);
  }
  QORISpecObject_var(GetImpl())->Update(nullptr);
  materials::TellModified(GetImpl());
  materials::Redraw(GetFather());
}

// A copy goes with the last that uses it; materials of libraries and of other documents stay.
void QORMatPositionedMaterialFeature::RemoveUnusedCopy(const QORISpecObject_var& material) {
  QORDocument* document = QORDocument::Of(material);
  if (!document || materials::IsInLibrary(material) || document != QORDocument::Of(GetImpl())) return;
  for (auto& user : materials::UsersOf(material))
    if (!(user == GetImpl()) && QORDocument::Of(user) == document) return;
  materials::RemoveFeature(material);
}

void QORMatPositionedMaterialFeature::GetAllChildren(const char* interfaceName,
                                                     QORListValQORISpecObject_var& children) {
  if (QORIParmPublisher_var material = qor::Take(GetMaterial())) material->GetAllChildren(interfaceName, children);
  MaterialCarrier::GetAllChildren(interfaceName, children);
}

// --- The position: three columns, then the translation ---

void QORMatPositionedMaterialFeature::SetPosition(const QORMathTransformation& position) {
  Field matrix(GetImpl(), Keys::GetKeyPositionedMaterialMatrix);
  if (!matrix.IsDefined()) return;
  double numbers[12];
  position.GetCoef(numbers, 12);
  for (int k = 1; k <= std::min(matrix.Size(), 12); ++k) matrix.access->SetDouble(matrix.key, numbers[k - 1], k);
  materials::TellModified(GetImpl());
}

QORMathTransformation QORMatPositionedMaterialFeature::GetPosition() {
  QORMathTransformation position;
  Field matrix(GetImpl(), Keys::GetKeyPositionedMaterialMatrix);
  if (matrix.Size() != 12) return position;
  double numbers[12];
  for (int k = 1; k <= 12; ++k) numbers[k - 1] = matrix.access->GetDouble(matrix.key, k);
  position.SetCoef(numbers, 12);
  return position;
}

// --- As a feature ---

QORISpecObject* QORMatPositionedMaterialFeature::Instanciate(const QORUnicodeString& name,
                                                             const QORIContainer_var& container, int flag) {
  QORISpecObject* made = QORSpecObjectExt::Instanciate(name, container, flag);
  materials::Connect(made, Field(made, Keys::GetKeyPositionedMaterialMaterialLink).Linked());
  materials::ConnectAll({made, Keys::GetKeyPositionedMaterialApplicativeSpecList});
  return made;
}

// Whoever follows the link of this feature is out of date with it.
static void SpreadFrom(const QORISpecObject_var& positioned) {
  positioned->SetUpToDate(0);
  QORISpecAttribute_var link = positioned->GetAttribute("MaterialLink");
  for (auto& attribute : qor::LinksTo(link, QORISpecObject::ClassName())) attribute->GetOwner()->SetUpToDate(0);
}

// It stays out of date, so that whoever uses it next builds it as well. That is no change of the library it is in.
static int UpdateMaterial(const QORISpecObject_var& material, const QORIDomain_var& domain, bool isElsewhere) {
  std::optional<features::Journal::Pause> pause;
  if (isElsewhere) pause.emplace();
  int failed = material->Update(domain);
  material->SetUpToDate(0);
  return failed;
}

int QORMatPositionedMaterialFeature::Update(QORIDomain_var domain) {
  if (QORISpecObject_var material = qor::Take(GetMaterial())) {
    if (!material->IsUpToDate(nullptr)) SpreadFrom(GetImpl());
    if (UpdateMaterial(material, domain, QORDocument::Of(material) != QORDocument::Of(GetImpl()))) {
      SetUpToDate(0);
      return 1;
    }
  }
  return QORSpecObjectExt::Update(domain);
}

void QORMatPositionedMaterialFeature::remove(int closing) {
  materials::DisconnectAll(Specs());
  QORISpecObject_var material = closing ? nullptr : Link().Linked();
  materials::Disconnect(GetImpl(), material);
  removedLabel = qor::AliasOf(material);
  auto removeCopy = [&] {
    if (material) RemoveUnusedCopy(material);
  };
  materials::RemoveTold(GetImpl(), closing, removeCopy, [&] { QORSpecObjectExt::remove(closing); });
}
