#pragma once
// Gives the editor of a document, made on demand.
#include "system/component.h"

class QORFrmEditor;

class QORIEditor : public QORBaseUnknown {
  QOR_INTERFACE(QORIEditor, QORBaseUnknown, "e4fb9924-9379-53b6-a803-f222ba2e89e7", "ApplicationFrame")
  virtual QORFrmEditor* GetEditor() = 0;  // null when the document cannot be edited
};
QOR_HANDLE(QORIEditor)
