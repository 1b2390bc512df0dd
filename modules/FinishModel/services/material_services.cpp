#include "FinishModel/services/material_services.h"

#include <algorithm>
#include <cmath>

#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "FinishModel/support/QORMatSupportExt.h"
#include "features/QORIContainer.h"
#include "features/QORInit.h"
#include "features/documents/QORDocument.h"
#include "knowledge/outside/QORIFeatureFactory.h"
#include "knowledge/outside/QORIPositionedMaterial.h"
#include "scene/images/QORPixelImage.h"

int ApplyMaterial(const QORIMaterialFeature_var& material, const QORIMaterialSupport_var& support,
                  unsigned char asLink) {
  if (!material || !support) {
    materials::Trace("(ApplyMaterial) ERROR: Wrong or missing argument\n");
    return -1;
  }
  if (QORMatSupportExt::IsLocked(support)) return -1;
  QORIContainer_var container = materials::HasIcon(material) ? materials::MaterialContainer(support) : nullptr;
  if (!container) return -1;
  QORListValQORBaseUnknown_var others = materials::MakeWayOn(support);
  QORIMaterialFeature_var applied = material;
  if (!asLink) applied = QORISpecObject_var(material)->InstanciateForCopy("", container, QORISpecObject::ClassName());
  if (!materials::Lay(applied, support, container)) return -1;
  for (auto& other : others) materials::Refresh(other);
  return 0;
}

static QORIContainer_var ContainerFor(QORDocument* document) {
  if (!materials::IsInLibrary(document)) return materials::MaterialContainer(document);
  return qor::Take(QORInit_var(document)->GetRootContainer(QORIContainer::ClassName()));
}

QORIMaterialFeature* CreateMaterial(const QORUnicodeString& name, QORDocument* document) {
  QORIFeatureFactory_var factory = document ? ContainerFor(document) : nullptr;
  if (!factory) return nullptr;
  QORISpecObject_var made = factory->CreateFeature(name, "MaterialFeature");
  materials::LabelByName(made, materials::Keys::GetKeyMaterialLabel);
  QORIMaterialFeature_var material = made;
  if (material) material->AddRef();
  return material;
}

// Lit from the upper left, on white.
void PaintIcon(const QORIMaterialFeature_var& material, unsigned color) {
  constexpr int size = 70;
  constexpr double radius = 32, centre = (size - 1) / 2.0;
  QORPixelImage icon(size, size, QORPixelImage::RGB);
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x) {
      double right = (x - centre) / radius, up = (y - centre) / radius, rest = 1 - right * right - up * up;
      double light = rest < 0 ? 0 : std::max(0.0, (up - right + std::sqrt(rest)) / std::sqrt(3));
      for (int part = 0; part < 3; ++part) {
        double value = color >> (16 - 8 * part) & 0xFF;
        double lit = value * (0.45 + 0.55 * light) + (255 - value) * std::pow(light, 12);
        icon.GetPixel(x, y)[part] = static_cast<unsigned char>(rest < 0 ? 255 : std::lround(lit));
      }
    }
  material->SetIcon(&icon);
}
