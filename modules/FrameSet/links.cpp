// What an axis system is made from, and how it is cut from that.
#include "FrameSet/QORKeySetAxisSystem.h"
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIIsolate.h"
#include "features/QORISpecAttrAccess.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeRelation.h"

class QORMf3DAxisSystemAncestry : public qor::Answers<qor::Object, QORIAncestry> {
  QOR_CLASS(QORMf3DAxisSystemAncestry, QORBaseUnknown)

  QORListValQORBaseUnknown_var GetAncestry() const override {
    QORListValQORBaseUnknown_var ancestors;
    QORISpecAttrAccess_var access = GetImpl();
    if (access->GetQuality(QORKeySetAxisSystem::GetKeyAxisSystem_Elts(access)) != sp_IN) return ancestors;
    QORIMf3DAxisSystem_var system = GetImpl();
    QORBaseUnknown_var element;
    system->GetOriginPoint(element);
    if (element) ancestors.Append(element);
    for (int axis = 1; axis <= 3; ++axis) {
      system->GetAxisDirection(axis, element);
      if (element) ancestors.Append(element);
    }
    return ancestors;
  }
};
QOR_REGISTER(QORMf3DAxisSystemAncestry, DataExtension, "RidadudovaZavuzaz", "AxisSystem")
QOR_ANSWERS(QORMf3DAxisSystemAncestry, QORIAncestry)

class QORMf3DAxisSystemIsolate : public qor::Answers<qor::Object, QORIIsolate> {
  QOR_CLASS(QORMf3DAxisSystemIsolate, QORBaseUnknown)

  HRESULT Isolate() override {
    QORIMf3DAxisSystem_var system = GetImpl();
    if (HRESULT status = system->SetOriginType(QORAxisSystemCoordinatesPoint)) return status;
    for (int axis = 1; axis <= 3; ++axis)
      if (HRESULT status = system->SetAxisType(axis, QORAxisSystemCoordinatesDirection)) return status;
    QORICkeParm_var parameters[4][3];
    if (HRESULT status = system->GetParm(parameters)) return status;
    for (auto& row : parameters)
      for (auto& parameter : row)
        if (QORICkeRelation_var relation = parameter ? parameter->Driver() : nullptr)
          relation->ReleaseOutput(parameter);
    return S_OK;
  }
};
QOR_REGISTER(QORMf3DAxisSystemIsolate, DataExtension, "RidadudovaZavuzaz", "AxisSystem")
QOR_ANSWERS(QORMf3DAxisSystemIsolate, QORIIsolate)
