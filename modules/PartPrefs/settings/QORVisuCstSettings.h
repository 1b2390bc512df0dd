#pragma once
// How constraints are drawn: the colour of each status, the sizes of symbols and gaps.
#include "PartPrefs/settings/QORSettingsRepo.h"

class QORVisuCstSettings : public QORSettingsRepo {
  QOR_CLASS(QORVisuCstSettings, QORSettingsRepo)

 public:
  // The keys. Lengths are in millimetres, the angle is in degrees.
  static const QORUnicodeString Gap, Overrun, Refratio, Angle;
  static const QORUnicodeString Status_ok, Status_ko, Status_overcst, Status_geoinv;
  static const QORUnicodeString Show_iconic_line, Show_debug_info, Hilite_pointed_elements;
  static const QORUnicodeString Scale;  // of the symbols: 0, 1 or 2

  static QORVisuCstSettings* GetVisuCstSettings();
  static int DebugMode();  // 1 when the environment has "ConstraintDebug"; holds for the life of the program

  void Init() override;
  virtual void ResetValues();  // the widgets show the initial values, which their next commit writes

  double GetGap() const { return gap; }

  double GetOverRun() const { return overrun; }

  double GetRefratio() const { return refratio; }

  double GetAngle() const { return angle; }

  int ShowIconicLine() const { return iconicLine; }

  int ShowDebugInfo() const { return debugInfo; }

  int IsHilite_pointed_elements() const { return hilite; }

  const int* ColorStatus(int status) const;  // red, green and blue for the status code of a constraint

  // Sizes of the symbols, in the units of annotations.
  double GetTailleperpand() const { return scale + 2; }

  double GetLongfleche() const { return 2.5 * scale + 2.5; }

  double GetDemihaut() const { return (scale + 1) / 2; }  // of whole numbers, on purpose

  double GetDemilongtang() const { return scale + 1; }

  double GetDemihauttang() const { return (0.75 * scale + 2) * 0.5; }

 protected:
  QORVisuCstSettings() : QORSettingsRepo("Constraint") {}

  static QORVisuCstSettings* mgpInstance;

 private:
  struct Field;
  std::vector<Field> GetFields();

  Real gap, overrun, refratio, angle;
  Color ok, ko, overConstrained, invalid;
  Boolean iconicLine, debugInfo, hilite;
  Int scale;
};
