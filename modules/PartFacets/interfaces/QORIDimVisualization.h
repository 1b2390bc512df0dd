#pragma once
// Dimension records of a feature.
#include "system/component.h"

QOR_DECLARE(QORICkeParm)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIDimProvider)
class QORDimMath;
class QORDimSolution;
class QORDimTempCst;

class QORIDimVisualization : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimVisualization, QORBaseUnknown, "81df1991-a27b-1020-8679-08006909900e", "MecModInterfaces")
  virtual void Register(QORIDimProvider_var provider) = 0;
  virtual void GetDimSolutions(QORDimSolution& solution) = 0;
  virtual void GetElements(const QORICkeParm_var& parameter, QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                           QORBaseUnknown_var& element3) = 0;
  virtual void GetElementsWithContainer(const QORICkeParm_var& parameter, QORBaseUnknown_var& element1,
                                        QORBaseUnknown_var& element2, QORBaseUnknown_var& element3,
                                        QORIContainer_var& container) = 0;
  virtual void GetQuickTempDimension(QORICkeParm_var& parameter, QORDimTempCst& record, QORDimMath& math, int mode) = 0;
};
QOR_HANDLE(QORIDimVisualization)
