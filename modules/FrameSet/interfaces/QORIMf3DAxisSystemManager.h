#pragma once
// The axis systems of a container of features, the current one among them, and coordinates as seen from a frame.
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"

class QORMathTransformation;

class QORIMf3DAxisSystemManager : public QORBaseUnknown {
  QOR_INTERFACE(QORIMf3DAxisSystemManager, QORBaseUnknown, "181c953e-45d3-11d3-92a9-006094b9a462", "RidadudovaZavuzaz")
  virtual HRESULT GetAxisSystems(QORListValQORIMf3DAxisSystem_var& systems) = 0;   // extends the list
  virtual HRESULT SetCurrentAxisSystem(const QORIMf3DAxisSystem_var& system) = 0;  // empty: none is current
  virtual HRESULT GetCurrentAxisSystem(QORIMf3DAxisSystem_var& system) = 0;

  // From absolute coordinates to those in the frame, or back.
  virtual HRESULT ConvertPointCoordinates(const QORMathAxis& frame, bool iAbsoluteToCurrent, const QORMathPoint& point,
                                          QORMathPoint& converted) = 0;
  virtual HRESULT ConvertVectorCoordinates(const QORMathAxis& frame, bool iAbsoluteToCurrent,
                                           const QORMathVector& vector, QORMathVector& converted) = 0;
  virtual HRESULT CreateTransformation(const QORMathAxis& frame, bool iAbsoluteToCurrent,
                                       QORMathTransformation& transformation) = 0;
};
QOR_HANDLE(QORIMf3DAxisSystemManager)
