#include "FrameSetDesk/commands/axis_system_log.h"

#include <functional>

#include "BondDesk/commands/constraint_log.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/ZALVOAxisSystem.h"
#include "PartFacets/interfaces/ZALVOAxisSystems.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORIParmAsStored.h"
#include "scripting/QORIExecLogEnv.h"
#include "scripting/ZALVOReference.h"
#include "scripting/variant.h"
#include "system/errors.h"

namespace {
const struct {
  const char *putType, *putCoordinates, *putElement;
} calls[] = {{"put_OriginType", "PutOrigin", "put_OriginPoint"},
             {"put_XAxisType", "PutXAxis", "put_XAxisDirection"},
             {"put_YAxisType", "PutYAxis", "put_YAxisDirection"},
             {"put_ZAxisType", "PutZAxis", "put_ZAxisDirection"}};

struct Definition {
  int type = QORAxisSystemElementPoint;
  QORBaseUnknown_var element;
};

Definition GetDefinition(const QORIMf3DAxisSystem_var& system, int row) {
  Definition definition;
  if (row == 0) {
    system->GetOriginType(definition.type);
    system->GetOriginPoint(definition.element);
    return definition;
  }
  QORAxisSystemDirectionType type{};
  system->GetAxisType(row, type);
  system->GetAxisDirection(row, definition.element);
  definition.type = type;
  return definition;
}
}  // namespace

void frames::JournallingCreation(const QORIMf3DAxisSystem_var& system) {
  if (!QORIExecLogEnv::QueryActiveLog2()) return;
  qor::LogCall("Add", 1, ZALVOAxisSystems_var(qor::PartOf(system)),
               [&](QORICallTrac2& call) { call.SetObject(1, ZALVOAxisSystem_var(system), 1); });
}

void frames::JournallingModification(const QORIMf3DAxisSystem_var& system) {
  if (!QORIExecLogEnv::QueryActiveLog2()) return;
  ZALVOAxisSystem_var receiver = system;
  ZALVOPart_var part = qor::PartOf(system);
  QORICkeParm_var parameters[4][3];
  system->GetParm(parameters);
  for (int row = 0; row < 4; ++row) {
    Definition definition = GetDefinition(system, row);
    qor::LogCall(calls[row].putType, 0, receiver, [&](QORICallTrac2& call) { call.SetInteger(1, definition.type); });
    if (definition.type == QORAxisSystemCoordinatesDirection)
      qor::LogCall(calls[row].putCoordinates, 0, receiver, [&](QORICallTrac2& call) {
        VARIANT numbers[3];
        for (int i = 0; i < 3; ++i) {
          numbers[i].kind = VARIANT::Real;
          numbers[i].real = QORIParmAsStored_var(parameters[row][i])->Get();
        }
        call.SetArray(1, {3, numbers});
      });
    ZALVOReference* made = nullptr;
    if (!definition.element || GetScriptingReference(definition.element, part, &made) < 0) continue;
    ZALVOReference_var reference = qor::Take(made);
    qor::LogCall(calls[row].putElement, 0, receiver, [&](QORICallTrac2& call) { call.SetObject(1, reference, 1); });
  }
  bool current = false;
  system->IsCurrent(current);
  qor::LogCall("put_IsCurrent", 0, receiver, [&](QORICallTrac2& call) { call.SetBoolean(1, current); });
}
