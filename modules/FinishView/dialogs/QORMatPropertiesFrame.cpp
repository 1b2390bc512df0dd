#include "FinishView/dialogs/QORMatPropertiesFrame.h"

#include <algorithm>
#include <memory>

#include "FinishView/dialogs/QORMatPropertiesDialog.h"
#include "commands/frame/QORIRootProperties.h"
#include "features/QORISpecObject.h"
#include "panels/QOREditorManager.h"
#include "panels/QOREditorPage.h"

QOR_REGISTER(QORMatPropertiesFrame, Implementation, "MaterialUI")

QORMatPropertiesFrame::QORMatPropertiesFrame(QORDialog* parent, const QORString& name, unsigned long style)
    : QORDlgFrame(parent, name, style), tabs(new QORDlgTabContainer(this, "PropertiesEditor", 0)) {
  AttachFourSides(tabs);
  AddAnalyseNotificationCB(tabs, tabs->GetTabSelectNotification(), &QORMatPropertiesFrame::TabSelectedCB);
  QOREditorManager::GetEditorManager()->SetNormalMode();
}

QORListValQORBaseUnknown_var QORMatPropertiesFrame::ExtractFor(const QORIEditProperties_var& editor) const {
  QORListValQORBaseUnknown_var extracted;
  editor->ExtractFromSelection(extracted, selection);
  return extracted;
}

void QORMatPropertiesFrame::SetSelection(const QORPathElement_var& path, int given) {
  if (!path) return;
  for (Page& page : pages) page.tab->RequestDelayedDestruction();
  pages.clear();
  current = nullptr;
  selection.RemoveAll();
  selection.Append(path);
  mode = given;
  BuildPages();
  if (pages.empty()) return;
  ShowPage(pages.front());
  tabs->SetSelectedPage(current->tab, 0);
}

// Materials could be painted like all features, but nobody would see it: they name the pages that say something.
static bool Names(const QORBaseUnknown_var& selected, const QORIEditProperties_var& editor) {
  auto* path = static_cast<QORPathElement*>(selected->GetImpl());
  QORIRootProperties_var object = qor::Take(path->SearchObject(QORIRootProperties::ClassName()));
  std::unique_ptr<QORListValQORUnicodeString> names(object ? object->GetListOfEditors() : nullptr);
  return !names || names->Locate(editor->GetImpl()->IsA());
}

// All pages are as large as the largest asks for. Small codes stand for usual sizes, others are pixels.
static std::pair<int, int> SizeOf(int code, bool inMaterialDialog) {
  if (code == 1) return {235, 485};
  if (code == 2 || code == 3) return inMaterialDialog ? std::pair(400, 360) : std::pair(325, 340);
  return {code, code};
}

void QORMatPropertiesFrame::BuildPages() {
  auto* manager = QOREditorManager::GetEditorManager();
  int largest = 1;
  for (int i = 1; i <= manager->GetEditorNbr(); ++i) {
    QORIEditProperties_var editor = manager->GetEditor(i);
    if (!Names(selection[1], editor) || !ExtractFor(editor).Size()) continue;
    int size = 1;
    editor->SetEditorSize(size);
    largest = std::max(largest, size);
    QORUnicodeString title = editor->GetEditorTitle();
    std::string name = "PropCont" + title.ToUtf8();
    auto* tab = new QORDlgTabPage(tabs, name.c_str());
    tab->SetTitle(title);
    auto* content = new QOREditorPage(tab, ("Cont" + name).c_str());
    tab->AttachFourSides(content);
    pages.push_back({editor, tab, content});
  }
  auto [width, height] = SizeOf(largest, dynamic_cast<QORMatPropertiesDialog*>(GetParent()) != nullptr);
  for (Page& page : pages) {
    page.tab->SetRectPosition(250, 250);
    page.tab->SetRectDimensions(width, height);
  }
}

void QORMatPropertiesFrame::ShowPage(Page& page) {
  current = &page;
  if (page.content->IsBuilt()) return;
  page.content->SetBuilt();
  page.editor->BuildEditor(page.content);
  page.editor->SetPropertyValue(ExtractFor(page.editor), mode);
}

void QORMatPropertiesFrame::TabSelectedCB(QORCommand*, QORNotification*, void*) {
  auto chosen = std::ranges::find(pages, tabs->GetSelectedPage(), &Page::tab);
  if (chosen == pages.end() || &*chosen == current) return;
  if (current) current->editor->CloseWindowFromEditor();
  ShowPage(*chosen);
}

void QORMatPropertiesFrame::ForBuilt(void (QORIEditProperties::*work)(const QORListValQORBaseUnknown_var&)) {
  for (Page& page : pages)
    if (page.content->IsBuilt()) (page.editor.operator->()->*work)(ExtractFor(page.editor));
}

void QORMatPropertiesFrame::Commit() { ForBuilt(&QORIEditProperties::CommitModification); }

void QORMatPropertiesFrame::Cancel() { ForBuilt(&QORIEditProperties::CancelModification); }
