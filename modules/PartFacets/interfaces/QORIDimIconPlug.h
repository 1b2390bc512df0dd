#pragma once
// Icon palette of a constrained element.
#include "system/component.h"

class QORDimIconConstraint;
class QORMathPoint;

class QORIDimIconPlug : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimIconPlug, QORBaseUnknown, "b528da4b-616b-1021-8612-08006909900e", "MecModInterfaces")
  virtual bool IsCollapsed() = 0;
  virtual void SetCollapsed(bool collapsed) = 0;
  virtual int GetGrid(int& rows, int& columns, int& height, int& width) = 0;  // returns the height
  virtual void GetPosition(QORMathPoint& point) = 0;
  virtual void MoveTo(const QORMathPoint& point) = 0;
  // entry and pixelOffset may be null
  virtual void GetIconPosition(QORDimIconConstraint* entry, QORMathPoint& point, int* pixelOffset) = 0;
  virtual QORDimIconConstraint* AddIcon(const QORBaseUnknown_var& object) = 0;
};
QOR_HANDLE(QORIDimIconPlug)
