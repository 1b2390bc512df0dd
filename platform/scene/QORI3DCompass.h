#pragma once
// The compass of an editor: it stands on an object and moves it. The glider publishes QORGliderPreactivate and
// QORGliderEndPreactivate when the mouse comes over it and leaves it; the compass itself sends QORManipulate and
// QOREndManipulate from the glider as it moves.
#include "commands/dialogs/notifications.h"

class QORMathAxis;
class QORMathTransformation;

class QORI3DCompass : public QORBaseUnknown {
  QOR_INTERFACE(QORI3DCompass, QORBaseUnknown, "5cf2b653-18b3-472e-a3d2-ea5b730b2a1f", "ApplicationFrame")
  virtual int IsInDefaultState() = 0;  // 1: it rests in its corner
  virtual QORMathAxis GetPosition() = 0;
  virtual void SetPosition(const QORMathAxis& position) = 0;  // leaves its corner
  virtual void Reset() = 0;                                   // goes back there
  virtual QORPathElement* GetMovedPath() = 0;                 // borrowed; null when it stands on nothing
  virtual int PutOn(QORPathElement* path) = 0;                // 1 when something there can be moved
  virtual int GetValue() = 0;
  virtual void SetValue(int value) = 0;  // 0: free, 3: follows the motion that was achieved
  virtual int IsVisible() = 0;
  virtual QORCommand* GetGlider() = 0;
  // A drag: the whole motion since it began.
  virtual int BeginMove(const QORMathTransformation& motion) = 0;
  virtual int Move(const QORMathTransformation& motion) = 0;
  virtual int EndMove(const QORMathTransformation& motion) = 0;
  virtual void SetVisible(int visible) = 0;
  virtual void SetDuplicateMode(int on) = 0;
  virtual int GetDuplicateMode() = 0;  // 1: moves copies
};
QOR_HANDLE(QORI3DCompass)

QOR_INTERACTIVE(QORGliderPreactivate, QORInteractiveNotification)
QOR_INTERACTIVE(QORGliderEndPreactivate, QORInteractiveNotification)
