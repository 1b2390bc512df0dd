// The places of a part in which its sketches are edited, and the options for that.
#include "PartDesk/navigation/QORMechPartSite.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "commands/workshops/QORIUIActivate.h"
#include "knowledge/outside/QORISketcherSettings.h"
#include "knowledge/outside/QORSketcherSettings.h"
#include "products/services.h"
#include "scene/viewers/QORViewer.h"
#include "system/at_load.h"

QOR_REGISTER(QORMechPartSite, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPartSite, QORInPlaceSite)

int QORMechPartSite::OnUIDeactivate() {
  if (QORMMUIServices::Editor())
    editedSketch = qor::Take(QORMMUIServices::UIActivePath().SearchObject(QORIUIActivate::ClassName()));
  return QORExtInPlaceSite::OnUIDeactivate();
}

// Whoever works in a part works in its current body.
static QORPathElement FindCurrentTool(const QORPathElement& active) {
  QORIPrtPart_var part = active.GetLeafElement();
  QORIBasicTool_var tool = part ? part->GetCurrentTool() : nullptr;
  return tool ? *qor::Take(QORMMUIServices(tool).MakePathElement(nullptr)).operator->() : active;
}

QOR_AT_LOAD { QORViewer::SetWorkFinder(FindCurrentTool); };

class QORMechPart3DSite : public QORExtInPlace3DSite {
  QOR_CLASS(QORMechPart3DSite, QORExtInPlace3DSite)

  // Inside a product, the part stands where the components around it are.
  HRESULT GetTransformation(QORMathTransformation& position) override {
    position = ComputeTransfo(QORMMUIServices::UIActivePath());
    return S_OK;
  }
};
QOR_REGISTER(QORMechPart3DSite, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPart3DSite, QORInPlace3DSite)

class QORMechPartSketcherSettings : public qor::Answers<qor::Object, QORISketcherSettings> {
  QOR_CLASS(QORMechPartSketcherSettings, QORBaseUnknown)

  int GetSettings(QORSketcherSettings*& settings) override {
    settings = QORSketcherSettingsForPart::GetSketcherSettings();
    return 0;
  }
};
QOR_REGISTER(QORMechPartSketcherSettings, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPartSketcherSettings, QORISketcherSettings)
