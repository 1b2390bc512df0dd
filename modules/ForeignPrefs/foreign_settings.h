#pragma once
// The settings for files of other systems: units of meshes, how finely converters work and where they put their output.
#include "ForeignPrefs/mesh_formats.h"
#include "system/settings.h"
#include "system/text.h"

namespace foreign {
enum class Kind { Number, Switch, Text };

struct Setting {
  const char* key;
  Kind kind;
  double number = 0;           // when nothing is set: of a number or a switch
  const char* text = nullptr;  // of a text; null: the folder for temporary files
  bool isOrientation = false;  // only offered with "VMKNAVORIENTATIONSETTINGS"
};

#define MESH_UNIT(SUFFIX, NAME) {#NAME "Units", Kind::Number, 1},
inline constexpr Setting settings[] = {{"ProEChordalDeviation", Kind::Number, 0},
                                       {"ProEAngularDeviation", Kind::Number, 0},
                                       {"ProEQuiltReading", Kind::Switch, 0},
                                       {"ProEAssociativeMode", Kind::Switch, 1},
                                       {"ProEOutputPath", Kind::Text},
                                       {"UGCurveChordalDeviation", Kind::Number, 0.1},
                                       {"UGCurveAngularDeviation", Kind::Number, 0},
                                       {"UGCurveMaxLength", Kind::Number, 0},
                                       {"UGSurfaceChordalDeviation", Kind::Number, 0.1},
                                       {"UGSurfaceAngularDeviationE", Kind::Number, 0},
                                       {"UGAssociativeMode", Kind::Switch, 1},
                                       {"UGOutputPath", Kind::Text},
                                       {"OrientVertical", Kind::Text, 0, "z", true},
                                       {"OrientFront", Kind::Text, 0, "x", true},
                                       MESH_FORMATS(MESH_UNIT)};
#undef MESH_UNIT

inline constexpr char RepositoryName[] = "ZederIVA";

QORSettingRepository* Repository();
bool IsOrientationOffered();
std::string TemporaryFolder();  // that of "QORTemp", else one of the user's own: names in it are known

// What is set, else the default.
float ReadNumber(const char* key);
int ReadSwitch(const char* key);
std::string ReadText(const char* key);

void WriteDefaults();
}  // namespace foreign
