#include "PartDesk/services/updating.h"

#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/updates/QORPrtUpdateCom.h"
#include "commands/history/turn.h"
#include "system/errors.h"
#include "system/settings.h"

bool IsUpdateAutomatic() { return QORMMUpdateSettings::GetUpdateSettings()->GetAutomaticUpdate() == 1; }

// Without an editor nobody sees the panel of failed features.
static void Update(const QORISpecObject_var& feature, int automatic) {
  if (!feature && !automatic) return;
  if (QORMMUIServices::Editor()) {
    new QORPrtUpdateCom(feature, automatic, 0, 1, QORPrtUpdateCom::RunsAtOnce);
    return;
  }
  QORError* error = qor::Guard([&] {
    if (feature) feature->Update(nullptr);
  });
  if (error) qor::TellUser(error->GetNLSMessage());
  Flush(error);
}

void UpdateFeature(const QORISpecObject_var& feature) { Update(feature, 0); }

void UpdateAfterChange(const QORISpecObject_var& feature) { Update(feature, 1); }
