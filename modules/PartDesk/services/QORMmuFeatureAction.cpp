#include "PartDesk/services/QORMmuFeatureAction.h"

#include "PartDesk/services/QORMMUIServices.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartFacets/script_references.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "scripting/QORBaseDispatch.h"
#include "scripting/QORIExecLogEnv.h"

int QORMmuFeatureAction::Activate(int mode) {
  QORIMechanicalProperties_var activity = feature;
  if (mode & Perform && activity) activity->Activate();
  if (mode & Record) Write("Activate");
  return 0;
}

int QORMmuFeatureAction::Inactivate(int mode) {
  QORIMechanicalProperties_var activity = feature;
  if (mode & Perform && activity) activity->InActivate();
  if (mode & Record) Write("Inactivate");
  return 0;
}

int QORMmuFeatureAction::DefineInWorkObject(int mode) {
  QORIPrtManagement_var part = QORMMUIServices(feature).Part();
  if (mode & Perform && part) part->SetCurrentFeature(feature);
  if (mode & Record) Write("put_InWorkObject");
  return 0;
}

void QORMmuFeatureAction::Write(const char* method) {
  QORICallTrac2* call = QORIExecLogEnv::QueryActiveLog2();
  ZALVOPart_var part = call ? QORMMUIServices(feature).Part() : nullptr;
  QORBaseDispatch* argument = nullptr;
  if (!part || GetZALVOBaseAccessFromSpec(feature, &argument) != S_OK) return;
  call->SetMethod(method, 0);
  call->SetInterface(ZALVOPart::ClassName());
  call->SetReceiver(part);
  call->SetObject(1, qor::Take(argument), 0);
  QORIExecLogEnv::InsertLogItem(call);
}
