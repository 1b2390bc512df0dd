#include "PartKernel/constraints/dimensions/QORDimVisualizationAdapter.h"

#include "PartKernel/constraints/dimensions/QORDimSolution.h"
#include "features/QORIDescendants.h"

QOR_REGISTER(QORDimVisualizationAdapter, DataExtension, "RidadudovaZavuzaz")

class QORDimVisualisationAdapter2 : public QORDimVisualizationAdapter {
  QOR_CLASS(QORDimVisualisationAdapter2, QORDimVisualizationAdapter)
};
QOR_REGISTER(QORDimVisualisationAdapter2, DataExtension, "RidadudovaZavuzaz", "MechanicalPart", "MechanicalTool",
             "HSXTool", "Sketch")
QOR_ANSWERS(QORDimVisualisationAdapter2, QORIDimVisualization)

void QORDimVisualizationAdapter::ListConstraintHere(QORListValQORISpecObject_var& dimensions) {
  QORListValQORISpecObject_var found = qor::ChildrenOf(GetImpl(), QORIDimCst::ClassName());
  dimensions.Append(found);
}

void QORDimVisualizationAdapter::GetDimSolutions(QORDimSolution& solution) {
  QORListValQORISpecObject_var dimensions;
  if (QORISpecObject_var only = solution.GetConstraint())
    dimensions.Append(only);
  else
    ListConstraintHere(dimensions);
  for (const QORIDimCst_var dimension : dimensions) {
    QORDimMath record;
    if (solution.GetFlags().TestFlag(QORDimSolution::M_DIMMATH)) record = dimension->GetDimMath();
    if (solution.GetFlags().TestFlag(QORDimSolution::M_ELEMENTS)) {
      QORBaseUnknown_var elements[3];
      dimension->GetElements(solution.GetContainer(), elements[0], elements[1], elements[2]);
      record.SetElements(dimension, elements[0], elements[1], elements[2]);
    }
    solution.AddDimMath(record);
  }
}

void QORDimVisualizationAdapter::GetElements(const QORICkeParm_var& parameter, QORBaseUnknown_var& element1,
                                             QORBaseUnknown_var& element2, QORBaseUnknown_var& element3) {
  QORIContainer_var container = QORISpecObject_var(GetImpl())->GetFeatContainer();
  GetElementsWithContainer(parameter, element1, element2, element3, container);
}
