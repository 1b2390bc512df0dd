#pragma once
// A constraint during a solve, with its cache.
#include "system/component.h"

QOR_DECLARE(QORIExtBloc)
class QORSolverSet;

class QORIExtCst : public QORBaseUnknown {
  QOR_INTERFACE(QORIExtCst, QORBaseUnknown, "810090ad-13de-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual void LoadBloc(int element, QORSolverSet* father, QORSolverSet** loaded) = 0;
  virtual QORListValQORIExtBloc_var& ListExtBlocs() = 0;
  virtual QORListValQORIExtBloc_var& ListElementExtBlocs(int element) = 0;
  virtual QORListValQORBaseUnknown_var& ListElementBlocs(int element) = 0;
  virtual void AddElementBloc(int element, const QORBaseUnknown_var& bloc) = 0;
  virtual int ModifyBloc(const int& position, const QORIExtBloc_var& bloc) = 0;
  virtual void GetCachedElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                                 QORBaseUnknown_var& element3) = 0;
  virtual void ResetSolverData() = 0;
  virtual int GetType1() = 0;
  virtual int GetType2() = 0;
  virtual double GetBlocDim1(int kind) = 0;
  virtual double GetBlocDim2(int kind) = 0;
  virtual void SetSolverState(int state) = 0;
  virtual int GetSolverState() = 0;
};
QOR_HANDLE(QORIExtCst)
