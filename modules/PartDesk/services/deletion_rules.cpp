// What of a part may be deleted and copied; the commands for that ask before they act.
#include <memory>

#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/services/QORPrtPartCmdAvailability.h"
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/structure/QORMmSpecRelations.h"
#include "PartVerbs/interfaces/QORICCPable.h"
#include "system/catalogs.h"

// The others of the main body build on its first shape.
static bool CarriesOthers(const QORISpecObject_var& shape) {
  QORIMechanicalTool_var body = QORIShapeFeatureBody_var(shape) ? shape->GetFather() : nullptr;
  if (!body || !(QORMMUIServices(QORISpecObject_var(body)).MainTool() == body)) return false;
  return shape == body->GetFirstShapeFeature() && !(shape == body->GetLastShapeFeature());
}

class QORMechFeatCCPable : public qor::Answers<qor::Object, QORICCPable> {
  QOR_CLASS(QORMechFeatCCPable, QORBaseUnknown)

  HRESULT CanBeDeleted(const QORListValQORBaseUnknown_var&, int& ok, QORUnicodeString& reason) override {
    ok = MayBeDeleted();
    if (const char* text = ok ? nullptr : WhyNot()) reason = QORMsgCatalog::BuildMessage("PartDesk", text);
    return S_OK;
  }

  HRESULT CanBeCopied(const QORListValQORBaseUnknown_var&, int& ok, QORUnicodeString&) override {
    if (QORIMechanicalCCP_var own = GetImpl()) ok = own->CanBeCopied();
    return S_OK;
  }

 protected:
  // Names of faces, edges and vertices go with the features that use them.
  virtual bool MayBeDeleted() const { return !CarriesOthers(GetImpl()) && !QORIMfBRep_var(GetImpl()); }

  virtual const char* WhyNot() const { return nullptr; }  // others build on it
};
QOR_REGISTER(QORMechFeatCCPable, CodeExtension, "RidadudovaZavuzazUI", "MechanicalFeature")
QOR_ANSWERS(QORMechFeatCCPable, QORICCPable)

class QORMechFeatNoCCPable : public QORMechFeatCCPable {
  QOR_CLASS(QORMechFeatNoCCPable, QORMechFeatCCPable)

 protected:
  bool MayBeDeleted() const override {
    QORICmdAvailabilityMng_var manager = QORMMUIServices(GetImpl()).Part();
    auto* guard = dynamic_cast<QORPrtPartCmdAvailability*>(manager.Get());
    return !guard || !guard->IsProtected(GetImpl());
  }

  const char* WhyNot() const override { return "Delete.OfPart"; }
};
QOR_REGISTER(QORMechFeatNoCCPable, CodeExtension, "RidadudovaZavuzazUI", "MechanicalTool", "Plane", "HSXPlane")
QOR_ANSWERS(QORMechFeatNoCCPable, QORICCPable)

// A parameter that belongs to its feature, such as the length of a pad, goes only with it.
class QORLiteralCCPable : public QORMechFeatCCPable {
  QOR_CLASS(QORLiteralCCPable, QORMechFeatCCPable)

 protected:
  const char* WhyNot() const override { return "Delete.OwnParameter"; }

  bool MayBeDeleted() const override {
    QORISpecObject_var parameter = GetImpl(), owner = parameter->GetFather();
    if (!owner) return true;
    for (const QORISpecAttribute_var& attribute : owner->ListAttributes())
      if (attribute->GetType() != tk_list && attribute->TestValue() && attribute->GetSpecObject() == parameter)
        return false;
    return true;
  }
};
QOR_REGISTER(QORLiteralCCPable, CodeExtension, "RidadudovaZavuzazUI", "Literal")
QOR_ANSWERS(QORLiteralCCPable, QORICCPable)

// A sketch is needed as much as the shapes that are made from it.
class QORPRTSketchCCPable : public QORMechFeatCCPable {
  QOR_CLASS(QORPRTSketchCCPable, QORMechFeatCCPable)

 protected:
  bool MayBeDeleted() const override {
    std::unique_ptr<QORListValQORBaseUnknown_var> shapes(
        QORMmSpecRelations(QORISpecObject_var(GetImpl()))
            .GetPointingElements(QORIShapeFeatureBody::ClassId(), MmInputLinks | MmOutputLinks));
    return !shapes || std::ranges::none_of(*shapes, [](const auto& shape) { return CarriesOthers(shape); });
  }
};
QOR_REGISTER(QORPRTSketchCCPable, CodeExtension, "RidadudovaZavuzazUI", "Sketch")
QOR_ANSWERS(QORPRTSketchCCPable, QORICCPable)

// An import can only be made anew from its source, so the clipboard refuses it.
class QORMechImportCmdAvailability : public qor::Answers<qor::Object, QORICmdAvailabilityMng> {
  QOR_CLASS(QORMechImportCmdAvailability, QORBaseUnknown)

  int IsAvailable(const QORString& name, QORBaseUnknown*) override {
    return !(name == "Cut" || name == "Copy") || !QORIMechanicalImport_var(GetImpl());
  }
};
QOR_REGISTER(QORMechImportCmdAvailability, DataExtension, "RidadudovaZavuzazUI", "GeometricalElement3D")
QOR_ANSWERS(QORMechImportCmdAvailability, QORICmdAvailabilityMng)

// An operation on a body is copied only with the body that it shapes.
class QORMechOperationCmdAvailability : public qor::Answers<qor::Object, QORICmdAvailabilityMng> {
  QOR_CLASS(QORMechOperationCmdAvailability, QORBaseUnknown)

  int IsAvailable(const QORString& name, QORBaseUnknown*) override { return !(name == "Cut" || name == "Copy"); }
};
QOR_REGISTER(QORMechOperationCmdAvailability, DataExtension, "RidadudovaZavuzazUI", "BooleanOperation")
QOR_ANSWERS(QORMechOperationCmdAvailability, QORICmdAvailabilityMng)
