#pragma once
// Persistent selection of a face, edge or vertex.
// element: the geometrical element whose result is asked; empty: the feature's support.
// Selectors go back through ReleaseSelector; naming references belong to the caller.
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "PartKernel/interfaces/selection_codes.h"
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORCell)
QOR_DECLARE(QORGeometry)
QOR_DECLARE(QORIGeometricalElement)
QOR_DECLARE(QORIMfPropagation)
QOR_DECLARE(QORIRSur)
QOR_DECLARE(QORISpecObject)
class QORBrpScope;
class QORNamingReference;
class QORReportSelect;

class QORIMfBRep : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfBRep, QORBaseUnknown, "8926e846-919e-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
  virtual int Init(const QORUnicodeString& label, const QORBaseUnknown_var& support, QORMfBRepType type,
                   QORMfBRepBuildType bodyMode, QORMfBRepBuildError withoutBuildError,
                   QORMfBRepSupportType supportMode) = 0;
  virtual int Init(const QORISpecObject_var& label, const QORBaseUnknown_var& support, QORMfBRepType type,
                   QORMfBRepBuildType bodyMode, QORMfBRepBuildError withoutBuildError,
                   QORMfBRepSupportType supportMode) = 0;
  virtual int Init(const QORBaseUnknown_var& selection, const QORBaseUnknown_var& support, QORMfBRepType type,
                   QORMfBRepBuildType bodyMode, QORMfBRepBuildError withoutBuildError,
                   QORMfBRepSupportType supportMode) = 0;

  virtual QORMfBRepType GetBRepType() = 0;
  virtual int IsBRepType(QORMfBRepType type) = 0;
  virtual int IsSuperBRepType(unsigned long kind) = 0;
  virtual int IsIntersectionBRep() = 0;
  virtual int IsSameLabel(const QORUnicodeString& label) = 0;
  virtual int IsSameBRep(const QORBaseUnknown_var& other) = 0;
  virtual int IsCompatibleSelection(const QORBaseUnknown_var& selection) = 0;

  virtual QORListPtrQORCell ListCells(const QORIGeometricalElement_var& element) = 0;
  virtual QORListPtrQORGeometry ListGeometries(const QORIGeometricalElement_var& element) = 0;
  virtual double GetBRepVersion() = 0;

  virtual int Modify(const QORBaseUnknown_var& selection, const QORISpecObject_var& support, int flags) = 0;
  virtual int Modify(const QORBaseUnknown_var& selection) = 0;

  virtual QORISpecObject_var GetSupport() = 0;
  virtual QORISpecObject_var GetMasterSupport() = 0;
  virtual void SetSupport(const QORBaseUnknown_var& attribute) = 0;
  virtual void SetSupport(const QORISpecObject_var& feature) = 0;
  virtual void UnsetSupport() = 0;
  virtual int RetargetSupport(int mode) = 0;
  virtual int RetargetSupport() = 0;

  virtual short GetLowDimension() = 0;
  virtual short GetHighDimension() = 0;
  virtual QORISpecObject_var GetChainedSupport() = 0;
  virtual bool IsSupportChained() = 0;

  virtual QORISpecObject_var GetLabel() = 0;
  virtual void SetLabel(const QORBaseUnknown_var& label) = 0;
  virtual QORReportSelect* GetSelector() = 0;
  virtual void ReleaseSelector(QORReportSelect* selector) = 0;
  virtual QORUnicodeString GetExtendedLabel() = 0;
  virtual void SetExtendedLabel(const QORUnicodeString& label) = 0;

  virtual void CreateSuperBRep(const QORIMfPropagation_var& propagation, unsigned long kind) = 0;
  virtual void CreateSuperBRep(const QORIMfPropagation_var& propagation) = 0;
  virtual void SetIntersectionShapes(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2) = 0;
  virtual void SetIntersectionEdge(const QORBaseUnknown_var& edge) = 0;

  virtual int GetCard() = 0;
  virtual QORIGeometricalElement_var GetSupportGeometricalElement(const QORIGeometricalElement_var& element) = 0;
  virtual int IsSolvable(const QORIGeometricalElement_var& element) = 0;
  virtual QORMfConnexityType GetConnexity(const QORIGeometricalElement_var& element) = 0;
  virtual QORListValQORBaseUnknown_var ResolveBRep(const QORIGeometricalElement_var& element) = 0;
  virtual QORListPtrQORIRSur ListRSurs(const QORIGeometricalElement_var& element, int side) = 0;
  virtual QORListPtrQORIRSur ListRSurs(int side) = 0;

  virtual QORMfBRepBuildType GetBodyMode() = 0;
  virtual QORBody_var GetBody(int buildMode) = 0;
  virtual QORBody_var GetBody() = 0;
  virtual QORListPtrQORCell ListFaces(QORBrpScope* scope, int side) = 0;
  virtual QORListPtrQORCell ListFaces(const QORIGeometricalElement_var& element, int side) = 0;
  virtual QORListPtrQORCell ListFaces(int side) = 0;
  virtual QORListPtrQORCell ListEdges(const QORIGeometricalElement_var& element) = 0;

  virtual QORListValQORISpecObject_var ListFeatures() = 0;
  virtual int IsImpactedBy(const QORISpecObject_var& feature) = 0;
  virtual QORListValQORISpecObject_var GetNecessaryFeatures() = 0;
  virtual int RestoreDelegatedInterfaces() = 0;
  virtual QORNamingReference* GetNamingReference() = 0;

  virtual QORBody_var GetBodyOnError() = 0;
  virtual QORBody_var GetStoredBodyOnError() = 0;
  virtual QORListPtrQORCell ListCellsOnError() = 0;
};
QOR_HANDLE(QORIMfBRep)
