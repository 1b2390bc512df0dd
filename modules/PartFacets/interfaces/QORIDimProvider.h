#pragma once
// Dimensions of parameters, their styles.
#include "system/component.h"

QOR_DECLARE(QORICkeParm)
QOR_DECLARE(QORIDimCst)
QOR_DECLARE(QORIDimDimensionStyle)
QOR_DECLARE(QORIDimFilter)
QOR_DECLARE(QORISpecObject)
class QORDimFeatHook;

class QORIDimProvider : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimProvider, QORBaseUnknown, "81df1992-a27b-1020-8679-08006909900e", "MecModInterfaces")
  virtual void Init() = 0;
  virtual void CreateParameter(QORDimFeatHook& hook, QORICkeParm_var& parameter) = 0;
  virtual QORIDimCst_var CreateParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) = 0;
  virtual QORIDimFilter_var GetFilterObject() = 0;
  virtual QORDimFeatHook& Do(QORISpecObject_var feature) = 0;
  virtual void Done(QORDimFeatHook& hook) = 0;
  virtual QORIDimDimensionStyle_var Look(QORIDimCst_var dimension) = 0;
  virtual QORIDimDimensionStyle_var CreateStyle(QORIDimCst_var dimension) = 0;
  virtual QORIDimDimensionStyle_var CreateStyle(int kind) = 0;
  virtual QORIDimCst_var InternalCreateParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) = 0;
  virtual void RemoveParameter(QORISpecObject_var& feature, QORICkeParm_var& parameter) = 0;
  virtual QORIDimCst_var LocateParameter(const QORISpecObject_var& feature, const QORICkeParm_var& parameter) = 0;
};
QOR_HANDLE(QORIDimProvider)
