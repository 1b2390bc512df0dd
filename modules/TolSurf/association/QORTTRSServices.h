#pragma once
// What surfaces are: their class, their point, line and plane; and who stands for them already.
#include "PartFacets/interfaces/tolerancing_codes.h"
#include "features/QORISpecObject.h"

QOR_DECLARE(QORGeometry)
QOR_DECLARE(QORIRGE)
QOR_DECLARE(QORITTRS)
class QORMathLine;
class QORMathPlane;
class QORMathPoint;
class QORMathRGE;

class QORTTRSServices {
 public:
  // The group of exactly these components, in any order; E_FAIL when there is none. A single group is that itself.
  // Repeated components leave the list.
  static HRESULT RetrieveTTRS(QORListValQORISpecObject_var& components, QORITTRS_var& ttrs);
  static HRESULT RetrieveTTRS(QORListValQORBaseUnknown_var& components, QORITTRS_var& ttrs);

  // The classified surface made on the element; S_OK also without one, E_FAIL when there are several.
  static HRESULT RetrieveRGE(const QORISpecObject_var& element, QORIRGE_var& rge);
  static HRESULT RetrieveRGE(const QORBaseUnknown_var& element, QORIRGE_var& rge);

  // Here and below: of a face, which answers its surface by `geometry`.
  static QORMmrTTRSClass GetTTRSClass(const QORGeometry_var& geometry);

  // E_FAIL: the geometry has none.
  static HRESULT GetMathPoint(const QORGeometry_var& geometry, QORMathPoint& point);
  static HRESULT GetMathLine(const QORGeometry_var& geometry, QORMathLine& line);
  static HRESULT GetMathPlane(const QORGeometry_var& geometry, QORMathPlane& plane);
  // S_OK. The caller deletes the element; without a class it stays as it was.
  static HRESULT GetMathRGE(const QORGeometry_var& geometry, QORMathRGE*& element);

  // The class of an element, and features for what it has of a point, a line and a plane: itself, or new ones on its
  // face.
  static HRESULT GetRGEProperties(const QORISpecObject_var& element, QORMmrTTRSClass& type, QORBaseUnknown_var& point,
                                  QORBaseUnknown_var& line, QORBaseUnknown_var& plane);
};
