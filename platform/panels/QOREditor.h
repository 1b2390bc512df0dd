#pragma once
// Base of the editors behind the pages of properties and options. What a class derived from it is for, it tells by the
// interface that it answers: QOR_ANSWERS(QORSelectEditor, QORIUserSettings).
#include "commands/frame/QORIEditProperties.h"
#include "commands/frame/QORIUserSettings.h"

class QORDocument;

class QOREditor : public qor::Answers<qor::Object, QORIEditProperties, QORIUserSettings> {
  QOR_CLASS(QOREditor, QORBaseUnknown)

  void BuildEditor(QORDialog* /*page, a QOREditorPage*/) override {}

  void CloseWindowFromEditor() override {}

  QORUnicodeString GetEditorTitle() override { return GetMetaObject()->name; }

  // Properties.
  void ExtractFromSelection(QORListValQORBaseUnknown_var&, const QORListValQORBaseUnknown_var&) override {}

  void SetPropertyValue(const QORListValQORBaseUnknown_var&, int) override {}

  void CommitModification(const QORListValQORBaseUnknown_var&) override {}

  void CancelModification(const QORListValQORBaseUnknown_var&) override {}

  void SetEditorSize(int&) override {}

  int GetUndoFromEditor() override { return 1; }

  // Options.
  void SetUserSettingsValue() override {}

  int CommitModification() override { return 0; }

  int CancelModification() override { return 0; }

  int ResetUserSettingsValue() override { return 0; }

  virtual int QueryAcceptDocument(QORDocument*) { return 1; }  // whether the page is shown while that one is edited

  virtual QORString GetWorkshopIdentifier() { return ""; }

  virtual void GetPageSize(int& /*width*/, int& /*height*/) {}  // in pixels
};
