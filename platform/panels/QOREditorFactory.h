#pragma once
// Base of the factories of editors: each makes editors of one class and supports the name of that class.
//   class QORSelectEditorFactory : public qor::Answers<QOREditorFactory, QORISelectEditorFactory> {
//     QOR_CLASS(QORSelectEditorFactory, QOREditorFactory)
//     QORSelectEditorFactory() : Answers("QORSelectEditor") {}
//   };
//   QOR_REGISTER(QORSelectEditorFactory, DataExtension, "Framework", "QOREditorManager", "QOREditorManager2")
//   QOR_ANSWERS(QORSelectEditorFactory, QORISelectEditorFactory)
// QORISelectEditorFactory derives virtually from QORIGenericFactory.
#include "commands/workshops/QORIGenericFactory.h"

class QOREditorFactory : public qor::Answers<qor::Object, QORIGenericFactory> {
  QOR_CLASS(QOREditorFactory, QORBaseUnknown)

  explicit QOREditorFactory(const char* editorClass) : editorClass(editorClass) {}

  unsigned char Support(const QORUnicodeString& name) const override { return name == editorClass.c_str(); }

  QORBaseUnknown* Create(const QORUnicodeString& interfaceName) const override;

 private:
  std::string editorClass;
};
