#include "panels/QORDlgTabContainer.h"

#include <algorithm>

QORDlgTabPage::QORDlgTabPage(QORDlgTabContainer* container, const QORString& name, unsigned long style)
    : QORDlgFrame(container, name, style) {}

bool QORDlgTabPage::IsShown() const {
  auto* container = dynamic_cast<QORDlgTabContainer*>(GetParent());
  return (!container || container->GetSelectedPage() == this) && QORDlgFrame::IsShown();
}

std::vector<QORDlgTabPage*> QORDlgTabContainer::GetPages() const {
  std::vector<QORDlgTabPage*> pages;
  for (QORDialog* widget : GetWidgets())
    if (auto* page = dynamic_cast<QORDlgTabPage*>(widget)) pages.push_back(page);
  return pages;
}

void QORDlgTabContainer::SetSelectedPage(QORDlgTabPage* page, int notify) {
  selected = page;
  Touch();
  if (notify) Tell<QORDlgSelectNotification>();
}

QORDlgTabPage* QORDlgTabContainer::GetSelectedPage() const {
  if (selected) return selected;
  auto pages = GetPages();
  return pages.empty() ? nullptr : pages[0];
}

int QORDlgTabContainer::TakeLines(const std::vector<int>& lines) {
  auto pages = GetPages();
  if (lines.size() != 1 || lines[0] < 0 || size_t(lines[0]) >= pages.size()) return 0;
  if (pages[lines[0]] != GetSelectedPage()) SetSelectedPage(pages[lines[0]], 1);
  return 1;
}

std::vector<QORUnicodeString> QORDlgTabContainer::GetChoices() const {
  std::vector<QORUnicodeString> titles;
  for (auto* page : GetPages()) titles.push_back(page->GetTitle());
  return titles;
}

QORUnicodeString QORDlgTabContainer::GetShownValue() const {
  auto* page = GetSelectedPage();
  return page ? page->GetTitle() : "";
}
