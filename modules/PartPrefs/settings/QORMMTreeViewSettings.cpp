#include "PartPrefs/settings/QORMMTreeViewSettings.h"

#include "PartPrefs/settings/reading.h"

QOR_SETTINGS_EVENT(QORMMTreeViewSettingsVisuRefEvt)
QOR_SETTINGS_EVENT(QORMMTreeViewSettingsVisuToolEvt)
QOR_SETTINGS_EVENT(QORMMTreeViewSettingsVisuConstraintEvt)
QOR_SETTINGS_EVENT(QORMMTreeViewSettingsVisuParameterEvt)
QOR_SETTINGS_EVENT(QORMMTreeViewSettingsVisuRelationEvt)
QOR_SETTINGS_EVENT(QORMMTreeViewSettingsVisuLocalToolEvt)
QOR_SETTINGS_EVENT(QORMMTreeViewSettingsVisuExternalEvt)
QOR_SETTINGS_EVENT(QORMMTreeViewSettingsCollapseSketchEvt)

const char* QORMMTreeViewSettings::VisuRef() { return QORMMTreeViewSettingsVisuRefEvt::ClassName(); }

const char* QORMMTreeViewSettings::VisuTool() { return QORMMTreeViewSettingsVisuToolEvt::ClassName(); }

const char* QORMMTreeViewSettings::VisuConstraint() { return QORMMTreeViewSettingsVisuConstraintEvt::ClassName(); }

const char* QORMMTreeViewSettings::VisuParameter() { return QORMMTreeViewSettingsVisuParameterEvt::ClassName(); }

const char* QORMMTreeViewSettings::VisuRelation() { return QORMMTreeViewSettingsVisuRelationEvt::ClassName(); }

const char* QORMMTreeViewSettings::VisuLocalTool() { return QORMMTreeViewSettingsVisuLocalToolEvt::ClassName(); }

const char* QORMMTreeViewSettings::VisuExternal() { return QORMMTreeViewSettingsVisuExternalEvt::ClassName(); }

const char* QORMMTreeViewSettings::CollapseSketch() { return QORMMTreeViewSettingsCollapseSketchEvt::ClassName(); }

QORMMTreeViewSettings::QORMMTreeViewSettings() : QORSettingRepository("part") { SaveRepository(); }

QORMMTreeViewSettings* QORMMTreeViewSettings::GetTreeViewSettings() {
  static auto* settings = new QORMMTreeViewSettings;
  return settings;
}

int QORMMTreeViewSettings::GetVisuRef() const { return ReadOr(*this, "VisuRefElem", 1); }

int QORMMTreeViewSettings::GetVisuTool() const { return ReadOr(*this, "VisuTool", 1); }

int QORMMTreeViewSettings::GetVisuConstraint() const { return ReadOr(*this, "VisuConstraint", 0); }

int QORMMTreeViewSettings::GetVisuParameter() const { return ReadOr(*this, "VisuParameter", 0); }

int QORMMTreeViewSettings::GetVisuRelation() const { return ReadOr(*this, "VisuRelation", 0); }

int QORMMTreeViewSettings::GetCollapseSketch() const { return ReadOr(*this, "CollapseSketch", 0); }

int QORMMTreeViewSettings::GetVisuLocalTool() const { return ReadOr(*this, "VisuLocalTool", 0); }

int QORMMTreeViewSettings::GetVisuExternal() const { return ReadOr(*this, "VisuExternal", 1); }

void QORMMTreeViewSettings::SetVisuRef(int value) { WriteSetting("VisuRefElem", &value); }

void QORMMTreeViewSettings::SetVisuTool(int value) { WriteSetting("VisuTool", &value); }

void QORMMTreeViewSettings::SetVisuConstraint(int value) { WriteSetting("VisuConstraint", &value); }

void QORMMTreeViewSettings::SetVisuParameter(int value) { WriteSetting("VisuParameter", &value); }

void QORMMTreeViewSettings::SetVisuRelation(int value) { WriteSetting("VisuRelation", &value); }

void QORMMTreeViewSettings::SetCollapseSketch(int value) { WriteSetting("CollapseSketch", &value); }

void QORMMTreeViewSettings::SetVisuLocalTool(int value) { WriteSetting("VisuLocalTool", &value); }

void QORMMTreeViewSettings::SetVisuExternal(int value) { WriteSetting("VisuExternal", &value); }
