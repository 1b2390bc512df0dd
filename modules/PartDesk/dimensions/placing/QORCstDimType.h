#pragma once
// How the constraints of one type look as dimensions: where their lines and text stand, what these say, and what a drag
// does to them. The types are shared by all constraints and hold nothing of them; what they work on is the cache.
#include "PartDesk/dimensions/drawing/QORCstDimCache.h"
#include "PartDesk/dimensions/placing/QORCstDimOffsets.h"

class QORDim_LineGP;

class QORCstDimType : public qor::Object {
  QOR_CLASS(QORCstDimType, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  // The type of a constraint type code, or of one constraint. Where there is none: the error type.
  static QORCstDimType* GetCstDimType(int typeCode);
  static QORCstDimType* GetCstDimType(const QORIDimCst_var& constraint);
  static int GetCstDimCode(int typeCode);  // its place in the table of types

  static QORCstDimType* Error();  // shared; the others are new at each call
  static QORCstDimType* Radius();
  static QORCstDimType* MajorRadius();
  static QORCstDimType* MinorRadius();
  static QORCstDimType* CylinderRadius();

  virtual QORString Name() const { return "ERROR"; }

  virtual QORUnicodeString ToString(QORCstDimCache& cache) const;
  // Key of the text in the catalog; the flag is the dimension flag of the constraint.
  virtual QORString NLSKeyToString(bool flag) const;

  virtual double GetMagnitude(QORCstDimCache&) const { return 1; }  // of what is shown to what is stored

  virtual int Border() const { return 1; }  // 1: the text has a frame

  QORDim_LineGP* Callout(QORCstDimCache& cache) const;  // new, filled
  virtual QORDim_LineGP* MakeInit(QORCstDimCache& cache) const;

  // Where the dimension stands: the raw position follows from the elements alone, the exact one has its ends on them,
  // the evaluated one is as far off as the style tells. A drag starts from the exact one.
  void EvalPosition(const QORIDimDimensionStyle_var& style, QORDimMath& geometry);
  void GetRawPosition(const QORIDimCst_var& constraint, QORDimMath& geometry);
  virtual void GetRawPosition(QORCstDimCache& cache) const;
  void GetExactPosition(QORCstDimCache& cache) const;
  virtual void EvaluatePosition(QORCstDimCache& cache) const;
  virtual void AdjustToExactPoint(QORCstDimCache& cache) const;
  virtual void EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const;

  // Turns a dragged point into offsets. The part is the picked sub-element; 0x100 in it: the text.
  virtual void ComputeCacheDrag(QORCstDimCache& cache, const QORMathPoint& point, QORCstDimOffsets& offsets,
                                int part) const;
  virtual QORMathVector GetDeltaVector(QORCstDimCache& cache) const;  // from the leader to where a drag takes hold

  virtual bool IsManipulable(const QORIDimCst_var&) const { return true; }

  virtual bool IsEditable(const QORIDimCst_var&) const { return true; }

  virtual QORCstDimType* RealType(const QORIDimCst_var&) { return this; }  // what the elements make of it

  virtual int HasIconicLook() const { return 0; }

  // The groups of the filter, see filter_groups.h.
  int IsTypeFiltered() const;  // 1: its group is switched off
  int SetTypeFiltering(int group);

  int GetTypeFiltering() const { return filterGroup; }

 protected:
  void MakeText(QORCstDimCache& cache) const;
  void PlaceByStyle(QORCstDimCache& cache) const;

 private:
  int filterGroup = 0;
};
QOR_DECLARE(QORCstDimType)
