#pragma once
// Blocs: what the solver moves as one. Blocs hold others; constraints belong to the bloc in which both sides can move.
// This base knows the constraints around a bloc and solves them; derived classes store constraints, sub-blocs and
// states.
//
// A solve chooses the driving constraints, has them ordered in levels, and loads level after level into the solver,
// which moves the blocs. While something is dragged, its root stays loaded from step to step.
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "features/records/QORSpecObjectExt.h"

QOR_DECLARE(QORIExtBloc)
class QORSolverSet;

// Extensions of features answer for them only what they register themselves: the base QORBaseUnknown keeps blocs from
// answering as a feature in place of the feature's own extension.
class QORMfMFBloc : public qor::Answers<QORSpecObjectExt, QORIBloc, QORIDump> {
  QOR_CLASS(QORMfMFBloc, QORBaseUnknown)
  using Objects = QORListValQORBaseUnknown_var;

  Objects ListInternalCsts() override;  // its own and those of the blocs below
  Objects ListExternalCsts(Objects& outsideElements, QORBaseUnknown_var element) override;
  Objects ListInternalBlocs() override;
  Objects ListFatherBlocs() override;                       // nearest first
  int LocateInListInternalBlocs(const QORIBloc_var& bloc);  // 0: it is not below this one

  int Solve(QORListValQORICst_var& constraints, QORIDomain_var domain) override;  // an empty list: all
  int Solve(QORIDomain_var domain) override;
  int Update(QORIDomain_var domain) override;  // of a bloc that is a feature of its own

  // All that constraints join to this bloc, over any number of others.
  void ListConnectedCsts(Objects& constraints, Objects& blocs) const override;
  void ListConnectedDrivingCsts(Objects& constraints, Objects& blocs) const override;

  // Those inside come first, without an outside element.
  Objects GetCstsOnElement(Objects& outsideElements, const QORBaseUnknown_var& element) override;
  Objects GetCstsOnElement(int numberOfElements, Objects& outsideElements, const QORBaseUnknown_var& element) override;
  Objects GetCstsOnElement(const QORUnicodeString& mode, Objects& outsideElements,
                           const QORBaseUnknown_var& element) override;
  Objects GetCstsOnElement(const QORUnicodeString& mode, int numberOfElements, Objects& outsideElements,
                           const QORBaseUnknown_var& element) override;

  void Dump(int level) override;

 protected:
  // Solves these constraints alone, and moves only those blocs. False when that is not enough: all is as before then.
  bool SolveAlone(const Objects& constraints, const Objects& movers);

  // Whether others are to move in place of that bloc, wherever that is enough.
  virtual bool GivesWayLast(const QORBaseUnknown_var&) { return false; }

  // Whether people moved that bloc since all constraints held. The motion, 12 coefficients, leads back to where it was.
  virtual bool IsLaidAside(const QORBaseUnknown_var&, double*) { return false; }

  // All pass when there is no filter. Constraints hold selections of their own, which can choose the face asked for.
  static bool Passes(const QORBaseUnknown_var& filter, const Objects& elements);

 private:
  using Constraints = QORListValQORICst_var;

  // What a solve deals with, in the order of ListCsts.
  struct Choice {
    Constraints driving, measured;
  };

  Choice ChooseCsts(const Constraints& wanted, bool forgetErrors) {
    return ChooseCsts(ListCsts(), wanted, forgetErrors);
  }

  static Choice ChooseCsts(const Objects& all, const Constraints& wanted, bool forgetErrors);
  static void ResetSolverData(const Constraints& constraints);  // what they know of their blocs for one solve

  // Without movers, all blocs may move, and whatever cannot hold is an error.
  void SolveInt(const Constraints& wanted);
  void SolveGroups(const Choice& choice);
  bool SolveChoice(const Choice& choice, const Objects* movers);
  bool SolveCsts(const Constraints& ordered, const QORRawCollint& levelSizes, const Objects* movers);
  bool SolveSection(const Constraints& section, int offset, const Objects* movers);
  QORSolverSet* KnownSet();  // made when the session has none
  void CleanWhenErrorInSolve(const QORIExtBloc_var& extension, const Objects& blocs, const Constraints& constraints);

  void SolveDragStep(const Constraints& wanted);
  Objects SolveSubBlocs();
  void LoadForDrag(const Constraints& wanted, const QORIExtBloc_var& extension);
  void LoadForDrag(const QORICst_var& constraint, QORSolverSet* set);
  void DragNode(QORSolverSet* set);
  void ReadMeasuredCsts();
};
