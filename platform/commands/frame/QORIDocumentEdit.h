#pragma once
// How a document is shown and where its editing begins.
#include "features/paths/QORPathElement.h"
#include "system/component.h"

class QORFrmEditor;
class QORFrmWindow;

class QORIDocumentEdit : public QORBaseUnknown {
  QOR_INTERFACE(QORIDocumentEdit, QORBaseUnknown, "c4ebd5f2-ad98-5fd4-a9f6-f29df0aa6103", "ApplicationFrame")
  virtual void Activate() = 0;
  virtual void Deactivate() = 0;
  virtual QORFrmWindow* CreateDefaultWindow(QORFrmEditor*) = 0;
  virtual void* MemoryDraw(const char* format, int width, int height) = 0;  // an image in that format, or null
  virtual QORPathElement GetActiveObject() = 0;
};
QOR_HANDLE(QORIDocumentEdit)
