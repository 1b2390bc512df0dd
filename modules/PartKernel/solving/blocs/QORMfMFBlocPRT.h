#pragma once
// The bloc of a mechanical feature. The feature stores its states and sub-blocs, each constraint its bloc.
#include "PartKernel/solving/blocs/QORMfMFBloc.h"

class QORMfMFBlocPRT : public QORMfMFBloc {
  QOR_CLASS(QORMfMFBlocPRT, QORMfMFBloc)
  void AddCst(QORICst_var constraint) override;
  Objects ListCsts() override;
  Objects ListExternalCsts(Objects& outsideElements, QORBaseUnknown_var element) override;

  QORBlocFix IsFixed() override;  // free unless somebody said otherwise
  void SetFixed(QORBlocFix state) override;
  QORBlocRigid IsRigid() override;
  void SetRigid(QORBlocRigid state) override;

  // A bloc that hangs below another one, other than the part, brings that one along.
  void AddBloc(QORIBloc_var bloc) override;
  Objects ListBlocs() override;
  QORIBloc_var GetFatherBloc() override;
  void UnsetFatherBloc() override;

  int IsAncestor(const QORISpecObject_var& feature, const QORISpecObject_var& other);  // 0: the other is the part
  void SetNewFatherBlocAndUnsetExternalCsts(QORIBloc_var& child, QORIBloc_var& father);
  Objects LinkedCsts();  // that name the feature as an element

 protected:
  QORBlocFix FixState(QORBlocFix unset);  // as stored, 0 for a number that means none
};

// Shapes stay where they are until told otherwise. They write themselves to the trace like other geometry.
class QORMfShapeBloc : public QORMfMFBlocPRT {
  QOR_CLASS(QORMfShapeBloc, QORBaseUnknown)
  QORBlocFix IsFixed() override;
};
