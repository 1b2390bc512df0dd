#pragma once
// Father of the started commands; hands what the user picks to the running one.
#include "commands/dialogs/QORCommand.h"

class QORCommandSelector : public QORCommand {
  QOR_CLASS(QORCommandSelector, QORCommand)
  explicit QORCommandSelector(const QORString& name = "", QORCommand* father = nullptr);
  ~QORCommandSelector() override;  // the default selector takes the children

  static QORCommandSelector* GetDefaultCommandSelectorInstance();
  static void SetDefaultCommandSelectorInstance(QORCommandSelector*);

  void SetSelectorMode(int given) { selectorMode = given; }

  int GetSelectorMode() const { return selectorMode; }

  int AnalyseNotification(QORCommand* from, QORNotification*) override;

 private:
  int selectorMode = 0;
};
