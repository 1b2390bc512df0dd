#pragma once
// What the settings classes of this folder share.
#include "system/events.h"
#include "system/settings.h"

// The value under the key, or the one given when there is none.
template <class T>
T ReadOr(const QORSettingRepository& settings, const char* key, T value) {
  settings.ReadSetting(key, &value);
  return value;
}

// An event is named after a class of notifications, though it comes without one.
#define QOR_SETTINGS_EVENT(C)                    \
  class C : public QORNotification {             \
    QOR_CLASS(C, QORNotification)                \
    static constexpr bool CreatedByName = false; \
  };                                             \
  QOR_REGISTER(C, Implementation, "RidadudovaZavuzazUI")
