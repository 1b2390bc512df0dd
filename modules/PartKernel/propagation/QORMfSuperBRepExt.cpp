#include "PartKernel/propagation/QORMfSuperBRepExt.h"

#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"

extern "C" int QORMfBRepSuperBRepPreCond(QORBaseUnknown* feature, const GUID* interfaceId) {
  if (!(*interfaceId == QORIMfSuperBRep::ClassId())) return 0;
  QORIMfBRep_var brep = feature;
  return brep && brep->IsSuperBRepType(MfSuperBRep);
}
QOR_REGISTER(QORMfSuperBRepExt, DataExtension, "RidadudovaZavuzaz", "GeometricalSubElement")
QOR_ANSWERS_IF(QORMfSuperBRepExt, QORIMfSuperBRep, QORMfBRepSuperBRepPreCond)

QORIMfPropagation_var QORMfSuperBRepExt::GetPropagation() { return NeedSuperBRep()->GetPropagation(); }

void QORMfSuperBRepExt::SetPropagation(const QORBaseUnknown_var& propagation) {
  NeedSuperBRep()->SetPropagation(propagation);
}

void QORMfSuperBRepExt::SetAutomaticSecours() { NeedSuperBRep()->SetAutomaticSecours(); }

void QORMfSuperBRepExt::SetWithoutSecours() { NeedSuperBRep()->SetWithoutSecours(); }

bool QORMfSuperBRepExt::IsAutomaticSecours() { return NeedSuperBRep()->IsAutomaticSecours(); }

bool QORMfSuperBRepExt::IsSecours(const QORIBRepAccess_var& selection) { return NeedSuperBRep()->IsSecours(selection); }

bool QORMfSuperBRepExt::IsSecours(const QORIMfBRep_var& brep) { return NeedSuperBRep()->IsSecours(brep); }

int QORMfSuperBRepExt::GetNbSecours() { return NeedSuperBRep()->GetNbSecours(); }

QORBaseUnknown_var QORMfSuperBRepExt::GetSecoursBRep(int index) { return NeedSuperBRep()->GetSecoursBRep(index); }

void QORMfSuperBRepExt::AddInit(const QORIBRepAccess_var& selection) { NeedSuperBRep()->AddInit(selection); }

void QORMfSuperBRepExt::AddInit(const QORIMfBRep_var& brep, int useFeature) {
  NeedSuperBRep()->AddInit(brep, useFeature);
}

void QORMfSuperBRepExt::AddInit(const QORIMfBRep_var& brep) { NeedSuperBRep()->AddInit(brep); }

void QORMfSuperBRepExt::RemoveInit(const QORIBRepAccess_var& selection) { NeedSuperBRep()->RemoveInit(selection); }

void QORMfSuperBRepExt::RemoveInit(const QORIMfBRep_var& brep) { NeedSuperBRep()->RemoveInit(brep); }

int QORMfSuperBRepExt::GetNbInits() { return NeedSuperBRep()->GetNbInits(); }

QORBaseUnknown_var QORMfSuperBRepExt::GetInitBRep(int index) { return NeedSuperBRep()->GetInitBRep(index); }

bool QORMfSuperBRepExt::IsInit(const QORIBRepAccess_var& selection) { return NeedSuperBRep()->IsInit(selection); }

bool QORMfSuperBRepExt::IsInit(const QORIMfBRep_var& brep) { return NeedSuperBRep()->IsInit(brep); }

// --- Resolution ---

bool QORMfSuperBRepExt::IsLeftToFeature(QORMfResolution resolution) {
  return resolution != ResolveBy::Everything || IsSuperBRepType(MfSBWithMultiBody);
}

QORListValQORBaseUnknown_var QORMfSuperBRepExt::ResolveBRep(QORMfResolution resolution,
                                                            const QORBaseUnknown_var& element) {
  Objects selections;
  QORRawCollint markers;
  QORBrpScope* scope = GetSupportScope(element);
  if (!scope) return selections;
  if (!IsLeftToFeature(resolution)) return QORMfBRep::ResolveBRep(element);
  NeedSuperBRep()->ResolveBRep(scope, selections, markers, resolution);
  return selections;
}

QORListValQORBaseUnknown_var QORMfSuperBRepExt::ResolveNodes(QORMfResolution resolution,
                                                             const QORBaseUnknown_var& element) {
  return ResolveNodes(resolution, element, 0);
}

QORListValQORBaseUnknown_var QORMfSuperBRepExt::ResolveNodes(QORMfResolution resolution,
                                                             const QORBaseUnknown_var& element, int nodeOption) {
  Objects nodes;
  QORRawCollint markers;
  QORBrpScope* scope = GetSupportScope(element);
  if (!scope) return nodes;
  if (!IsLeftToFeature(resolution)) return QORMfBRep::ResolveNodes(element, nodeOption);
  NeedSuperBRep()->ResolveNodes(scope, nodeOption, nodes, markers, resolution);
  return nodes;
}

QORMfBRep::Objects QORMfSuperBRepExt::FindCells(QORMfResolution resolution, const QORBaseUnknown_var& element) {
  Objects cells;
  if (!GetSupportScope(element)) return cells;
  if (IsLeftToFeature(resolution))
    NeedSuperBRep()->ListCells(element, cells, resolution);
  else
    ResolveCells(element, cells);
  return cells;
}

QORListPtrQORCell QORMfSuperBRepExt::ListCells(QORMfResolution resolution, const QORBaseUnknown_var& element) {
  return OwnedCells(FindCells(resolution, element));
}

QORListPtrQORGeometry QORMfSuperBRepExt::ListGeometries(QORMfResolution resolution, const QORBaseUnknown_var& element) {
  return OwnedGeometries(FindCells(resolution, element));
}
