// The feature catalog "Material.feat" and the keys of what it declares. Documents store instances of these types, so
// names and kinds are a file format.
#include "knowledge/outside/QORKeySetMaterial.h"

#include "features/QORISpecAttrAccess.h"
#include "features/startups.h"

namespace {
struct MaterialAttribute {
  const char* name;
  TCKind kind, elements = {};
};

struct MaterialType {
  const char* name;
  std::vector<MaterialAttribute> attributes;
};

const MaterialType materialTypes[] = {
    {"LibraryFeature", {{"FamilyList", tk_list, tk_component}}},
    {"FamilyFeature", {{"Label", tk_string}, {"MaterialList", tk_list, tk_component}}},
    {"MaterialFeature",
     {{"Label", tk_string},
      {"Comment", tk_string},
      {"Pixmap", tk_list, tk_integer},
      {"PixmapW", tk_integer},
      {"PixmapH", tk_integer},
      {"PixmapX", tk_double},
      {"PixmapY", tk_double},
      {"ApplicativeNameList", tk_list, tk_string},
      {"ApplicativeSpecList", tk_list, tk_component}}},
    // The applicative lists are called as those of a material, so that the keys of either find them.
    {"PositionedMaterial",
     {{"MaterialLink", tk_external},
      {"Matrix", tk_list, tk_double},
      {"ApplicativeNameList", tk_list, tk_string},
      {"ApplicativeSpecList", tk_list, tk_component}}},
};

// Three columns, then the translation. A position is written over the numbers that the list holds.
const double identityOfMaterial[] = {1, 0, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0};

const qor::CatalogBuilder materials("Material.feat", [](const QORIContainer_var& catalog) {
  for (auto& [name, attributes] : materialTypes) {
    QORISpecObject_var startUp = CreateStartUp(name, name, QORISpecObject::ClassName(), catalog, "", nullptr);
    for (auto& [attribute, kind, elements] : attributes)
      kind == tk_list ? startUp->AddAttribute(attribute, kind, elements, sp_NEUTRAL)
                      : startUp->AddAttribute(attribute, kind, sp_NEUTRAL);
    QORISpecAttrAccess_var access = startUp;
    if (QORISpecAttrKey_var matrix = access->GetKey("Matrix"))
      for (double number : identityOfMaterial) access->SetDouble(matrix, number);
  }
});
}  // namespace

#define QOR_MATERIAL_KEY(ACCESSOR, NAME)                                     \
  QORISpecAttrKey* QORKeySetMaterial::ACCESSOR(QORISpecAttrAccess* access) { \
    static QORISpecAttrKey* key = nullptr;                                   \
    if (!access || !access->GetKey(NAME)) return nullptr;                    \
    if (!key) QORSpecGetCatalogKey(access, "Material", NAME, &key);          \
    return key;                                                              \
  }
QOR_MATERIAL_KEY(GetKeyRootFamilyList, "FamilyList")
QOR_MATERIAL_KEY(GetKeyFamilyLabel, "Label")
QOR_MATERIAL_KEY(GetKeyFamilyMaterialList, "MaterialList")
QOR_MATERIAL_KEY(GetKeyMaterialLabel, "Label")
QOR_MATERIAL_KEY(GetKeyMaterialComment, "Comment")
QOR_MATERIAL_KEY(GetKeyMaterialPixmap, "Pixmap")
QOR_MATERIAL_KEY(GetKeyMaterialPixmapW, "PixmapW")
QOR_MATERIAL_KEY(GetKeyMaterialPixmapH, "PixmapH")
QOR_MATERIAL_KEY(GetKeyMaterialPixmapX, "PixmapX")
QOR_MATERIAL_KEY(GetKeyMaterialPixmapY, "PixmapY")
QOR_MATERIAL_KEY(GetKeyMaterialApplicativeNameList, "ApplicativeNameList")
QOR_MATERIAL_KEY(GetKeyMaterialApplicativeSpecList, "ApplicativeSpecList")
QOR_MATERIAL_KEY(GetKeyPositionedMaterialMatrix, "Matrix")
QOR_MATERIAL_KEY(GetKeyPositionedMaterialMaterialLink, "MaterialLink")
QOR_MATERIAL_KEY(GetKeyPositionedMaterialApplicativeNameList, "ApplicativeNameList")
QOR_MATERIAL_KEY(GetKeyPositionedMaterialApplicativeSpecList, "ApplicativeSpecList")
