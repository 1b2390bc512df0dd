#pragma once
// Makes axis systems in the part of a container of features.
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"

class QORIMf3DAxisSystemFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIMf3DAxisSystemFactory, QORBaseUnknown, "d7ecc646-45d2-11d3-92a9-006094b9a462", "RidadudovaZavuzaz")
  // A copy has the elements of its source, and selections of its own for the selected faces, edges and vertices.
  virtual HRESULT CreateAxisSystem(const QORIMf3DAxisSystem_var& source, QORIMf3DAxisSystem_var& created) = 0;
  virtual HRESULT CreateAxisSystem(const QORICkeParm_var parameters[4][3], QORIMf3DAxisSystem_var& created) = 0;
  virtual HRESULT CreateAxisSystem(const QORMathAxis& axis, QORIMf3DAxisSystem_var& created) = 0;
  virtual HRESULT CreateAxisSystem(const QORMathPoint& origin, const QORMathVector& x, const QORMathVector& y,
                                   QORIMf3DAxisSystem_var& created) = 0;
};
QOR_HANDLE(QORIMf3DAxisSystemFactory)
