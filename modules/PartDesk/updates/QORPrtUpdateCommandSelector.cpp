#include "PartDesk/updates/QORPrtUpdateCommandSelector.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/updates/QORPrtUpdatePanErr.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/documents/QORDocument.h"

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

bool QORPrtUpdateCommandSelector::HasPanelFor(const QORBaseUnknown_var& object) {
  QORPrtUpdateCommandSelector* current = GetCurrent();
  return current && current->panels.contains(QORDocument::Of(object));
}

void QORPrtUpdateCommandSelector::EndFor(const QORBaseUnknown_var& object) {
  QORPrtUpdateCommandSelector* current = GetCurrent();
  if (!current) return;
  for (auto& [document, panel] : std::map(current->panels))
    if (document == QORDocument::Of(object) || !panel || !panel->HasErrors()) current->RemovePanel(document);
  if (current->panels.empty()) current->RestoreOldSelector();
}

void QORPrtUpdateCommandSelector::RemovePanel(const QORDocument* document) {
  auto gone = panels.extract(document);
  if (gone.empty() || !gone.mapped()) return;
  gone.mapped()->PreventDelete();
  gone.mapped()->RequestDelayedDestruction();
}

int QORPrtUpdateCommandSelector::RestoreOldSelector() {
  if (!oldSelector) return 0;
  if (QORFrmEditor* editor = QORMMUIServices::Editor()) editor->SetCommandSelector(oldSelector);
  SetDefaultCommandSelectorInstance(oldSelector);
  while (!panels.empty()) RemovePanel(panels.begin()->first);
  SetSelectorMode(0);
  oldSelector = nullptr;
  RequestDelayedDestruction();
  return 0;
}

static bool HasError(const QORIUpdateError_var& feature) { return feature && feature->GetUpdateError(); }

// Some only fail because of others.
static bool IsCause(const QORISpecObject_var& feature) {
  if (!HasError(feature)) return false;
  for (const QORBaseUnknown_var& cause : QORIUpdateError_var(feature)->GetUpdateError()->GetSickFeatures())
    if (cause != feature && HasError(cause)) return false;
  return true;
}

// Where all that has to be mended lies in another part, every part that is built on that fails with it.
static QORISpecObject_var FindSick(const QORISpecObject_var& feature, const QORListValQORISpecObject_var& failed) {
  QORISpecObject_var sick;
  for (const QORISpecObject_var& one : failed) {
    QORISpecObject_var part = IsCause(one) ? qor::PartOf(one) : nullptr;
    if (!part) continue;
    if (part == qor::PartOf(feature) || (sick && sick != part)) return feature;
    sick = part;
  }
  return sick ? sick : feature;
}

void QORPrtUpdateCommandSelector::InitWith(const QORISpecObject_var& feature,
                                           const QORListValQORISpecObject_var& failed, QORUpdateUI* updateUI) {
  QORISpecObject_var sick = FindSick(feature, failed);
  const QORDocument* document = QORDocument::Of(sick);
  RemovePanel(document);
  panels[document] = new QORPrtUpdatePanErr(sick, failed, updateUI);
}
