#pragma once
// The options of the sketcher, kept for each kind of document in which sketches are drawn.
#include "system/settings.h"

class QORSketcherSettings : public QORSettingRepository {
 public:
  using QORSettingRepository::QORSettingRepository;
};

class QORSketcherSettingsForPart : public QORSketcherSettings {
 public:
  static QORSketcherSettings* GetSketcherSettings() {
    static auto* only = new QORSketcherSettingsForPart;
    return only;
  }

 private:
  QORSketcherSettingsForPart() : QORSketcherSettings("SketcherForPart") {}
};
