#include "PartDesk/navigation/QORPartEditorSettings.h"

#include "PartPrefs/settings/QORMMTreeViewSettings.h"
#include "system/settings.h"

const int QORPartEditorSettings::Structure = 1;
const int QORPartEditorSettings::Historical = 2;
const int QORPartEditorSettings::ParentChild = 3;
const int QORPartEditorSettings::Debug = 4;
const int QORPartEditorSettings::Relationnal = 5;

static QORSettingRepository& FrameSettings() { return *QORSettingRepository::GetRepository("FrameGeneral"); }

// 3: in the order of building, 4: the same, with what others use below its users.
static int StructState() {
  int state = 1;
  FrameSettings().ReadSetting("StructState", &state);
  return state;
}

int QORPartEditorSettings::ReadMode() {
  int state = StructState();
  return state == 3 || state == 4 ? Historical : 0;
}

int QORPartEditorSettings::ReadPEMode() {
  switch (StructState()) {
    case 3:
      return Historical;
    case 4:
      return Relationnal;
    default:
      return 0;
  }
}

int QORPartEditorSettings::Read(int setting) {
  QORMMTreeViewSettings* tree = QORMMTreeViewSettings::GetTreeViewSettings();
  switch (setting) {
    case 1: {
      QORString orientation = "V";
      FrameSettings().ReadSetting("Orientation", &orientation);
      return orientation == "V";
    }
    case 2:
      return !tree->GetCollapseSketch();
    case 3:
      return tree->GetVisuConstraint();
    case 4:
      return tree->GetVisuTool();
    case 5:
      return tree->GetVisuRef();
    default:
      return 0;
  }
}
