#include "PartDesk/services/updating.h"

#include "PartDesk/services/QORMMUIServices.h"
#include "commands/history/turn.h"
#include "system/errors.h"
#include "system/settings.h"

bool IsUpdateAutomatic() { return QORMMUpdateSettings::GetUpdateSettings()->GetAutomaticUpdate() == 1; }

void UpdateFeature(const QORISpecObject_var& feature) {
  if (!feature || feature->IsUpToDate(nullptr)) return;
  QORError* error = qor::Guard([&] { feature->Update(nullptr); });
  if (error) qor::TellUser(error->GetNLSMessage());
  Flush(error);
}

void UpdateAfterChange(const QORISpecObject_var& feature) {
  UpdateFeature(IsUpdateAutomatic() ? QORISpecObject_var(QORBaseUnknown_var(QORMMUIServices::UIActiveObject()))
                                    : feature);
}
