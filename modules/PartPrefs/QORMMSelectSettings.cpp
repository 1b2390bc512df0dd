#include "PartPrefs/QORMMSelectSettings.h"

#include "system/events.h"

class QORMMSelectSettingsSynchroUpdateEvt : public QORNotification {
  QOR_CLASS(QORMMSelectSettingsSynchroUpdateEvt, QORNotification)
  static constexpr bool CreatedByName = false;
};

class QORMMSelectSettingsImportsVisualizationEvt : public QORNotification {
  QOR_CLASS(QORMMSelectSettingsImportsVisualizationEvt, QORNotification)
  static constexpr bool CreatedByName = false;
};
QOR_REGISTER(QORMMSelectSettingsSynchroUpdateEvt, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORMMSelectSettingsImportsVisualizationEvt, Implementation, "RidadudovaZavuzazUI")

const char* QORMMSelectSettings::SynchroUpdate() { return QORMMSelectSettingsSynchroUpdateEvt::ClassName(); }

const char* QORMMSelectSettings::ImportsVisualization() {
  return QORMMSelectSettingsImportsVisualizationEvt::ClassName();
}

QORMMSelectSettings::QORMMSelectSettings() : QORSettingRepository("SelectSettings") { SaveRepository(); }

QORMMSelectSettings* QORMMSelectSettings::GetSelectSettings() {
  static auto* settings = new QORMMSelectSettings;
  return settings;
}

template <class T>
static T Read(const QORSettingRepository& settings, const char* key, T value) {
  settings.ReadSetting(key, &value);
  return value;
}

int QORMMSelectSettings::GetSelectLink() const { return Read(*this, "SelectLink", 0); }

unsigned int QORMMSelectSettings::GetDeleteMode() const { return Read(*this, "DeleteMode", 0u); }

int QORMMSelectSettings::GetDeleteSketchMode() const { return Read(*this, "DeleteSketchMode", 0); }

int QORMMSelectSettings::GetSynchroUpdateMode() const { return Read(*this, "SynchroUpdateMode", 1); }

int QORMMSelectSettings::GetImportsVisualizationMode() const { return Read(*this, "ImportsVisualizationMode", 0); }

void QORMMSelectSettings::SetSelectLink(int value) { WriteSetting("SelectLink", &value); }

void QORMMSelectSettings::SetDeleteMode(unsigned int value) { WriteSetting("DeleteMode", &value); }

void QORMMSelectSettings::SetDeleteSketchMode(int value) { WriteSetting("DeleteSketchMode", &value); }

void QORMMSelectSettings::SetSynchroUpdateMode(int value) { WriteSetting("SynchroUpdateMode", &value); }

void QORMMSelectSettings::SetImportsVisualizationMode(int value) { WriteSetting("ImportsVisualizationMode", &value); }
