#include "PartDesk/properties/face_colors.h"

#include <algorithm>
#include <functional>
#include <vector>

#include "PartDesk/interfaces/QORI3DVisuAttribute.h"
#include "PartDesk/interfaces/QORIColorFace.h"
#include "PartDesk/interfaces/QORIFaceForceColor.h"
#include "PartDesk/interfaces/QORIMMUIRestore.h"
#include "PartDesk/interfaces/QORIVisuRepresentative.h"
#include "PartDesk/properties/QORMechMeshProperty.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIResultAccess.h"
#include "PartDesk/services/QORMMUITimer.h"
#include "PartFacets/interfaces/QORIFaceColorFactory.h"
#include "PartKernel/features/auto_release_handles.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/selection/merged_faces.h"
#include "features/QORIDescendants.h"
#include "features/QORIModelEvents.h"
#include "features/QORIProperty.h"
#include "features/notices/graphic_properties.h"
#include "features/notices/notices.h"
#include "geometry/QORCell.h"
#include "scene/QORI3DGeoVisu.h"
#include "system/catalogs.h"
#include "system/errors.h"

using Feature = QORISpecObject_var;

static constexpr char Mark[] = "FeatureForColor";

bool IsFeatureForColor(const Feature& feature) {
  QORIProperty_var properties = feature;
  return properties && properties->is_property_defined(Mark);
}

// --- The feature that keeps the colour of a face ---

// The feature below which it lies.
static Feature FindOwner(const QORIBRepAccess_var& face) {
  Feature feature = face ? face->GetInitialFeature() : nullptr;
  if (QORISlaveGeometry_var slave = feature; slave && slave->IsSlave()) return slave->IsSlaveTo();
  Feature father = QORIShapeFeatureBody_var(feature) ? feature->GetFather() : nullptr;
  return QORIShapeFeatureBody_var(father) ? father : feature;
}

// Where several fit, that is the last, as it is drawn over the others.
static Feature FindColorFeature(const Feature& owner, const std::function<bool(const QORIMfBRep_var&)>& fits) {
  Feature found;
  Flush(qor::Guard([&] {
    for (const Feature& one : qor::DescendantsOf(owner, QORIMfRsur::ClassName()))
      if (IsFeatureForColor(one) && fits(one)) found = one;
  }));
  return found;
}

static Feature FindColorFeature(const Feature& owner, const QORBaseUnknown_var& face) {
  return FindColorFeature(owner, [&](const QORIMfBRep_var& one) { return one->IsSameBRep(face); });
}

static std::vector<QORCell_var> ListColored(const QORIMfBRep_var& feature, const QORISpecObject_var& shape) {
  std::vector<QORCell_var> cells;
  Flush(qor::Guard([&] {
    if (QORIGeometricalElement_var result = QORMMUIResultAccess::GetResult(shape))
      for (QORCell* cell : feature->ListCells(result)) cells.push_back(qor::Take(cell));
  }));
  return cells;
}

// A face that a later shape divides was painted as a whole: its pieces have names of their own.
static Feature FindSeenColor(const Feature& owner, const QORIBRepAccess_var& face) {
  if (!face) return nullptr;
  const QORCell_var seen = face->GetSelectingCell();
  return FindColorFeature(owner, [&](const QORIMfBRep_var& one) {
    return one->IsSameBRep(face) || std::ranges::count(ListColored(one, face->GetSelectingFeature()), seen);
  });
}

static Feature MakeColorFeature(const Feature& owner, const QORBaseUnknown_var& face, unsigned long mode) {
  Feature made;
  Flush(qor::Guard([&] {
    QORIDescendants_var below = owner;
    QORIFeaturize_var selection = face;
    if (!below || !selection) return;
    Feature feature = selection->FeaturizeR(mode);
    if (!feature) return;
    below->AppendChild(feature);
    QORIProperty_var(feature)->define_property(Mark, CORBAAny());
    made = feature;
  }));
  return made;
}

// --- Faces as they are selected ---

extern "C" {
int BrpObjectMeshGraphicPrecond(QORBaseUnknown* object, const GUID* asked) {
  return *asked == QORIMeshGraphicProperties::ClassId() && QORIRSur_var(object);
}

int BrpObjectFaceForceColorPrecond(QORBaseUnknown* object, const GUID* asked) {
  return *asked == QORIFaceForceColor::ClassId() && QORIRSur_var(object);
}

// Elements of geometrical sets have properties of their own.
int QORBrpObjPropertyPrecond(QORBaseUnknown* object, const GUID* asked) {
  if (*asked != QORIProperty::ClassId()) return 0;
  QORIBRepAccess_var selection(object);
  if (!selection) return 1;
  auto isShape = [](const QORIMf3DBehavior_var& behavior) { return behavior && behavior->IsAShape() >= 0; };
  return !isShape(selection->GetInitialFeature()) && !isShape(selection->GetSelectingFeature());
}
}

class QORBrpObjMeshProperty : public qor::Answers<QORExtIMeshGraphicProperties, QORIFaceForceColor> {
  QOR_CLASS(QORBrpObjMeshProperty, QORExtIMeshGraphicProperties)

  void SetColor(int red, int green, int blue) override {
    if (QORIMeshGraphicProperties_var look = NeedColorFeature()) look->SetColor(red, green, blue);
  }

  int GetColor(int& red, int& green, int& blue) override;

  void SetOpacity(int opacity) override {
    if (QORIMeshGraphicProperties_var look = NeedColorFeature()) look->SetOpacity(opacity);
  }

  int GetOpacity() override {
    QORIMeshGraphicProperties_var look = FindSeen();
    return look ? look->GetOpacity() : 0;
  }

  void ForceColor(int red, int green, int blue) override;
  int RestoreColor() override;

 private:
  struct Color {
    int red = -1, green = -1, blue = -1;

    bool IsKnown() const { return red != -1 || green != -1 || blue != -1; }

    void Read(const QORIMeshGraphicProperties_var& look) {
      if (look) look->GetColor(red, green, blue);
    }
  };

  QORIBRepAccess_var GetFace() const { return WholeFace(GetImpl()); }

  const Feature& GetColorFeature();  // empty when the face has none of its own
  const Feature& NeedColorFeature();

  Feature FindSeen() const { return FindSeenColor(FindOwner(GetFace()), GetFace()); }

  void Refresh();

  QORISpecObject_ARH colorFeature;
  Color remembered;               // while another colour is forced on the face
  bool deletesOnRestore = false;  // the face had no colour of its own
};
QOR_REGISTER(QORBrpObjMeshProperty, DataExtension, "RidadudovaZavuzazUI", "QORBrpObject")
QOR_ANSWERS_IF(QORBrpObjMeshProperty, QORIMeshGraphicProperties, BrpObjectMeshGraphicPrecond)
QOR_ANSWERS_IF(QORBrpObjMeshProperty, QORIFaceForceColor, BrpObjectFaceForceColorPrecond)

// It is looked for each time: an undo may have taken it away, or brought another one back.
const Feature& QORBrpObjMeshProperty::GetColorFeature() {
  colorFeature = FindColorFeature(FindOwner(GetFace()), GetFace());
  return colorFeature;
}

// A piece of a painted face begins with the look of the whole, and is drawn over it.
const Feature& QORBrpObjMeshProperty::NeedColorFeature() {
  const Feature seen = FindSeen(), own = GetColorFeature();
  if (own && own == seen) return colorFeature;
  const Feature made = MakeColorFeature(FindOwner(GetFace()), GetFace(), MfNoFeatureSupport);
  if (seen && made) qor::WriteLook(made, qor::MeshValues, qor::ReadLook(seen, qor::MeshValues));
  colorFeature = made;
  return colorFeature;
}

int QORBrpObjMeshProperty::GetColor(int& red, int& green, int& blue) {
  QORIMeshGraphicProperties_var look = FindSeen();
  if (!look) return 0;
  int result = look->GetColor(red, green, blue);
  propertyTrace("Color for face: ", red, " ", green, " ", blue);
  return result;
}

void QORBrpObjMeshProperty::Refresh() {
  Feature color = colorFeature, father = color ? color->GetFather() : nullptr;
  Feature shape;
  QORBaseUnknown_var body;
  if (QORIVisuRepresentative_var representative = father) representative->GetRepresentative(shape, body);
  QORIColorFace_var face = color;
  QORI3DVisuAttribute_var display = father;
  if (shape && body && face)
    face->Color(shape, body);
  else if (display)
    display->SetGraphicAttribut();
}

// A second colour may be forced before the first one is taken back.
void QORBrpObjMeshProperty::ForceColor(int red, int green, int blue) {
  if (!remembered.IsKnown()) {
    deletesOnRestore = !GetColorFeature();
    Feature seen = FindSeen();
    remembered.Read(seen ? seen : FindOwner(GetFace()));
  }
  SetColor(red, green, blue);
  Refresh();
}

int QORBrpObjMeshProperty::RestoreColor() {
  if (!colorFeature && GetColorFeature()) {
    deletesOnRestore = true;
    remembered.Read(Feature(colorFeature)->GetFather());
  }
  if (Feature color = colorFeature; color && remembered.IsKnown()) {
    SetColor(remembered.red, remembered.green, remembered.blue);
    Refresh();
    Feature father = color->GetFather();
    if (deletesOnRestore && father) {
      colorFeature = nullptr;
      father->Remove(color);
    }
  }
  deletesOnRestore = false;
  remembered = {};
  return S_OK;
}

class QORBrpObjProperty : public QORProperties {
  QOR_CLASS(QORBrpObjProperty, QORProperties)

  QORBrpObjProperty() { define_property("Identifier", QORMsgCatalog::BuildMessage("QORMMUIwords", "Surface")); }
};
QOR_REGISTER(QORBrpObjProperty, DataExtension, "RidadudovaZavuzazUI", "QORBrpObject")
QOR_ANSWERS_IF(QORBrpObjProperty, QORIProperty, QORBrpObjPropertyPrecond)

// --- Features that stand for faces ---

extern "C" int IsABRepFeatureForColor(QORBaseUnknown* object, const GUID* asked) {
  return *asked == QORIColorFace::ClassId() && QORIMfBRep_var(object) && IsFeatureForColor(object);
}

// A face that only got another opacity keeps the colour of its shape.
class QORFeatFaceMeshProperty : public qor::Answers<QORMechMeshProperty, QORIColorFace> {
  QOR_CLASS(QORFeatFaceMeshProperty, QORExtIMeshGraphicProperties)
  void Color(const Feature& feature, const QORBaseUnknown_var& body) override;

 protected:
  int GetFatherColor(int& red, int& green, int& blue) override {
    QORIMeshGraphicProperties_var father = GetFather();
    return father ? father->GetColor(red, green, blue) : QORExtIMeshGraphicProperties::GetColor(red, green, blue);
  }

  int GetFatherOpacity() override {
    QORIMeshGraphicProperties_var father = GetFather();
    return father ? father->GetOpacity() : QORExtIMeshGraphicProperties::GetOpacity();
  }

 private:
  Feature GetFather() const { return Feature(GetImpl())->GetFather(); }
};
QOR_REGISTER(QORFeatFaceMeshProperty, DataExtension, "RidadudovaZavuzazUI", "FeatureRSUR", "FeatureFSUR")
QOR_ANSWERS(QORFeatFaceMeshProperty, QORIMeshGraphicProperties)
QOR_ANSWERS_IF(QORFeatFaceMeshProperty, QORIColorFace, IsABRepFeatureForColor)

void QORFeatFaceMeshProperty::Color(const Feature& feature, const QORBaseUnknown_var& body) {
  QORMMUITimer timer("QORFeatFaceMeshProperty::Color ", Feature(GetImpl())->GetName());
  QORIVisu* display = qor::FindDisplay(body, QORI3DGeoVisu::ClassId());
  for (const QORCell_var& cell : ListColored(GetImpl(), feature)) {
    QORModifyAttribut change(feature, GetImpl(), QORIMeshGraphicProperties::ClassId(), 0, QORPathElement(cell));
    if (display) display->ModifyRep(change);
  }
}

// After an undo that only changed the colour, nothing but this feature was touched, which nobody draws.
class QORFeatFaceRestore : public qor::Answers<qor::Object, QORIMMUIRestore> {
  QOR_CLASS(QORFeatFaceRestore, QORBaseUnknown)

  int Restore() override {
    Feature father = IsFeatureForColor(GetImpl()) ? Feature(GetImpl())->GetFather() : nullptr;
    QORIModelEvents_var events = father;
    if (!events) return 0;
    QORModifyAttribut change(father->GetImpl(), father->GetImpl(), QORIMeshGraphicProperties::ClassId());
    events->Dispatch(change);
    return 0;
  }
};
QOR_REGISTER(QORFeatFaceRestore, DataExtension, "RidadudovaZavuzazUI", "FeatureRSUR", "FeatureFSUR")
QOR_ANSWERS(QORFeatFaceRestore, QORIMMUIRestore)

// Scripts colour a face by the feature that they hold for it.
class QORFeatFaceColorFactory : public qor::Answers<qor::Object, QORIFaceColorFactory> {
  QOR_CLASS(QORFeatFaceColorFactory, QORBaseUnknown)

  HRESULT SetColor(int red, int green, int blue) override {
    QORIMfBRep_var face = GetImpl();
    Feature owner = face ? face->GetMasterSupport() : nullptr, color = FindColorFeature(owner, GetImpl());
    if (!color) color = MakeColorFeature(owner, GetImpl(), MfDuplicateFeature);
    QORIMeshGraphicProperties_var look = color;
    if (!look) return E_FAIL;
    look->SetColor(red, green, blue);
    return S_OK;
  }
};
QOR_REGISTER(QORFeatFaceColorFactory, DataExtension, "RidadudovaZavuzazUI", "FeatureRSUR")
QOR_ANSWERS(QORFeatFaceColorFactory, QORIFaceColorFactory)
