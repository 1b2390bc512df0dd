#pragma once
// Input and output of shape and open features.
#include "system/component.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)

class QORIShapeInOutAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORIShapeInOutAccess, QORBaseUnknown, "9bb8db54-b14b-11d2-99a8-0004ac9617e5", "RidadudovaZavuzaz")
  virtual int GetPreviousShapeFeature(QORISpecObject_var& feature) = 0;
  virtual int GetResultOUTFeature(QORBaseUnknown_var& result) = 0;
  virtual int GetBodyIN(QORBody_var& body) = 0;
  virtual int GetBodyOUT(QORBody_var& body) = 0;
  virtual int GetResultINAttribute(QORISpecAttribute_var& attribute) = 0;
  virtual int GetResultOUTAttribute(QORISpecAttribute_var& attribute) = 0;
  virtual int AppendBodyINAttributes(QORListValQORISpecAttribute_var& attributes) = 0;
  virtual int AppendResultOUTAttribute(QORListValQORISpecAttribute_var& attributes) = 0;
};
QOR_HANDLE(QORIShapeInOutAccess)
