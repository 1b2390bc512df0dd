#pragma once
// Finds the constraints that are possible between elements.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORICstData)
class QORMfPossibleCst;
using QORListPtrQORMfPossibleCst = QORListPtr<QORMfPossibleCst*>;

class QORICstAnalyse : public QORBaseUnknown {
  QOR_INTERFACE(QORICstAnalyse, QORBaseUnknown, "8100813d-690d-0000-0280-030bf0000000", "RidadudovaZavuzaz")
  virtual QORListPtrQORMfPossibleCst GivePossibleCst(const QORBaseUnknown_var& element1,
                                                     const QORBaseUnknown_var& element2,
                                                     const QORBaseUnknown_var& element3,
                                                     QORListValQORICstData_var types) = 0;
  virtual int CanCreateDrivingCst(int type, const QORBaseUnknown_var& element1) = 0;
  virtual int CanCreateDrivingCst(int type, const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2) = 0;
  virtual int CanCreateDrivingCst(int type, const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                  const QORBaseUnknown_var& element3) = 0;
};
QOR_HANDLE(QORICstAnalyse)
