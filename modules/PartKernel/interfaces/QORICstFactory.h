#pragma once
// Makes constraints and blocs.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORIBloc)
QOR_DECLARE(QORICkeParm)
QOR_DECLARE(QORICst)
class QORMfPossibleCst;

class QORICstFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORICstFactory, QORBaseUnknown, "8100817c-ad87-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual QORICst_var CreateConstraint(int type, const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                       const QORICkeParm_var& value, QORUnicodeString mode) = 0;
  virtual QORICst_var CreateStdConstraint(int type, const QORBaseUnknown_var& element1,
                                          const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3,
                                          double value, QORUnicodeString mode) = 0;
  virtual QORICst_var CreateStdConstraint(int type, const QORBaseUnknown_var& element1,
                                          const QORBaseUnknown_var& element2, double value, QORUnicodeString mode) = 0;
  virtual QORICst_var CreateStdConstraint(int type, const QORBaseUnknown_var& element1, double value,
                                          QORUnicodeString mode) = 0;
  virtual QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                           const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3,
                                           double value, QORUnicodeString mode) = 0;
  virtual QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                           const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3,
                                           const QORICkeParm_var& value, QORUnicodeString mode) = 0;
  virtual QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                           const QORBaseUnknown_var& element2, double value, QORUnicodeString mode) = 0;
  virtual QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                           const QORBaseUnknown_var& element2, const QORICkeParm_var& value,
                                           QORUnicodeString mode) = 0;
  virtual QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                           double value, QORUnicodeString mode) = 0;
  virtual QORICst_var CreateUserConstraint(const QORBaseUnknown_var& userType, const QORBaseUnknown_var& element1,
                                           const QORICkeParm_var& value, QORUnicodeString mode) = 0;
  virtual QORICst_var CreatePossibleConstraint(const QORMfPossibleCst* possible, QORUnicodeString mode) = 0;

  virtual QORIBloc_var BuildBloc(QORBaseUnknown_var element) = 0;
  virtual QORIBloc_var BuildBlocAncestry(QORBaseUnknown_var object) = 0;
  virtual QORIBloc_var BuildBlocs(int type, QORBaseUnknown_var element1, QORBaseUnknown_var element2,
                                  QORBaseUnknown_var element3, QORIBloc_var& bloc1, QORIBloc_var& bloc2,
                                  QORIBloc_var& bloc3) = 0;
};
QOR_HANDLE(QORICstFactory)
