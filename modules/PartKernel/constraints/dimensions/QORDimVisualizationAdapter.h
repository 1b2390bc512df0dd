#pragma once
// Gives the dimensions of the constraints right below a feature. Derived classes may find others.
#include "PartFacets/interfaces/QORIDimVisualization.h"
#include "features/QORISpecObject.h"

class QORDimVisualizationAdapter : public qor::Answers<qor::Object, QORIDimVisualization> {
  QOR_CLASS(QORDimVisualizationAdapter, QORBaseUnknown)

  void Register(QORIDimProvider_var) override {}

  void GetDimSolutions(QORDimSolution& solution) override;
  void GetElements(const QORICkeParm_var& parameter, QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                   QORBaseUnknown_var& element3) override;

  // What these give is known only to derived classes.
  void GetElementsWithContainer(const QORICkeParm_var&, QORBaseUnknown_var&, QORBaseUnknown_var&, QORBaseUnknown_var&,
                                QORIContainer_var&) override {}

  void GetQuickTempDimension(QORICkeParm_var&, QORDimTempCst&, QORDimMath&, int) override {}

  virtual void ListConstraintHere(QORListValQORISpecObject_var& dimensions);
};
