#pragma once
// Reference geometry element.
#include "PartFacets/interfaces/tolerancing_codes.h"
#include "system/component.h"

QOR_DECLARE(QORLine)
QOR_DECLARE(QORPlane)
QOR_DECLARE(QORPoint)
class QORMathRGE;

class QORIRGE : public QORBaseUnknown {
  QOR_INTERFACE(QORIRGE, QORBaseUnknown, "1337e633-a541-11d2-906e-0008c7b28da1", "MecModInterfaces")
  virtual HRESULT GetTTRSClass(QORMmrTTRSClass& type) = 0;
  virtual HRESULT GetReferencedGeometry(QORPoint_var& point, QORLine_var& line, QORPlane_var& plane) = 0;
  virtual HRESULT GetReferencedGeometry(QORBaseUnknown_var& geometry) = 0;
  virtual HRESULT ReplaceReferencedGeometry(QORPoint_var& point, QORLine_var& line, QORPlane_var& plane) = 0;
  virtual HRESULT ReplaceReferencedGeometry(QORBaseUnknown_var& geometry) = 0;
  virtual HRESULT GetMathRGE(QORMathRGE*& element) = 0;  // the caller deletes it
};
QOR_HANDLE(QORIRGE)
