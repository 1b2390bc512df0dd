#pragma once
// One page of properties.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

class QORDialog;

class QORIEditProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIEditProperties, QORBaseUnknown, "dd42535e-dc6a-545b-bbde-ce6975c709cb", "ApplicationFrame")
  // What of the selection the page edits; nothing: no page.
  virtual void ExtractFromSelection(QORListValQORBaseUnknown_var& extracted,
                                    const QORListValQORBaseUnknown_var& selection) = 0;
  virtual void BuildEditor(QORDialog* parent) = 0;
  virtual void SetPropertyValue(const QORListValQORBaseUnknown_var& extracted, int mode) = 0;
  virtual void CommitModification(const QORListValQORBaseUnknown_var& extracted) = 0;
  virtual void CancelModification(const QORListValQORBaseUnknown_var& extracted) = 0;
  virtual void CloseWindowFromEditor() = 0;
  virtual QORUnicodeString GetEditorTitle() = 0;
  virtual void SetEditorSize(int& size) = 0;  // a code from 1, or pixels
  virtual int GetUndoFromEditor() = 0;
};
QOR_HANDLE(QORIEditProperties)
