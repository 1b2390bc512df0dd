// The icons of the objects of a part, by their names.
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "PartVerbs/interfaces/QORIIcon.h"
#include "features/QORISpecObject.h"
#include "system/catalogs.h"

namespace {
class Icon : public qor::Answers<qor::Object, QORIIcon> {
 public:
  HRESULT SetIconName(const QORUnicodeString&) override { return E_FAIL; }
};

HRESULT NameByType(const QORBaseUnknown_var& object, QORUnicodeString& iconName) {
  iconName = QORUnicodeString("I_") + QORISpecObject_var(object)->GetType();
  return S_OK;
}
}  // namespace

// Types whose icon is always the same.
#define QOR_ICON(C, KIND, NAME, SETTING, ...)                                 \
  class C : public Icon {                                                     \
    QOR_CLASS(C, QORBaseUnknown)                                              \
    HRESULT GetIconName(QORUnicodeString& iconName) override {                \
      iconName = NAME;                                                        \
      return S_OK;                                                            \
    }                                                                         \
    HRESULT SetIconName(const QORUnicodeString&) override { return SETTING; } \
  };                                                                          \
  QOR_REGISTER(C, KIND, "RidadudovaZavuzazUI", __VA_ARGS__)                   \
  QOR_ANSWERS(C, QORIIcon)

QOR_ICON(QORSketchIcon, DataExtension, "I_Sketcher", S_OK, "PRTSketch", "Sketch")
QOR_ICON(QORPointIcon, DataExtension, "I_Point", S_OK, "3DPoint", "HSXPoint")
QOR_ICON(QORLineIcon, DataExtension, "I_Line", S_OK, "3DLine", "HSXLine")
QOR_ICON(PartIcon, CodeExtension, "I_Part", E_FAIL, "MechanicalPart")
QOR_ICON(HSXToolIcon, CodeExtension, "I_ReferenceElement", E_FAIL, "HSXTool")
QOR_ICON(OpenFeatureIcon, CodeExtension, "I_CorrectionDisponible", E_FAIL, "OpenFeature")
QOR_ICON(QORMechanicalToolIcon, CodeExtension, "I_Body", E_FAIL, "MechanicalTool")
QOR_ICON(QORSubGeoIcon, CodeExtension, "I_Extract", E_FAIL, "GeometricalSubElement")
QOR_ICON(RelationIcon, DataExtension, "I_Formula", E_FAIL, "Relation")
QOR_ICON(LiteralIcon, DataExtension, "I_Parameter", E_FAIL, "Literal")
#undef QOR_ICON

class QORMMIcon : public Icon {
  QOR_CLASS(QORMMIcon, QORBaseUnknown)

  HRESULT GetIconName(QORUnicodeString& iconName) override { return NameByType(GetImpl(), iconName); }
};
QOR_REGISTER(QORMMIcon, CodeExtension, "RidadudovaZavuzazUI", "MechanicalFeature")
QOR_ANSWERS(QORMMIcon, QORIIcon)

class GeomElem3DIcon : public Icon {
  QOR_CLASS(GeomElem3DIcon, QORBaseUnknown)

  HRESULT GetIconName(QORUnicodeString& iconName) override {
    if (QORMmuLevelManager::JWR4()) return NameByType(GetImpl(), iconName);
    if (QORIMechanicalImport_var import = GetImpl()) {
      iconName = import->IsResultSynchronized() == 1 ? "I_New" : "I_Open";
      return S_OK;
    }
    if (QORISpecObject_var(GetImpl())->GetType() != "GeometricalElement3D") return NameByType(GetImpl(), iconName);
    iconName = "I_Envelope";
    return S_OK;
  }
};
QOR_REGISTER(GeomElem3DIcon, CodeExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_ANSWERS(GeomElem3DIcon, QORIIcon)

// The texts of a type of constraints name its icon too.
class ConstraintIcon : public Icon {
  QOR_CLASS(ConstraintIcon, QORBaseUnknown)

  HRESULT GetIconName(QORUnicodeString& iconName) override {
    QORICst_var constraint = GetImpl();
    QORIUsrCstType_var type = constraint ? constraint->GetCstObjectType() : QORBaseUnknown_var();
    iconName = type ? QORMsgCatalog::BuildMessage(type->GetResourceName(), "IconName") : QORUnicodeString();
    return S_OK;
  }
};
QOR_REGISTER(ConstraintIcon, DataExtension, "RidadudovaZavuzazUI", "ConstraintPRT")
QOR_ANSWERS(ConstraintIcon, QORIIcon)
