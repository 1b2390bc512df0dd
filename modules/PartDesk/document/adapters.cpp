// What part documents answer besides their containers: settings, user interface, activation in place.
#include "PartDesk/interfaces/QORIMmuInit.h"
#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIMmGeneralSettings.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartPrefs/settings/QORMMSelectSettings.h"
#include "commands/frame/QORExtInPlaceSite.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

class QORPartSettings : public qor::Answers<qor::Object, QORIMmGeneralSettings> {
  QOR_CLASS(QORPartSettings, QORBaseUnknown)

  int GetSelectLink() override { return Settings().GetSelectLink(); }

  int GetSynchroUpdateMode() override { return Settings().GetSynchroUpdateMode(); }

  int GetDeleteSketchMode() override { return Settings().GetDeleteSketchMode(); }

  int GetImportsVisualizationMode() override { return Settings().GetImportsVisualizationMode(); }

 private:
  static QORMMSelectSettings& Settings() { return *QORMMSelectSettings::GetSelectSettings(); }
};
QOR_REGISTER(QORPartSettings, DataExtension, "RidadudovaZavuzazUI", "QORPart")
QOR_ANSWERS(QORPartSettings, QORIMmGeneralSettings)

class QORPartMmuInit : public qor::Answers<qor::Object, QORIMmuInit> {
  QOR_CLASS(QORPartMmuInit, QORBaseUnknown)

  int Init() override {
    QORIContainerOfDocument_var document = GetImpl();
    QORIContainer* found = nullptr;
    if (!document || document->GetSpecContainer(found) != S_OK) return 0;
    QORIMmuInit_var part = qor::PartIn(qor::Take(found));
    if (part) part->Init();
    return 0;
  }
};
QOR_REGISTER(QORPartMmuInit, DataExtension, "RidadudovaZavuzazUI", "QORPart")
QOR_ANSWERS(QORPartMmuInit, QORIMmuInit)

class QORPartSite : public QORExtInPlaceSite {
  QOR_CLASS(QORPartSite, QORExtInPlaceSite)
};
QOR_REGISTER(QORPartSite, DataExtension, "RidadudovaZavuzazUI", "QORPart")
QOR_ANSWERS(QORPartSite, QORInPlaceSite)
