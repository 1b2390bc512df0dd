// Whether a driving constraint may join two elements, and the dump of blocs.
#include "PartKernel/catalog/QORCstSpecDefs.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIMfAxis.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfFvertex.h"
#include "PartKernel/solving/loading/solver_callbacks.h"
#include "PartKernel/solving/services/QORMfStatic.h"
#include "PartKernel/solving/services/constraint_geometry.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "products/QORIMove.h"
#include "system/environment.h"

static bool IsASolidBRep(const QORBaseUnknown_var& item) {
  return QORIMfFsur_var(item) || QORIMfFedge_var(item) || QORIMfFvertex_var(item) || QORIMfAxis_var(item);
}

static bool IsADatumSolidBRep(const QORBaseUnknown_var& item) {
  QORListValQORBaseUnknown_var movables = qor::MovablesOf(item);
  QORIMf3DBehavior_var solid = movables.Size() == 1 ? movables[1] : nullptr;
  return solid && solid->IsADatum() >= 0;
}

static bool ContainsNotAllowedBRep(const QORListValQORBaseUnknown_var& blocs) {
  return std::ranges::any_of(blocs, [](auto& item) { return IsASolidBRep(item) && !IsADatumSolidBRep(item); });
}

// Held to another part, a solid would move in its own, against the constraints that place its part in the assembly.
static bool HoldsWhatIsPlaced(const QORBaseUnknown_var& movable) {
  QORIMechanicalImport_var import = FollowsAnotherPart(movable) ? movable : nullptr;
  QORIBloc_var component = import ? QORBaseUnknown_var(import->GetProductInWork()) : nullptr;
  QORListValQORBaseUnknown_var outside;
  return component && component->ListExternalCsts(outside, nullptr).Size();
}

static bool HoldWhatIsPlaced(const QORListValQORBaseUnknown_var& blocs) {
  return std::ranges::any_of(blocs,
                             [](auto& item) { return std::ranges::any_of(qor::MovablesOf(item), HoldsWhatIsPlaced); });
}

static QORListValQORBaseUnknown_var Reachable(const QORIBloc_var& bloc) {
  QORListValQORBaseUnknown_var constraints, blocs;
  bloc->ListConnectedDrivingCsts(constraints, blocs);
  return blocs;
}

int QORFCanCreateRestrictedDrivingCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2) {
  TracedCall call("QORFCanCreateRestrictedDrivingCst", element1, element2);
  QORIBloc_var bloc1 = element1, bloc2 = element2;
  QORString free;
  QORGetEnvValue("FREE_CST", &free);
  if (!bloc1 || !bloc2 || std::string(free).starts_with('y')) return call.Answer(1);
  QORListValQORBaseUnknown_var from1 = Reachable(bloc1), from2 = Reachable(bloc2);
  bool there = QORFLocateFsur(from1, from1.Size(), bloc2), back = QORFLocateFsur(from2, from2.Size(), bloc1);
  if (there != back) {
    call.End("ERROR");
    qor::Raise(new QORMfErrInternalError("Connectivity problem in constraint network"));
  }
  if (there) return call.Answer(1);
  bool isSolid1 = ContainsNotAllowedBRep(from1), isSolid2 = ContainsNotAllowedBRep(from2);
  bool measures = (isSolid1 && (isSolid2 || HoldWhatIsPlaced(from2))) || (isSolid2 && HoldWhatIsPlaced(from1));
  return call.Answer(measures ? 0 : 1);
}

bool CanDriveElements(const QORICstAnalyse_var& analysis, int type, const QORBaseUnknown_var& element1,
                      const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3) {
  return analysis->CanCreateDrivingCst(type, element1, element2, element3) == 1 &&
         QORFCanCreateRestrictedDrivingCst(element1, element2) == 1;
}

void QORFDumpBloc(const QORIBloc_var& bloc, int level) {
  if (level < 10 || !bloc) return;
  QORMfTrace& out = QORMfTrace::trace;
  QORUnicodeString name(QORMfStatic::GetTraceName(bloc)), state = QORFStringBlocFix(bloc);
  if (level == 10)
    out << " DUMP BLOC <<" << name << ">> BEGIN" << state;
  else
    out << std::string(std::size_t(3 * level - 29), ' ').c_str() << name << state;
  out << " : ";
  for (const QORBaseUnknown_var& constraint : bloc->ListCsts()) out << QORMfStatic::GetTraceName(constraint) << " ";
  out << endl;
  for (const QORIDump_var child : bloc->ListBlocs())
    if (child) child->Dump(level + 1);
  if (level == 10) out << " DUMP BLOC <<" << name << ">> END" << endl;
}
