#include "NumKit/services/QORZRKActivateDebug.h"

#include "NumKit/services/QORZRKOutput.h"
#include "system/processes.h"

int QORZRKActivateDebug::_DebugMode = 0;
QORActivateDebug* (*QORZRKActivateDebug::_Create)(char*) = nullptr;
int (*QORZRKActivateDebug::_CheckPoint)(QORActivateDebug*, char*, QORCommand*) = nullptr;
int (*QORZRKActivateDebug::_SwapVisibleMode)(QORActivateDebug*, void*, int) = nullptr;
int (*QORZRKActivateDebug::_ColorVisibleMode)(QORActivateDebug*, void*, int, int, int) = nullptr;

template <class Function>
static bool Bind(Function& function, const char* name) {
  if (!function) function = reinterpret_cast<Function>(QORGetEntryPoint("QOR3DControl.dll", name));
  if (!function)
    QORZRKOutput::_std_err << " " << name << " non trouve "
                           << "\n";
  return function;
}

int QORZRKActivateDebug::InitPtrFunc() {
  return Bind(_Create, "ZRKCreateActivateDebug") && Bind(_CheckPoint, "ZRKCheckPointActivateDebug") &&
         Bind(_SwapVisibleMode, "ZRKSwapVisibleMode") && Bind(_ColorVisibleMode, "ZRKColorVisibleMode");
}

QORZRKActivateDebug::QORZRKActivateDebug(char* name) {
  if (IsOn()) viewer = _Create(name);
}

int QORZRKActivateDebug::CheckPoint(char* name, QORCommand* command) {
  if (!IsOn()) return 0;
  static char standard[] = "ZRKDebug";
  if (!viewer) viewer = _Create(standard);
  return _CheckPoint(viewer, name, command);
}

void QORZRKActivateDebug::Show(void* object, int highlight) {
  if (IsOn()) _SwapVisibleMode(viewer, object, highlight ? 2 : 1);
}

void QORZRKActivateDebug::NoShow(void* object) {
  if (IsOn()) _SwapVisibleMode(viewer, object, 0);
}

void QORZRKActivateDebug::PutColor(void* object, int red, int green, int blue) {
  if (IsOn()) _ColorVisibleMode(viewer, object, red, green, blue);
}
