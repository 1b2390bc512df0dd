#pragma once
// The state of the workbench after an update that failed. This selector stands in place of the former one, over which
// commands go on running, and shows a panel of failed features for each document that has some. A panel ends when the
// whole part is up to date again, when nothing is left of what it shows, when the user closes it, or when one of its
// actions starts a command; this state ends with the last panel.
#include <map>

#include "commands/dialogs/QORCommandSelector.h"
#include "features/QORISpecObject.h"

class QORDocument;
class QORPrtUpdatePanErr;
class QORUpdateUI;

class QORPrtUpdateCommandSelector : public QORCommandSelector {
  QOR_CLASS(QORPrtUpdateCommandSelector, QORCommandSelector)
  QORPrtUpdateCommandSelector();
  ~QORPrtUpdateCommandSelector() override;

  int Activate(QORCommand*, QORNotification*) override;

  QORCommandSelector* GetOldSelector() const { return oldSelector; }

  int RestoreOldSelector();
  void InitWith(const QORISpecObject_var& feature, const QORListValQORISpecObject_var& failed, QORUpdateUI* updateUI);

  // The one in force, null without one.
  static QORPrtUpdateCommandSelector* GetCurrent();
  static QORCommandSelector* GetTopCommandSelector();         // the former one while this state lasts
  static int SetOldSelectorAsDefault();                       // ends the state; E_FAIL outside it
  static bool HasPanelFor(const QORBaseUnknown_var& object);  // in the document of the object something failed
  // What failed there is mended, or left to the user. For null, only panels end that nothing is left of.
  static void EndFor(const QORBaseUnknown_var& object);

 private:
  void RemovePanel(const QORDocument* document);

  qor::Weak<QORCommandSelector> oldSelector;
  std::map<const QORDocument*, qor::Weak<QORPrtUpdatePanErr>> panels;
};
