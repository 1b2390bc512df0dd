// Which axis system is the current one is a mark on the axis system itself; the manager sees to it that there is only
// one.
#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"

#include "FrameSet/QORMf3DAxisSystem.h"
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/ZALVOAxisSystem.h"
#include "features/QORIContainer.h"
#include "features/QORIRedrawEvent.h"
#include "scripting/ExecutionLog.h"
#include "scripting/dispatch.h"

class QORMf3DAxisSystemManager : public qor::Answers<qor::Object, QORIMf3DAxisSystemManager> {
  QOR_CLASS(QORMf3DAxisSystemManager, QORBaseUnknown)
  HRESULT GetAxisSystems(QORListValQORIMf3DAxisSystem_var& systems) override;
  HRESULT SetCurrentAxisSystem(const QORIMf3DAxisSystem_var& system) override;
  HRESULT GetCurrentAxisSystem(QORIMf3DAxisSystem_var& system) override;
  HRESULT ConvertPointCoordinates(const QORMathAxis& frame, bool iAbsoluteToCurrent, const QORMathPoint& point,
                                  QORMathPoint& converted) override;
  HRESULT ConvertVectorCoordinates(const QORMathAxis& frame, bool iAbsoluteToCurrent, const QORMathVector& vector,
                                   QORMathVector& converted) override;
  HRESULT CreateTransformation(const QORMathAxis& frame, bool iAbsoluteToCurrent,
                               QORMathTransformation& transformation) override;
};
QOR_REGISTER(QORMf3DAxisSystemManager, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMf3DAxisSystemManager, QORIMf3DAxisSystemManager)

static bool IsCurrent(const QORIMf3DAxisSystem_var& system) {
  bool current = false;
  system->IsCurrent(current);
  return current;
}

HRESULT QORMf3DAxisSystemManager::GetAxisSystems(QORListValQORIMf3DAxisSystem_var& systems) {
  for (auto& member : QORIContainer_var(GetImpl())->ListMembers(QORIMf3DAxisSystem::ClassName()))
    systems.Append(member);
  return S_OK;
}

// The call of scripts for it names the one that is current afterwards, or the one that was it.
HRESULT QORMf3DAxisSystemManager::SetCurrentAxisSystem(const QORIMf3DAxisSystem_var& target) {
  QORIMf3DAxisSystem_var named = target;
  if (!named) GetCurrentAxisSystem(named);
  ZALVOAxisSystem_var script = qor::ExecutionLog::Hears(named) ? named : nullptr;
  if (script) return qor::Call(script, "put_IsCurrent", {bool(target)});
  QORListValQORIMf3DAxisSystem_var systems;
  GetAxisSystems(systems);
  for (auto& system : systems) {
    bool current = target && system == target;
    if (IsCurrent(system) == current) continue;
    dynamic_cast<QORMf3DAxisSystem&>(*system.operator->()).SetCurrent(current);
    if (QORIRedrawEvent_var trees = system) trees->Redraw();
  }
  return S_OK;
}

HRESULT QORMf3DAxisSystemManager::GetCurrentAxisSystem(QORIMf3DAxisSystem_var& found) {
  found = nullptr;
  QORListValQORIMf3DAxisSystem_var systems;
  GetAxisSystems(systems);
  for (auto& system : systems)
    if (!found && IsCurrent(system)) found = system;
  return S_OK;
}

HRESULT QORMf3DAxisSystemManager::CreateTransformation(const QORMathAxis& frame, bool iAbsoluteToCurrent,
                                                       QORMathTransformation& transformation) {
  transformation =
      iAbsoluteToCurrent ? QORMathTransformation(frame, QORMathOIJK) : QORMathTransformation(QORMathOIJK, frame);
  return S_OK;
}

HRESULT QORMf3DAxisSystemManager::ConvertPointCoordinates(const QORMathAxis& frame, bool iAbsoluteToCurrent,
                                                          const QORMathPoint& point, QORMathPoint& converted) {
  QORMathTransformation transformation;
  CreateTransformation(frame, iAbsoluteToCurrent, transformation);
  converted = transformation * point;
  return S_OK;
}

HRESULT QORMf3DAxisSystemManager::ConvertVectorCoordinates(const QORMathAxis& frame, bool iAbsoluteToCurrent,
                                                           const QORMathVector& vector, QORMathVector& converted) {
  QORMathTransformation transformation;
  CreateTransformation(frame, iAbsoluteToCurrent, transformation);
  converted = transformation * vector;
  return S_OK;
}
