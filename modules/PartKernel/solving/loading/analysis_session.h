#pragma once
// A session of the solver in which constraints are only looked at. However it ends, what it interrupted goes on as
// before.
#include "PartKernel/solving/services/QORMfStatic.h"
#include "solver/QORSolverSession.h"

class AnalysisSession {
 public:
  AnalysisSession() {
    QORSolverSession::Reserve(0.001, 1000.0000000000001, 1);
    QORMfStatic::SetAnalyse(1);
  }

  AnalysisSession(const AnalysisSession&) = delete;

  ~AnalysisSession() {
    QORSolverSession::Release();
    QORMfStatic::SetAnalyse(before);
  }

 private:
  int before = QORMfStatic::GetAnalyse();
};
