#pragma once
// What the constraint solver asks, and what it tells. Its keys are the implementation objects of constraints, elements
// and blocs; the loader holds a reference on each key until the solver lets it go.
#include "PartKernel/interfaces/QORIBloc.h"
#include "solver/callbacks.h"

QOR_DECLARE(QORICstAnalyse)
QOR_DECLARE(QORISpecObject)
class QORMathTransformation;

// Sets all call-backs for what is done next. Possible constraints are tried without wishes of their own.
enum class SolverUse { Update, DragStep, ReadStatus, TryPossible };
void RegisterSolverCallbacks(SolverUse use);

inline void* SolverKey(const QORBaseUnknown_var& object) { return object ? object->GetImpl() : nullptr; }

void QORFCallBackName(void* key, char* buffer);  // at most 45 characters and a zero
void QORFCallBackTransfo(const double (*motion)[4], void* key);

QOR_ALIGNED QORFCallBackParallelism(void* constraint);
QOR_orientation_cst QORFCallBackOrientation(void* constraint);
int QORFCallBackTangency(void* constraint);
QOR_HALF_SPACE QORFCallBackHalfSpace(void* constraint, void* element);

// Constraints that cannot hold, or that the solver does not know: errors on them and on the bloc, one of which is
// raised.
QOR_CONTINUE_SOLVE QORFCallBackStatus(void* bloc, int& count, void**& constraints, QOR_dim_status*& statuses);
QOR_CONTINUE_SOLVE QORFCallBackIgnoredDim(void* bloc, int& count, void**& constraints);

void QORFReserveConstraint(void* constraint);
void QORFReleaseConstraint(void* constraint);
void QORFReleaseNode(void* bloc);
void QORFReleaseLeaf(void* key);

void QORFGetLeaves(QORBaseUnknown_var bloc, QORListValQORBaseUnknown_var& leaves);  // the blocs without sub-blocs
// A plane or a line takes the least motion that brings it where the computed one does.
QORMathTransformation QORFSpecialMove(QORBaseUnknown_var feature, QORMathTransformation computed);

// Whether a driving constraint may join the elements. 0: both are tied to solids that do not move freely.
int QORFCanCreateRestrictedDrivingCst(const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2);
// And whether one of that type may, as the analysis sees it. Elements may be empty from the end.
bool CanDriveElements(const QORICstAnalyse_var& analysis, int type, const QORBaseUnknown_var& element1,
                      const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3);

void QORFDumpBloc(const QORIBloc_var& bloc, int level);  // into the modeler trace, from level 10 on
