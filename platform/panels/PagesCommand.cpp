#include "panels/PagesCommand.h"

#include <algorithm>

#include "commands/history/turn.h"
#include "panels/QORFrmDialog.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

namespace qor {
static constexpr char texts[] = "QORPageDialogs";

QORDlgDialog* PagesCommand::Build() {
  if (pages.empty()) {
    TellUser(QORMsgCatalog::BuildMessage(texts, (GetName() + ".None").Characters().c_str()));
    return nullptr;
  }
  auto* dialog = new QORFrmDialog(MainWindow(), GetName());
  dialog->AddResourcePath(texts, GetName());
  tabs = new QORDlgTabContainer(dialog, "Pages");
  dialog->AttachFourSides(tabs);
  for (Page& page : pages) {
    auto* tab = new QORDlgTabPage(tabs, page.title.ToUtf8());
    tab->SetTitle(page.title);
    tab->AttachFourSides(page.frame = new QOREditorPage(tab, "Editor"));
  }
  AddAnalyseNotificationCB(tabs, tabs->GetTabSelectNotification(), &PagesCommand::OnTab);
  OnTab(nullptr, nullptr, nullptr);
  return dialog;
}

PagesCommand::Page& PagesCommand::GetShownPage() {
  auto all = tabs->GetPages();
  return pages[std::find(all.begin(), all.end(), tabs->GetSelectedPage()) - all.begin()];
}

void PagesCommand::OnTab(QORCommand*, QORNotification*, void*) {
  Page& page = GetShownPage();
  if (page.frame->IsBuilt()) return;
  page.frame->SetBuilt();
  Guarded([&] { page.build(page.frame); });
}

// An error of one page keeps no other from its work.
void PagesCommand::ForBuilt(std::function<void()> Page::*work) {
  for (Page& page : pages)
    if (page.frame->IsBuilt()) Guarded(page.*work);
}
}  // namespace qor
