#pragma once
// The feature of an axis system. "_Coord" refers to its twelve parameters, "_Elts" to the elements that are set: those
// of the X, Y and Z axis, then the origin point, without gaps. "_Mode" is a set of bits that documents store:
//   0       it is the current one of its part
//   1       the origin is given by coordinates
//   2 to 5  the X, Y, Z axis and the origin have an element
//   6 to 8  the X, Y, Z axis points opposite to its element
//   9 to 11 the X, Y, Z axis is given by coordinates
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"
#include "PartKernel/elements/QORMf3DGeometricalElement.h"

class QORMf3DAxisSystem : public qor::Answers<QORMf3DGeometricalElement, QORIMf3DAxisSystem> {
  QOR_CLASS(QORMf3DAxisSystem, QORMf3DGeometricalElement)
  // Makes an orthonormal frame of what the user gave and writes it into the parameters.
  int Build() override;
  void remove(int closing) override;

  HRESULT SetOrigin(const QORMathPoint& origin) override;
  HRESULT GetOrigin(QORMathPoint& origin) override;
  HRESULT SetVectors(const QORMathVector& x, const QORMathVector& y) override;
  HRESULT GetVectors(QORMathVector& x, QORMathVector& y) override;
  HRESULT SetMathAxis(const QORMathAxis& axis) override;
  HRESULT GetMathAxis(QORMathAxis& axis) override;

  HRESULT SetOriginType(int type) override;
  HRESULT GetOriginType(int& type) override;
  HRESULT SetOriginPoint(const QORBaseUnknown_var& point) override;
  HRESULT GetOriginPoint(QORBaseUnknown_var& point) override;
  HRESULT SetAxisType(int axis, QORAxisSystemDirectionType type) override;
  HRESULT GetAxisType(int axis, QORAxisSystemDirectionType& type) override;
  HRESULT SetAxisDirection(int axis, const QORBaseUnknown_var& element) override;
  HRESULT GetAxisDirection(int axis, QORBaseUnknown_var& element) override;

  HRESULT SetParm(const QORICkeParm_var parameters[4][3]) override;
  HRESULT GetParm(QORICkeParm_var parameters[4][3]) override;

  HRESULT GetOriginPointBRepAccess(QORIBRepAccess_var& selection) override;
  HRESULT GetAxisBRepAccess(int axis, QORIBRepAccess_var& selection) override;
  HRESULT GetPlaneBRepAccess(int axis, QORIBRepAccess_var& selection) override;

  HRESULT IsCurrent(bool& current) override;
  HRESULT IsDirect(int& direct) override;
  HRESULT IsIsolated(bool& isolated) override;

  void HoldTypedAxes(bool hold) override { holdsTyped = hold; }

  HRESULT SetCurrent(bool current);  // for the manager, which knows the other ones
  HRESULT SetMode(int bit, int value);
  HRESULT GetMode(int bit, int& value);

 private:
  // Elements are numbered 1 to 3 as the axes, 4 for the origin point.
  static HRESULT CheckAxisNumber(int axis);
  HRESULT DefEltsBeforeElt(int number, int& count);
  HRESULT GetDefinitionElement(int number, QORBaseUnknown_var& element);
  HRESULT SetDefinitionElement(int number, const QORBaseUnknown_var& element);
  void Own(const QORBaseUnknown_var& selection);
  void Discard(const QORBaseUnknown_var& selection);

  bool Has(int bit);
  HRESULT SetAllTypesToCoordinates();
  QORMathAxis GetReference();
  [[noreturn]] void Fail(const QORUnicodeString& diagnostic);
  void TellDisplays();

  bool holdsTyped = false;
};
