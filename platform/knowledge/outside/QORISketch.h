#pragma once
// A sketch: plane geometry on a support.
#include "system/component.h"

QOR_DECLARE(QORI2DAxis)
QOR_DECLARE(QORI2DLine)
QOR_DECLARE(QORIBloc)

class QORMathPoint;
class QORMathDirection;

class QORISketch : public QORBaseUnknown {
  QOR_INTERFACE(QORISketch, QORBaseUnknown, "7e3f78fa-f0ae-592c-90f6-898edc338f32", "SketcherInterfaces")
  virtual void Open() = 0;           // for edition
  virtual void Close(int mode) = 0;  // 0: the edition is over
  virtual int IsOpen() = 0;
  virtual void Refresh() = 0;
  virtual HRESULT Reevaluate() = 0;  // solves the constraints again
  virtual void RecordEdition() = 0;  // what was done so far is kept
  virtual int IsEmpty() = 0;         // 1: no geometry

  virtual QORBaseUnknown_var GetSupport() = 0;                    // of a free sketch its own axis
  virtual int SetSupport(const QORBaseUnknown_var& support) = 0;  // an empty handle frees the sketch; 0: done
  virtual HRESULT AttachToPlane(const QORBaseUnknown_var& plane) = 0;
  virtual QORBaseUnknown_var GetSecondReference() = 0;  // the element that the support was taken from, else the support

  virtual QORI2DAxis_var GetAxis() = 0;
  virtual void GetPosition(QORMathPoint& origin, QORMathDirection& h, QORMathDirection& v) = 0;
  virtual QORI2DLine_var GetRevolutionAxis() = 0;  // may be empty
  virtual QORIBloc_var GetBloc() = 0;
};
QOR_HANDLE(QORISketch)
