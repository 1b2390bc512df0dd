#pragma once
// A picked face, edge or vertex.
// Selectors go back through ReleaseSelector. Naming references and one reference on each element of a
// pointer list belong to the caller. Modes are those of SelectorMode.
#include "PartKernel/interfaces/selection_codes.h"
#include "features/QORILinkableObject.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORCell)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIGeometricalElement)
QOR_DECLARE(QORISpecObject)
class QORBrpObject;
class QORBrpScope;
class QORNamingReference;
class QORReportSelect;
using QORListPtrQORBrpObject = QORListPtr<QORBrpObject*>;
using QORListPtrQORBrpScope = QORListPtr<QORBrpScope*>;

class QORIBRepAccess : public virtual QORILinkableObject {
  QOR_INTERFACE(QORIBRepAccess, QORILinkableObject, "a1ca4c74-91aa-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
  virtual int Init(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
                   QORMfBRepAccessElementType type) = 0;
  virtual void Init() = 0;

  virtual QORUnicodeString GetExtendedLabel(const QORIGeometricalElement_var& support, int mode) = 0;
  virtual QORISpecObject_var GetSpecLabel() = 0;
  virtual QORISpecObject_var GetSpecLabel(int mode) = 0;
  virtual QORISpecObject_var GetSpecLabel(const QORIGeometricalElement_var& support, int mode) = 0;

  virtual QORReportSelect* GetSelector(int mode) = 0;
  virtual QORReportSelect* GetSelector() = 0;
  virtual void SetSelector(QORReportSelect* selector) = 0;
  virtual void ReleaseSelector(QORReportSelect* selector) = 0;

  virtual QORUnicodeString GetTypedExtendedLabel(const QORIGeometricalElement_var& support, int mode) = 0;
  virtual QORUnicodeString GetExtendedLabel(int mode) = 0;
  virtual QORUnicodeString GetExtendedLabel() = 0;

  virtual int CheckValidity() = 0;
  virtual bool IsValid() = 0;  // as stored, without a check
  // 2 changes nothing
  virtual void SetValid(int valid) = 0;

  virtual QORMfBRepAccessElementType GetBRepElementType() = 0;
  virtual int IsBRepElementType(QORMfBRepAccessElementType type) = 0;
  virtual QORISpecObject_var GetLastFeature() = 0;
  virtual QORISpecObject_var GetInitialFeature(QORMfNodeReportType type) = 0;
  virtual QORISpecObject_var GetInitialFeature() = 0;
  virtual QORISpecObject_var GetReferenceInitialFeature() = 0;
  virtual QORISpecObject_var GetSelectingFeature() = 0;
  virtual QORISpecObject_var GetReferenceSelectingFeature() = 0;

  virtual QORCell_var GetSelectingCell() = 0;
  virtual QORBody_var GetBody() = 0;
  virtual QORBrpScope* GetSelectingScope() = 0;
  virtual void SetSelectingScope(QORBrpScope* scope) = 0;
  virtual short GetLowDimension() = 0;
  virtual short GetHighDimension() = 0;

  virtual int AddDelegation(const QORCell_var& cell) = 0;
  virtual int RestoreDelegation() = 0;
  virtual int RemoveDelegation() = 0;

  virtual QORListPtrQORIBRepAccess ListDescendantAccesses(const QORISpecObject_var& feature,
                                                          QORMfNodeReportType type) = 0;
  virtual QORListPtrQORIBRepAccess ListAncestorAccesses(const QORIGeometricalElement_var& support,
                                                        QORMfNodeReportType type) = 0;
  virtual QORListValQORBaseUnknown_var ResolveNodeAccesses(const QORISpecObject_var& feature, int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveNodeAccesses(QORBrpScope* scope, int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveNodeAccesses() = 0;
  virtual QORListValQORBaseUnknown_var ResolveAccessesOfDimension(QORBrpScope* scope, int dimension, int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveAccessesOfDimension(const QORISpecObject_var& feature, int dimension,
                                                                  int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveAccessesOfDimension(int dimension) = 0;
  virtual QORListValQORBaseUnknown_var ResolveBRep(QORBrpScope* scope, int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveBRep(const QORISpecObject_var& feature, int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveBRep() = 0;

  virtual QORMfConnexityType GetConnexity(const QORISpecObject_var& feature, int mode) = 0;
  virtual QORMfConnexityType GetConnexity(QORBrpScope* scope, int mode) = 0;
  virtual QORMfConnexityType GetConnexity() = 0;

  virtual short GetCellDimension() = 0;
  virtual QORListValQORBaseUnknown_var ResolveCellsOfDimension(QORBrpScope* scope, int dimension, int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveCellsOfDimension(const QORISpecObject_var& feature, int dimension,
                                                               int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveCellsOfDimension(int dimension) = 0;
  virtual QORListValQORBaseUnknown_var ResolveCells(const QORISpecObject_var& feature, int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveCells(QORBrpScope* scope, int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveCells() = 0;
  virtual QORListValQORBaseUnknown_var ResolveSupportCells(QORBrpScope* scope, QORRawCollint& counts, int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveSupportCells(const QORISpecObject_var& feature, QORRawCollint& counts,
                                                           int mode) = 0;
  virtual QORListValQORBaseUnknown_var ResolveSupportCells(QORRawCollint& counts) = 0;

  virtual QORListPtrQORIBRepAccess ListModificationAccesses() = 0;
  virtual QORListValQORISpecObject_var ListModificationFeatures() = 0;
  virtual int IsImpactedBy(const QORISpecObject_var& feature, int mode) = 0;
  virtual int IsImpactedBy(const QORISpecObject_var& feature) = 0;
  virtual QORListValQORISpecObject_var GetNecessaryFeatures(int mode) = 0;
  virtual QORListValQORISpecObject_var GetNecessaryFeatures() = 0;

  virtual QORNamingReference* GetNamingReference(int mode, int form) = 0;
  virtual QORNamingReference* GetNamingReference() = 0;
  virtual QORBrpScope* GetCreatingScope() = 0;
  virtual QORListPtrQORBrpScope ListCreatingScopes() = 0;
  virtual QORBrpObject* GetBrpObject() = 0;
  virtual QORListPtrQORBrpObject ResolveBrpObjects() = 0;

  virtual int IsInScopeOf(const QORIGeometricalElement_var& support) = 0;
  virtual int IsInScope(QORBrpScope* scope) = 0;
  virtual int IsSame(const QORBaseUnknown_var& other) = 0;
  virtual int IsSame(const QORBaseUnknown_var& other, int mode) = 0;
};
QOR_HANDLE(QORIBRepAccess)
