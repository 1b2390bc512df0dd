#pragma once
// The state of the workbench after an update that failed. This selector stands in place of the former one, over which
// commands go on running, and shows the panel of failed features. It ends with the next update that succeeds, when the
// user closes the panel, or when an action of the panel starts a command.
#include "commands/dialogs/QORCommandSelector.h"
#include "features/QORISpecObject.h"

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
  static QORCommandSelector* GetTopCommandSelector();  // the former one while this state lasts
  static int SetOldSelectorAsDefault();                // ends the state; E_FAIL outside it

 private:
  void RemovePanel();

  qor::Weak<QORCommandSelector> oldSelector;
  qor::Weak<QORPrtUpdatePanErr> panel;
};
