#pragma once
// The tabs of all property pages that take what is selected. A page is built when it is first shown; only those built
// are committed or cancelled.
#include <vector>

#include "commands/frame/QORIEditProperties.h"
#include "features/paths/QORPathElement.h"
#include "panels/QORDlgTabContainer.h"

class QOREditorPage;

class QORMatPropertiesFrame : public QORDlgFrame {
  QOR_CLASS(QORMatPropertiesFrame, QORCommand)
  static constexpr bool CreatedByName = false;

  QORMatPropertiesFrame(QORDialog* parent, const QORString& name, unsigned long style);
  void SetSelection(const QORPathElement_var& path, int mode);
  void Commit();
  void Cancel();

 private:
  struct Page {
    QORIEditProperties_var editor;
    QORDlgTabPage* tab;
    QOREditorPage* content;
  };

  QORListValQORBaseUnknown_var ExtractFor(const QORIEditProperties_var& editor) const;
  void BuildPages();
  void ShowPage(Page& page);
  void ForBuilt(void (QORIEditProperties::*work)(const QORListValQORBaseUnknown_var&));
  void TabSelectedCB(QORCommand*, QORNotification*, void*);

  QORDlgTabContainer* tabs;
  std::vector<Page> pages;
  Page* current = nullptr;
  QORListValQORBaseUnknown_var selection;
  int mode = 1;
};
