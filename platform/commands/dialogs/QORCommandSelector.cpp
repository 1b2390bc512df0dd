#include "commands/dialogs/QORCommandSelector.h"

#include "commands/dialogs/QORCommandStack.h"
#include "commands/headers/delivery.h"
#include "commands/history/turn.h"

QOR_REGISTER(QORCommandSelector, Implementation, "CommandKit")

static qor::Weak<QORCommandSelector> byDefault;

QORCommandSelector::QORCommandSelector(const QORString& name, QORCommand* father) : QORCommand(father, name) {}

QORCommandSelector::~QORCommandSelector() {
  if (byDefault.Get() == this) byDefault = nullptr;
  QORCommandSelector* heir = GetDefaultCommandSelectorInstance();
  auto children = GetChildren();
  for (auto* child : children) child->SetFather(heir);
}

// There is always one, so that commands run without an editor too.
QORCommandSelector* QORCommandSelector::GetDefaultCommandSelectorInstance() {
  static auto* first = new QORCommandSelector("QORCommandSelector");
  if (!byDefault) byDefault = first;
  return byDefault;
}

void QORCommandSelector::SetDefaultCommandSelectorInstance(QORCommandSelector* selector) { byDefault = selector; }

int QORCommandSelector::AnalyseNotification(QORCommand* from, QORNotification* notification) {
  QORCommand* running = qor::CurrentCommands().GetRunning();
  if (running && !qor::Delivery::Passed(running, notification))
    qor::Delivery::HandOver(running, notification);
  else
    QORCommand::AnalyseNotification(from, notification);
  return 0;
}
