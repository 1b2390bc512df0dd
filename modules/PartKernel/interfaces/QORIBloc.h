#pragma once
// A set that moves as one.
#include "PartKernel/interfaces/constraint_codes.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORIBloc)
QOR_DECLARE(QORICst)
QOR_DECLARE(QORIDomain)
class QORUnicodeString;

class QORIBloc : public QORBaseUnknown {
  QOR_INTERFACE(QORIBloc, QORBaseUnknown, "81007d46-e013-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual void AddCst(QORICst_var constraint) = 0;
  virtual QORListValQORBaseUnknown_var ListCsts() = 0;
  virtual QORListValQORBaseUnknown_var ListInternalCsts() = 0;
  virtual QORListValQORBaseUnknown_var ListExternalCsts(QORListValQORBaseUnknown_var& outsideElements,
                                                        QORBaseUnknown_var element) = 0;

  virtual QORBlocFix IsFixed() = 0;
  virtual void SetFixed(QORBlocFix state) = 0;
  virtual QORBlocRigid IsRigid() = 0;
  virtual void SetRigid(QORBlocRigid state) = 0;

  virtual void AddBloc(QORIBloc_var bloc) = 0;
  virtual QORListValQORBaseUnknown_var ListBlocs() = 0;
  virtual QORListValQORBaseUnknown_var ListInternalBlocs() = 0;
  virtual QORIBloc_var GetFatherBloc() = 0;
  virtual QORListValQORBaseUnknown_var ListFatherBlocs() = 0;
  virtual void UnsetFatherBloc() = 0;

  virtual int Solve(QORListValQORICst_var& constraints, QORIDomain_var domain) = 0;
  virtual int Solve(QORIDomain_var domain) = 0;

  virtual void ListConnectedCsts(QORListValQORBaseUnknown_var& constraints,
                                 QORListValQORBaseUnknown_var& blocs) const = 0;
  virtual void ListConnectedDrivingCsts(QORListValQORBaseUnknown_var& constraints,
                                        QORListValQORBaseUnknown_var& blocs) const = 0;
  virtual QORListValQORBaseUnknown_var GetCstsOnElement(QORListValQORBaseUnknown_var& outsideElements,
                                                        const QORBaseUnknown_var& element) = 0;
  virtual QORListValQORBaseUnknown_var GetCstsOnElement(int numberOfElements,
                                                        QORListValQORBaseUnknown_var& outsideElements,
                                                        const QORBaseUnknown_var& element) = 0;
  virtual QORListValQORBaseUnknown_var GetCstsOnElement(const QORUnicodeString& mode,
                                                        QORListValQORBaseUnknown_var& outsideElements,
                                                        const QORBaseUnknown_var& element) = 0;
  virtual QORListValQORBaseUnknown_var GetCstsOnElement(const QORUnicodeString& mode, int numberOfElements,
                                                        QORListValQORBaseUnknown_var& outsideElements,
                                                        const QORBaseUnknown_var& element) = 0;
};
QOR_HANDLE(QORIBloc)
