#pragma once
// What a bloc needs beside its data while constraints are solved: the order of its constraints, what carries it, and
// how far a drag has come.
//
// A constraint that places a bloc must be solved before those of the blocs that stand on it. Two constraints are thus
// compared by the ancestries of their blocs, that is by all that moves when the bloc moves. A sketch would tie
// everything to the plane below it, so it lets go of that: a temporary On constraint keeps it there instead.
#include <memory>
#include <vector>

#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIMoveFamily.h"

QOR_DECLARE(QORICstFactory)
class QORMfErrUpdate;
class QORMfMixedGraph;

// The mode of StoreMovableAncestries.
namespace AncestryMode {
inline constexpr int Plain = 0, ForSolve = 1, FreeOfSketchPlanes = 2, OnReferencePlanes = 3;
}

class QORMfMFBlocExt : public qor::Answers<qor::Object, QORIExtBloc, QORIMoveFamily> {
  QOR_CLASS(QORMfMFBlocExt, QORBaseUnknown)
  using Objects = QORListValQORBaseUnknown_var;
  using Constraints = QORListValQORICst_var;

  QORMfMFBlocExt();
  ~QORMfMFBlocExt() override;

  // How far the drag is.
  void SetLoaded(int loaded) override;
  int GetLoaded() override;
  int GetSolved() override;
  void SetSolved(int solved) override;

  // Constraints that the ordering makes for the time of a solve.
  QORIExtBloc_var GetOrderedBloc() override;
  QORICst_var GetSketchAxisCst(QORISpecObject_var sketch) override;
  void AddSolveCst(const QORICst_var& constraint) override;
  void ReleaseSolveCsts(QORICst_var constraint) override;
  Constraints ListSolveCsts(int position) override;

  int TestOrderCsts(Objects elements, QORRawCollint groupSizes) override;
  void OrderCsts(const Constraints& constraints, Constraints& ordered, QORRawCollint& levelSizes,
                 Objects& blocs) override;

  void StoreIsolatedSketch(QORISketch_var sketch, QORISpecObject_var support) override;
  int IsIsolatedSketch(const QORISketch_var& sketch) override;
  int IsInIsolatedSketches(const QORISpecObject_var& object) override;
  int IsIsolatedElement(const QORBaseUnknown_var& object) override;
  void StoreIsolatedElement(const QORBaseUnknown_var& object) override;

  // What carries the bloc.
  Objects ListSketchAncestries(QORBaseUnknown_var sketch, int keepSupport) override;
  Objects ListMovableAncestries() override;
  int StoreMovableAncestries(const QORBaseUnknown_var& element, int mode, int fixAsAncestry, int keepSupport) override;
  Objects ListAncestriesToMove() override;

  Objects ListMovedFeatures() override { return {}; }

  void CleanMoveData() override;
  void UpdateAfterAscend() override;
  void SetFixAsAncestry(int fixed) override;
  int IsFixedAsAncestry() override;
  int HasNoExternalLinks(QORBaseUnknown_var& ancestry) override;
  int ListPlaneAncestries(int plane, Objects& sketches) override;
  int CleanPlaneAncestries(int plane) override;

  int MoveFamily(const Objects& features, const QORMathTransformation& motion, Objects& fixed) override;
  int MoveMinimalFamily(const Objects& features, const QORMathTransformation& motion, Objects& failed,
                        Objects& moved) override;

 protected:
  struct MoveRecord {
    int fixedAsAncestry = 0;
    Objects movable;  // all that was met on the way up
    Objects toMove;   // where the way ends
    Objects isolatedSketches;
    Objects onPlanes[3];  // sketches on xy, yz, zx
  };

  MoveRecord& Moves();  // made when there is none

 private:
  struct SolveRecord {
    int loaded = 0, solved = 0;
    Constraints constraints;
    Objects isolatedSketches;  // each with its former support behind it
    Objects isolatedElements;
  };

  SolveRecord& Solves();

  // Orders them into levels, with those that it makes on the way. False: they cannot be ordered, and `ordered` holds
  // those to blame.
  bool Order(const Constraints& constraints, Constraints& ordered, QORRawCollint& levelSizes, Objects& blocs);
  bool EnterCst(const QORICst_var& constraint, QORMfMixedGraph& graph, Objects& blocs);
  [[noreturn]] void RaiseDisorder(const Constraints& constraints);
  void Blame(const QORBaseUnknown_var& object, QORMfErrUpdate& summary);
  void ForgetBlame();

  void FollowShapeDependents(const QORBaseUnknown_var& element);
  int StoreAncestriesOf(const Objects& ancestries, bool isOwn, int mode, int fixAsAncestry, int keepSupport);
  Objects AncestriesOnReferencePlanes(const QORISketch_var& sketch);
  int IsolateSketch(const QORISketch_var& sketch, Objects& isolated);

  struct Blamed {
    QORBaseUnknown_var object;
    QORMfErrUpdate* error;
  };

  std::unique_ptr<SolveRecord> solve;
  std::unique_ptr<MoveRecord> move;
  std::vector<Blamed> blamed;                      // features that carry an error of the last ordering
  static inline QORMfMFBlocExt* family = nullptr;  // while MoveMinimalFamily of that one runs
};

// The first ancestry on which something outside of the family stands; empty when there is none.
QORBaseUnknown_var FindExternalLink(const QORListValQORBaseUnknown_var& ancestries,
                                    const QORListValQORBaseUnknown_var& family);
