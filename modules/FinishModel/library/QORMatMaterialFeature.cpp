// A material, in a library or as a copy on a part.
#include <algorithm>
#include <memory>

#include "FinishModel/shared/MaterialCarrier.h"
#include "commands/frame/QORIRootProperties.h"
#include "features/QORIAlias.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "scene/images/QORPixelImage.h"

using materials::Field, materials::Keys;

class QORMatMaterialFeature : public qor::Answers<MaterialCarrier<QORIMaterialFeature>, QORIAlias, QORIRootProperties> {
  QOR_CLASS(QORMatMaterialFeature, QORSpecObjectExt)

  QORUnicodeString GetLabel() override { return Of(Keys::GetKeyMaterialLabel).Text(); }

  void SetLabel(const QORUnicodeString& label) override {
    SetDisplayName(label);
    materials::WriteLabel(GetImpl(), Keys::GetKeyMaterialLabel, label);
  }

  QORUnicodeString GetComment() override { return Of(Keys::GetKeyMaterialComment).Text(); }

  void SetComment(const QORUnicodeString& text) override {
    Field comment = Of(Keys::GetKeyMaterialComment);
    if (!comment.IsDefined() || (comment.IsValued() && comment.Text() == text)) return;
    comment.access->SetString(comment.key, text);
    materials::TellModified(GetImpl());
  }

  QORIFamilyFeature* GetFamily() override {
    QORIFamilyFeature_var family = GetFather();
    if (family) family->AddRef();
    return family;
  }

  QORPixelImage* GetIcon() override;
  void SetIcon(QORPixelImage* image) override;

  void SetIconPosition(float x, float y) override {
    Field toX = Of(Keys::GetKeyMaterialPixmapX), toY = Of(Keys::GetKeyMaterialPixmapY);
    if (!toX.IsDefined() || !toY.IsDefined()) return;
    toX.access->SetDouble(toX.key, x);
    toY.access->SetDouble(toY.key, y);
    materials::TellModified(GetImpl());
  }

  void SetAlias(const QORUnicodeString& name) override;

  QORUnicodeString GetAlias() override { return GetLabel(); }

  QORListValQORUnicodeString* GetListOfEditors() override {
    return new QORListValQORUnicodeString{"QORMaterialDensityEditor"};
  }

  QORBaseUnknown* GetAssociatedObject() override { return nullptr; }

  QORISpecObject* Instanciate(const QORUnicodeString& name, const QORIContainer_var& container, int flag) override {
    QORISpecObject* made = QORSpecObjectExt::Instanciate(name, container, flag);
    materials::DefineIdentifier(made, {made, Keys::GetKeyMaterialLabel});
    materials::ConnectAll({made, Keys::GetKeyMaterialApplicativeSpecList});
    return made;
  }

  void SetName(const QORUnicodeString& name) override {
    materials::Trace("(QORMatMaterialFeature::SetName) '", name, "'\n");
    QORSpecObjectExt::SetName(name);
  }

  void Dump(int) override {
    materials::Trace("(QORMatMaterialFeature::Dump) Material='", GetName(), "' Type='", GetType(), "'\n");
  }

  void remove(int closing) override {
    materials::DisconnectAll(Specs());
    materials::RemoveTold(GetImpl(), closing, [&] { QORSpecObjectExt::remove(closing); });
  }

 private:
  Field Of(Field::Accessor accessor) const { return {GetImpl(), accessor}; }

  materials::Lifetime lifetime{"QORMatMaterialFeature"};
};
QOR_REGISTER(QORMatMaterialFeature, DataExtension, "Material", "MaterialFeature")
QOR_ANSWERS(QORMatMaterialFeature, QORISpecObject)
QOR_ANSWERS(QORMatMaterialFeature, LifeCycleObject)
QOR_ANSWERS(QORMatMaterialFeature, QORIMaterialFeature)
QOR_ANSWERS(QORMatMaterialFeature, QORIAlias)
QOR_ANSWERS(QORMatMaterialFeature, QORIRootProperties)
QOR_ANSWERS(QORMatMaterialFeature, QORIParmPublisher)

// --- Icon: the width, the height, and one number for each byte ---

QORPixelImage* QORMatMaterialFeature::GetIcon() {
  Field pixels = Of(Keys::GetKeyMaterialPixmap), w = Of(Keys::GetKeyMaterialPixmapW),
        h = Of(Keys::GetKeyMaterialPixmapH);
  if (!pixels.Size() || !w.IsValued() || !h.IsValued()) return nullptr;
  long width = w.access->GetInteger(w.key), height = h.access->GetInteger(h.key), size = pixels.Size();
  // A damaged file may say anything.
  if (width <= 0 || height <= 0 || width > size || height > size || width * height * 3 > size) return nullptr;
  auto* icon = new QORPixelImage(int(width), int(height), QORPixelImage::RGB);
  for (int k = 0; k < width * height * 3; ++k)
    icon->GetPixels()[k] = static_cast<unsigned char>(pixels.access->GetInteger(pixels.key, k + 1));
  return icon;
}

void QORMatMaterialFeature::SetIcon(QORPixelImage* image) {
  if (!image) return;
  std::unique_ptr<QORPixelImage> converted;
  if (image->GetFormat() != QORPixelImage::RGB) {
    materials::Trace("(QORMatMaterialFeature::SetIcon) ERROR: Icon format must be RGB\n");
    converted.reset(image->Duplicate());
    converted->ChangeFormat(QORPixelImage::RGB);
    image = converted.get();
  }
  Field pixels = Of(Keys::GetKeyMaterialPixmap), w = Of(Keys::GetKeyMaterialPixmapW),
        h = Of(Keys::GetKeyMaterialPixmapH);
  if (!pixels.IsDefined() || !w.IsDefined() || !h.IsDefined()) return;
  w.access->SetInteger(w.key, image->GetWidth());
  h.access->SetInteger(h.key, image->GetHeight());
  int count = image->GetWidth() * image->GetHeight() * 3;
  for (int size = pixels.Size(); size > count; --size) pixels.access->RemovePosition(pixels.key, size);
  for (int k = 0; k < count; ++k) pixels.access->SetInteger(pixels.key, image->GetPixels()[k], k + 1);
  materials::TellModified(GetImpl());
}

// --- Name ---

// Parts of an older layout hold their parameter "Material" themselves; it shows the name.
void QORMatMaterialFeature::SetAlias(const QORUnicodeString& name) {
  SetLabel(name);
  for (auto& support : materials::SupportsOf(GetImpl()))
    if (QORICkeParm_var parameter = Field(support, "Material").Feature()) {
      parameter->PutText(name);
      materials::Redraw(GetImpl());
    }
}
