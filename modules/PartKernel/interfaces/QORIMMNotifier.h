#pragma once
// Tells display and tree what happened to an object.
#include "system/component.h"

namespace NodeEvent {
inline constexpr int Modified = 1, ChildrenReordered = 2, Redraw = 4, ModifyNow = 8;
}

class QORIMMNotifier : public QORBaseUnknown {
  QOR_INTERFACE(QORIMMNotifier, QORBaseUnknown, "657ce094-bc0e-11d2-bdb2-0004ac961c60", "RidadudovaZavuzaz")
  virtual int NotifyCreate() = 0;
  virtual int SendEvent(int* kind) = 0;  // one of NodeEvent
  virtual int NotifyDelete() = 0;
  virtual int NotifyActivity(int* active) = 0;
  virtual int NotifyShow(int* hidden) = 0;  // 1 hidden, 0 or null shown
  virtual int NotifyVisu(int* shown) = 0;
  virtual int NotifyUpdateError(int* set) = 0;
  virtual int NotifyChange(QORBaseUnknown* before, QORBaseUnknown* after) = 0;  // before may be null
  virtual int NotifyNewFather(QORBaseUnknown* child) = 0;                       // child added, told to its new father
  virtual int NotifyOldFather(QORBaseUnknown* child) = 0;                       // child removed, told to its old father
};
QOR_HANDLE(QORIMMNotifier)
