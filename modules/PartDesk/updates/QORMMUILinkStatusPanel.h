#pragma once
// Lists the imports of parts that could not be synchronised. Closing it empties the reports of the parts shown. It goes
// by itself when all of them follow their sources again, by an update or an undo.
#include "PartDesk/updates/LinkFailures.h"
#include "features/QORISpecObject.h"
#include "panels/QORFrmDialog.h"

class QORDlgMultiList;

class QORMMUILinkStatusPanel : public QORFrmDialog {
 public:
  QORMMUILinkStatusPanel();
  ~QORMMUILinkStatusPanel() override;
  void Build();
  void AddObject(const QORBaseUnknown_var& part);
  void AddFeatures(const QORListValQORISpecObject_var& parts);
  void AddObjects(const QORListValQORBaseUnknown_var& parts);

  static void CloseMended();
  static void ShowFailuresOf(const QORListValQORISpecObject_var& parts);  // nothing when all of them follow

  // As long as there is one, nothing is shown: its owner will show the failures of several updates together.
  class Together {
   public:
    Together() { ++count; }

    ~Together() { --count; }

    static bool Waits() { return count > 0; }

   private:
    static inline int count = 0;
  };

 private:
  static void CloseOutdated(const QORListValQORISpecObject_var& updated);

  void OnUndo(const char*, void*, QORNotification*, void*, long);

  void End(QORCommand*, QORNotification*, void*) { RequestDelayedDestruction(); }

  QORDlgMultiList* list = nullptr;
  QORListValQORBaseUnknown_var shown, failed;  // the parts, their imports
  LinkFailures told;
};
