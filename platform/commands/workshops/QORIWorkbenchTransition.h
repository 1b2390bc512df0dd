#pragma once
// Takes over when the user goes to another workbench; answered by the late type workshop plus "_trans".
#include "system/component.h"
#include "system/text.h"

class QORIWorkbenchTransition : public QORBaseUnknown {
  QOR_INTERFACE(QORIWorkbenchTransition, QORBaseUnknown, "ca8264a2-d989-54eb-9db8-a057c80dfbf6", "ApplicationFrame")
  // 1: done; 0: the frame switches itself.
  virtual int DoTransition(const QORString& fromWorkshop, const QORString& fromWorkbench, const QORString& toWorkshop,
                           const QORString& toWorkbench) = 0;
};
QOR_HANDLE(QORIWorkbenchTransition)
