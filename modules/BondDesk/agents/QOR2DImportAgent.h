#pragma once
// Takes geometry of one sketch. Any other geometry is brought into that sketch when it is clicked.
#include <functional>

#include "BondDesk/agents/QORFeatureImportAgent.h"
#include "knowledge/outside/QORI2DConstraintAnalysis.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"

class QOR2DImportAgent : public QORFeatureImportAgent {
  QOR_CLASS(QOR2DImportAgent, QORFeatureImportAgent)
  static constexpr bool CreatedByName = false;

  static constexpr int OutsideSketch = 2;  // a bit of ElementInContext, beside 1 for another part

  // A null sketch stands for the one that people work in.
  QOR2DImportAgent(const QORISketch_var& sketch, const QORString& name, const char* elementType,
                   unsigned long long behavior, unsigned long featurizationMode,
                   const QORBaseUnknown_var& referenceObject);

  // What does not suit is left to other agents; it may lie outside the sketch.
  void TakeWhat(std::function<bool(const QORBaseUnknown_var& element)> suits) { suitable = std::move(suits); }

  // Where it was clicked, in the coordinates of the sketch; (0, 0) and false for a pick outside a viewer.
  bool SelectionPointOnSketch(double (&uv)[2]);
  bool SelectionPointOnSketch(QORPathElement* path, double (&uv)[2]);

 protected:
  QORPathElement* CheckPath(QORPathElement* path, int position) override;
  QORPathElement* ExtraCheckPath(QORPathElement* path, int position) override;
  QORPathElement* ExtraProcessPath(QORPathElement* path, int position, const QORBaseUnknown_var& element) override;
  void ShowInHSO() override;

 private:
  bool IsInSketch(const QORBaseUnknown_var& element) const;
  QORPathElement_var FindFaceSeenAsLine(const QORPathElement& path) const;

  std::function<bool(const QORBaseUnknown_var&)> suitable = [](auto&) { return true; };
  QORISketch_var sketch;
  QORI2DWFFactory_var drawing;
  QORI2DConstraintAnalysis_var analysis;
};
