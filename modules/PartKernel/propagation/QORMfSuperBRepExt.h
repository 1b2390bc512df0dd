#pragma once
// The view that a feature for selected cells gives of the several cells it stands for. All but the resolution is left
// to the feature that knows them (QORMfSuperBRepFeature).
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/interfaces/QORIMfSuperBRep.h"

class QORMfSuperBRepExt : public qor::Answers<QORMfBRep, QORIMfSuperBRep> {
  QOR_CLASS(QORMfSuperBRepExt, QORMfBRep)
  using QORMfBRep::ListCells, QORMfBRep::ListGeometries, QORMfBRep::ResolveBRep, QORMfBRep::ResolveNodes;

  QORIMfSuperBRepFeature_var GetSuperBRep() override { return QORMfBRep::GetSuperBRep(); }

  QORIMfPropagation_var GetPropagation() override;
  void SetPropagation(const QORBaseUnknown_var& propagation) override;

  void SetAutomaticSecours() override;
  void SetWithoutSecours() override;
  bool IsAutomaticSecours() override;
  bool IsSecours(const QORIBRepAccess_var& selection) override;
  bool IsSecours(const QORIMfBRep_var& brep) override;
  int GetNbSecours() override;
  QORBaseUnknown_var GetSecoursBRep(int index) override;

  void AddInit(const QORIBRepAccess_var& selection) override;
  void AddInit(const QORIMfBRep_var& brep, int useFeature) override;
  void AddInit(const QORIMfBRep_var& brep) override;
  void RemoveInit(const QORIBRepAccess_var& selection) override;
  void RemoveInit(const QORIMfBRep_var& brep) override;
  int GetNbInits() override;
  QORBaseUnknown_var GetInitBRep(int index) override;
  bool IsInit(const QORIBRepAccess_var& selection) override;
  bool IsInit(const QORIMfBRep_var& brep) override;

  QORListValQORBaseUnknown_var ResolveBRep(QORMfResolution resolution, const QORBaseUnknown_var& element) override;
  QORListValQORBaseUnknown_var ResolveNodes(QORMfResolution resolution, const QORBaseUnknown_var& element) override;
  QORListValQORBaseUnknown_var ResolveNodes(QORMfResolution resolution, const QORBaseUnknown_var& element,
                                            int nodeOption) override;
  QORListPtrQORCell ListCells(QORMfResolution resolution, const QORBaseUnknown_var& element) override;
  QORListPtrQORGeometry ListGeometries(QORMfResolution resolution, const QORBaseUnknown_var& element) override;

 private:
  // The feature itself resolves everything there is, into one body. All else the other one has to answer.
  bool IsLeftToFeature(QORMfResolution resolution);
  Objects FindCells(QORMfResolution resolution, const QORBaseUnknown_var& element);
};
