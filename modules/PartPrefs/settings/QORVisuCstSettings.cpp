#include "PartPrefs/settings/QORVisuCstSettings.h"

#include <memory>

#include "system/environment.h"

QOR_REGISTER(QORVisuCstSettings, Implementation, "RidadudovaZavuzazUI")

const QORUnicodeString QORVisuCstSettings::Gap = "Gap", QORVisuCstSettings::Overrun = "Overrun",
                       QORVisuCstSettings::Refratio = "Reference_ratio", QORVisuCstSettings::Angle = "Angle",
                       QORVisuCstSettings::Status_ok = "Status_ok", QORVisuCstSettings::Status_ko = "Status_ko",
                       QORVisuCstSettings::Status_overcst = "Status_overcst",
                       QORVisuCstSettings::Status_geoinv = "Status_geoinv",
                       QORVisuCstSettings::Show_iconic_line = "Show_iconic_line",
                       QORVisuCstSettings::Show_debug_info = "Show_debug_info",
                       QORVisuCstSettings::Hilite_pointed_elements = "Hilite_pointed_elements",
                       QORVisuCstSettings::Scale = "Scale";

QORVisuCstSettings* QORVisuCstSettings::mgpInstance = nullptr;

QORVisuCstSettings* QORVisuCstSettings::GetVisuCstSettings() {
  if (!mgpInstance) {
    mgpInstance = new QORVisuCstSettings;
    mgpInstance->Init();
  }
  return mgpInstance;
}

int QORVisuCstSettings::DebugMode() {
  static const int on = QORGetEnvValue("ConstraintDebug");
  return on;
}

struct QORVisuCstSettings::Field {
  const QORUnicodeString& key;
  Rep& field;
  std::shared_ptr<const Rep> initial;
};

std::vector<QORVisuCstSettings::Field> QORVisuCstSettings::GetFields() {
  auto real = [](double value) { return std::make_shared<Real>(value); };
  auto color = [](int red, int green, int blue) { return std::make_shared<Color>(red, green, blue); };
  auto boolean = [](int value) { return std::make_shared<Boolean>(value); };
  return {{Angle, angle, real(1)},
          {Status_ok, ok, color(0, 217, 0)},
          {Status_ko, ko, color(64, 64, 0)},
          {Status_overcst, overConstrained, color(115, 0, 140)},
          {Status_geoinv, invalid, color(128, 0, 0)},
          {Gap, gap, real(2)},
          {Overrun, overrun, real(2)},
          {Refratio, refratio, real(0.3)},
          {Scale, scale, std::make_shared<Int>(1)},
          {Show_iconic_line, iconicLine, boolean(1)},
          {Show_debug_info, debugInfo, boolean(0)},
          {Hilite_pointed_elements, hilite, boolean(0)}};
}

void QORVisuCstSettings::Init() {
  for (auto& [key, field, initial] : GetFields()) InitField(key, field, *initial);
}

void QORVisuCstSettings::ResetValues() {
  for (auto& [key, field, initial] : GetFields()) {
    char isLocked = 0;  // such a value is not for the user to change
    GetRepository()->GetLock(key.ConvertToChar(), &isLocked);
    if (!isLocked) InitField(key, field, *initial);
  }
}

const int* QORVisuCstSettings::ColorStatus(int status) const {
  constexpr int satisfied = 1, invalidGeometry = 6, tooMany = 255;
  const Color& color = status == satisfied         ? ok
                       : status == invalidGeometry ? invalid
                       : status == tooMany         ? overConstrained
                                                   : ko;
  return color.values.data();
}
