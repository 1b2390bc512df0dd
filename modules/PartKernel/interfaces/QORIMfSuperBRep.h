#pragma once
// A B-Rep feature's view of its multi-cell selection.
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORCell)
QOR_DECLARE(QORGeometry)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIMfBRep)
QOR_DECLARE(QORIMfPropagation)
QOR_DECLARE(QORIMfSuperBRepFeature)

class QORIMfSuperBRep : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfSuperBRep, QORBaseUnknown, "872d3458-fc79-0000-0280-020cd6000000", "RidadudovaZavuzaz")
  virtual QORIMfSuperBRepFeature_var GetSuperBRep() = 0;
  virtual QORIMfPropagation_var GetPropagation() = 0;
  virtual void SetPropagation(const QORBaseUnknown_var& propagation) = 0;

  virtual void SetAutomaticSecours() = 0;
  virtual void SetWithoutSecours() = 0;
  virtual bool IsAutomaticSecours() = 0;
  virtual bool IsSecours(const QORIBRepAccess_var& selection) = 0;
  virtual bool IsSecours(const QORIMfBRep_var& brep) = 0;
  virtual int GetNbSecours() = 0;
  virtual QORBaseUnknown_var GetSecoursBRep(int index) = 0;

  virtual void AddInit(const QORIBRepAccess_var& selection) = 0;
  virtual void AddInit(const QORIMfBRep_var& brep, int useFeature) = 0;
  virtual void AddInit(const QORIMfBRep_var& brep) = 0;
  virtual void RemoveInit(const QORIBRepAccess_var& selection) = 0;
  virtual void RemoveInit(const QORIMfBRep_var& brep) = 0;
  virtual int GetNbInits() = 0;
  virtual QORBaseUnknown_var GetInitBRep(int index) = 0;
  virtual bool IsInit(const QORIBRepAccess_var& selection) = 0;
  virtual bool IsInit(const QORIMfBRep_var& brep) = 0;

  virtual QORListValQORBaseUnknown_var ResolveBRep(QORMfResolution resolution, const QORBaseUnknown_var& element) = 0;
  virtual QORListValQORBaseUnknown_var ResolveNodes(QORMfResolution resolution, const QORBaseUnknown_var& element) = 0;
  virtual QORListValQORBaseUnknown_var ResolveNodes(QORMfResolution resolution, const QORBaseUnknown_var& element,
                                                    int nodeOption) = 0;
  virtual QORListPtrQORCell ListCells(QORMfResolution resolution, const QORBaseUnknown_var& element) = 0;
  virtual QORListPtrQORGeometry ListGeometries(QORMfResolution resolution, const QORBaseUnknown_var& element) = 0;
};
QOR_HANDLE(QORIMfSuperBRep)
