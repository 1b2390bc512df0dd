#pragma once
// Multi-cell selection: propagation, initial and fallback cells.
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORCell)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIMfBRep)
QOR_DECLARE(QORIMfPropagation)
QOR_DECLARE(QORIMfSuperBRepFeature)
QOR_DECLARE(QORISpecObject)
class QORBrpScope;
class QORNamingReference;
class QORReportSelect;
using QORListPtrQORReportSelect = QORListPtr<QORReportSelect*>;

class QORIMfSuperBRepFeature : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfSuperBRepFeature, QORBaseUnknown, "872d38df-b653-0000-0280-020cd6000000", "RidadudovaZavuzaz")
  virtual void Init(const QORIMfPropagation_var& propagation, unsigned long superBRepKind) = 0;
  virtual void Init(const QORIMfPropagation_var& propagation) = 0;

  virtual QORIMfPropagation_var GetPropagation() = 0;
  virtual void SetPropagation(const QORBaseUnknown_var& propagation) = 0;
  virtual QORIMfBRep_var GetInitialBRep() = 0;

  virtual void AddInit(const QORIBRepAccess_var& selection) = 0;
  virtual void AddInit(const QORIMfBRep_var& brep) = 0;
  virtual void AddInit(const QORIMfBRep_var& brep, int useFeature) = 0;
  virtual void RemoveInit(const QORIBRepAccess_var& selection) = 0;
  virtual void RemoveInit(const QORIMfBRep_var& brep) = 0;
  virtual int GetNbInits() = 0;
  virtual QORBaseUnknown_var GetInitBRep(int index) = 0;  // may be a selection object
  virtual bool IsInit(const QORIBRepAccess_var& selection) = 0;
  virtual bool IsInit(const QORIMfBRep_var& brep) = 0;
  virtual void SetInits(QORNamingReference* initsReference) = 0;
  virtual int GetCells(int index, QORBrpScope* scope, QORListValQORBaseUnknown_var& cells) = 0;

  virtual int GetNbSecours() = 0;
  virtual void SetAutomaticSecours() = 0;
  virtual void SetWithoutSecours() = 0;
  virtual bool IsAutomaticSecours() = 0;
  virtual QORBaseUnknown_var GetSecoursBRep(int index) = 0;  // may be a selection object
  virtual bool IsSecours(const QORIBRepAccess_var& selection) = 0;
  virtual bool IsSecours(const QORIMfBRep_var& brep) = 0;
  virtual void SetSecours(QORNamingReference* secoursReference) = 0;

  virtual QORBrpScope* RebuildScope(QORBrpScope* supportScope, QORListValQORBaseUnknown_var& cells,
                                    QORListPtrQORReportSelect& selectors, QORRawCollint& markers) = 0;
  virtual QORBrpScope* GetScope() = 0;
  virtual QORBrpScope* CreateScope() = 0;
  virtual void DeleteScope() = 0;
  virtual QORBody_var GetBody() = 0;
  virtual QORBody_var GetBody(QORBrpScope* scope) = 0;

  virtual int ResolveInitialCells(QORBrpScope* scope, QORListValQORBaseUnknown_var& cells,
                                  QORMfResolution resolution) = 0;
  virtual int IsSolvable(QORBrpScope* scope, QORMfResolution resolution) = 0;
  virtual int ResolveCells(QORBrpScope* scope, QORListValQORBaseUnknown_var& cells,
                           QORListPtrQORReportSelect& selectors, QORRawCollint& markers,
                           QORMfResolution resolution) = 0;
  virtual int ResolveCells(QORBrpScope* scope, QORListValQORBaseUnknown_var& cells, QORRawCollint& markers,
                           QORMfResolution resolution) = 0;
  virtual int ResolveBRep(QORBrpScope* scope, QORListValQORBaseUnknown_var& selections, QORRawCollint& markers,
                          QORMfResolution resolution) = 0;
  virtual int ResolveNodes(QORBrpScope* scope, int nodeOption, QORListValQORBaseUnknown_var& nodes,
                           QORRawCollint& markers, QORMfResolution resolution) = 0;
  virtual int IsSame(const QORIMfSuperBRepFeature_var& other) = 0;
  virtual QORNamingReference* GetNamingReference(QORNamingReference* initialBRepReference) = 0;

  virtual void AddInit(const QORISpecObject_var& init) = 0;
  virtual void RemoveInit(const QORISpecObject_var& init) = 0;
  virtual QORISpecObject_var GetInit(int index) = 0;
  virtual void AddSecours(const QORISpecObject_var& fallback) = 0;
  virtual void RemoveSecours(const QORISpecObject_var& fallback) = 0;
  virtual QORISpecObject_var GetSecours(int index) = 0;

  virtual QORBody_var GetPermanentBody(int buildMode) = 0;
  virtual QORBody_var GetBodyOnError() = 0;
  virtual QORBody_var GetStoredBodyOnError() = 0;
  virtual QORListPtrQORCell ListCellsOnError() = 0;
  virtual int ListCells(QORBrpScope* scope, QORListValQORBaseUnknown_var& cells, QORMfResolution resolution) = 0;
  virtual int ListCells(const QORBaseUnknown_var& element, QORListValQORBaseUnknown_var& cells,
                        QORMfResolution resolution) = 0;
  virtual int ListCells(QORListValQORBaseUnknown_var& cells, QORMfResolution resolution) = 0;
};
QOR_HANDLE(QORIMfSuperBRepFeature)
