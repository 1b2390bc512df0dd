#pragma once
// Shows or hides a feature for a while, and tells what the display of its father leaves out.
#include "system/component.h"

class QORIMmuShowManage : public QORBaseUnknown {
  QOR_INTERFACE(QORIMmuShowManage, QORBaseUnknown, "6f76b2e3-633c-51a7-ad20-e29c7f683f5c", "RidadudovaZavuzazUI")
  // Both refuse with E_FAIL out of turn: what is forced must be restored before it can be forced again.
  virtual int ForceShow(int showMode, int notify) = 0;  // notify: display and tree are told at once
  virtual int RestoreShow() = 0;

  virtual int IsShownByFather() = 0;                              // 0 only for a sketch whose father draws none
  virtual int IsChildShown(const QORBaseUnknown_var& child) = 0;  // 0: a constraint, or a sketch that a shape uses
};
QOR_HANDLE(QORIMmuShowManage)
