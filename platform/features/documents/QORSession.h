#pragma once
// The one session of the process: an object that others extend.
#include "system/component.h"

class QORSession : public qor::Object {
  QOR_CLASS(QORSession, QORBaseUnknown)
  static constexpr bool CreatedByName = false;
  static QORSession* GetPtrSession();

  int HasLoadError() const { return loadError; }  // the last document could not be shown as it should

  void SetLoadError(int error) { loadError = error; }

 private:
  QORSession() = default;
  int loadError = 0;
};
