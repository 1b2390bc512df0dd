#include "ForeignPrefs/foreign_settings.h"

#include <algorithm>

#include "system/environment.h"
#include "system/places.h"

namespace foreign {
QORSettingRepository* Repository() { return QORSettingRepository::GetRepository(RepositoryName); }

bool IsOrientationOffered() { return QORGetEnvValue("VMKNAVORIENTATIONSETTINGS"); }

std::string TemporaryFolder() {
  const char* given = QORGetEnv("QORTemp");
  return given && *given ? given : qor::UserFolder("temporary");
}

static const Setting& Find(std::string_view key) {
  return *std::ranges::find_if(settings, [&](const Setting& setting) { return key == setting.key; });
}

static std::string DefaultText(const Setting& setting) { return setting.text ? setting.text : TemporaryFolder(); }

float ReadNumber(const char* key) {
  auto value = float(Find(key).number);
  Repository()->ReadSetting(key, &value, 1);
  return value;
}

int ReadSwitch(const char* key) {
  auto value = int(Find(key).number);
  Repository()->ReadSetting(key, &value, 1);
  return value;
}

std::string ReadText(const char* key) {
  QORString value(DefaultText(Find(key)).c_str());
  Repository()->ReadSetting(key, &value, 1);
  return value.Characters();
}

void WriteDefaults() {
  for (const Setting& setting : settings) {
    if (setting.isOrientation && !IsOrientationOffered()) continue;
    auto number = float(setting.number);
    auto on = int(setting.number);
    QORString text(DefaultText(setting).c_str());
    if (setting.kind == Kind::Number) Repository()->WriteSetting(setting.key, &number, 1);
    if (setting.kind == Kind::Switch) Repository()->WriteSetting(setting.key, &on, 1);
    if (setting.kind == Kind::Text) Repository()->WriteSetting(setting.key, &text, 1);
  }
}
}  // namespace foreign
