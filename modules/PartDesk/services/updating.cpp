#include "PartDesk/services/updating.h"

#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/updates/QORPrtUpdateCom.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartFacets/script_references.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "commands/history/turn.h"
#include "products/ZALVOProduct.h"
#include "scripting/QORBaseDispatch.h"
#include "scripting/QORIExecLogEnv.h"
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

void LogUpdate(const QORISpecObject_var& updated, const QORISpecObject_var& active) {
  QORICallTrac2* call = QORIExecLogEnv::QueryActiveLog2();
  bool isWhole = updated == active;
  QORBaseDispatch* object = nullptr;
  if (!call || (!isWhole && GetZALVOBaseAccessFromSpec(updated, &object) != S_OK)) return;
  call->SetMethod(isWhole ? "Update" : "UpdateObject", 0);
  if (ZALVOPart_var part = active) {
    call->SetInterface(ZALVOPart::ClassName());
    call->SetReceiver(part);
  } else if (ZALVOProduct_var product = active) {
    call->SetInterface(ZALVOProduct::ClassName());
    call->SetReceiver(product);
  }
  if (!isWhole) call->SetObject(1, qor::Take(object), 0);
  QORIExecLogEnv::InsertLogItem(call);
}

void LogUpdateAfterChange(const QORISpecObject_var& feature) {
  QORISpecObject_var active = QORBaseUnknown_var(QORMMUIServices::UIActiveObject());
  QORIUpdateError_var errors = feature;
  bool isWhole = IsUpdateAutomatic(),
       hasFailed = isWhole ? !active->IsUpToDate(nullptr) : errors->GetUpdateError() != nullptr;
  if (!hasFailed) LogUpdate(isWhole ? active : feature, active);
}
