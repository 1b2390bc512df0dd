#pragma once
// An axis system of a part: an origin and three axes, each given by coordinates or by elements of the part.
// Axes are numbered 1 to 3; other numbers are refused with E_INVALIDARG. What takes elements away answers S_OK, too,
// when there are none.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORICkeParm)
class QORMathAxis;
class QORMathPoint;
class QORMathVector;

// The types of an origin. Other ones follow their point, or are computed by the update.
inline constexpr int QORAxisSystemElementPoint = 0, QORAxisSystemCoordinatesPoint = 1;

// Along an element of the part, by coordinates, or opposite to the element.
enum QORAxisSystemDirectionType : int {
  QORAxisSystemElementDirection,
  QORAxisSystemCoordinatesDirection,
  QORAxisSystemOppositeDirection
};

inline constexpr int QORAxisSystemLeftHanded = 0, QORAxisSystemRightHanded = 1, QORAxisSystemNotOrthogonal = 2;

class QORIMf3DAxisSystem : public QORBaseUnknown {
  QOR_INTERFACE(QORIMf3DAxisSystem, QORBaseUnknown, "be41759e-45d1-11d3-92a9-006094b9a462", "RidadudovaZavuzaz")
  // What is written here is given by coordinates from then on. Vectors are kept as they are, of any length.
  virtual HRESULT SetOrigin(const QORMathPoint& origin) = 0;
  virtual HRESULT GetOrigin(QORMathPoint& origin) = 0;
  virtual HRESULT SetVectors(const QORMathVector& x, const QORMathVector& y) = 0;  // orthogonal ones
  virtual HRESULT GetVectors(QORMathVector& x, QORMathVector& y) = 0;
  virtual HRESULT SetMathAxis(const QORMathAxis& axis) = 0;
  virtual HRESULT GetMathAxis(QORMathAxis& axis) = 0;

  // Changing to coordinates takes the element away.
  virtual HRESULT SetOriginType(int type) = 0;
  virtual HRESULT GetOriginType(int& type) = 0;
  virtual HRESULT SetOriginPoint(const QORBaseUnknown_var& point) = 0;  // empty: none
  virtual HRESULT GetOriginPoint(QORBaseUnknown_var& point) = 0;
  virtual HRESULT SetAxisType(int axis, QORAxisSystemDirectionType type) = 0;
  virtual HRESULT GetAxisType(int axis, QORAxisSystemDirectionType& type) = 0;
  virtual HRESULT SetAxisDirection(int axis, const QORBaseUnknown_var& element) = 0;  // a point, line or plane
  virtual HRESULT GetAxisDirection(int axis, QORBaseUnknown_var& element) = 0;

  // The coordinates: a row for the origin, then one for each axis.
  virtual HRESULT SetParm(const QORICkeParm_var parameters[4][3]) = 0;
  virtual HRESULT GetParm(QORICkeParm_var parameters[4][3]) = 0;

  // An axis system has no faces, edges or vertices of its own to select: always empty.
  virtual HRESULT GetOriginPointBRepAccess(QORIBRepAccess_var& selection) = 0;
  virtual HRESULT GetAxisBRepAccess(int axis, QORIBRepAccess_var& selection) = 0;
  virtual HRESULT GetPlaneBRepAccess(int axis, QORIBRepAccess_var& selection) = 0;

  virtual HRESULT IsCurrent(bool& current) = 0;
  virtual HRESULT IsDirect(int& direct) = 0;       // right-handed, left-handed or not orthogonal
  virtual HRESULT IsIsolated(bool& isolated) = 0;  // nothing else in the part determines it

  // Axes turn along with the elements of others, also those that are given by coordinates. While people type some,
  // these count as they are: an update refuses what is not orthogonal.
  virtual void HoldTypedAxes(bool hold) = 0;
};
QOR_HANDLE(QORIMf3DAxisSystem)
