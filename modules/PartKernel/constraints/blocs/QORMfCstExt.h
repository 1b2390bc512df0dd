#pragma once
// What the solving side needs of a constraint beside its feature: the solver's sets of its blocs, the blocs to which
// its elements belong in a solve, kinds and sizes of its elements. Constraints of the solving side have it too.
#include <memory>

#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIExtCst.h"

QOR_DECLARE(QORICst)
struct CstSolverData;

// A reference that stores an absolute position brings its element there.
void PlaceReference(const QORICst_var& constraint);

class QORMfCstExt : public qor::Answers<qor::Object, QORIExtCst> {
  QOR_CLASS(QORMfCstExt, QORBaseUnknown)
  QORMfCstExt();
  ~QORMfCstExt() override;

  void LoadBloc(int element, QORSolverSet* father, QORSolverSet** loaded) override;

  // The lists are filled at the first question and stay until ResetSolverData.
  QORListValQORIExtBloc_var& ListExtBlocs() override;
  QORListValQORIExtBloc_var& ListElementExtBlocs(int element) override;
  QORListValQORBaseUnknown_var& ListElementBlocs(int element) override;
  void AddElementBloc(int element, const QORBaseUnknown_var& bloc) override;
  int ModifyBloc(const int& position, const QORIExtBloc_var& bloc) override;  // position in ListExtBlocs
  void GetCachedElements(QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                         QORBaseUnknown_var& element3) override;
  void ResetSolverData() override;

  int GetType1() override;
  int GetType2() override;
  double GetBlocDim1(int kind) override;
  double GetBlocDim2(int kind) override;

  void SetSolverState(int state) override;
  int GetSolverState() override;

 private:
  CstSolverData& Data();
  void FillBlocs();
  QORSolverSet* LoadWithoutBloc(const QORICst_var& constraint, int type, QORSolverSet* father);

  std::unique_ptr<CstSolverData> data;
};
