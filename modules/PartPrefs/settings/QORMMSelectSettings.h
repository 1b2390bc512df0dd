#pragma once
// The general options of the part modeler: links to selected elements, synchronisation and display of imports,
// deletion.
#include "system/settings.h"

class QORMMSelectSettings : public QORSettingRepository {
 public:
  static QORMMSelectSettings* GetSelectSettings();

  int GetSelectLink() const;
  unsigned int GetDeleteMode() const;  // bit 0x20: without the panel
  int GetDeleteSketchMode() const;
  int GetSynchroUpdateMode() const;
  int GetImportsVisualizationMode() const;
  // Neither saves nor tells anybody.
  void SetSelectLink(int value);
  void SetDeleteMode(unsigned int value);
  void SetDeleteSketchMode(int value);
  void SetSynchroUpdateMode(int value);
  void SetImportsVisualizationMode(int value);

  // The names of the events that an editor dispatches on the settings after it changed one of two modes.
  static const char* SynchroUpdate();
  static const char* ImportsVisualization();

 private:
  QORMMSelectSettings();
};
