#include "PartPrefs/settings/QORMMSelectSettings.h"

#include "PartPrefs/settings/reading.h"

QOR_SETTINGS_EVENT(QORMMSelectSettingsSynchroUpdateEvt)
QOR_SETTINGS_EVENT(QORMMSelectSettingsImportsVisualizationEvt)

const char* QORMMSelectSettings::SynchroUpdate() { return QORMMSelectSettingsSynchroUpdateEvt::ClassName(); }

const char* QORMMSelectSettings::ImportsVisualization() {
  return QORMMSelectSettingsImportsVisualizationEvt::ClassName();
}

QORMMSelectSettings::QORMMSelectSettings() : QORSettingRepository("SelectSettings") { SaveRepository(); }

QORMMSelectSettings* QORMMSelectSettings::GetSelectSettings() {
  static auto* settings = new QORMMSelectSettings;
  return settings;
}

int QORMMSelectSettings::GetSelectLink() const { return ReadOr(*this, "SelectLink", 0); }

unsigned int QORMMSelectSettings::GetDeleteMode() const { return ReadOr(*this, "DeleteMode", 0u); }

int QORMMSelectSettings::GetDeleteSketchMode() const { return ReadOr(*this, "DeleteSketchMode", 0); }

int QORMMSelectSettings::GetSynchroUpdateMode() const { return ReadOr(*this, "SynchroUpdateMode", 1); }

int QORMMSelectSettings::GetImportsVisualizationMode() const { return ReadOr(*this, "ImportsVisualizationMode", 0); }

void QORMMSelectSettings::SetSelectLink(int value) { WriteSetting("SelectLink", &value); }

void QORMMSelectSettings::SetDeleteMode(unsigned int value) { WriteSetting("DeleteMode", &value); }

void QORMMSelectSettings::SetDeleteSketchMode(int value) { WriteSetting("DeleteSketchMode", &value); }

void QORMMSelectSettings::SetSynchroUpdateMode(int value) { WriteSetting("SynchroUpdateMode", &value); }

void QORMMSelectSettings::SetImportsVisualizationMode(int value) { WriteSetting("ImportsVisualizationMode", &value); }
