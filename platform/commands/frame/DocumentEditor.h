#pragma once
// Base of what gives a document its editor: the editor is made when somebody asks for it, and forgotten once it is
// closed.
//   class PageEditor : public qor::DocumentEditor {
//     QOR_CLASS(PageEditor, QORBaseUnknown)
//     void Equip(QORFrmEditor& editor) override;
//   };
//   QOR_REGISTER(PageEditor, DataExtension, "Shop", "Page")
//   QOR_ANSWERS(PageEditor, QORIEditor)
#include "commands/frame/QORIEditor.h"
#include "features/documents/QORDocument.h"
#include "system/events.h"

namespace qor {
class DocumentEditor : public Answers<Object, QORIEditor> {
 public:
  ~DocumentEditor() override;
  QORFrmEditor* GetEditor() override;

 protected:
  virtual void Equip(QORFrmEditor& made) = 0;  // with what people drag from it and drop on it

  QORDocument& Document() const { return *static_cast<QORDocument*>(GetImpl()); }

 private:
  void OnClosed(const char*, void* closed, QORNotification*, void*, long);
  void Forget();

  QORFrmEditor* editor = nullptr;  // of the frame, while it is open
};
}  // namespace qor
