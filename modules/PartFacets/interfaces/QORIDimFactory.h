#pragma once
// Makes dimension features in a container.
#include "system/component.h"

QOR_DECLARE(QORICkeParm)
QOR_DECLARE(QORIDimCst)
QOR_DECLARE(QORIDimDimensionStyle)
QOR_DECLARE(QORISpecObject)

class QORIDimFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimFactory, QORBaseUnknown, "7094d674-b423-11d1-98c5-00805f852731", "MecModInterfaces")
  virtual void Init() = 0;
  virtual QORIDimCst_var CreateDimension(const QORISpecObject_var& type) = 0;
  virtual QORIDimCst_var CreateParameterDimension(const QORICkeParm_var& parameter) = 0;
  virtual QORIDimDimensionStyle_var CreateDimensionStyle() = 0;
  virtual QORIDimDimensionStyle_var CreateIconicStyle(const QORIDimCst_var& dimension, int, int) = 0;
  virtual QORISpecObject_var GetIconPlug(const QORBaseUnknown_var& element) = 0;
  virtual QORISpecObject_var CreateIconPlug(const QORBaseUnknown_var& father, const QORISpecObject_var& element) = 0;
};
QOR_HANDLE(QORIDimFactory)
