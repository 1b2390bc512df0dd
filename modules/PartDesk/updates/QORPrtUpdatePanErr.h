#pragma once
// Lists the features that failed an update with what is wrong, and offers to edit, deactivate, isolate or delete those
// selected in the list.
#include "PartDesk/services/QORMuiInterfaceFilter.h"
#include "PartDesk/updates/QORMMUIForHL.h"
#include "features/QORISpecObject.h"
#include "features/records/Ref.h"
#include "panels/QORFrmDialog.h"

class QORCommandHeader;
class QORDlgMultiList;
class QORUpdateUI;

class QORPrtUpdatePanErr : public QORFrmDialog {
 public:
  QORPrtUpdatePanErr(const QORISpecObject_var& feature, const QORListValQORISpecObject_var& failed,
                     QORUpdateUI* updateUI);
  ~QORPrtUpdatePanErr() override;
  const char* GetResourceFilename(int level) override;

  bool HasErrors() const;  // some of what it lists still fails
  void PreventDelete();    // takes back what it shows before it goes

 private:
  struct Actions {
    bool edit = true, deactivate = true, isolate = true, remove = true;
  };

  void SetTitles(const QORISpecObject_var& feature);
  void Build();
  void Purge(const QORListValQORISpecObject_var& features);
  void InitList();
  void ForgetMarked();
  void HighlightMarked();
  void StartOnMarked(const char* header);
  Actions FindActions(const std::vector<int>& lines);
  void OpenMenu(QORCommand*, QORNotification*, void*);
  void StartHeader(QORCommand*, QORNotification*, void* header);
  void End(QORCommand*, QORNotification*, void*);
  void OnUndo(const char*, void*, QORNotification*, void*, long);
  void OnClosed(const char*, void* closed, QORNotification*, void*, long);
  void SelList(QORCommand*, QORNotification*, void*);
  int FindLostEdge() const;
  void SelEdit(QORCommand*, QORNotification*, void*);
  void SelDelete(QORCommand*, QORNotification*, void*);
  void SelInactive(QORCommand*, QORNotification*, void*);
  void SelIsolate(QORCommand*, QORNotification*, void*);

  void* failedIn;              // the editor; the panel closes with it
  QORISpecObject_var feature;  // whose update failed
  QORPathElement path;         // of what the user works in
  QORMMUIForHL highlighter{QORMMUIForHL::CurrentSelection};
  QORListValQORBaseUnknown_var shown, marked;  // a line for each; those selected
  QORMuiInterfaceFilter filter;
  features::Ref<QORUpdateUI> updateUI;
  QORDlgMultiList* list = nullptr;
  QORDlgPushButton *edit = nullptr, *deactivate = nullptr, *isolate = nullptr, *remove = nullptr;
};
