#pragma once
// Looks through the features that a feature holds, and at the links that lead into and out of them.
#include "PartVerbs/interfaces/QORISpecScan.h"
#include "features/QORISpecObject.h"

class QORSpecScanExt : public qor::Answers<qor::Object, QORISpecScan> {
  QOR_CLASS(QORSpecScanExt, QORBaseUnknown)

  QORListValQORISpecObject_var* ListComponents() override;
  int ListAllComponents(QORListValQORISpecObject_var*& list) override;
  QORISpecObject* GetFather() override;
  QORListValQORISpecObject_var* ListAncestors() override;
  QORListValQORISpecAttribute_var* ListInputAttributes() override;
  QORListValQORISpecObject_var* ListInputFeatures() override;
  QORListValQORISpecAttribute_var* ListExternalLinks(const QORListValQORISpecObject_var* scope) override;
  QORListValQORISpecObject_var* ListExternalInputFeatures() override;
  QORListValQORISpecAttribute_var* ListExternalPointingAttributes() override;
  QORListValQORISpecObject_var* ListExternalPointingFeatures() override;
  int CountExternalPointingFeatures() override;
  int CountExternalPointingFeaturesUnder(const QORBaseUnknown_var& root) override;
  QORListValQORISpecObject_var* ListFreeComponents() override;
  int IsUnder(const QORBaseUnknown_var& root) override;
  QORListValQORISpecAttribute_var* ListOutputAttributes() override;
  QORListValQORISpecObject_var* ListOutputFeatures() override;
  QORListValQORISpecAttribute_var* ListNeutralAttributes() override;
};
