#pragma once
// Sub-tree of a feature and links across its border.
// Lists and the father belong to the caller.
#include "system/component.h"

QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)

class QORISpecScan : public QORBaseUnknown {
  QOR_INTERFACE(QORISpecScan, QORBaseUnknown, "88dd044d-7830-0000-0280-020c94000000", "MechanicalCommands")
  virtual QORListValQORISpecObject_var* ListComponents() = 0;
  virtual int ListAllComponents(QORListValQORISpecObject_var*& list) = 0;
  virtual QORISpecObject* GetFather() = 0;
  virtual QORListValQORISpecObject_var* ListAncestors() = 0;
  virtual QORListValQORISpecAttribute_var* ListInputAttributes() = 0;
  virtual QORListValQORISpecObject_var* ListInputFeatures() = 0;
  virtual QORListValQORISpecAttribute_var* ListExternalLinks(const QORListValQORISpecObject_var* scope) = 0;
  virtual QORListValQORISpecObject_var* ListExternalInputFeatures() = 0;
  virtual QORListValQORISpecAttribute_var* ListExternalPointingAttributes() = 0;
  virtual QORListValQORISpecObject_var* ListExternalPointingFeatures() = 0;
  virtual int CountExternalPointingFeatures() = 0;
  virtual int CountExternalPointingFeaturesUnder(const QORBaseUnknown_var& root) = 0;
  virtual QORListValQORISpecObject_var* ListFreeComponents() = 0;
  virtual int IsUnder(const QORBaseUnknown_var& root) = 0;
  virtual QORListValQORISpecAttribute_var* ListOutputAttributes() = 0;
  virtual QORListValQORISpecObject_var* ListOutputFeatures() = 0;
  virtual QORListValQORISpecAttribute_var* ListNeutralAttributes() = 0;
};
QOR_HANDLE(QORISpecScan)
