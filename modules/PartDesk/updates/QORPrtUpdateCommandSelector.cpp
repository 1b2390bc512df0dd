#include "PartDesk/updates/QORPrtUpdateCommandSelector.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/updates/QORPrtUpdatePanErr.h"
#include "commands/frame/QORFrmEditor.h"

QOR_REGISTER(QORPrtUpdateCommandSelector, Implementation, "RidadudovaZavuzazUI", "QORNull")

QORPrtUpdateCommandSelector::QORPrtUpdateCommandSelector()
    : QORCommandSelector("QORPrtUpdateCommandSelector"), oldSelector(GetDefaultCommandSelectorInstance()) {
  if (QORFrmEditor* editor = QORMMUIServices::Editor()) editor->SetCommandSelector(this);
  SetDefaultCommandSelectorInstance(this);
  RequestStatusChange(1);
}

QORPrtUpdateCommandSelector::~QORPrtUpdateCommandSelector() { RestoreOldSelector(); }

int QORPrtUpdateCommandSelector::Activate(QORCommand*, QORNotification*) {
  updateTrace("QORPrtUpdateCommandSelector::Activate");
  return 0;
}

QORPrtUpdateCommandSelector* QORPrtUpdateCommandSelector::GetCurrent() {
  return dynamic_cast<QORPrtUpdateCommandSelector*>(GetDefaultCommandSelectorInstance());
}

QORCommandSelector* QORPrtUpdateCommandSelector::GetTopCommandSelector() {
  QORPrtUpdateCommandSelector* current = GetCurrent();
  return current ? current->GetOldSelector() : GetDefaultCommandSelectorInstance();
}

int QORPrtUpdateCommandSelector::SetOldSelectorAsDefault() {
  QORPrtUpdateCommandSelector* current = GetCurrent();
  return current ? current->RestoreOldSelector() : E_FAIL;
}

void QORPrtUpdateCommandSelector::RemovePanel() {
  if (!panel) return;
  panel->PreventDelete();
  panel->RequestDelayedDestruction();
  panel = nullptr;
}

int QORPrtUpdateCommandSelector::RestoreOldSelector() {
  if (!oldSelector) return 0;
  if (QORFrmEditor* editor = QORMMUIServices::Editor()) editor->SetCommandSelector(oldSelector);
  SetDefaultCommandSelectorInstance(oldSelector);
  RemovePanel();
  SetSelectorMode(0);
  oldSelector = nullptr;
  RequestDelayedDestruction();
  return 0;
}

void QORPrtUpdateCommandSelector::InitWith(const QORISpecObject_var& feature,
                                           const QORListValQORISpecObject_var& failed, QORUpdateUI* updateUI) {
  RemovePanel();
  panel = new QORPrtUpdatePanErr(feature, failed, updateUI);
}
