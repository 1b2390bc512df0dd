#pragma once
// Base classes of extensions that give a feature its place in the knowledge language. They answer from the feature.
#include "knowledge/QORICkeFeature.h"
#include "knowledge/QORICkeNaming.h"
#include "knowledge/QORICkeParm.h"

class QORCkeNaming : public qor::Answers<qor::Object, QORICkeNaming> {
  QOR_CLASS(QORCkeNaming, QORBaseUnknown)
  QORUnicodeString Name() override;
  void Rename(const QORUnicodeString& name) override;
  QORUnicodeString Show() override;
  QORICkeType_var Type() override;  // that of its QORICkeFeature
  QORUnicodeString Comment() override;
  void SetComment(const QORUnicodeString& comment) override;
  int UserAccess() override;
  void SetUserAccess(int level) override;
};

class QORCkeFeature : public qor::Answers<qor::Object, QORICkeFeature> {
  QOR_CLASS(QORCkeFeature, QORBaseUnknown)
  QORICkeType_var GetType() override;         // empty
  virtual QORICkeParm_var SelectedLiteral();  // the parameter meant when the feature is picked for one; empty
  QORUnicodeString GetVariableName() override;
  void SetVariableName(const QORUnicodeString& name) override;
  QORUnicodeString Pathname() override;  // names below the top feature
  QORUnicodeString Function() override;  // empty
};
