#pragma once
// A constraint seen as a dimension.
// Arrays are new and belong to the caller, that of the elements has three. Sectors are octants, 0 to 7.
#include "PartFacets/interfaces/QORIDimGraphicalAnnotation.h"
#include "system/text.h"

QOR_DECLARE(QORICkeParm)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIDimDimensionStyle)
class QORCstDimType;
class QORDimMath;
class QORMathDirection;
class QORMathPoint;

class QORIDimCst : public virtual QORIDimGraphicalAnnotation {
  QOR_INTERFACE(QORIDimCst, QORIDimGraphicalAnnotation, "81df198c-a27b-1020-8679-08006909900e", "MecModInterfaces")
  virtual int GetCstType() = 0;
  virtual QORUnicodeString GetCstMode() = 0;
  virtual QORICkeParm_var GetValue() = 0;
  virtual int ReadStatus() = 0;
  virtual QORDimMath GetDimMath() = 0;
  virtual QORDimMath GetMath() = 0;

  virtual void GetElements(const QORIContainer_var& container, int& count, QORBaseUnknown_var* elements) = 0;
  virtual QORBaseUnknown_var* ListElements(const QORIContainer_var& container, int& count) = 0;
  virtual void GetElements(const QORIContainer_var& container, QORBaseUnknown_var& element1,
                           QORBaseUnknown_var& element2, QORBaseUnknown_var& element3) = 0;

  virtual bool GetDimensionFlag() = 0;
  virtual QORCstDimType* GetDimBehavior() = 0;
  // callout point, axis of the dimension
  virtual int GetPosition(QORMathPoint& point, QORMathDirection& direction) = 0;
  virtual int MoveTo(const QORMathPoint* point, int mode) = 0;  // null is the origin
  virtual int GetSector() = 0;
  virtual QORICkeParm_var* ListValues(int& count) = 0;
  virtual void SetSector(int code) = 0;
  virtual bool IsPreview() = 0;
  virtual QORIDimDimensionStyle_var GetDimensionStyle() = 0;
  virtual int ComputeDimMath(QORDimMath& math, bool angular) = 0;
  // flags: 0x40 dimension, 0x80 inactive, 0x100 driven by a relation, 0x200 and 0x400 orientation,
  // 0x800 toleranced, 0x1000 of a parameter
  virtual int UpdateFlags(int& flags, int mask) = 0;
};
QOR_HANDLE(QORIDimCst)
