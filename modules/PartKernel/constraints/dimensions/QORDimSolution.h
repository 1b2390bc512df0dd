#pragma once
// The dimensions of a feature. Whoever asks says in the flags what he needs, and gives the solution to the feature's
// QORIDimVisualization, which adds a record for each dimension:
//
//   QORDimContext context;
//   QORDimSolution solution(context, container);
//   solution.GetFlags().SetFlags(QORDimSolution::M_DIMMATH);
//   QORIDimVisualization_var(part)->GetDimSolutions(solution);
#include <memory>
#include <vector>

#include "NumKit/QORMathPlane.h"
#include "PartFacets/interfaces/QORIDimRepresentation.h"
#include "PartKernel/constraints/dimensions/QORDimMath.h"
#include "features/QORIContainer.h"

// The planes in which the dimensions are to lie.
class QORDimContext {
 public:
  QORDimContext() = default;

  QORDimContext(const QORDimContext& other) : supports(other.supports) {}  // each has a plane of its own to look at

  QORDimContext& operator=(const QORDimContext&) = default;
  virtual ~QORDimContext() = default;

  void SetSupports(int count, const QORMathPlane* planes) { supports.assign(planes, planes + count); }

  void GetSupports(int& count, const QORMathPlane*& planes) const {
    count = int(supports.size());
    planes = supports.data();
  }

  void SetVisualizationPlane(QORMathPlane plane) { visualizationPlane = plane; }

  void GetVisualizationPlane(QORMathPlane& plane) const { plane = visualizationPlane; }

 private:
  std::vector<QORMathPlane> supports;
  QORMathPlane visualizationPlane;
};

class QORDimFlags {
 public:
  void SetFlags(int bits) { flags |= bits; }

  void ResetFlags(int bits) { flags &= ~bits; }

  int TestFlag(int bits) const { return flags & bits; }

 private:
  int flags = 0;
};

class QORDimSolution {
 public:
  // M_DIMMATH asks for the geometry of each dimension, M_ELEMENTS for what it constrains.
  static constexpr int M_TRANSFORMED = 1, M_DIMMATH = 2, M_TEMPDIM = 4, M_ELEMENTS = 8;

  QORDimSolution(QORDimContext& context, QORIContainer_var& container) : container(container), context(context) {}

  QORDimSolution(const QORDimSolution& other);  // with the records alone
  virtual ~QORDimSolution() = default;

  QORDimFlags& GetFlags() { return flags; }

  virtual void AddDimMath(const QORDimMath& record) { records.push_back(std::make_unique<QORDimMath>(record)); }

  int GetNumberOfDimMath() const { return int(records.size()); }

  QORDimMath& GetDimMath(int index) const { return *records[std::size_t(index)]; }  // from 0

  void GetDimRepresentation(int index, QORIDimRepresentation_var& representation) const;

  // The only dimension that is wanted; empty for all.
  void SetConstraint(const QORIDimCst_var& newConstraint) { constraint = newConstraint; }

  QORIDimCst_var GetConstraint() const { return constraint; }

  QORIContainer_var GetContainer() const { return container; }

  QORDimContext& GetContext() const { return context; }

 private:
  QORIContainer_var container;
  QORDimContext& context;
  QORDimFlags flags;
  std::vector<std::unique_ptr<QORDimMath>> records;
  QORIDimCst_var constraint;
};
