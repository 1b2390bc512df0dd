#pragma once
// A dialog with a tab for each page. A page is built when it is first shown; only those built are committed.
#include <functional>

#include "panels/DialogCommand.h"
#include "panels/QORDlgTabContainer.h"
#include "panels/QOREditorPage.h"
#include "panels/entries.h"

namespace qor {
class PagesCommand : public DialogCommand {
 public:
  struct Page {
    QORUnicodeString title;
    std::function<void(QOREditorPage*)> build;
    std::function<void()> commit, cancel, close;
    QOREditorPage* frame = nullptr;
  };

  using DialogCommand::DialogCommand;

 protected:
  QORDlgDialog* Build() override;  // null without pages

  bool Commit() override {
    ForBuilt(&Page::commit);
    ForgetEntries(GetDialog());
    return true;
  }

  void Refuse() override { ForBuilt(&Page::cancel); }

  void Closed() override { ForBuilt(&Page::close); }

  bool HasApply() const override { return true; }

  std::vector<Page> pages;
  Page& GetShownPage();

 private:
  void ForBuilt(std::function<void()> Page::*work);
  void OnTab(QORCommand*, QORNotification*, void*);
  QORDlgTabContainer* tabs = nullptr;
};
}  // namespace qor
