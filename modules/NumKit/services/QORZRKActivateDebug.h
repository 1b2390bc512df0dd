#pragma once
// Shows and colours objects in an outside debugging viewer, which is loaded only when debugging is switched on.

class QORActivateDebug;
class QORCommand;

class QORZRKActivateDebug {
 public:
  explicit QORZRKActivateDebug(char* name);

  static int SetDebugMode(int mode) { return _DebugMode = mode; }

  static int GetDebugMode() { return _DebugMode; }

  int CheckPoint(char* name, QORCommand* command);  // 0 while debugging is off
  void Show(void* object, int highlight);
  void NoShow(void* object);
  void PutColor(void* object, int red, int green, int blue);

 private:
  static int InitPtrFunc();  // 0: the viewer lacks a function

  static bool IsOn() { return _DebugMode && InitPtrFunc(); }

  QORActivateDebug* viewer = nullptr;
  static int _DebugMode;
  static QORActivateDebug* (*_Create)(char* name);
  static int (*_CheckPoint)(QORActivateDebug*, char* name, QORCommand*);
  static int (*_SwapVisibleMode)(QORActivateDebug*, void* object, int mode);
  static int (*_ColorVisibleMode)(QORActivateDebug*, void* object, int red, int green, int blue);
};
