#include "FrameSet/QORMf3DAxisSystemMove.h"

#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathTransformation.h"
#include "features/QORISpecObject.h"
#include "features/notices/local_axis_system.h"

QOR_REGISTER(QORMf3DAxisSystemMove, DataExtension, "RidadudovaZavuzaz", "AxisSystem")
QOR_ANSWERS(QORMf3DAxisSystemMove, QORIMove)

void QORMf3DAxisSystemMove::Move(const QORMathTransformation& motion) {
  if (!motion.IsIsometry()) return;
  QORIMf3DAxisSystem_var system = GetImpl();
  QORMathAxis axis;
  system->GetMathAxis(axis);
  axis = motion * axis;
  system->SetMathAxis(axis);
  bool current = false;
  system->IsCurrent(current);
  if (current) qor::SetLocalAxisSystem(axis);
}

QORListValQORBaseUnknown_var QORMf3DAxisSystemMove::GetMovable() { return {QORISpecObject_var(GetImpl())}; }
