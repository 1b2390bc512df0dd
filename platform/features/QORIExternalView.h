#pragma once
// What a feature uses from outside of its family. Given lists are extended.
#include "features/QORISpecObject.h"

class QORIExternalView : public QORBaseUnknown {
  QOR_INTERFACE(QORIExternalView, QORBaseUnknown, "bfa63ca3-5e7b-549e-ab2e-84a75cf3f802", "QORObjectSpecsModeler")
  virtual void CollectExternalElements(QORListValQORISpecObject_var& family,
                                       QORListValQORISpecObject_var& externals) = 0;
  virtual QORListValQORISpecObject_var ListExternalElements() = 0;
  virtual int HasExternalElements() = 0;
};
QOR_HANDLE(QORIExternalView)
