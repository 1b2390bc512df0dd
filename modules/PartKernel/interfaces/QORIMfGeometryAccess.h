#pragma once
// Selection objects and cells of an element's result.
#include "system/component.h"

QOR_DECLARE(QORIGeometricalElement)
class QORUnicodeString;

class QORIMfGeometryAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfGeometryAccess, QORBaseUnknown, "88b035fa-662c-0000-0280-020b9c000000", "RidadudovaZavuzaz")
  virtual int GetBReps(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
                       const QORBaseUnknown_var& reference2, const QORIGeometricalElement_var& viewer,
                       QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetBReps(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
                       const QORBaseUnknown_var& reference2, QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetBReps(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
                       const QORIGeometricalElement_var& viewer, QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetBReps(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
                       QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetBReps(const QORUnicodeString& keyword, const QORIGeometricalElement_var& viewer,
                       QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetBReps(const QORUnicodeString& keyword, QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetBReps(const QORIGeometricalElement_var& viewer, QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetBReps(QORListValQORBaseUnknown_var& found) = 0;

  virtual int GetCells(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
                       const QORBaseUnknown_var& reference2, const QORIGeometricalElement_var& viewer,
                       QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetCells(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
                       const QORBaseUnknown_var& reference2, QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetCells(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
                       const QORIGeometricalElement_var& viewer, QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetCells(const QORUnicodeString& keyword, const QORBaseUnknown_var& reference1,
                       QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetCells(const QORUnicodeString& keyword, const QORIGeometricalElement_var& viewer,
                       QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetCells(const QORUnicodeString& keyword, QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetCells(const QORIGeometricalElement_var& viewer, QORListValQORBaseUnknown_var& found) = 0;
  virtual int GetCells(QORListValQORBaseUnknown_var& found) = 0;
};
QOR_HANDLE(QORIMfGeometryAccess)
