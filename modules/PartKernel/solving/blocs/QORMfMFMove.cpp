#include "PartKernel/solving/blocs/QORMfMFMove.h"

#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/solving/blocs/solve_state.h"
#include "PartKernel/solving/ordering/QORMfMFBlocExt.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "solver/QORSolverSession.h"

QOR_REGISTER(QORMfMFMove, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature", "MechanicalShapeFeature", "HSXGeom")
QOR_ANSWERS(QORMfMFMove, QORIMove)

// Those that a solve stored are used as they are. Sketches move on their supports, which stay.
static QORListValQORBaseUnknown_var GetAncestriesToMove(const QORBaseUnknown_var& feature) {
  TracedCall call("GetAncestriesToMove", feature);
  QORIExtBloc_var bloc = feature;
  if (!bloc) return {};
  QORListValQORBaseUnknown_var carriers = bloc->ListAncestriesToMove();
  if (!carriers.Size()) {
    if (bloc->StoreMovableAncestries(feature, AncestryMode::ForSolve, 0, 0) != E_FAIL)
      carriers = bloc->ListAncestriesToMove();
    bloc->CleanMoveData();
  }
  return call.Answer(carriers);
}

bool MoveCarriers(const QORBaseUnknown_var& feature, const QORMathTransformation& motion) {
  TracedCall call("Move", feature);
  QORIMf3DBehavior_var behavior = feature;
  if (behavior && behavior->IsADatum() == S_OK) return false;
  for (const QORIMove_var carrier : GetAncestriesToMove(feature)) {
    if (!carrier || carrier == feature) continue;
    QORBaseUnknown* key = carrier->GetImpl();
    if (QORSolverSession::IsAlreadyCurrentlyTransformed(key)) continue;
    carrier->Move(motion);
    if (BlocSolve::solving) QORSolverSession::IsCurrentlyTransformed(key);
  }
  return true;
}

void QORMfMFMove::Move(const QORMathTransformation& motion) {
  if (!MoveCarriers(GetImpl(), motion)) QORMfGeometricalElement::Move(motion);
}

QORListValQORBaseUnknown_var QORMfMFMove::GetMovable() {
  TracedCall call("GetMovable", GetImpl());
  return call.Answer(QORListValQORBaseUnknown_var{GetImpl()});
}
